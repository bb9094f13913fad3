// How notes come and what they look like, to be seen at once on one that hits itself.
#pragma once

#include "game/live/notes/picture/note_field.h"
#include "game/ui/digits.h"

namespace Live {
using namespace engine;

class NoteSettings : public Component {
  FIELDS_OF(NoteSettings, Component, slower_, faster_, restore_, back_, whole_, tenth_, timing_, frames_, later_,
            earlier_, sizes_, field_)

 public:
  void Start() override;
  void OnDestroy() override;

 private:
  void Show();

  Ref<Button> slower_, faster_, restore_, back_;
  Ref<Ui::Digits> whole_, tenth_;  // of the speed
  Ref<Slider> timing_;
  Ref<Ui::Digits> frames_;
  Ref<Image> later_, earlier_;      // plus and minus before the frames
  std::vector<Ref<Toggle>> sizes_;  // the smallest first
  Ref<InGame::NoteField> field_;
};
}  // namespace Live
