// The room of the home screen, with the sky before its window, its clock and its light. It outlives the home screen,
// which shows and hides it, until a live needs its memory.
#pragma once

#include "game/framework/singleton.h"
#include "game/stage/render_system.h"

namespace Live {
using namespace engine;

class HomeManager final : public VX::SingletonBehaviour<HomeManager>, public IHomeStage {
  FIELDS_OF(HomeManager, VX::SingletonBehaviour<HomeManager>)

 public:
  enum class TimeZone { Day, Evening, Night };
  static TimeZone TimeZoneOf(int hour);
  struct Hands {
    float hour, minute;  // degrees
  };
  static Hands HandsAt(int hour, int minute);

  static void SetLightColor(TimeZone zone);

  Task SetupStage() override;
  void CleanupStage() override;
  void Update() override;
  TimeZone GetTimeZone() const { return timeZone_; }                     // that it showed last
  bool IsShown() const { return homeStage_ && homeStage_->IsActive(); }  // false also when it could not be loaded

  // Whether the player wants to see the room, rather than cards. This is remembered on the device.
  static bool IsChosen();
  static void Choose(bool isRoom);

 protected:
  void OnFinalize() override { CleanupStage(); }

 private:
  void ShowTime();  // once a minute
  void ChangePanel();
  Ref<GameObject> homeStage_;
  Own<Thing> keeper_;  // of its files
  TimeZone timeZone_ = TimeZone::Day;
  int64_t minute_ = -1;  // that its clock shows
};
NAMES(HomeManager::TimeZone, Day, Evening, Night)

// The same sky and light for another room, whose document has a panel for each time of day.
class HomeSetting : public Component {
  FIELDS_OF(HomeSetting, Component, PanelDay_, PanelEvening_, PanelNight_)

 public:
  void Start() override;  // as it is at this hour
  void SetTimeZone(HomeManager::TimeZone zone);
  HomeManager::TimeZone GetTimeZone() const { return timeZone_; }

 private:
  Ref<GameObject> PanelDay_, PanelEvening_, PanelNight_;
  HomeManager::TimeZone timeZone_ = HomeManager::TimeZone::Day;
};
}  // namespace Live
