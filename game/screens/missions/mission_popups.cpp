#include "game/screens/missions/mission_popups.h"

#include "game/app/flow/game_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/event_way.h"
#include "game/screens/switch_objects.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(MissionDetailPopup)
REGISTER(MissionClearCell)
REGISTER(MissionClearScroll)
REGISTER(MissionClearPopup)
REGISTER(MissionClearNotice)

static void ShowReward(const MasterMission& mission, const Ref<VX::VX_ImageCustom>& picture, const Ref<Text>& text) {
  ImageUtility::LoadAsset(picture, ImageUtility::ImageType::item_m, {mission.RewardType, mission.RewardId});
  text->text = ItemUtility::ToMatchedItemText({ItemType(mission.RewardType), mission.RewardId, mission.RewardCount});
}

void MissionDetailPopup::Open(MissionCategory category, int missionId) {
  if (const MissionData* const mission = MissionUtility::FindMissionDataById(category, missionId)) Open(*mission);
}
void MissionDetailPopup::Open(const MissionData& mission) {
  const Api::PlayerMission& player = mission.PlayerMission;
  const MasterMission& master = mission.MasterMission();
  missionTitle_->SetUp(master, player.RandomValue);
  text_->text = MissionUtility::GetMissionText(master, player.RandomValue);
  progress_->size.x = progress_->Parent()->size.x * MissionUtility::ShareOf(player);
  achieved_->text = Format("{0:N0}/{1:N0}", player.ProgressValue, player.MaxProgressValue);
  ShowReward(master, rewardImage_, rewardText_);
  const std::string scene = MissionUtility::FindScene(master);
  Object()->GetBelow("Yes")->Get<Button>()->isUsable = !scene.empty();
  Answered.Add(this, [scene](bool isGoing) {
    if (!isGoing) return;
    if (scene == "EventMarathonTopScene")
      EventUtility::ChangeSceneToEventTop(EventUtility::FindCurrentEventData().EventId);
    else GameManager::Instance()->ChangeScene(scene);
  });
  Open();
}

void MissionClearScroll::SetTheContents(MissionClearCell& cell, int, float, const MissionClearRow& row) {
  SwitchArrayObject{cell.kinds}.Switch(int(row.kind));
  if (row.kind == MissionClearRow::Kind::Reward) ShowReward(row.data.Master(), cell.item, cell.itemText);
  for (size_t i = 0; i < cell.items.size(); ++i) {
    cell.items[i]->Object()->SetActive(i < row.rewards.size());
    if (i >= row.rewards.size()) continue;
    const MasterMission& mission = row.rewards[i].Master();
    const Ref<Text> count = cell.items[i]->Object()->GetBelow<Text>();
    ShowReward(mission, cell.items[i], count);
    count->text = Format("×{0:N0}", mission.RewardCount);
  }
  if (row.kind != MissionClearRow::Kind::Mission) return;
  cell.title->SetUp(row.data.Master(), row.data.ClearInfo.RandomValue);
  const Color color = Look::lines[size_t(row.number) % std::size(Look::lines)];
  cell.line->color = cell.check->color = color;
  // The line runs from the end of the title to the check.
  const float begin = cell.title->Length() + 18, end = cell.kinds[1]->size.x - 24;
  cell.line->Object()->size.x = 0;
  cell.line->Object()->localPosition.x = begin - cell.kinds[1]->size.x / 2;
  Animate(cell.line->Object(), cell.line->Object()->size.x, std::max(0.0f, end - begin), 0.28f, Ease::OutCubic)
      .After(0.06f * float(row.number));
}

float MissionClearScroll::HeightOf(const std::vector<MissionClearRow>& rows) {
  float height = 2 * margin;
  for (const MissionClearRow& row : rows) height += GetPrototypeCellSize(*CellBase(), 0, row);
  return height;
}

void MissionClearPopup::Open(const std::vector<Api::ClearPopupInfo>& cleared) {
  using enum MissionClearRow::Kind;
  const std::vector<MissionClearData> missions = MissionDataUtility::CreateClearDataList(cleared);
  std::vector<MissionClearRow> rows{{MissionHead}};
  for (size_t i = 0; i < missions.size(); ++i) rows.push_back({Mission, missions[i], int(i)});
  rows.push_back({RewardHead});
  constexpr size_t few = 3, inARow = 5;
  for (size_t i = 0; i < missions.size(); ++i) {
    if (missions.size() <= few) rows.push_back({Reward, missions[i]});
    else if (i % inARow == 0) rows.push_back({Rewards, {}, 0, {missions[i]}});
    else rows.back().rewards.push_back(missions[i]);
  }
  // A few missions make a small window, and many scroll in the largest one.
  const float most = Contents()->size.y, around = most - rows_->Object()->Area().size.y;
  Contents()->size.y = std::min(most, around + rows_->HeightOf(rows));
  rows_->Activate(std::move(rows));
  SoundUtility::PlaySe(SEConst::MissionClear);
  Open();
}

Task MissionUtility::ConfirmMissionClearInfo() {
  std::vector<Api::ClearPopupInfo>& waiting = Player().MissionClearPopupInfoList;
  if (waiting.empty()) co_return;
  const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<MissionClearPopup>("dialogs/missions-cleared");
  if (!popup) co_return;  // they are shown at the next occasion
  popup->Open(std::exchange(waiting, {}));
  co_await Until([popup] { return !popup; });
}
Task MissionClearNotice::Execute(PopupProcessFinishDelegate callback) {
  co_await MissionUtility::ConfirmMissionClearInfo();
  callback(SequenceChangeState::Success);
}
}  // namespace Live
