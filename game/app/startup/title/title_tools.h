// The menu of the title: deleting downloads or the player's data.
#pragma once

#include "game/app/flow/category_singleton.h"
#include "game/data/config/game_const.h"
#include "game/data/services/live_web_view.h"

namespace Live {
class CacheClearManager final : public CategorySingleton<CacheClearManager> {
 public:
  // Deletes all downloads. The next start fetches them again.
  void CacheClear(std::function<void()> endCallback = nullptr);

 protected:
  SceneMenuType sceneMenuType() const override { return SceneMenuType::Other; }

 private:
  Task CacheClearTask(std::function<void()> endCallback);
};

class PlayerDataInitializeManager final : public CategorySingleton<PlayerDataInitializeManager> {
 public:
  // Forgets the account on this device. The next start registers a new player.
  void DataClear(std::function<void()> endCallback = nullptr);

 protected:
  SceneMenuType sceneMenuType() const override { return SceneMenuType::Other; }

 private:
  Task DataClearTask(std::function<void()> endCallback);
};

void AskToRepair();  // whether to delete the downloads, which leads to the title

// Shows a page of the server in a dialog. `sent`: values for it. `closed` is called when the player has left it. Within
// the game, pages may also lead to its screens: ReadPage(address)->CheckMessages().
Ref<LIVEWebView> ReadPage(const std::string& address, const std::vector<std::pair<std::string, std::string>>& sent = {},
                          std::function<void()> closed = nullptr);
void Speak(GameConst::Language language);
int ChooseCharacterId();  // one of the idols by chance; -1 before the first download
}  // namespace Live
