#include "game/devtools/notes_color.h"

#include "engine/world.h"

namespace Live {
REGISTER(NotesColor, &NotesColor::OnNotesColorChange)

void NotesColor::Start() { TargetNotes_ = World::Find(NotesName); }
void NotesColor::OnNotesColorChange(int value) {
  const Ref<Sprite> pictures[] = {Normal, Knob, None};
  const Ref<SpriteRenderer> shown = TargetNotes_ ? TargetNotes_->Get<SpriteRenderer>() : nullptr;
  if (shown && value >= 0 && value < 3) shown->sprite = pictures[value];
}
void NotesColor::setLaneColor(int value) {
  getLaneColor =
      value >= int(LaneColors::Red) && value <= int(LaneColors::Purple) ? LaneColors(value) : LaneColors::White;
}
}  // namespace Live
