#include "game/app/startup/tutorial_utility.h"

#include "engine/maths.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/data/session/word_list.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
namespace TutorialUtility {
static constexpr const char* FlagKey = "Tutorial";
enum Flag { Complete = 1, DownloadComplete, EndNotificationShown };

static void Save(Flag flag) { LocalDataManager::Instance()->FlagSaveManager().FlagOn(FlagKey, {int(flag)}); }
static bool Is(Flag flag) { return LocalDataManager::Instance()->FlagSaveManager().IsFlag(FlagKey, {int(flag)}); }

int Step() { return HXBase::Utility::StringUtility::ParseInt(Player().tutorialStep).value_or(0); }
void SaveTutorialComplete() { Save(Complete); }
void SaveTutorialDownloadComplete() { Save(DownloadComplete); }
void SaveTutorialEndNotificationPopupComplete() { Save(EndNotificationShown); }
bool IsTutorialComplete() { return Is(Complete); }
bool IsTutorialEndNotificationPopupComplete() { return Is(EndNotificationShown); }

// The first cell of each line.
static std::vector<std::string>& names = *new std::vector<std::string>;
void LoadRandomNameCsv() {
  names.clear();
  for (const std::vector<std::string>& line : LoadSpecCsvFile())
    if (!line[0].empty()) names.push_back(line[0]);
}
std::string GetRandomName() {
  if (names.empty()) LoadRandomNameCsv();
  return names.empty() ? "" : names[size_t(RandomInt(0, int(names.size())))];
}
}  // namespace TutorialUtility
}  // namespace Live
