#include "game/live/screens/result/result_friendship.h"

#include <algorithm>
#include <cmath>

#include "engine/button.h"
#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/common.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(ResultPartner)
REGISTER(ResultFriendship)

using Api::PlayerMemberRelation;

std::vector<ResultFriendship::Relation> ResultFriendship::Relations(const ResultData& data, int member) {
  std::vector<Relation> relations;
  const auto& unit = data.live.characterUnitData;
  const auto& idols = data.answer.PlayerCharacterFriendshipList;
  if (!idols || size_t(member) >= unit.size()) return relations;
  const int idol = unit[size_t(member)].characterId;
  const auto now = std::ranges::find(*idols, idol, &Api::PlayerCharacterFriendship::CharacterId);
  if (now == idols->end()) return relations;
  const auto known = data.friendshipsBefore.find(idol);
  for (const auto& other : unit) {
    const auto after =
        std::ranges::find(now->FriendshipList, other.characterId, &PlayerMemberRelation::TargetCharacterId);
    if (after == now->FriendshipList.end()) continue;
    Relation relation{.before = {.TargetCharacterId = other.characterId, .FriendshipLevel = 1}, .after = *after};
    if (known != data.friendshipsBefore.end())
      for (const PlayerMemberRelation& one : known->second)
        if (one.TargetCharacterId == other.characterId && one.FriendshipLevel) relation.before = one;
    relations.push_back(relation);
  }
  return relations;
}

float ResultFriendship::Progress(const PlayerMemberRelation& relation) {
  const auto* const level = MasterFriendshipLevelUtility::FetchMasterFriendshipLevel(relation.FriendshipLevel);
  if (!level || level->RequirePoint < 1 || relation.FriendshipLevel >= MasterCommonUtility::GetMaxFriendshipLevel())
    return 1;
  return Clamp01(float(relation.Point - level->TotalPoint) / float(level->RequirePoint));
}

std::string ResultFriendship::NameOf(int idol) {
  const MasterCharacter* const row = MasterCharacterUtility::FetchMasterCharacter(idol);
  return row ? row->Name() : "";
}

std::vector<int> ResultFriendship::RewardsOf(const Api::ResponseLivePlayFinish& answer) {
  std::vector<int> ids;
  if (!answer.RewardInfoList) return ids;
  for (const Api::PlayerRewardInfo& reward : *answer.RewardInfoList)
    if (reward.ReasonType == int(PresentReasonType::FriendShip) ||
        reward.ReasonType == int(PresentReasonType::FriendShipCoupling))
      ids.push_back(reward.ReasonId1);
  return ids;
}

// ---- a row

// The name of a friendship at this level, like "Good friends".
static std::string StepOf(int idol, int partner, int level) {
  using Data = MasterDataDatabase;
  int step = 0;
  for (const MasterFriendshipClassBase& base : Data::FetchAll<MasterFriendshipClassBase>())
    if (level >= base.FriendshipConditionMin) step = std::max(step, base.StepCount.back() - '0');
  const auto* const names =
      Data::FetchOne<&MasterFriendshipClass::CharacterId, &MasterFriendshipClass::TargetCharacterId>(idol, partner);
  if (!names || step < 1 || step > 6) return "";
  const int ids[] = {names->Step1, names->Step2, names->Step3, names->Step4, names->Step5, names->Step6};
  const auto* const name = Data::FetchOne<&MasterFriendshipClassData::FriendshipClassDataId>(ids[step - 1]);
  return name ? name->Name() : "";
}

void ResultPartner::Open(int idol, int partner, int gained) {
  idol_ = idol;
  partner_ = partner;
  figure_->sprite = BuiltIn<Sprite>(Format("pictures/small/sd_l_{0:00000000}_02", partner));
  name_->text = ResultFriendship::NameOf(partner);
  gauge_->color = Look::lines[Clamp(partner, 1, 5) - 1];
  gained_->text = Format("+{0}", gained);
  levelUp_->SetActive(false);
}

void ResultPartner::ShowLevel(int level, float share, bool isHighest) {
  if (level_->value != level) step_->text = StepOf(idol_, partner_, level);
  level_->value = level;
  gauge_->Object()->size.x = track_->size.x * share;
  gauge_->Object()->SetActive(share > 0);
  if (isHighest && !most_->IsActive()) {
    most_->localScale = vec3(0.4f);
    Animate(most_, most_->localScale, vec3(1), 0.4f, Ease::OutBack);
  }
  most_->SetActive(isHighest);
  points_->SetActive(!isHighest);
}

void ResultPartner::ShowRise() {
  levelUp_->SetActive(true);
  level_->Object()->localScale = vec3(1.5f);
  Animate(level_->Object(), level_->Object()->localScale, vec3(1), 0.3f, Ease::OutBack);
}

// ---- the page

void ResultFriendship::Awake() {
  for (size_t i = 0; i < portraits_.size(); ++i)
    portraits_[i]->Clicked.Add(this, [this, i] { SetUIFriendship(int(i)); });
}

void ResultFriendship::Setup(const ResultData& data) {
  data_ = data;
  for (size_t i = 0; i < portraits_.size(); ++i) {
    const bool isThere = i < data.live.characterUnitData.size();
    portraits_[i]->Object()->Parent()->SetActive(isThere);
    if (!isThere) continue;
    const int idol = data.live.characterUnitData[i].characterId;
    for (const Ref<Image>& face : portraits_[i]->Object()->GetAllBelow<Image>(Search::All))
      face->sprite = BuiltIn<Sprite>(Format("pictures/portraits/round_{0}_1", idol));
    portraits_[i]->Object()->Parent()->GetBelow<Text>(Search::All)->text = NameOf(idol);
  }
}

void ResultFriendship::SetUIFriendshipBefore(int member) { Open(member, true); }
void ResultFriendship::SetUIFriendship(int member) { Open(member, false); }

void ResultFriendship::Open(int member, bool isBefore) {
  const std::vector<Relation> relations = Relations(data_, member);
  const int highest = MasterCommonUtility::GetMaxFriendshipLevel();
  for (size_t i = 0; i < portraits_.size(); ++i) {
    portraits_[i]->SetOn(int(i) == member);
    portraits_[i]->isTouchable = !isBefore;
  }
  for (size_t i = 0; i < partners_.size(); ++i) {
    partners_[i]->Object()->SetActive(i < relations.size());
    if (i >= relations.size()) continue;
    const auto& [before, after] = relations[i];
    partners_[i]->Open(data_.live.characterUnitData[size_t(member)].characterId, after.TargetCharacterId,
                       after.Point - before.Point);
    const PlayerMemberRelation& shown = isBefore ? before : after;
    partners_[i]->ShowLevel(shown.FriendshipLevel, Progress(shown), shown.FriendshipLevel >= highest);
    if (!isBefore && after.FriendshipLevel > before.FriendshipLevel) partners_[i]->ShowRise();
  }
  if (std::exchange(shown_, member) != member) DrawWays(relations);
  stage_->Film(member, ResultStage::Near);
}

// The closer the two are, the thicker is the line between them.
void ResultFriendship::DrawWays(const std::vector<Relation>& relations) {
  const float highest = float(std::max(1, MasterCommonUtility::GetMaxFriendshipLevel()));
  for (size_t i = 0; i < ways_.size(); ++i) {
    ways_[i]->SetActive(i < relations.size());
    if (i >= relations.size()) continue;
    const auto lines = ways_[i]->GetAllBelow<Stroke>(Search::All);
    const float width = 6 + 18 * float(relations[i].after.FriendshipLevel) / highest;
    lines[0]->width = width + 8;
    lines[1]->width = width;
    lines[1]->color = Look::lines[Clamp(relations[i].after.TargetCharacterId, 1, 5) - 1];
    for (const Ref<Stroke>& line : lines) {
      line->end = 0;
      Animate(line, line->end, 1, 0.4f, Ease::OutCubic).After(0.05f * float(i));
    }
  }
}

// A level and the share of the next one are one number, which grows.
Task ResultFriendship::CountUp(int member) {
  const std::vector<Relation> relations = Relations(data_, member);
  const int highest = MasterCommonUtility::GetMaxFriendshipLevel();
  const auto numberOf = [=](const PlayerMemberRelation& relation) {
    return float(relation.FriendshipLevel) + (relation.FriendshipLevel >= highest ? 0 : Progress(relation));
  };
  const double start = Now.time;
  for (bool isOver = relations.empty(); !isOver; co_await NextFrame()) {
    isOver = true;
    for (size_t i = 0; i < relations.size() && i < partners_.size(); ++i) {
      const float from = numberOf(relations[i].before), to = numberOf(relations[i].after);
      const float now = std::min(to, from + 2 * float(Now.time - start));
      const int level = std::min(int(now), highest);
      partners_[i]->ShowLevel(level, level >= highest ? 1 : now - float(level), level >= highest);
      isOver = isOver && now >= to;
    }
  }
}
}  // namespace Live::InGame
