/*
 * Turns the wheel by one cover with the arrows, or to the cover that is tapped, and reports the
 * name of the song when the motion ends.
 */
#include "game/gallery/songs.h"

#include "engine/program.h"

namespace Gallery {
REGISTER(SongCover)
REGISTER(SongWheel)

void SongWheel::Start() {
  SetFrameRate(60);
  left_->Clicked.Add(this, [this] { Move(VX::AnimationMoveDirection::Prev); });
  right_->Clicked.Add(this, [this] { Move(VX::AnimationMoveDirection::Next); });
  NormalTapAction.Add(this, [this](const Ref<SongCover>& cell) { StartEasingFitToCellIndex(cell->Index); });
  Activate(songs_);
}
void SongWheel::OnEasingEnd() { Program::Report("song", name_->text); }
}  // namespace Gallery
