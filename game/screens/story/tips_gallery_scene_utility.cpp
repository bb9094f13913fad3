/*
 * Keeps track of which words of the gallery have been read, opened and completed. Load comes
 * first: it takes the counts and the read list from the server, turns the list into flags of the
 * local save, and sorts one title per word into the tabs. A word is a TipsType, and an explanation
 * is that type together with a CharacterId. The other methods work out their answers from these
 * flags and the master table at each call.
 */
#include "game/screens/story/tips_gallery_scene_utility.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/api/records/tips.h"
#include "game/data/master/master_data_database.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"

namespace Live {
using Utility = TipsGallerySceneUtility;

// The saved flags.
static constexpr const char *kUnlocked = "TipsBrowseTypeAndCharacterId", *kUnlockedWord = "TipsBrowseType",
                            *kOpened = "TipsBrowseTypeIsOpen";
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }

Task Utility::Load() {
  const Ref<ApiCallManager> api = ApiCallManager::Instance();
  co_await api->TipsStatus([this](const Api::ResponseTipsStatus& answer) {
    PlayerCompleteTipsCount = answer.PlayerCompleteTipsCount;
    PlayerTipsCount = answer.PlayerTipsCount;
  });
  co_await api->TipsList([](const Api::ResponseTipsList& answer) {
    // A missing list counts as empty. Flags are only added here, so one that was set before stays.
    const std::vector<int> read = answer.PlayerTipsIdList.value_or(std::vector<int>());
    LocalDataManager::Instance()->SaveWith([&] {
      for (const MasterTips& tip : MasterDataDatabase::FetchAll<MasterTips>()) {
        if (std::ranges::find(read, tip.TipsId) == read.end()) continue;
        Flags().FlagOn(kUnlockedWord, {tip.TipsType});
        Flags().FlagOn(kUnlocked, {tip.TipsType, tip.CharacterId});
      }
    });
  });
  CreateTitles();
}
void Utility::CreateTitles() {
  titles = {};
  for (const MasterTips& tip : MasterDataDatabase::FetchAll<MasterTips>()) {
    // Compares with the last title only, so the rows of a word must stand together: types 1, 1, 2
    // give two titles, but 1, 2, 1 would give three.
    if (!titles[0].empty() && titles[0].back()->TipsType == tip.TipsType) continue;
    // A single read explanation is enough to make the word acquired.
    const TabType tab = Flags().IsFlag(kUnlockedWord, {tip.TipsType}) ? TabType::Acquired : TabType::Unacquired;
    titles[0].push_back(&tip);
    titles[size_t(tab)].push_back(&tip);
  }
}
Utility::Tips Utility::Titles() const {
  using enum TabType;
  return titles[size_t(Chosen<WordsTab>({All, Acquired, Unacquired}))];
}
int Utility::CountNew(TabType tab) const {
  return int(std::ranges::count_if(titles[size_t(tab)], IsNew, &MasterTips::TipsType));
}

Utility::Tips Utility::ExplanationsOf(int type) { return MasterDataDatabase::FetchAll<&MasterTips::TipsType>(type); }
bool Utility::IsRead(const MasterTips& tip) { return Flags().IsFlag(kUnlocked, {tip.TipsType, tip.CharacterId}); }
int Utility::CountRead(int type) {
  return int(std::ranges::count_if(ExplanationsOf(type), [](const MasterTips* tip) { return IsRead(*tip); }));
}
bool Utility::IsComplete(int type) {
  const Tips tips = ExplanationsOf(type);
  // The needed number comes from the word's first row. A type without rows is not complete.
  return !tips.empty() && CountRead(type) >= tips.front()->TipsWordCount;
}
// New means not opened yet, so unread words count, too. Open must use the same pair as its key.
bool Utility::IsNew(int type) { return !Flags().IsFlag(kOpened, {type, 1}); }
void Utility::Open(int type) {
  if (IsNew(type)) Flags().FlagOn(kOpened, {type, 1});
}
std::string Utility::TextOf(const MasterTips& tip) {
  return IsRead(tip) ? tip.TipsText() : Live::TextOf("WRD80001266");
}
}  // namespace Live
