// Measures how early or late the player taps, by ear or by sight, and hands over the frames that make up for it.
#pragma once

#include "game/app/flow/popups/songs/note_preview_popup.h"
#include "game/live/tap_timing_adjuster.h"

namespace Live {
class TapTimingPopup : public NotePreviewPopup {
  FIELDS_OF(TapTimingPopup, NotePreviewPopup, byEar_, bySight_, note_, hint_, beats_, ruler_, dot_, mean_, meanText_,
            again_)

 public:
  using AdjustType = InGame::TapTimingAdjuster::AdjustType;
  using NotePreviewPopup::Open;
  // One of the two is called, once.
  void Open(AdjustType tapTimingType, std::function<void(int frames)> success, std::function<void()> failure);
  void RemoveActions();  // nobody listens any more
  void StartProcess();   // begins anew, behind a StopProcess
  void StopProcess();
  void OnBackKey() override;  // a tap beside the beat does not end a measurement

 protected:
  InGame::MusicGameManager& Game() override;
  void EndGame() override;
  Task OnOpenPopupComplete() override;

 private:
  Task Measure();
  void OnJudged(const InGame::Judgement& judgement);

  void Choose(AdjustType type);  // begins anew if another one was measured
  void BeginAnew();
  void ShowType();

  Ref<Toggle> byEar_, bySight_;
  Ref<GameObject> note_;  // lies still where the player listens
  Ref<Text> hint_;
  std::vector<Ref<Plate>> beats_;  // each is lit by a tap
  Ref<GameObject> ruler_;          // from early to late
  Ref<GameObject> dot_;            // the model of the marks that taps leave on it
  Ref<GameObject> mean_;
  Ref<Text> meanText_;
  Ref<Button> again_;  // after too few taps

  AdjustType timingType_ = AdjustType::Sound;
  std::function<void(int)> success_;
  std::function<void()> failure_;
  std::vector<Ref<GameObject>> dots_;
  TaskHandle measuring_;
};
}  // namespace Live
