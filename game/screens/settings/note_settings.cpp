#include "game/screens/settings/note_settings.h"

#include "game/app/flow/game_manager.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/live/tutorial_note_manager.h"

namespace Live {
REGISTER(NoteSettings)
using namespace Live;
using InGame::TutorialNoteManager;

static int Speed() { return SettingUtility::GetSavedNoteSpeed(0); }

void NoteSettings::Start() {
  field->Follow(TutorialNoteManager::Instance()->game);
  const auto changeSpeed = [this](int by) {
    SettingUtility::SaveNoteSpeedAll(Clamp(Speed() + by, SettingConst::MinNoteSpeed, SettingConst::MaxNoteSpeed));
    Show();
  };
  slower->Clicked.Add(this, [=] { changeSpeed(-5); });
  faster->Clicked.Add(this, [=] { changeSpeed(5); });
  timing->Changed.Add(this, [this](float value) {
    SettingUtility::SaveData().Set(&SettingData::iconTiming, int(value));
    Show();
  });
  for (size_t i = 0; i < sizes.size(); ++i)
    sizes[i]->Clicked.Add(this, [=, this] {
      SettingUtility::SaveData().Set(&SettingData::liveRhythmIconSize, SettingConst::RhythmIconSize(i));
      Show();
    });
  restore->Clicked.Add(this, [this] {
    SettingUtility::ResetNoteSpeedAll();
    SettingUtility::SaveData().Set(&SettingData::iconTiming, 0);
    SettingUtility::SaveData().Set(&SettingData::liveRhythmIconSize, SettingConst::RhythmIconSize::Medium);
    Show();
  });
  back->Clicked.Add(this, [] {
    if (!GameManager::Instance()->BackScene()) GameManager::Instance()->ChangeScene("HomeScene");
  });
  GameManager::Instance()->AddBackKeyAction(this, [this] { back->Clicked(); });
  Show();
}

void NoteSettings::Show() {
  SettingUtility::Save();
  const SettingData& settings = LocalDataManager::Settings();
  const int speed = Speed(), its = settings.iconTiming;
  whole->value = speed / 10;
  tenth->value = speed % 10;
  slower->isUsable = speed > SettingConst::MinNoteSpeed;
  faster->isUsable = speed < SettingConst::MaxNoteSpeed;
  timing->SetValue(float(its));
  frames->value = std::abs(its);
  later->Object()->SetActive(its > 0);
  earlier->Object()->SetActive(its < 0);
  sizes[size_t(settings.liveRhythmIconSize)]->SetOn(true);
  field->iconSize = settings.liveRhythmIconSize;
  TutorialNoteManager::Instance()->StartAutoPlay(NotesType::Single, speed);
}

void NoteSettings::OnDestroy() { TutorialNoteManager::RemoveInstance(); }
}  // namespace Live
