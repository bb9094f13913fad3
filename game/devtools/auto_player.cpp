#include "game/devtools/auto_player.h"

#include <algorithm>

#include "engine/hand.h"
#include "engine/job.h"
#include "engine/text.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/loading/loading_manager.h"
#include "game/framework/network_manager.h"
#include "game/live/in_game_core.h"
#include "game/live/tutorial_note_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/story/script/script_manager.h"
#include "game/ui/lists/cells.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/popup/popup_base.h"
#include "game/ui/send_click.h"

namespace Live {
REGISTER(AutoPlayer)

namespace {
constexpr float readingTime = 0.4f;  // between two touches
constexpr double patience = 60;      // seconds in which nothing happens
constexpr double longestHalt = 240;  // seconds in which nothing moves, after which he gives up
constexpr double longestStay = 180;  // on a screen that leads on by itself, like a long story

// What is touched, one after the other, wherever the way has no touch of its own. The last one is repeated. Places are
// named by their beginning. The player says yes to all other popups, but stops at a warning.
const struct Habit {
  std::string_view place;
  std::vector<std::string> touches;
} habits[] = {
    {"TitleScene", {"Start"}},
    {"PreTitleScene", {"Terms/Agree", "Privacy/Agree", "View/Agree"}},
    {"TutorialOperationScene", {"Skip"}},
    {"TutorialEvolveScene", {"Evolve", "Next"}},
    {"AdventureScene", {"Screen"}},
    {"TutorialNameScene", {"RandomName", "Decide"}},
    {"TutorialMovieScene", {"Start"}},
    {"InfomationOpenScene", {"back"}},
    {"GachaStagingScene", {"Letter", "Next"}},
    {"LoginBonus", {"Field"}},
    {"News", {"Close"}},
    {"Master", {"Front/Ok"}},
    {"RankUp", {"Ok"}},
    {"Received", {"Ok"}},
    {"EventMarathonTopResultScene", {"Next"}},
    {"Web", {"Close"}},
    {"Exchange", {"No"}},
    {"NewStory", {"No"}},
};

Ref<VX::VX_UI_PopupBase> PopupInFront() {
  Ref<VX::VX_UI_PopupBase> front;
  for (const auto& popup : World::FindAll<VX::VX_UI_PopupBase>())
    if (popup->IsPopupActive() && (!front || popup->SortingOrder() >= front->SortingOrder())) front = popup;
  return front;
}
std::string TextsOf(const GameObject& object) {
  std::string all;
  for (const Ref<Text>& text : object.GetAllBelow<Text>())
    if (!text->text.empty()) all += (all.empty() ? "" : " / ") + text->text;
  return all;
}
std::string PathOf(const GameObject& object) {
  const Ref<GameObject> parent = object.Parent();
  return (parent ? PathOf(*parent) : "/") + object.name + "/";
}
bool IsBlocked() { return VX::VX_UI_ModalManager::Instance()->IsActiveModal(); }

bool IsFailure(const std::string& popup) { return popup == "Offline" || popup == "Retry" || popup == "Warning"; }

// Whether the automatic player gets on. Each minute in which he does not, a line in the log tells where he stands.
struct Progress {
  bool HasStopped(const std::string& popupOrScene) {
    if (!IsFailure(popupOrScene)) place = popupOrScene;               // another try is no progress
    const double song = InGame::InGameCore::Exist() ? Now.music : 0;  // other music always goes on
    const size_t line = ScriptManager::Exist() ? ScriptManager::Instance()->ScriptEngine->Order() : 0;  // of a story
    const std::string present = Format("{0} {1} {2} {3} {4} {5}", GameManager::Instance()->CurrentSceneName(), place,
                                       goal, song, VX::VX_NetworkManager::DownloadSize(), line);
    if (std::exchange(seen, present) != present) Begin();
    if (Now.time < toldAt + patience) return false;
    toldAt = Now.time;
    return true;
  }
  void Begin() { movedAt = toldAt = Now.time; }
  double Halt() const { return Now.time - movedAt; }
  std::string place;
  std::string goal;  // the present step of his way
  std::string seen;  // for the last time when something moved
  double movedAt = 0, toldAt = 0;
};
Progress& progress = *new Progress;

std::string WhatHoldsUp() {
  const Ref<GameManager> game = GameManager::Instance();
  std::string all = Format("nothing has moved for {0:0} s at {1}, on the way to {2}", progress.Halt(),
                           game->CurrentSceneName(), progress.goal);
  if (const auto popup = PopupInFront())
    all += Format("; {0} says: {1}", popup->Object()->name, TextsOf(*popup->Object()));
  if (game->IsChanging()) all += "; the scene changes";
  if (IsBlocked()) all += "; nothing can be touched";
  if (GameSystem::Instance()->LoadingManager()->IsUsed(LoadingScreenType::Spinner))
    all += "; the server has not answered yet";
  if (const int files = VX::VX_ResourceManager::Instance()->QueueExecutingCount())
    all += Format("; {0} files are awaited", files);
  if (IsWorkUnderWay()) all += "; there is work in the background";
  if (InGame::InGameCore::Exist()) all += Format("; the song stands at {0:F1} s", Now.music);
  return all;
}
}  // namespace

bool AutoPlayer::Touch(const std::string& what) {
  if (what == "back") {
    if (IsBlocked()) return false;
    Hand::PressBack();
    return true;
  }
  for (const Ref<Button>& button : World::FindAll<Button>()) {
    const Ref<SendClick> click = button->Object()->Get<SendClick>();
    const bool isMeant =
        (click && click->event == Id(what)) || PathOf(*button->Object()).find("/" + what + "/") != std::string::npos;
    if (isMeant && button->isUsable && Hand::Tap(*button)) {
      pressed_ = button;
      return true;
    }
  }
  for (const auto& cell : World::FindAll<VX::VX_ScrollViewCellBase>()) {
    const Ref<Widget> list = cell->Object()->GetAbove<Widget>();
    const bool isMeant = cell->IsActiveCell() && PathOf(*cell->Object()).find("/" + what + "/") != std::string::npos;
    if (isMeant && list && Hand::Tap(*list, cell->Object())) return true;
  }
  for (const Ref<Widget>& widget : World::FindAll<Widget>())
    if (widget->Object()->name == what && !widget->Object()->Get<Button>() && Hand::Tap(*widget)) return true;
  return false;
}

void AutoPlayer::ActByHabit(bool isPopup, bool isElsewhere) {
  const auto habit = std::ranges::find_if(habits, [&](const Habit& one) { return place_.starts_with(one.place); });
  if (takesLessons && place_ == "TutorialOperationScene") return;  // he practises
  if (habit != std::end(habits)) touches_ += Touch(habit->touches[std::min(touches_, habit->touches.size() - 1)]);
  else if (isPopup) Touch("Yes");
  else if (isElsewhere && place_ != "HomeScene" && Now.time > since_ + 10) Touch("back");  // a popup has led here
}

bool AutoPlayer::HasFailure() {
  if (progress.Halt() > longestHalt) Fail(WhatHoldsUp());
  const Ref<VX::VX_UI_PopupBase> popup = PopupInFront();
  const std::string name = popup ? popup->Object()->name : "";
  const bool isNewDay = triesAgain && name.starts_with("NewDay"), leadsToTitle = isNewDay || name == "Offline";
  if (!isNewDay && !IsFailure(name)) return false;
  const std::string why = Format("{0}: {1}", GameManager::Instance()->CurrentSceneName(), TextsOf(*popup->Object()));
  if (name == "Warning" || !triesAgain) Fail(why);
  if (Touch("Yes") && leadsToTitle) throw BackAtTitle(why);
  return true;
}
Task AutoPlayer::Rest(float seconds) {
  for (double since = Now.time; Now.time < since + seconds; co_await NextFrame()) {
    const bool hasFailed = HasFailure();
    if (hasFailed) co_await Seconds(readingTime);
    if (hasFailed || IsBlocked() || GameManager::Instance()->IsChanging()) since = Now.time;
  }
}
Task AutoPlayer::Await(std::function<bool()> holds) {
  for (; !holds(); co_await Seconds(readingTime)) HasFailure();
}

void AutoPlayer::Awake() {
  progress.Begin();
  Button::AnyClicked.Add(this, [this](Button& button) {
    if (pressed_ == &button) pressed_ = nullptr;
  });
}
void AutoPlayer::Update() {
  if (InGame::InGameCore::Exist()) InGame::InGameCore::Instance()->game.notes.isAutoPlay = true;
  if (InGame::TutorialNoteManager::Exist()) InGame::TutorialNoteManager::Instance()->hasAutomaticPlayer = true;
  if (GameManager::Exist() && progress.HasStopped(place_)) LogWarning("{0}", WhatHoldsUp());
}

Task AutoPlayer::Go(std::vector<Step> way) {
  since_ = Now.time;
  std::string start;
  for (size_t next = 0; next < way.size(); co_await Seconds(readingTime)) {
    const Ref<GameManager> game = GameManager::Instance();
    const Ref<VX::VX_UI_PopupBase> popup = PopupInFront();
    const std::string name = popup ? popup->Object()->name : "";
    const std::string place = popup                ? name.substr(0, name.find('('))
                              : game->IsChanging() ? ""
                                                   : game->CurrentSceneName();
    if (place != place_) {
      place_ = place;
      since_ = Now.time;
      touches_ = 0;
    }
    if (start.empty()) start = place;
    // Who comes to a place that is due only later has got there: what leads to it has ended by itself. Where he has set
    // out, a popup may still have to open.
    const auto later = std::ranges::find(way, place, &Step::place);
    if (place != start && later != way.end()) next = std::max(next, size_t(later - way.begin()));
    const auto& [goal, touch] = way[next];
    progress.goal = goal + " " + touch;
    const bool isPlaying = InGame::InGameCore::Exist() && InGame::InGameCore::Instance()->IsPlaying();
    if (isPlaying || IsWorkUnderWay()) since_ = Now.time;
    if (Now.time > since_ + longestStay)
      Fail(Format("{0}: at {1} the way to {2} {3} does not go on", game->CurrentSceneName(), place, goal, touch));
    pressed_ = nullptr;
    if (place == goal && (touch.empty() || Touch(touch))) {
      if (pressed_) co_await Seconds(0.2f);
      if (pressed_) continue;  // a popup has come in front of it while the finger was down
      ++next;
      since_ = Now.time;
    } else if (HasFailure()) {
      continue;
    } else if (next && place == way[next - 1].place && way[next - 1].touch == "back") {
      Touch("back");  // the screen did not take it yet
    } else {
      ActByHabit(bool(popup), !place.empty() && later == way.end());
    }
  }
}
}  // namespace Live
