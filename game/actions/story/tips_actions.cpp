// Actions for a words gallery that consists of state machines. Most of them know a word by its number; those at the end
// by its place in the list.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/master/master_data_database.h"
#include "game/framework/utility/string_utility.h"
#include "game/screens/story/tips_gallery_scene_utility.h"
#include "game/ui/then.h"

namespace Live {
using Utility = TipsGallerySceneUtility;
static Ref<Utility> Gallery() { return Utility::Instance(); }
// Gives null for a negative index or one past the end, so callers can pass places from a machine
// unchecked. The result is the pointer to the row, copied out of the list, and stays usable when a
// temporary list is gone.
static const MasterTips* TipAt(Utility::Tips tips, int index) {
  return index >= 0 && index < int(tips.size()) ? tips[size_t(index)] : nullptr;
}
// Text that cannot be read as a number becomes 0, which is the first place of a list.
static int NumberIn(const std::string& text) { return HXBase::Utility::StringUtility::ParseInt(text).value_or(0); }

// ---- the list of words

static void TellThatTheyHaveChanged() { Machine::Broadcast("LIVE/TipsGallery/UpdateTips"); }
// Asks the server what the player has read.
STAYING_ACTION(LIVE_TipsGalleryAction_CallApiTipsGallery) {
  // The broadcast comes after the load, so that listeners read the new state, and before Finish,
  // while this action is still the running one.
  StartTask(Then(Gallery()->Load(), [this] {
    TellThatTheyHaveChanged();
    Finish();
  }));
}
ACTION(LIVE_TipsGalleryAction_UpdateTipsTitleScrollView) { TellThatTheyHaveChanged(); }
ACTION(LIVE_TipsGalleryAction_CreateTipsTitleScrollView) { Gallery()->CreateTitles(); }
ACTION(LIVE_TipsGalleryAction_SetTipsTitleScrollViewType, Utility::TabType tabType) { Choose<WordsTab>(tabType); }
ACTION(LIVE_TipsGalleryAction_SetTipsTitleScrollView, int& listCount) { listCount = int(Gallery()->Titles().size()); }
ACTION(LIVE_TipsGalleryAction_GetTipsTitleCellInfo, int index, std::string& tipsTitle, int& tipsTitleType, bool& isGet,
       bool& isComplete, bool& isNew) {
  const MasterTips* const title = TipAt(Gallery()->Titles(), index);
  // Without a title at this place the outputs keep the values they had.
  if (!title) return;
  tipsTitle = title->TipsWord();
  tipsTitleType = title->TipsType;
  // One explanation that has been read is enough for `isGet`, while `isComplete` is asked
  // separately. A word with one of two explanations read is acquired but not complete.
  isGet = Utility::CountRead(title->TipsType) > 0;
  isComplete = Utility::IsComplete(title->TipsType);
  isNew = Utility::IsNew(title->TipsType);
}
// Opens a word.
ACTION(LIVE_TipsGalleryAction_SaveTipsTitleScrollView, int tipsType, bool& isNew) {
  // The actions for the open word further down read this type, so this action has to run before
  // them.
  Gallery()->selectTipsType = tipsType;
  Utility::Open(tipsType);
  // Opening has just taken the mark away, so the machine's variable is cleared here without asking
  // again.
  isNew = false;
}
ACTION(LIVE_TipsGalleryAction_SetNewCount, std::string& NewCountAll, std::string& NewCountAcquired,
       std::string& NewCountUnacquired, bool& NewCountAllIsEnable, bool& NewCountAcquiredIsEnable,
       bool& NewCountUnacquiredIsEnable) {
  // The text and the flag come from the same count, so they cannot disagree. A count of 0 gives
  // "0" and false.
  const auto tell = [](Utility::TabType tab, std::string& text, bool& isAny) {
    const int count = Gallery()->CountNew(tab);
    text = std::to_string(count);
    isAny = count > 0;
  };
  tell(Utility::TabType::All, NewCountAll, NewCountAllIsEnable);
  tell(Utility::TabType::Acquired, NewCountAcquired, NewCountAcquiredIsEnable);
  tell(Utility::TabType::Unacquired, NewCountUnacquired, NewCountUnacquiredIsEnable);
}
ACTION(LIVE_TipsGalleryAction_SetTipsComplete, std::string& nowComplete, std::string& nowHarvest) {
  nowComplete = std::to_string(Gallery()->PlayerCompleteTipsCount);
  // The total counts rows, which are explanations and not words: two words with three explanations
  // in all give "/3".
  nowHarvest = Format("{0}/{1}", Gallery()->PlayerTipsCount, MasterDataDatabase::FetchAll<MasterTips>().size());
}

// ---- the open word

ACTION(LIVE_TipsGalleryAction_GetTipsCharacterScrollViewType, int& listCount, std::string& Title,
       std::string& getCount) {
  const int type = Gallery()->selectTipsType;
  const Utility::Tips tips = Utility::ExplanationsOf(type);
  // Also guards the calls of back() below, which need at least one element.
  if (tips.empty()) return;
  listCount = int(tips.size());
  Title = tips.back()->TipsWord();
  // The total is the word's own TipsWordCount and not the length of the list. With one explanation
  // read and a TipsWordCount of 2 it shows "1/2".
  getCount = Format("{0}/{1}", Utility::CountRead(type), tips.back()->TipsWordCount);
}
// The one who explains it. The first one is chosen at the beginning.
ACTION(LIVE_TipsGalleryAction_SetTipsCharacterScrollViewType, int index, int& characterId, bool& isTap, bool& isRead) {
  const MasterTips* const tip = TipAt(Utility::ExplanationsOf(Gallery()->selectTipsType), index);
  if (!tip) return;
  characterId = tip->CharacterId;
  isTap = index == 0;
  isRead = Utility::IsRead(*tip);
}
ACTION(LIVE_TipsGalleryAction_SelectCharacterMessage, bool isTap, int characterId, std::string& message) {
  if (!isTap) return;
  // Takes the first explanation by this character. If there is none, `message` keeps its old text.
  for (const MasterTips* const tip : Utility::ExplanationsOf(Gallery()->selectTipsType))
    if (tip->CharacterId == characterId) return void(message = Utility::TextOf(*tip));
}

// ---- by places in the list

static Utility::Tips ChosenTips() {
  // Places here count in `titles[0]` and not in Titles(), which follows the chosen tab. Word 2 can
  // be at place 1 here and at place 0 under a tab that leaves out word 1.
  const MasterTips* const title = TipAt(Gallery()->titles[0], Gallery()->selectTipsIndex);
  return title ? Utility::ExplanationsOf(title->TipsType) : Utility::Tips();
}
// `cellTipsIdIndex`: the place whose word is wanted. Otherwise it can be that of the open one.
ACTION(LIVE_GetTipsData, int& tipsCharacterIndex, int& tipsIdIndex, const std::string& cellTipsIdIndex,
       std::string& tipsIdName, bool isUseSelectTipsId) {
  // This action can come before the one that creates the titles, and without them there would be
  // nothing to count.
  if (Gallery()->titles[0].empty()) Gallery()->CreateTitles();
  const Utility::Tips titles = Gallery()->titles[0];
  // Despite their names, both outputs receive the lengths of lists: the number of words and the
  // number of explanations of the chosen word.
  tipsIdIndex = int(titles.size());
  tipsCharacterIndex = int(ChosenTips().size());
  // With no cell named and the open word not asked for, only the two counts are wanted.
  if (cellTipsIdIndex.empty() && !isUseSelectTipsId) return;
  // If both are given, the open word wins over the cell's text.
  const int place = isUseSelectTipsId ? Gallery()->selectTipsIndex : NumberIn(cellTipsIdIndex);
  if (const MasterTips* const title = TipAt(titles, place)) tipsIdName = title->TipsWord();
}
ACTION(LIVE_SetTipsData, bool isUpdate, const std::string& tipsCharacterIndex, const std::string& tipsIdIndex) {
  if (!isUpdate) return;
  // Empty text means that this choice stays as it is, so a machine can change the word or the
  // character alone.
  if (!tipsCharacterIndex.empty()) Gallery()->selectCharacterIndex = NumberIn(tipsCharacterIndex);
  if (!tipsIdIndex.empty()) Gallery()->selectTipsIndex = NumberIn(tipsIdIndex);
  // LIVE_UpdateTipsData waits for this flag. It is set even if both texts are empty, which shows
  // the same explanation again.
  Gallery()->isUpdateTips = true;
}
// A cell of the words, or with `isIconScrollView` of those who explain the open one. They are grey until they have.
ACTION(LIVE_TipsScrollView, const std::string& tipsIndex, bool& isSelect, Color& IconColor, bool& isComplete,
       int& characterId, bool isIconScrollView) {
  const int place = NumberIn(tipsIndex);
  // Only the first place sets the mark. For other places `isSelect` keeps the value the machine
  // gave it.
  if (place == 0) isSelect = true;
  if (const MasterTips* const title = TipAt(Gallery()->titles[0], place))
    isComplete = Utility::IsComplete(title->TipsType);
  const MasterTips* const tip = TipAt(ChosenTips(), place);
  // A place without an explanation is grey too, the same as one that has not been read.
  IconColor = tip && Utility::IsRead(*tip) ? kWhite : Color(0.5f, 0.5f, 0.5f, 1);
  if (isIconScrollView && tip) characterId = tip->CharacterId;
}

// Takes a pointer to a member so that both flags can share one wait. The exchange reads and clears
// the flag in one step: a request ends one wait, two requests before the next look count as one,
// and a flag set before the wait began still ends it.
static Task IsSet(bool Utility::*flag) {
  co_await Until([=] { return std::exchange((*Gallery()).*flag, false); });
}
// Waits until somebody wants to see another explanation, and gives it.
STAYING_ACTION(LIVE_UpdateTipsData, Out<std::string> tipsSpeech, Out<int> tipsCharacterId,
               Out<std::string> maxPossessionChara, Out<std::string> possessionChara,
               const std::string& defaultSpeech) {
  // `instead` is the callback's own copy of the default text, because the callback runs only after
  // the flag has been set.
  StartTask(Then(IsSet(&Utility::isUpdateTips), [=, this, instead = std::string(defaultSpeech)] {
    const Utility::Tips tips = ChosenTips();
    // If the chosen place has no explanation, the speech and the character stay as they were, but
    // the two counts below are still written.
    if (const MasterTips* const tip = TipAt(tips, Gallery()->selectCharacterIndex)) {
      // An explanation that has not been read shows the default text, while its character is given
      // all the same.
      tipsSpeech = Utility::IsRead(*tip) ? tip->TipsText() : instead;
      tipsCharacterId = tip->CharacterId;
    }
    maxPossessionChara = std::to_string(tips.size());
    // An empty list has no front(), so that case is answered with 0 directly.
    possessionChara = std::to_string(tips.empty() ? 0 : Utility::CountRead(tips.front()->TipsType));
    Finish();
  }));
}
// Ends the wait of LIVE_TipsScrollViewIconUpdate, which clears the flag again.
ACTION(LIVE_TipsScrollViewTapAction) { Gallery()->isSelectOtherTitle = true; }
STAYING_ACTION(LIVE_TipsScrollViewIconUpdate) {
  StartTask(Then(IsSet(&Utility::isSelectOtherTitle), [this] { Finish(); }));
}
ACTION(LIVE_TipsScrollViewIconTapAction, const std::string& iconIndex, std::string& tipsCharacterName,
       std::string& selectTips, bool isTap) {
  // Both outputs receive the text of the index itself, such as "1". Without a tap they do not
  // change.
  if (isTap) tipsCharacterName = selectTips = iconIndex;
}
}  // namespace Live
