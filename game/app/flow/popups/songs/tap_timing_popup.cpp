#include "game/app/flow/popups/songs/tap_timing_popup.h"

#include <algorithm>
#include <cmath>

#include "game/data/texts/message_manager.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(TapTimingPopup)
using InGame::TapTimingAdjuster, InGame::TimingResultType;

void TapTimingPopup::Open(AdjustType tapTimingType, std::function<void(int)> success, std::function<void()> failure) {
  timingType_ = tapTimingType;
  success_ = std::move(success);
  failure_ = std::move(failure);
  ShowType();
  for (const auto& [toggle, type] : {std::pair(byEar_, AdjustType::Sound), {bySight_, AdjustType::Display}})
    toggle->Changed.Add(this, [=, this, type = type](bool isOn) {
      if (isOn) Choose(type);
    });
  again_->Clicked.Add(this, &TapTimingPopup::BeginAnew);
  Open();
}
void TapTimingPopup::ShowType() {
  const bool isByEar = timingType_ == AdjustType::Sound;
  (isByEar ? byEar_ : bySight_)->SetOn(true);
  hint_->text = TextOf(isByEar ? "WRD70030035" : "TapTiming.DisplayHint");
  note_->SetActive(isByEar);
  field_->hasRings = !isByEar;
}
void TapTimingPopup::Choose(AdjustType type) {
  if (std::exchange(timingType_, type) != type) BeginAnew();
}
void TapTimingPopup::BeginAnew() {
  ShowType();
  again_->Object()->SetActive(false);
  measuring_.Stop();
  TapTimingAdjuster::RemoveInstance();
  field_->Follow(Game());
  StartProcess();
}
void TapTimingPopup::RemoveActions() {
  success_ = nullptr;
  failure_ = nullptr;
}

void TapTimingPopup::OnBackKey() {
  if (measuring_.IsOver()) Base::OnBackKey();
}

InGame::MusicGameManager& TapTimingPopup::Game() { return TapTimingAdjuster::Instance()->game; }
Task TapTimingPopup::OnOpenPopupComplete() {
  co_await Base::OnOpenPopupComplete();
  StartProcess();
}
void TapTimingPopup::StartProcess() {
  if (!measuring_) measuring_ = StartTask(Measure());
}
void TapTimingPopup::StopProcess() {
  measuring_.Stop();
  TapTimingAdjuster::RemoveInstance();
  const auto failure = std::exchange(failure_, nullptr);
  success_ = nullptr;
  if (failure) failure();
}

void TapTimingPopup::EndGame() {
  StopProcess();
  SoundSystem::Manager()->ReplayLastBgm();
}

Task TapTimingPopup::Measure() {
  for (const Ref<GameObject>& dot : std::exchange(dots_, {})) dot->Destroy();
  for (const Ref<Plate>& beat : beats_) beat->color = Look::staff;
  mean_->SetActive(false);
  const Ref<TapTimingAdjuster> adjuster = TapTimingAdjuster::Instance();
  adjuster->StartAdjuster(timingType_);
  adjuster->game.Judged.Add(this, &TapTimingPopup::OnJudged);
  // A song that cannot be played does not start.
  const double patience = Now.time + 10;
  co_await Until([=] { return adjuster->game.IsMusicGamePlaying() || Now.time > patience; });
  if (adjuster->game.IsMusicGamePlaying()) {
    co_await Until([=] { return adjuster->IsOver(); });
    if (!adjuster->HasResult()) {
      hint_->text = TextOf("TapTiming.TooFew");
      again_->Object()->SetActive(true);
      co_return;
    }
    failure_ = nullptr;
    if (const auto success = std::exchange(success_, nullptr)) success(adjuster->GetDiffAverageFrame());
  }
  Close();
}

void TapTimingPopup::OnJudged(const InGame::Judgement& judgement) {
  if (judgement.result <= TimingResultType::Miss) return;
  constexpr float widest = 0.15f;  // seconds from the middle to an end of the ruler
  const size_t count = dots_.size();
  if (count < beats_.size()) beats_[count]->color = Look::lemon;
  const Ref<GameObject> dot = dots_.emplace_back(Copy(dot_, dot_->Parent()));
  const float late = std::clamp(float(judgement.late) / widest, -1.0f, 1.0f);
  dot->localPosition.x = late * ruler_->size.x / 2;
  dot->localPosition.y -= 17 * float(count % 5);
  dot->Get<Plate>()->color = Look::lines[count % 5];
  dot->SetActive(true);

  const double mean = TapTimingAdjuster::Instance()->GetDiffAverage();
  mean_->SetActive(true);
  mean_->MoveToLast();
  mean_->localPosition.x = std::clamp(float(mean) / widest, -1.0f, 1.0f) * ruler_->size.x / 2;
  const double frames = std::nearbyint(mean * InGame::NoteConst::frameRate * 10) / 10;
  meanText_->text = Format("{0}{1:F1}", frames < 0 ? "−" : frames > 0 ? "+" : "±", std::abs(frames));
}
}  // namespace Live
