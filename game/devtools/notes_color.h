// A switch for trials with the colors of the lanes, and with other pictures of a note.
#pragma once

#include "engine/renderer.h"
#include "game/framework/words.h"

namespace Live {
enum class LaneColors { White, Red, Blue, Yellow, Purple };

class NotesColor : public Component {
  FIELDS_OF(NotesColor, Component, NotesName, Normal, Knob, None)

 public:
  std::string NotesName;  // of the object that shows the note
  Ref<Sprite> Normal, Knob, None;
  static inline LaneColors getLaneColor = LaneColors::White;

  void Start() override;
  void OnNotesColorChange(int value);   // 0 to 2: one of the pictures
  static void setLaneColor(int value);  // an unknown number is white

 private:
  Ref<GameObject> TargetNotes_;
};
}  // namespace Live
