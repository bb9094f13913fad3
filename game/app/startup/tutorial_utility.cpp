#include "game/app/startup/tutorial_utility.h"

#include <sstream>

#include "engine/assets.h"
#include "engine/maths.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
namespace TutorialUtility {
static constexpr const char* FlagKey = "Tutorial";
enum Flag { Complete = 1, DownloadComplete, EndNotificationShown };

static void Save(Flag flag) { LocalDataManager::Instance()->FlagSaveManager().FlagOn(FlagKey, {int(flag)}); }
static bool Is(Flag flag) { return LocalDataManager::Instance()->FlagSaveManager().IsFlag(FlagKey, {int(flag)}); }

int Step() {
  return HXBase::Utility::StringUtility::ParseInt(DataManager::Instance()->PlayerData.tutorialStep).value_or(0);
}
void SaveTutorialComplete() { Save(Complete); }
void SaveTutorialDownloadComplete() { Save(DownloadComplete); }
void SaveTutorialEndNotificationPopupComplete() { Save(EndNotificationShown); }
bool IsTutorialComplete() { return Is(Complete); }
bool IsTutorialEndNotificationPopupComplete() { return Is(EndNotificationShown); }

// The first cell of each line.
static std::vector<std::string>& names = *new std::vector<std::string>;
void LoadRandomNameCsv() {
  names.clear();
  const Ref<TextFile> file = BuiltIn<TextFile>("builtin/RandomName");
  std::istringstream lines(file ? file->text : "");
  for (std::string line; std::getline(lines, line);)
    if (std::string name = line.substr(0, line.find_first_of(",\r")); !name.empty()) names.push_back(std::move(name));
}
std::string GetRandomName() {
  if (names.empty()) LoadRandomNameCsv();
  return names.empty() ? "" : names[size_t(RandomInt(0, int(names.size())))];
}
}  // namespace TutorialUtility
}  // namespace Live
