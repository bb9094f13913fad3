// What the words gallery shows: the words that the five explain in the stories. A word has an explanation of each of
// some of them, and the player gets it by reading the story. It ends when the player leaves this area of the game.
#pragma once

#include <array>
#include <span>

#include "game/app/flow/category_singleton.h"
#include "game/data/master/tables/tips.h"
#include "game/data/session/choice.h"

namespace Live {
class TipsGallerySceneUtility final : public CategorySingleton<TipsGallerySceneUtility> {
 public:
  enum class TabType { All, Acquired, Unacquired };
  using Tips = std::span<const MasterTips* const>;

  Task Load();  // asks the server
  int PlayerCompleteTipsCount = 0, PlayerTipsCount = 0;

  std::array<std::vector<const MasterTips*>, 3> titles;  // the first explanation of each word, by tab
  void CreateTitles();
  Tips Titles() const;  // of the chosen tab
  int CountNew(TabType tab) const;

  static Tips ExplanationsOf(int type);  // `type` is the number of a word
  static bool IsRead(const MasterTips& tip);
  static int CountRead(int type);
  static bool IsComplete(int type);
  static bool IsNew(int type);  // the player has not opened it, whether it is explained yet or not
  static void Open(int type);
  static std::string TextOf(const MasterTips& tip);  // asks for patience where it is not read yet

  // What the player has looked at last.
  int selectTipsType = 0;                             // the word
  int selectTipsIndex = 0, selectCharacterIndex = 0;  // its place among all, and that of the one who explains it
  bool isUpdateTips = false, isSelectOtherTitle = false;

 private:
  SceneMenuType sceneMenuType() const override { return SceneMenuType::Other; }
};
NAMES(TipsGallerySceneUtility::TabType, All, Acquired, Unacquired)
struct WordsTab : Choice<TipsGallerySceneUtility::TabType> {};
}  // namespace Live
