#include "game/screens/gacha/staging/gacha_staging.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/tween.h"
#include "game/app/flow/game_manager.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(GachaAnimationController, &GachaAnimationController::SkipCardHolderAnimation)

static std::vector<Api::GachaLotResult> Results() {
  const auto& drawn = GachaDataHolder::Instance()->latestGachaResultData;
  return drawn ? drawn->LotResultList : std::vector<Api::GachaLotResult>();
}

// What nobody should miss in a hurry.
static bool IsSurprise(const GachaAnimationCardData& card) { return card.isNew && card.IsRare(); }

void GachaAnimationController::Awake() {
  skip_->Clicked.Add(this, &GachaAnimationController::Skip);
  skip_->Object()->SetActive(false);
  GameManager::Instance()->AddBackKeyAction(this, [this] {
    if (skip_->Object()->IsActive()) return Skip();
    letter_->Skip();
    show_->GoOn();
  });
}
// The cards that the player knows turn by themselves.
void GachaAnimationController::Update() { Device::KeepScreenOn(); }

Task GachaAnimationController::OnActiveBegin() {
  data_ = GachaAnimationCardDataUtil::CreateListByLotData(Results());
  counter_->SetActive(false);
  co_await GachaResourceUtility::DownloadResources(Results());
}
void GachaAnimationController::OnActivated() { stage_ = StartTask(Stage()); }

Task GachaAnimationController::Stage() {
  if (!data_.empty()) {
    co_await letter_->Open();
    Spread();
    co_await Seconds(0.5f + 0.12f * float(data_.size()));
    counter_->SetActive(data_.size() > 1);
    skip_->Object()->SetActive(true);
  }
  co_await ShowCards(0);
}
Task GachaAnimationController::ShowCards(size_t from) {
  for (size_t i = from; i < data_.size(); ++i) {
    shown_ = i + 1;
    Count(shown_);
    skip_->Object()->SetActive(!IsSurprise(data_[i]));
    show_->Prepare(data_[i], i + 1 == data_.size());
    co_await cards_[i]->Turn();
    Animate(spread_, spread_->alpha, 0, 0.16f);
    co_await show_->Present(data_[i]);
    if (i + 1 == data_.size()) break;  // the last one stays until the lines of the scene change cover it
    Animate(spread_, spread_->alpha, 1, 0.16f);
    co_await show_->Leave();
  }
  ExitScene();
}

void GachaAnimationController::Skip() {
  const auto next = std::find_if(data_.begin() + ptrdiff_t(shown_), data_.end(), IsSurprise);
  if (next == data_.end()) return ExitScene();
  SoundSystem::Manager()->StopAllVoice();
  stage_.Stop();
  stage_ = StartTask(GoOnWith(size_t(next - data_.begin())));
}
Task GachaAnimationController::GoOnWith(size_t card) {
  skip_->Object()->SetActive(false);
  for (size_t i = 0; i < card; ++i) cards_[i]->Object()->SetActive(false);
  Animate(spread_, spread_->alpha, 1, 0.16f);
  co_await show_->Leave();
  co_await ShowCards(card);
}

// They fall on five lines like a tune.
void GachaAnimationController::Spread() {
  constexpr float heights[] = {62, -62, 124, 0, -124, 62, -62, 0, 124, 0}, step = 120.5f;
  constexpr float angles[] = {4, -3, 2, -4, 3, -2, 4, -3, 2, -4};
  for (size_t i = 0; i < data_.size(); ++i) {
    const Ref<GachaAnimationCard> card = Copy(card_, spread_->Object());
    card->Object()->SetActive(true);
    card->InitData(data_[i]);
    card->Object()->SetLocalAngles({0, 0, angles[i % std::size(angles)]});
    const float x = (float(i) - float(data_.size() - 1) / 2) * step;
    card->LieDown({x, data_.size() == 1 ? 0 : heights[i % std::size(heights)]}, 0.12f * float(i));
    cards_.push_back(card);
  }
}
void GachaAnimationController::Count(size_t shown) {
  for (size_t i = 0; i < dashes_.size(); ++i) {
    dashes_[i]->Object()->SetActive(i < data_.size());
    dashes_[i]->color.a = i < shown ? 1 : 0.35f;
  }
  count_->text = Format("{0}/{1}", shown, data_.size());
}

void GachaAnimationController::ExitScene() {
  stage_.Stop();
  SoundSystem::Manager()->StopAllSe();
  SoundSystem::Manager()->StopAllVoice();
  GameManager::Instance()->ChangeScene("GachaResultScene");
}
}  // namespace Live
