#include "game/screens/home/room/home_manager.h"

#include "game/data/session/server_clock.h"
#include "game/data/settings/local_data_manager.h"
#include "game/live/in_game_core.h"
#include "game/resources/loading/resource_manager.h"
#include "game/screens/home/room/still_room.h"
#include "game/stage/render/render_parameters.h"

namespace Live {
REGISTER(HomeSetting)

[[maybe_unused]] static const auto installed = IHomeStage::Find = [] { return HomeManager::Instance()->Object(); };

static constexpr const char* kChosenFlag = "Home2D3D";

HomeManager::TimeZone HomeManager::TimeZoneOf(int hour) {
  if (hour >= 5 && hour < 17) return TimeZone::Day;
  return hour >= 17 && hour < 19 ? TimeZone::Evening : TimeZone::Night;
}
HomeManager::Hands HomeManager::HandsAt(int hour, int minute) {
  return {float(hour > 12 ? hour - 12 : hour) * 30 + float(minute) / 2, float(minute) * 6};
}

bool HomeManager::IsChosen() { return LocalDataManager::Instance()->FlagSaveManager().IsFlag(kChosenFlag, {1}); }
void HomeManager::Choose(bool isRoom) {
  const auto local = LocalDataManager::Instance();
  if (isRoom) local->FlagSaveManager().FlagOn(kChosenFlag, {1});
  else local->FlagSaveManager().FlagOff(kChosenFlag, {1});
  local->localData.playerSaveData.isHome3D = isRoom;
  local->Save();
}

Task HomeManager::SetupStage() {
  if (!homeStage_) {
    if (!keeper_) keeper_ = Own(new Thing);
    Answer<Ref<GameObject>> room;
    VX::VX_ResourceManager::Instance()->LoadAsset<GameObject>(
        VX::VX_ResObject("resource3d/models/default/homestage/home001", "home001"), keeper_, room);
    const Ref<GameObject> loaded = co_await room;
    if (!loaded) co_return;
    if (!homeStage_) {
      homeStage_ = Copy(loaded, Object());
      for (const Ref<Renderer>& part : homeStage_->GetAllBelow<Renderer>(Search::All))
        part->Object()->layer = LayerOf("Room");
      co_await DrawAhead(homeStage_, StillRoom::Picture());
    }
  }
  homeStage_->SetActive(true);
  minute_ = -1;
  ShowTime();
}
void HomeManager::CleanupStage() {
  if (homeStage_) homeStage_->SetActive(false);
  if (RenderColorParameter::Exist()) RenderColorParameter::Instance()->ResetParameter();
}

void HomeManager::Update() {
  if (!homeStage_) return;
  if (IsShown()) return ShowTime();
  if (!InGame::InGameCore::Exist()) return;
  homeStage_->Destroy();
  keeper_ = {};
}

void HomeManager::ShowTime() {
  const int64_t minute = ServerClock::CurrentTimeNum() / 60;
  if (std::exchange(minute_, minute) == minute) return;
  ChangePanel();
  SetLightColor(timeZone_);
  StillRoom::Retake();
}
void HomeManager::ChangePanel() {
  const auto now = ServerClock::CurrentTime().ToCalendar();
  const auto [hour, minute] = HandsAt(now.hour, now.minute);
  for (const auto& [name, angle] : {std::pair("Home001_HourHand", hour), {"Home001_MinuteHand", minute}})
    if (const Ref<GameObject> hand = homeStage_->GetBelow(name)) hand->SetLocalAngles({0, 0, angle});
  timeZone_ = TimeZoneOf(now.hour);
  for (const auto& [name, zone] :
       {std::pair("Sky_day", TimeZone::Day), {"Sky_evening", TimeZone::Evening}, {"Sky_night", TimeZone::Night}})
    if (const Ref<GameObject> sky = homeStage_->GetBelow(name)) sky->SetActive(zone == timeZone_);
}
void HomeManager::SetLightColor(TimeZone zone) {
  static constexpr Color near[] = {
      kWhite, {1, 172 / 255.0f, 96 / 255.0f, 1}, {220 / 255.0f, 192 / 255.0f, 155 / 255.0f, 120 / 255.0f}};
  RenderColorParameter::Instance()->StageColorFar = kWhite;
  RenderColorParameter::Instance()->StageColorNear = near[int(zone)];
}

void HomeSetting::Start() { SetTimeZone(HomeManager::TimeZoneOf(ServerClock::CurrentTime().ToCalendar().hour)); }
void HomeSetting::SetTimeZone(HomeManager::TimeZone zone) {
  timeZone_ = zone;
  HomeManager::SetLightColor(zone);
  using enum HomeManager::TimeZone;
  for (const auto& [panel, its] : {std::pair(PanelDay_, Day), {PanelEvening_, Evening}, {PanelNight_, Night}})
    if (panel) panel->SetActive(its == zone);
}
}  // namespace Live
