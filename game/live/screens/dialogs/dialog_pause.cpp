#include "game/live/screens/dialogs/dialog_pause.h"

#include <algorithm>

#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(DialogPause)

void DialogPause::Open(const InGameCore& core) {
  song_->Show(core.parameter);
  const float length = SoundSystem::Manager()->GetLength();
  position_->share = length > 0 ? std::clamp(float(core.scoreTime.ElapsedTime()) / length, 0.0f, 1.0f) : 0;

  lines_->gap = 2;
  Animate(lines_, lines_->gap, 1, 0.24f, Ease::OutQuart);
}

// The five lines close, and fade out when the music goes on.
Task DialogPause::Close() {
  constexpr float seconds = 0.24f;
  window_->Object()->Get<Ui::Sheets>()->GoBack();
  window_->Leave();
  Animate(curtain_, curtain_->color.a, 0, seconds, Ease::Linear);
  co_await Animate(lines_, lines_->gap, 0, seconds, Ease::InOutCubic);
  curtain_->isTouchable = false;
  Animate(lines_, lines_->color.a, 0, 0.16f, Ease::Linear).Then([object = Object()] { object->Destroy(); });
}
}  // namespace Live::InGame
