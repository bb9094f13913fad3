// How notes come and what they look like, to be seen at once on one that hits itself.
#pragma once

#include "game/live/notes/picture/note_field.h"
#include "game/ui/digits.h"

namespace Live {
using namespace engine;

class NoteSettings : public Component {
  FIELDS_OF(NoteSettings, Component, slower, faster, restore, back, whole, tenth, timing, frames, later, earlier, sizes,
            field)

 public:
  void Start() override;
  void OnDestroy() override;

 private:
  void Show();

  Ref<Button> slower, faster, restore, back;
  Ref<Ui::Digits> whole, tenth;  // of the speed
  Ref<Slider> timing;
  Ref<Ui::Digits> frames;
  Ref<Image> later, earlier;       // plus and minus before the frames
  std::vector<Ref<Toggle>> sizes;  // the smallest first
  Ref<Live::InGame::NoteField> field;
};
}  // namespace Live
