#include "game/screens/settings/member_select.h"

#include "engine/machine.h"
#include "game/data/master/queries/characters.h"
#include "game/data/session/server_clock.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(SettingMemberCell)
REGISTER(SettingMemberScroll)
REGISTER(SettingMemberSelectPopup)

void SettingMemberScroll::Awake() {
  VX_ScrollViewBase::Awake();
  NormalTapAction.Add(this, [this](const Ref<SettingMemberCell>& cell) {
    const int id = GetDataByCell(cell)->CharacterMessageId;
    if (id == currentId) return;
    currentId = id;
    ResetDisplayingCellData();
    SoundUtility::PlaySe(SEConst::Cursor);
    Chosen(id);
  });
}
void SettingMemberScroll::Show(CharacterMessageType type, int id) {
  type_ = type;
  currentId = selectedId = id;
  const int64_t now = ServerClock::CurrentTimeNum();
  std::vector<int> idols;
  for (const MasterCharacter* idol : MasterCharacterUtility::FetchDisplayableAll(now))
    idols.push_back(idol->CharacterId);
  std::vector<MasterCharacterMessage> rows;
  for (const MasterCharacterMessage* row : MasterCharacterMessageUtility::FetchDisplayableAll(now, idols))
    rows.push_back(*row);
  Activate(std::move(rows));
}
void SettingMemberScroll::SetTheContents(SettingMemberCell& cell, int, const MasterCharacterMessage& row) {
  SettingUtility::LoadCharacterMessageImage(cell.image, row.CharacterMessageId, type_);
  cell.name->text = SettingUtility::GetSelectedCharacterMessageText(row.CharacterMessageId, type_);
  const bool isCurrent = row.CharacterMessageId == currentId;
  cell.currentCursor->SetActive(isCurrent);
  cell.image->Object()->localScale = vec3(isCurrent ? 90.0f / 78 : 1);
  if (cell.selected) cell.selected->SetActive(row.CharacterMessageId == selectedId);
}

void SettingMemberSelectPopup::OnAwake() {
  decide->Clicked.Add(this, [this] { Answer(onDecisionEvent); });
  cancel->Clicked.Add(this, [this] { Answer(onCancelEvent); });
}
void SettingMemberSelectPopup::Answer(Event<>& answer) {
  if (IsBusy()) return;
  answer();
  Close();
}
void SettingMemberSelectPopup::Open(int characterMessageId, const std::string& title, CharacterMessageType type) {
  titleText->text = title;
  scrollView->Show(type, characterMessageId);
  scrollView->Chosen.Remove(this);
  if (type == CharacterMessageType::SoundEffect)
    scrollView->Chosen.Add(this, [](int id) {  // how her voice sounds
      const MasterCharacterMessage* const row = MasterCharacterMessageUtility::FetchOne(id);
      if (row && id) SoundSystem::Manager()->PlayDecideVoice(row->CharacterId, LiveSoundManager::DecideType::Decision);
    });
  Open();
}

ACTION(LIVE_Setting_MemberSelectPopup_Open, OwnerObject _settingMemberSelectPopupObject, int _currentCharacterMessageId,
       const std::string& _titleText, CharacterMessageType _characterMessageType) {
  const auto popup = _settingMemberSelectPopupObject.Get<SettingMemberSelectPopup>();
  if (Assert(popup, "popupInstance is not found!"))
    popup->Open(_currentCharacterMessageId, _titleText, _characterMessageType);
}
ACTION(LIVE_Setting_MemberSelectPopup_GetData, OwnerObject _settingMemberSelectPopupObject,
       int& _currentCharacterMessageId) {
  const auto popup = _settingMemberSelectPopupObject.Get<SettingMemberSelectPopup>();
  if (Assert(popup, "popupInstance is not found!")) _currentCharacterMessageId = popup->CurrentCharacterMessageId();
}
STAYING_ACTION(LIVE_Setting_MemberSelectPopup_OnSelectEvent, OwnerObject _settingMemberSelectPopupObject,
               EventName _decisionEvent, EventName _cancelEvent) {
  const auto popup = _settingMemberSelectPopupObject.Get<SettingMemberSelectPopup>();
  if (!Assert(popup, "popupInstance is not found!")) return Finish();
  popup->onDecisionEvent.Add(this, [=, this] { Send(_decisionEvent); });
  popup->onCancelEvent.Add(this, [=, this] { Send(_cancelEvent); });
}
}  // namespace Live
