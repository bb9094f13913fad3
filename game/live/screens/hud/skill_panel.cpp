#include "game/live/screens/hud/skill_panel.h"

#include "engine/canvas.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/live/screens/hud/skill_icons.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(SkillPanel)

SkillPanel::Panel::Panel(Ref<GameObject> object)
    : object(object),
      rim(object->Get<Plate>()),
      face(object->GetBelow<VX::VX_ImageCustom>(Search::All)),
      name(object->GetBelow<Text>(Search::All)),
      sign(object->Child("Sign")->Get<Image>()) {}

void SkillPanel::Panel::Fill(const UnitSkill& skill) {
  constexpr float around = 160;  // width of the face and the icon beside the name
  cardId = skill.cardId;
  voice = skill.voiceName;
  name->text = skill.name;
  object->size.x = around + name->WantedSize().x;
  sign->sprite = SkillIcons::SignOf(skill);
  const MasterCard* card = MasterCardUtility::FetchMasterCard(cardId);
  rim->color = Look::lines[size_t(std::clamp(card ? card->CharacterId : 1, 1, 5) - 1)];
  ImageUtility::LoadAsset(face, ImageUtility::ImageType::card_sqs, {cardId, 1});
}

void SkillPanel::Awake() { panel_->SetActive(false); }

void SkillPanel::Follow(MusicGameManager& game) {
  game_ = &game;
  game.skillManager.Started.Add(this, &SkillPanel::OnStarted);
}

Task SkillPanel::Preload() {
  waiting_.clear();
  size_t count = 0;
  for (const UnitSkill& skill : game_->Parameter().unit.skills) {
    if (skill.leaderCategory != LeaderSkillCategory::NONE) continue;
    if (count == panels_.size()) panels_.emplace_back(count ? Copy(panel_, Object()) : panel_);
    panels_[count++].Fill(skill);
    if (!skill.voiceName.empty()) SoundSystem::Manager()->Prepare(skill.voiceName);
  }
  for (size_t i = count; i < panels_.size(); ++i) panels_[i].cardId = 0;  // panels left over from a larger unit
  waiting_.reserve(count * 2);
  // Until the song begins, all panels are drawn nearly transparent, so that their first appearance costs no long frame.
  isWarmingUp_ = true;
  Object()->Get<Group>()->alpha = 0.001f;
  for (Panel& panel : panels_) Place(panel, 1);
  co_await NextFrame();
  co_await Until(
      [this] { return std::ranges::none_of(panels_, [](Panel& panel) { return panel.face->IsImageLoading(); }); });
}

void SkillPanel::OnStarted(const UnitSkill& skill) {
  const auto panel = std::ranges::find(panels_, skill.cardId, &Panel::cardId);
  if (panel == panels_.end()) return;
  waiting_.push_back(size_t(panel - panels_.begin()));
  if (waiting_.size() == 1) ToStart();
}

void SkillPanel::ToStart() {
  startTime_ = game_->notes.ElapsedTime();
  const auto sounds = SoundSystem::Manager();
  sounds->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_SKILL, false);
  if (voice_) voice_->Stop(0.1f);  // only one voice at a time
  const Panel& panel = panels_[waiting_.front()];
  voice_ = panel.voice.empty() ? nullptr : sounds->PlayInGameVoice(panel.voice);
  Shown(panel.cardId);
}

void SkillPanel::LateUpdate() {
  if (isWarmingUp_ && game_->notes.ElapsedTime() > 0) {
    isWarmingUp_ = false;
    Object()->Get<Group>()->alpha = 1;
    for (Panel& panel : panels_) panel.object->SetActive(false);
  }
  if (waiting_.empty()) return;
  constexpr float visibleTime = 2, inTime = 0.24f, outTime = 0.16f;
  const float time = float(game_->notes.ElapsedTime() - startTime_);
  Panel& panel = panels_[waiting_.front()];
  Place(panel, EaseAt(Ease::OutCubic, Clamp01(time / inTime)) -
                   EaseAt(Ease::InCubic, Clamp01((time - visibleTime + outTime) / outTime)));
  if (time < visibleTime) return;
  panel.object->SetActive(false);
  waiting_.erase(waiting_.begin());
  if (!waiting_.empty()) ToStart();
}

// `share` 0 is outside the screen, 1 the final place.
void SkillPanel::Place(Panel& panel, float share) {
  constexpr float margin = 24;
  panel.object->SetActive(true);
  panel.object->localPosition.x = (panel.object->size.x + margin) * (1 - share);
}
}  // namespace Live::InGame
