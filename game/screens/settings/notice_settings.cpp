// Chooses the idol of the notifications, and shows her words.
#include "game/data/master/queries/characters.h"
#include "game/data/session/server_clock.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/settings/member_select.h"
#include "game/screens/settings/setting_widget.h"

namespace Live {
class NoticeSettings : public Component, public IDefaultSetting {
  FIELDS_OF(NoticeSettings, Component, callers_, picture_, hour_, minute_, face_, name_, words_)

 public:
  void Start() override {
    picture_->LoadAsset("background/background_32", "background_32");
    callers_->Chosen.Add(this, &NoticeSettings::Save);
    LocalDataManager::Instance()->onSavedEvent.Add(this, &NoticeSettings::Show);
    MessageManager::Instance()->Changed.Add(this, [this] { callers_->ResetDisplayingCellData(); });
    Show();
  }
  void OnEnable() override {
    const auto now = ServerClock::CurrentTime().ToCalendar();
    hour_->value = now.hour;
    minute_->value = now.minute;
  }
  void Restore() override { Save(0); }

 private:
  void Save(int characterMessageId) {
    SettingUtility::SaveData().Set(&SettingData::noticeMemberId, characterMessageId);
    SettingUtility::Save();
  }
  void Show() {
    constexpr auto type = CharacterMessageType::Notice;
    const int id = SettingUtility::SaveData().noticeMemberId;
    if (!callers_->IsInitialized() || callers_->currentId != id) callers_->Show(type, id);
    SettingUtility::LoadCharacterMessageImage(face_, id, type);
    name_->text = SettingUtility::GetSelectedCharacterMessageText(id, type);
    const MasterCharacterMessage* const row = MasterCharacterMessageUtility::FetchOne(id);
    words_->text = row ? row->StaminaRecoveryNotification() : "";
  }

  Ref<SettingMemberScroll> callers_;
  Ref<VX::VX_ImageCustom> picture_;  // behind the clock of the phone
  Ref<Ui::Digits> hour_, minute_;
  Ref<VX::VX_ImageCustom> face_;
  Ref<Text> name_, words_;
};
REGISTER(NoticeSettings)
}  // namespace Live
