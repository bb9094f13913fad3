// What the developer menu shows. A new list is a function here and a line in the table at the end.
#include <algorithm>
#include <set>

#include "engine/assets.h"
#include "engine/developer.h"
#include "engine/files.h"
#include "engine/machine.h"
#include "engine/program.h"
#include "game/api/live_session.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/devtools/debug_menu.h"
#include "game/devtools/debug_overlay.h"
#include "game/devtools/loading_times.h"
#include "game/devtools/log_keeper.h"
#include "game/devtools/memory_profiler.h"
#include "game/devtools/server_select.h"
#include "game/framework/measurement.h"
#include "game/live/in_game_core.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager_queue.h"
#include "game/stage/dance_camera_manager.h"
#include "game/stage/render/render_util.h"
#include "game/stage/render_system.h"
#include "game/ui/core_logic.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
namespace {
using Rows = std::vector<DebugRow>;
using InGame::InGameCore;
constexpr double megabyte = 1 << 20;

Rows Costs() {
  Rows rows{{Format("Last frame: {0:0.0} ms, and {1:0.0} ms for {2} draw calls with {3:#,##0} triangles",
                    LastCosts.worldSeconds * 1000, LastCosts.drawingSeconds * 1000, LastCosts.drawCalls,
                    LastCosts.triangles)},
            {Format("Memory: {0} MB, of which {1} MB are allocated; free on the disk: {2:#,##0} of {3:#,##0} MB",
                    MemoryProfiler::GetUsePhysicsMemSize(), MemoryProfiler::UseMemorySize() >> 20,
                    MemoryProfiler::GetStorageInfo().freeSize, MemoryProfiler::GetStorageInfo().fullSize)}};
  if (VX::VX_ResourceManager::Exist()) {
    const auto resources = VX::VX_ResourceManager::Instance();
    const auto counts = VX::VX_ResourceManagerQueue::Count();
    rows.push_back(
        {Format("Requests for assets: {0} wait, {1} load, {2} are prepared, {3} in all; open files: {4:0.0} MB",
                resources->QueueExecutingCount(), counts.loading, counts.preparing, resources->QueueCount(),
                double(VX::VX_AssetBundleManager::Instance()->GetTotalFileSize()) / megabyte)});
  }
  for (const std::string& line : LoadingTimes::Lines()) rows.push_back({line});
  for (const auto& [tag, timer] : VX::Measurement::Timers())
    rows.push_back({Format("{0}: last {1:0.00} ms, average {2:0.00} ms of {3}", tag, timer.last * 1000,
                           timer.count ? timer.total * 1000 / float(timer.count) : 0, timer.count)});
  return rows;
}

// The downloaded files that are open, the largest first.
Rows Packages() {
  std::vector<std::pair<int64_t, std::string>> open;
  const auto logic = VX::VX_ResourceManager::Instance()->Logic();
  for (const LIVE_ServerAssetData& file : ServerFileManager::Instance()->GetAllDataList())
    if (const auto its =
            logic ? VX::VX_AssetBundleManager::Instance()->GetLoader(logic->GetLocalFilePath(file.key)) : nullptr)
      open.emplace_back(its->UseMemoryAboutByte(), file.key);
  std::ranges::sort(open, std::greater());
  Rows rows;
  for (const auto& [size, key] : open) {
    rows.push_back({Format("{0:0.00} MB  {1}", double(size) / megabyte, key)});
    if (rows.size() == 60) break;
  }
  return rows;
}

Rows Materials() {
  Rows rows;
  for (const auto& [material, user, users] : MemoryProfiler::CheckMaterials()) {
    rows.push_back({Format("{0}  {1}  {2}{3}", material->Shader().Text(), material->name, user,
                           users > 1 ? Format(" and {0} more", users - 1) : "")});
    if (rows.size() == 60) break;
  }
  return rows;
}

Rows Textures() {
  static std::vector<MemoryProfiler::TextureDetails> found;
  static bool withHidden = false;
  Rows rows{{"Look again", [] { found.clear(); }},
            {withHidden ? "Names hidden objects, too: yes" : "Names hidden objects, too: no", [] {
               withHidden = !withHidden;
               found.clear();
             }}};
  if (found.empty()) found = MemoryProfiler::CheckTexture2d(withHidden);
  size_t all = 0;
  for (const auto& [texture, user, users] : found) all += texture ? texture->Size() : 0;
  rows.push_back({Format("{0} textures are loaded: {1:0.0} MB. This device would compress them as {2}", found.size(),
                         double(all) / megabyte, NameOf(RenderUtil::GetBestTextureFormatGroup()))});
  for (const auto& [texture, user, users] : found) {
    if (rows.size() > 60) break;
    if (!texture) continue;
    rows.push_back({Format("{0:0.00} MB  {1}x{2}  {3}", double(texture->Size()) / megabyte, texture->Width(),
                           texture->Height(), texture->name) +
                    Format("  {0}{1}", user, users > 1 ? Format(" and {0} more", users - 1) : "")});
  }
  return rows;
}

Rows Log() {
  static constexpr const char* colors[] = {"#ffffff", "#ffff7f", "#ff7f7f", "#ff7f7f"};
  Rows rows{{"Clear", LogKeeper::Clear},
            {DebugOnErrorCallBack::enable ? "Opens itself at errors: yes" : "Opens itself at errors: no",
             DebugOnErrorCallBack::Switch}};
  const std::vector<LogKeeper::Line> lines = LogKeeper::Lines();
  for (size_t i = lines.size(); i-- > 0 && rows.size() < 60;) {
    const LogKeeper::Line& line = lines[i];
    std::string text = line.text;
    std::ranges::replace(text, '<', '(');  // it is no tag
    rows.push_back({Format("<color={0}>{1}{2}</color>", colors[int(line.level)], text,
                           line.count > 1 ? Format(" ({0} times)", line.count) : "")});
  }
  return rows;
}

Rows Scenes() {
  const auto open = [](const std::string& name) {
    return DebugRow{name, [name] { GameManager::Instance()->ChangeScene(name); }};
  };
  Rows rows{{"Now: " + GameManager::Instance()->CurrentSceneName()}, open("TitleScene")};
  if (!VX::VX_ResourceManager::Instance()->isLoadEnable) return rows;  // all others need the files of a login
  rows.push_back(open("HomeScene"));
  static constexpr std::string_view folder = "scenes/";
  if (ServerFileManager::Exist())
    for (const LIVE_ServerAssetData& file : ServerFileManager::Instance()->GetAllDataList())
      if (file.key.starts_with(folder)) rows.push_back(open(file.key.substr(folder.size())));
  std::ranges::sort(rows.begin() + 3, rows.end(), {}, &DebugRow::text);
  return rows;
}

// Listens to the card skills of a live, in the order in which they have started for the first time.
class ActiveSkills : public Thing {
 public:
  static float ScoreUp(InGameCore& core, int number) {
    static ActiveSkills& me = *new ActiveSkills;
    if (std::exchange(me.core_, &core) != &core) me.Follow(core);
    const bool isThere = size_t(number) <= me.all_.size();
    return isThere ? me.all_[size_t(number) - 1].second : 0;
  }

 private:
  void Follow(InGameCore& core) {
    all_.clear();
    const auto set = [this](const InGame::UnitSkill& skill, bool isActive) {
      if (skill.category != SkillCategory::ScoreUp) return;
      auto found = std::ranges::find(all_, skill.cardId, &std::pair<int, float>::first);
      if (found == all_.end()) found = all_.insert(found, {skill.cardId, 0.0f});
      found->second = isActive ? skill.value : 0;
    };
    core.musicGame.skillManager.Started.Add(this, [=](const InGame::UnitSkill& skill) { set(skill, true); });
    core.musicGame.skillManager.Ended.Add(this, [=](const InGame::UnitSkill& skill) { set(skill, false); });
  }
  Ref<InGameCore> core_;
  std::vector<std::pair<int, float>> all_;  // card and rate
};

Rows CurrentLive() {
  const Ref<InGameCore> core = InGameCore::Instance();
  const bool isAutomatic = core->game.notes.isAutoPlay;
  // The server expects each note once. So for it the player gives the live up, and goes on without reward.
  const auto jump = [=](double seconds) {
    if (LiveSession::IsRunning()) core->StartTask(LiveSession::End(InGame::StageClearType::Retire, [](auto&) {}));
    core->Seek(core->scoreTime.ElapsedTime() + seconds);
  };
  Rows rows{{Format("{0}, {1:0.00} s", Session<InGameLiveParameter>().ScoreResource, Now.music)},
            {core->IsPaused() ? "Go on" : "Pause", [=] { core->SetPause(!core->IsPaused()); }},
            {"10 s back", [=] { jump(-10); }},
            {"10 s on", [=] { jump(10); }},
            {isAutomatic ? "The next try plays itself: yes" : "The next try plays itself: no",
             [=] { core->game.notes.isAutoPlay = !isAutomatic; }}};
  // What a Perfect earns now.
  const auto points = core->musicGame.PointsOf(InGame::TimingResultType::Perfect);
  const int level = Clamp(core->game.unit.musicLevel, 0, int(std::size(InGame::PointRules::difficultyScoreRate)) - 1);
  const float rate = InGame::PointRules::difficultyScoreRate[level], base = points.timing / (1 + rate);
  std::vector<std::pair<std::string, float>> parts{{"最終値", float(points.All())}, {"基準値", base},
                                                   {"コンボ", points.combo},        {"フィーバー", points.fever},
                                                   {"テンション", points.tension},  {"判定結果", points.timing},
                                                   {"難易度", base * rate}};
  for (int skill = 1; skill <= 5; ++skill)
    parts.emplace_back(Format("スキル{0}", skill), points.timing * ActiveSkills::ScoreUp(*core, skill));
  for (const auto& [name, value] : parts) rows.push_back({Format("{0} : {1:0.00}", name, value)});
  if (RenderSystem::Exist())
    for (const Ref<CharacterUnit>& unit : RenderSystem::Instance()->GetCharacterManager()->characterUnits)
      if (unit->body)
        rows.push_back(
            {Format("Position {0}, place {1} from the left: idol {2} in costume {3}", unit->GetUnitPositionIndex(),
                    unit->FormationIndex + 1, unit->CharacterIndex, unit->CostumeId)});
  return rows;
}

// Opens any dialog over the present screen, without what the game usually tells it.
Rows Dialogs() {
  static constexpr std::string_view ending = ".bundle";
  Rows rows{{"The common one, with everything", [] {
               const auto log = [](const char* text) { return [=] { LogError("{0}", text); }; };
               using enum CommonPopup::ButtonColor;
               CommonPopup::Create()->Open(
                   CommonPopup::Size::Normal, CommonPopup::HeaderIcon::Caution, "通信エラー",
                   "<color=red>エラーエラーエラーエラー</color><br><color=green>いいいいいいいいいいいいい"
                   "</color><br><size=20>う</size><size=24>う</size><size=28>う</size>ううううううう",
                   {{"決定", Red, log("決定が押された")},
                    {"キャンセル", Blue, log("キャンセルが押された")},
                    {"終了", Blue, log("終了が押された")}});
             }}};
  for (const std::string& path : Files::List(Files::BuiltIn("dialogs"), ending)) {
    const size_t begin = path.rfind('/') + 1;
    const std::string name = "dialogs/" + path.substr(begin, path.size() - begin - ending.size());
    if (BuiltIn<GameObject>(name)->Get<VX::VX_UI_PopupBase>())
      rows.push_back({name, [=] { VX::VX_UI_PopupManager::CreateOncePopup<VX::VX_UI_PopupBase>(name)->Open(); }});
  }
  return rows;
}

template <class T> const std::vector<T>& ListOf(const Machine& machine, std::string_view name) {
  return *static_cast<const std::vector<T>*>(TableOf<Machine>().Find(name)->In(&machine));
}
// What each machine does, and the events to which they listen. Each can be sent to them all, and ends when those that
// take it have reached a state, which is chosen then.
Rows Machines() {
  static std::string last = "Nothing was sent yet", event;
  std::set<std::string> events, states;
  Rows machines;
  for (const Ref<Machine>& machine : World::FindAll<Machine>()) {
    machines.push_back({Format("{0}: {1}", machine->Object()->name, machine->State().Text())});
    for (const auto& way : ListOf<MachineDocument::Transition>(*machine, "anywhere"))
      events.insert(std::string(way.event.Text()));
    if (machine->HasGlobal(Id(event)))
      for (const auto& state : ListOf<MachineDocument::State>(*machine, "states"))
        if (state.finished.empty()) states.insert(state.name);  // others may have passed before anybody sees them
  }
  Rows rows{{last}};
  if (!event.empty()) rows.push_back({"Back", [] { event.clear(); }});
  for (const std::string& state : states)
    rows.push_back({Format("Send {0}, and await {1}", event, state), [state] {
                      last = event + " is under way";
                      GameManager::Instance()->StartTask([state, sent = std::exchange(event, "")]() -> Task {
                        co_await VX::CoreLogic::BroadcastEventFinishWait(Id(sent), Id(state));
                        last = Format("{0} has ended with {1}", sent, state);
                      });
                    }});
  if (event.empty()) {
    for (const std::string& one : events) rows.push_back({"Send " + one, [one] { event = one; }});
    rows.insert(rows.end(), machines.begin(), machines.end());
  }
  return rows;
}

Rows PictureQuality() {
  Rows rows{{"Until a setting of the player changes it"}};
  for (int level = 0; level <= 3; ++level)
    rows.push_back({Format(level == Quality() ? "Quality {0}, the present one" : "Quality {0}", level),
                    [=] { SetQuality(level); }});
  return rows;
}

Rows Cameras() {
  using Focus = FocusEachCharacterCamera;
  Rows rows{{"The song's own", BirdsEyeViewCamera::QuitBirdsEye}, {"From above", BirdsEyeViewCamera::StartBirdsEye}};
  for (int slot = 0; slot < 5; ++slot)
    rows.push_back({Format("Position {0}", slot + 1), [=] {
                      Focus::targetCharacterIndex = slot;
                      Focus::isDebug = true;
                    }});
  for (const FocusPoint point : {FocusPoint::WholeBody, FocusPoint::UpperBody, FocusPoint::Facial})
    rows.push_back({Format("Shows {0}", NameOf(point)), [=] { Focus::focusPoint = point; }});
  const auto addSwitch = [&](std::string_view name, bool& isOn) {
    rows.push_back({Format("{0}: {1}", name, isOn ? "yes" : "no"), [&isOn] { isOn = !isOn; }});
  };
  addSwitch("Stays before the stage", Focus::isFixedPointCamera);
  addSwitch("Keeps its height", Focus::fixedXAxis);
  for (const float more : {-0.5f, 0.5f})
    rows.push_back({Format("Sees {0:0.00} degrees; {1}", Focus::fieldOfView, more < 0 ? "fewer" : "more"),
                    [=] { Focus::fieldOfView = Clamp(Focus::fieldOfView + more, 1.0f, 90.0f); }});
  rows.push_back({"Sees as much as usual", [] { Focus::fieldOfView = Focus::usualFieldOfView; }});
  addSwitch("Cuts change details", DanceCameraManager::isCutChangeEnabled);
  rows.push_back({"Write its time into the log", [] { World::Find<DanceCameraManager>()->PrintPlayTime(); }});
  return rows;
}

std::deque<DebugMenu> menus{
    {"Figures", "Costs", Costs},
    {"Figures", "Textures", Textures},
    {"Figures", "Materials", Materials},
    {"Figures", "Packages", Packages, ServerFileManager::Exist},
    {"Figures", "Log", Log},
    {"Game", "Scenes", Scenes},
    {"Game", "Dialogs", Dialogs},
    {"Game", "Machines", Machines},
    {"Game", "Live", CurrentLive, [] { return InGameCore::Exist(); }},
    {"Game", "Picture", PictureQuality},
    {"Game", "Camera", Cameras, [] { return bool(World::Find<DanceCameraManager>()); }},
    {"Game", "Server", ServerSelect::Rows},
};
}  // namespace
std::deque<DebugMenu>& debugMenus = menus;
}  // namespace Live
