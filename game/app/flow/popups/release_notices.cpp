#include "game/app/flow/popups/release_notices.h"

#include <algorithm>

#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/stories.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/settings/local_data_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(ReleasePopupCell)
REGISTER(ReleasePopupScroll)
REGISTER(CommonReleasePopup)
REGISTER(CheckNewMemberPopupProcess)
REGISTER(CheckNewStoryPopupProcess)
REGISTER(CheckReleaseCostumePopupProcess)

void ReleasePopupCell::SetUp(const ReleasePopupData& data) {
  label_->text = data.Text;
  const bool hasPicture = data.ImageType != ImageUtility::ImageType::NONE;
  thumbnail_->Object()->SetActive(hasPicture);
  if (hasPicture) ImageUtility::LoadAsset(thumbnail_, data.ImageType, data.ImageKeys);
}
void CommonReleasePopup::Open(std::vector<ReleasePopupData> datas, OptionMode option) {
  const bool isSingle = option == OptionMode::Auto && datas.size() == 1;
  single_->Object()->SetActive(isSingle);
  multi_->Object()->SetActive(!isSingle && !datas.empty());
  if (isSingle) single_->SetUp(datas.front());
  else if (!datas.empty()) multi_->Activate(std::move(datas));
  Open();
}

// Ids without a row in the tables are left out.
Task ReleasePopupProcess::Execute(PopupProcessFinishDelegate callback) {
  const std::vector<ReleasePopupData> news = TakeNews();
  if (!news.empty()) {
    Answer<> closed;
    const std::function<void()> close = closed;
    const Ref<Thing> asking = &closed;
    VX::VX_UI_PopupManager::CreateOncePopup<CommonReleasePopup>(
        popup, asking, [=, option = Option()](const Ref<CommonReleasePopup>& made) {
          if (!made) return close();
          made->ClosedEvent.Add(asking, close);
          made->Open(news, option);
        });
    co_await closed;
  }
  callback(SequenceChangeState::Success);
}

std::vector<ReleasePopupData> CheckNewMemberPopupProcess::TakeNews() {
  std::vector<ReleasePopupData> news;
  for (const int id : std::exchange(PlayerDataUtility::Player().NewCharacterIdHash, {}))
    if (const auto* const member = MasterCharacterUtility::FetchMasterCharacter(id))
      news.push_back({member->Name(), ImageUtility::ImageType::chr_sqm, {id, 1}});
  return news;
}
std::vector<ReleasePopupData> CheckNewStoryPopupProcess::TakeNews() {
  using enum ImageUtility::ImageType;
  PlayerData& player = PlayerDataUtility::Player();
  std::vector<ReleasePopupData> news;
  const auto take = [&]<class Story>(std::set<int>& ids, int Story::*key, ImageUtility::ImageType picture) {
    for (const int id : std::exchange(ids, {}))
      for (const Story& story : MasterDataDatabase::FetchAll<Story>()) {
        if (story.*key != id) continue;
        news.push_back({story.Title(), picture, {id}});
        break;  // events share the ids of their stories
      }
  };
  take(player.NewMainStoryIdHash, &MasterMainStory::MainStoryId, ms_st);
  take(player.NewCharacterStoryIdHash, &MasterCharacterStory::CharacterStoryId, cs_st);
  take(player.NewEventStoryIdHash, &MasterEventStory::EventStoryId, es_st);
  return news;
}
namespace {
constexpr const char* kToldCostumes = "released_costume";
// The costumes of members that the player has not heard of.
std::vector<std::pair<const MasterCharacter*, const MasterCostume*>> NewCostumes() {
  auto& told = LocalDataManager::Instance()->FlagSaveManager();
  std::vector<std::pair<const MasterCharacter*, const MasterCostume*>> costumes;
  for (const auto& character : PlayerDataUtility::GetCharacterDataList())
    for (const MasterCostume* const costume : character.CostumeList())
      if (const MasterCharacter* const member = character.Master();
          member && costume && !told.IsFlag(kToldCostumes, {member->CharacterId, costume->CostumeId}))
        costumes.emplace_back(member, costume);
  return costumes;
}
}  // namespace
// The first costumes of a member come with the notice of the member.
bool CheckReleaseCostumePopupProcess::HasNews() {
  return std::ranges::any_of(NewCostumes(), [](const auto& one) {
    return LocalDataManager::Instance()->FlagSaveManager().IsFlag(kToldCostumes, {one.first->CharacterId});
  });
}
std::vector<ReleasePopupData> CheckReleaseCostumePopupProcess::TakeNews() {
  const auto costumes = NewCostumes();
  std::vector<ReleasePopupData> news;
  for (const auto& [member, costume] : costumes) {
    const std::string who = member->Name(), name = costume->CostumeName();
    news.push_back({name.starts_with(who) ? name : who + " " + name});
  }
  const auto local = LocalDataManager::Instance();
  if (!costumes.empty())
    local->SaveWith([&] {
      for (const auto& [member, costume] : costumes)
        local->FlagSaveManager().FlagOn(kToldCostumes, {member->CharacterId, costume->CostumeId});
    });
  return news;
}
}  // namespace Live
