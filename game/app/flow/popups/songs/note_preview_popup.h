// The base of popups that show notes. These have a canvas of their own, in front of the window.
#pragma once

#include "engine/device.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/live/notes/picture/note_field.h"

namespace Live {
class NotePreviewPopup : public LIVE_PopupBase {
  FIELDS_OF(NotePreviewPopup, LIVE_PopupBase, field_)

 public:
  int OptionAddSortingOrder() const override { return 1; }
  void Update() override { Device::KeepScreenOn(); }  // the notes are there to be looked at

 protected:
  virtual InGame::MusicGameManager& Game() = 0;
  virtual void EndGame() = 0;

  void OnOpenBefore() override {
    Base::OnOpenBefore();
    field_->Follow(Game());
  }
  void OnCloseBefore() override {
    Base::OnCloseBefore();
    EndGame();
  }
  void OnUpdateSortingOrder(int order) override { field_->Object()->GetAbove<Canvas>()->order = order + 1; }

  Ref<InGame::NoteField> field_;
};
}  // namespace Live
