/*
 * Shows a row of badges for words that have explanations, and opens a popup when one is pressed.
 * ActiveTips copies a hidden original and puts the copy at the end of the row, DeactiveTips counts
 * down the lines each badge has left, and both finish with Arrange, which moves the badges to
 * their places. The texts come from the rows of MasterTips with the badge's type; a type without
 * rows gets neither badge nor popup.
 */
#include "game/story/player/words.h"

#include <algorithm>

#include "engine/maths.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/tables/tips.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(AdventureTipsInfo)
REGISTER(AdventureTipsController)
REGISTER(TipsPopup)

static auto ExplanationsOf(int type) { return MasterDataDatabase::FetchAll<&MasterTips::TipsType>(type); }

// ---- a badge

void AdventureTipsInfo::Awake() {
  button_->Clicked.Add(this, [this] { TipsPopup::Show(type_); });
}
void AdventureTipsInfo::SetTipsInfo(int tipsType) {
  type_ = tipsType;
  const auto explanations = ExplanationsOf(tipsType);
  Object()->SetActive(!explanations.empty());
  if (explanations.empty()) return;
  word_->text = explanations.front()->TipsWord();
  constexpr float before = 60, gap = 6, behind = 22;
  const float word = word_->WantedSize().x;
  question_->Object()->localPosition.x = word_->Object()->localPosition.x + word + gap;
  // A word 100 wide and a question mark 20 wide give 60 + 100 + 6 + 20 + 22 = 208. Arrange spaces
  // the row by this size.
  Object()->size.x = before + word + gap + question_->WantedSize().x + behind;
}

// ---- all badges

void AdventureTipsController::Awake() {
  InstantBehaviour::Awake();
  original_->Object()->SetActive(false);
}
void AdventureTipsController::Update() {  // they go and come with the picture between two scenes of a story
  constexpr float dim = 0.7f;
  // The badges stay opaque up to a cover of 0.7, then fade: a cover of 0.85 gives 0.5, and a full
  // cover gives 0.
  if (const auto fade = AdventureFadeView::Instance()) group_->alpha = Clamp01((1 - fade->Cover()) / (1 - dim));
}
void AdventureTipsController::ActiveTips(int tipsType) {
  // A type stays in known_ after its badge has gone, so it does not come back. Types without rows
  // are never entered.
  if (ExplanationsOf(tipsType).empty() || !known_.insert(tipsType).second) return;
  const Ref<AdventureTipsInfo> badge = Copy(original_, Object());
  badge->SetTipsInfo(tipsType);
  badge->Object()->localPosition.x -= 600;
  badge->Object()->MoveToFirst();  // it comes out from behind the others
  badges_.push_back(badge);
  constexpr size_t most = 3;
  // The fourth badge pushes out the oldest, which is always at index 0.
  if (badges_.size() > most) Dismiss(0);
  Arrange();
}
void AdventureTipsController::DeactiveTips() {
  // Backwards, because Dismiss erases from the list and would shift the badges still to be
  // visited.
  for (size_t i = badges_.size(); i--;)
    if (--badges_[i]->linesLeft <= 0) Dismiss(i);
  Arrange();
}
void AdventureTipsController::Dismiss(size_t badge) {
  // The object is kept here since the badge leaves the list at once, while it still needs half a
  // second to slide out. Arrange no longer sees it and closes the gap meanwhile.
  const Ref<GameObject> gone = badges_[badge]->Object();
  badges_.erase(badges_.begin() + int(badge));
  const vec3 outside = gone->localPosition - vec3(600, 0, 0);
  Animate(gone, gone->localPosition, outside, 0.5f, Ease::Linear).Then([gone] {
    if (gone) gone->Destroy();
  });
}
void AdventureTipsController::Arrange() {
  // The hidden original marks the start of the row. After a badge 208 wide the next one stands 218
  // further right.
  vec3 place = original_->Object()->localPosition;
  for (const Ref<AdventureTipsInfo>& badge : badges_) {
    const Ref<GameObject> object = badge->Object();
    Animate(object, object->localPosition, place, 0.5f, Ease::Linear);
    place.x += object->size.x + 10;
  }
}

// ---- the explanation

void TipsPopup::Show(int tipsType) {
  const auto explanations = ExplanationsOf(tipsType);
  if (explanations.empty()) return;
  const MasterTips& tip = *explanations[size_t(RandomInt(0, int(explanations.size())))];
  const Ref<TipsPopup> popup = VX::VX_UI_PopupManager::CreateOncePopup<TipsPopup>("stories/word");
  popup->word_->text = tip.TipsWord();
  popup->explanation_->text = tip.TipsText();
  const auto* const idol = tip.CharacterId ? MasterCharacterUtility::FetchMasterCharacter(tip.CharacterId) : nullptr;
  popup->people_.front()->Parent()->MoveToFirst();  // she looks from behind the sheets
  // Characters count from 1 and the list from 0; an id of 0 hides everyone.
  for (size_t i = 0; i < popup->people_.size(); ++i) popup->people_[i]->SetActive(int(i) + 1 == tip.CharacterId);
  popup->speaker_->Object()->SetActive(idol);
  if (idol) {
    popup->name_->text = idol->Name();
    popup->name_->color = Look::NameOn(tip.CharacterId);
    // The id is clamped to stay inside the table: 7 would take the fifth colour.
    popup->speaker_->color = Look::lines[std::clamp(tip.CharacterId, 1, 5) - 1];
  }
  popup->Open();
  const auto manager = AdventureManager::Instance();
  // A tip is noted once, and only if an idol explained it while there is an AdventureManager.
  if (idol && manager && std::ranges::find(manager->readTipsIdList, tip.TipsId) == manager->readTipsIdList.end())
    manager->readTipsIdList.push_back(tip.TipsId);
}
}  // namespace Live
