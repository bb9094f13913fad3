#include "game/screens/settings/note_settings.h"

#include "game/api/api_call_manager.h"
#include "game/api/records/home.h"
#include "game/app/flow/game_manager.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/data_manager.h"
#include "game/live/tutorial_note_manager.h"

namespace Live {
REGISTER(NoteSettings)
using InGame::TutorialNoteManager;

static int Speed() { return SettingUtility::GetSavedNoteSpeed(0); }

void NoteSettings::Start() {
  field_->Follow(TutorialNoteManager::Instance()->game);
  const auto changeSpeed = [this](int by) {
    SettingUtility::SaveNoteSpeedAll(Clamp(Speed() + by, SettingConst::MinNoteSpeed, SettingConst::MaxNoteSpeed));
    Show();
  };
  slower_->Clicked.Add(this, [=] { changeSpeed(-5); });
  faster_->Clicked.Add(this, [=] { changeSpeed(5); });
  timing_->Changed.Add(this, [this](float value) {
    SettingUtility::SaveData().Set(&SettingData::iconTiming, int(value));
    Show();
  });
  for (size_t i = 0; i < sizes_.size(); ++i)
    sizes_[i]->Clicked.Add(this, [=, this] {
      SettingUtility::SaveData().Set(&SettingData::liveRhythmIconSize, SettingConst::RhythmIconSize(i));
      Show();
    });
  restore_->Clicked.Add(this, [this] {
    SettingUtility::ResetNoteSpeedAll();
    SettingUtility::SaveData().Set(&SettingData::iconTiming, 0);
    SettingUtility::SaveData().Set(&SettingData::liveRhythmIconSize, SettingConst::RhythmIconSize::Medium);
    Show();
  });
  back_->Clicked.Add(this, [before = Speed()] {
    if (Speed() != before && DataManager::Instance()->PlayerId() >= 0)
      ApiCallManager::Instance()->StartApiCall(
          ApiCallManager::Instance()->HomeCheck(int(Api::DeviceDeed::NoteSpeed)));  // a mission
    if (!GameManager::Instance()->BackScene()) GameManager::Instance()->ChangeScene("HomeScene");
  });
  GameManager::Instance()->AddBackKeyAction(this, [this] { back_->Clicked(); });
  Show();
}

void NoteSettings::Show() {
  SettingUtility::Save();
  const SettingData& settings = LocalDataManager::Settings();
  const int speed = Speed(), its = settings.iconTiming;
  whole_->value = speed / 10;
  tenth_->value = speed % 10;
  slower_->isUsable = speed > SettingConst::MinNoteSpeed;
  faster_->isUsable = speed < SettingConst::MaxNoteSpeed;
  timing_->SetValue(float(its));
  frames_->value = std::abs(its);
  later_->Object()->SetActive(its > 0);
  earlier_->Object()->SetActive(its < 0);
  sizes_[size_t(settings.liveRhythmIconSize)]->SetOn(true);
  field_->iconSize = settings.liveRhythmIconSize;
  TutorialNoteManager::Instance()->StartAutoPlay(NotesType::Single, speed);
}

void NoteSettings::OnDestroy() { TutorialNoteManager::RemoveInstance(); }
}  // namespace Live
