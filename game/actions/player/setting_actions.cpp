// How machines read and change the player's settings: the saved ones, the copy on the settings screen, and the one that
// waits while timing is tried out in a live.
#include <array>
#include <cctype>
#include <deque>

#include "engine/machine.h"
#include "game/data/player/settings/setting_data_holder.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/screen_data.h"
#include "game/ui/then.h"

namespace Live {
REGISTER(SettingDataHolder)

// ---- values

namespace {
// Each setting is a parameter with its name, like "SystemBgmVolume", and is used if it has a variable.
class SettingAction : public Action {
 public:
  std::pair<void*, const Table*> Parameters(const Class&) override {
    static std::optional<Table> names[2];
    std::optional<Table>& mine = names[isOnScreen_];
    if (!mine) mine = Names();
    return {dynamic_cast<void*>(this), &*mine};
  }

 protected:
  explicit SettingAction(bool isOnScreen) : isOnScreen_(isOnScreen) {}
  // The settings of the screen can be missing.
  SettingData* Settings() const {
    if (!isOnScreen_) return &SettingUtility::SaveData();
    const Ref<SettingDataHolder> holder = settingDataHolder_.Get<SettingDataHolder>();
    return holder && holder->LocalSettingData ? &*holder->LocalSettingData : nullptr;
  }
  void Read() {
    const SettingData* settings = Settings();
    for (size_t i = 0; settings && i < All().size(); ++i)
      if (values_[i].IsBound()) values_[i] = Value::Of(All()[i]->In(settings), *All()[i]->type);
  }
  void Write() {
    SettingData* settings = Settings();
    if (!settings) return;
    SettingData changed = *settings;
    for (size_t i = 0; i < All().size(); ++i)
      if (values_[i].IsBound()) (*values_[i]).ConvertTo(All()[i]->In(&changed), *All()[i]->type);
    changed.KeepWithinBounds();
    *settings = changed;
  }

 private:
  static constexpr size_t most = 50;
  static const std::vector<const Field*>& All() {
    static const std::vector<const Field*> all = [] {
      std::vector<const Field*> found;
      for (const Field& field : TableOf<SettingData>().fields)
        if (field.mark != Mark::Unstored && field.type->kind != Type::List && field.name != "allCommonNoteSpeed")
          found.push_back(&field);
      if (found.size() > most) Fail("there are more settings than machines can know");
      return found;
    }();
    return all;
  }
  Table Names() {
    static std::deque<Type> types;  // as the tables point to them
    Table names;
    const auto add = [&](const std::string& name, const Type& type, const void* at) {
      const auto offset = size_t(static_cast<const char*>(at) - static_cast<char*>(dynamic_cast<void*>(this)));
      names.fields.push_back({name, &type, offset, Mark::None, {}});
    };
    for (size_t i = 0; i < All().size(); ++i) {
      std::string name = All()[i]->name;
      name[0] = char(std::toupper(name[0]));
      Type& type = types.emplace_back(typeOf<Out<Value>>);
      type.of = All()[i]->type;
      add(name, type, &values_[i]);
    }
    if (isOnScreen_) add("settingDataHolder", typeOf<OwnerObject>, &settingDataHolder_);
    return names;
  }
  const bool isOnScreen_;
  OwnerObject settingDataHolder_;
  std::array<AnyValue, most> values_;
};

template <bool isOnScreen> class GetSettings : public SettingAction {
 public:
  GetSettings() : SettingAction(isOnScreen) {}
  After OnEnter() override {
    Read();
    return Finished;
  }
};
template <bool isOnScreen> class SetSettings : public SettingAction {
 public:
  SetSettings() : SettingAction(isOnScreen) {}
  After OnEnter() override {
    Write();
    if (!isOnScreen) SettingUtility::Save();
    return Finished;
  }
};
using LIVE_Setting_GetSaveData = GetSettings<false>;
using LIVE_Setting_SetSaveData = SetSettings<false>;
using LIVE_Setting_GetHolderLocalData = GetSettings<true>;
using LIVE_Setting_SetHolderLocalData = SetSettings<true>;
REGISTER(LIVE_Setting_GetSaveData)
REGISTER(LIVE_Setting_SetSaveData)
REGISTER(LIVE_Setting_GetHolderLocalData)
REGISTER(LIVE_Setting_SetHolderLocalData)
}  // namespace

// ---- the settings of the screen

ACTION(LIVE_Setting_LoadToHolderData, OwnerObject settingDataHolder) {
  settingDataHolder.Get<SettingDataHolder>()->LocalSettingData = SettingUtility::SaveData();
}
// Replaces the player's settings with those of the screen and saves them.
ACTION(LIVE_Setting_SaveFromHolderData, OwnerObject settingDataHolder) {
  const Ref<SettingDataHolder> holder = settingDataHolder.Get<SettingDataHolder>();
  if (const auto held = holder ? std::exchange(holder->LocalSettingData, std::nullopt) : std::nullopt)
    SettingUtility::SaveData() = *held;
  SettingUtility::Save();
}
ACTION(LIVE_Setting_IsLoadedHolderData, OwnerObject settingDataHolder, EventName exists, EventName notExists) {
  const Ref<SettingDataHolder> holder = settingDataHolder.Get<SettingDataHolder>();
  Send(holder && holder->LocalSettingData ? exists : notExists);
}
STAYING_ACTION(LIVE_Setting_WaitLoadHolderData, OwnerObject settingDataHolder, EventName sendEvent) {
  const Ref<SettingDataHolder> holder = settingDataHolder.Get<SettingDataHolder>();
  if (!Assert(holder, "Missing DataHolder.")) return Finish();
  StartTask([](Ref<LIVE_Setting_WaitLoadHolderData> me, Ref<SettingDataHolder> holder, Id event) -> Task {
    co_await Until([holder] { return holder && holder->LocalSettingData; });
    me->Send(event);
  }(this, holder, sendEvent));
}

// ---- settings that are held during a test live

static auto& Waiting() { return Session<std::optional<TmpHoldSettingData>>(); }

ACTION(LIVE_Setting_ExistsTmpHoldData, EventName exists, EventName notExists) { Send(Waiting() ? exists : notExists); }
ACTION(LIVE_Setting_DeleteTmpHoldData) { Waiting().reset(); }

ACTION(LIVE_Setting_SetTmpHoldDataFromHolderData, OwnerObject settingDataHolder, int selectedCategory, int selectedPage,
       const std::string& settingSceneName, TmpHoldSettingData::AdjustState _adjustRhythmTimingState,
       int _adjustRhythmTimingValue) {
  const Ref<SettingDataHolder> holder = settingDataHolder.Get<SettingDataHolder>();
  TmpHoldSettingData held{.SelectedCategory = selectedCategory,
                          .SelectedPage = selectedPage,
                          .SettingSceneName = settingSceneName,
                          .AdjustRhythmTimingState = _adjustRhythmTimingState};
  held.SaveData = holder && holder->LocalSettingData ? *holder->LocalSettingData : SettingUtility::SaveData();
  held.AdjustRhythmTimingValue =
      Clamp(_adjustRhythmTimingValue, SettingConst::MinRhythmTiming, SettingConst::MaxRhythmTiming);
  Waiting() = held;
}
ACTION(LIVE_Setting_GetTmpHoldDataToHolderData, OwnerObject settingDataHolder, int& selectedCategory, int& selectedPage,
       TmpHoldSettingData::AdjustState& _adjustRhythmTimingState, int& _adjustRhythmTimingValue) {
  if (!Waiting()) return;
  const TmpHoldSettingData& held = *Waiting();
  settingDataHolder.Get<SettingDataHolder>()->LocalSettingData = held.SaveData;
  selectedCategory = held.SelectedCategory;
  selectedPage = held.SelectedPage;
  _adjustRhythmTimingState = held.AdjustRhythmTimingState;
  _adjustRhythmTimingValue = held.AdjustRhythmTimingValue;
}

// ---- effects

ACTION(LIVE_SettingUtility_ApplyAll) { SettingUtility::ApplySettingAll(false); }
ACTION(LIVE_SettingUtility_ApplySoundVolumeAll) { SettingUtility::ApplySoundVolumeAll(); }
STAYING_ACTION(LIVE_SettingUtility_DownloadAllAsset, EventName _finishEvent, EventName _failedEvent) {
  SettingUtility::DownloadAllAsset(
      While(this, [=, this](bool isComplete) { Send(isComplete ? _finishEvent : _failedEvent); }));
}

// ---- bounds and defaults

ACTION(LIVE_Setting_GetConst, int& _DefaultSystemBgmVolume, int& _DefaultSystemSeVolume, int& _DefaultSystemVoiceVolume,
       int& _MinSystemVolume, int& _MaxSystemVolume, bool& _DefaultMuteSystemVolume, int& _DefaultLiveBgmVolume,
       int& _DefaultLiveSeVolume, int& _DefaultLiveVoiceVolume, int& _MinLiveVolume, int& _MaxLiveVolume,
       bool& _DefaultMuteLiveVolume, int& _DefaultRhythmTiming, int& _MinRhythmTiming, int& _MaxRhythmTiming,
       int& _DefaultIconTiming, int& _MinIconTiming, int& _MaxIconTiming,
       SettingConst::RhythmIconSize& _DefaultRhythmIconSize, int& _DefaultLiveSceneBrightness,
       int& _MinLiveSceneBrightness, int& _MaxLiveSceneBrightness, int& _DefaultMvBgmVolume, int& _DefaultMvVoiceVolume,
       int& _MinMvVolume, int& _MaxMvVolume, bool& _DefaultMuteMvVolume) {
  const SettingData usual;
  _DefaultSystemBgmVolume = usual.systemBgmVolume;
  _DefaultSystemSeVolume = usual.systemSeVolume;
  _DefaultSystemVoiceVolume = usual.systemVoiceVolume;
  _MinSystemVolume = SettingConst::MinSystemVolume;
  _MaxSystemVolume = SettingConst::MaxSystemVolume;
  _DefaultMuteSystemVolume = usual.isMuteSystemBgmVolume;
  _DefaultLiveBgmVolume = usual.liveBgmVolume;
  _DefaultLiveSeVolume = usual.liveSeVolume;
  _DefaultLiveVoiceVolume = usual.liveVoiceVolume;
  _MinLiveVolume = SettingConst::MinLiveVolume;
  _MaxLiveVolume = SettingConst::MaxLiveVolume;
  _DefaultMuteLiveVolume = usual.isMuteLiveBgmVolume;
  _DefaultRhythmTiming = usual.rhythmTiming;
  _MinRhythmTiming = SettingConst::MinRhythmTiming;
  _MaxRhythmTiming = SettingConst::MaxRhythmTiming;
  _DefaultIconTiming = usual.iconTiming;
  _MinIconTiming = SettingConst::MinIconTiming;
  _MaxIconTiming = SettingConst::MaxIconTiming;
  _DefaultRhythmIconSize = usual.liveRhythmIconSize;
  _DefaultLiveSceneBrightness = usual.liveSceneBrightness;
  _MinLiveSceneBrightness = SettingConst::MinLiveSceneBrightness;
  _MaxLiveSceneBrightness = SettingConst::MaxLiveSceneBrightness;
  _DefaultMvBgmVolume = usual.mvBgmVolume;
  _DefaultMvVoiceVolume = usual.mvVoiceVolume;
  _MinMvVolume = SettingConst::MinMvVolume;
  _MaxMvVolume = SettingConst::MaxMvVolume;
  _DefaultMuteMvVolume = usual.isMuteMvBgmVolume;
}
}  // namespace Live
