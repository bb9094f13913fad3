// Changes the note speed, and shows how notes look and move with the current settings.
#pragma once

#include "game/live/notes/picture/note_field.h"
#include "game/screens/settings/setting_widget.h"
#include "game/ui/widgets/button.h"

namespace Live {
class NoteSettings : public Component, public IDefaultSetting {
  FIELDS_OF(NoteSettings, Component, isForSong, slower_, faster_, explain_, whole_, tenth_, field_)

 public:
  bool isForSong = false;  // only for the song of the prepared live
  void Start() override;
  void Update() override;
  void OnDestroy() override;
  void Restore() override;

 private:
  void Show();
  int Song() const;  // 0: all

  Ref<VX::VX_Button> slower_, faster_;
  Ref<Button> explain_;            // may be missing
  Ref<Ui::Digits> whole_, tenth_;  // the digits of the speed
  Ref<InGame::NoteField> field_;
  bool isReported_ = false;  // the server knows that the player has changed the speed
};
}  // namespace Live
