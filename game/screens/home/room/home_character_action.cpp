#include "game/screens/home/room/home_character_action.h"

#include "game/characters/facial/facial_changer.h"
#include "game/sound/sound_system.h"
#include "game/story/script/avatar_commands.h"

namespace Live {
REGISTER(HomeCharacterAction)

void HomeCharacterAction::Awake() {
  ScriptHost::Awake();
  AvatarActionMessageCommand::OnExecute.Add(this, &HomeCharacterAction::SetMessage);
  AvatarActionVoiceCommand::OnExecute.Add(this, [this](const std::string& name, float) { SetVoice(name); });
  if (camera) AnswerTouches(*camera, [this](BodyTouch part, int characterKeyId) { OnHitAction(part, characterKeyId); });
  if (!skipButton) return;
  skipButton->Clicked.Add(this, &HomeCharacterAction::SetTalkSkipButton);
  skipButton->Object()->SetActive(false);
}

Ref<CharacterUnit> HomeCharacterAction::Speaker() const {
  if (!RenderSystem::Exist()) return nullptr;
  for (const Ref<CharacterUnit>& unit : RenderSystem::Instance()->GetCharacterManager()->characterUnits)
    if (const auto steps = unit->Object()->Get<HomeCharacterScriptAction>(); steps && steps->CharacterPosition == 1)
      return unit;
  return nullptr;
}
Ref<CharacterUnit> HomeCharacterAction::Find(int characterKeyId) {
  return RenderSystem::Instance()->GetCharacterManager()->GetCharacterUnit(characterKeyId);
}

void HomeCharacterAction::SetMessage(const std::string& message) {
  if (message == "null") speechBalloon->Hide();
  else if (const auto her = Speaker()) speechBalloon->Type(her->CharacterIndex, message);
}
void HomeCharacterAction::SetFacial(int facialId) {
  const auto her = touchCharacterKeyId_ ? Find(touchCharacterKeyId_) : Speaker();
  if (her && her->body) her->facialChanger->SetPresetFacial(facialId, {.lip = true});
}
void HomeCharacterAction::SetMotion(const std::string& motionName, int characterKeyId) {
  if (const auto her = Find(characterKeyId))
    her->Play(motionName, 0, 0.3f, [her] { her->Play("03idle_01front_normal1", 0, 0.3f, nullptr); });
}
void HomeCharacterAction::SetDefaultMotion(int characterKeyId, int index) {
  StartScript(Find(characterKeyId), index == 4 ? Sits : Stands);
}

void HomeCharacterAction::OnHitAction(BodyTouch part, int characterKeyId) {
  if (isTalk_) return;
  touchCharacterKeyId_ = characterKeyId;
  const Ref<CharacterUnit> her = Find(characterKeyId);
  if (her != Speaker()) return void(StartScript(her, OtherTouch));
  isTalk_ = true;
  if (skipButton) skipButton->Object()->SetActive(true);
  StartScript(her, part == BodyTouch::Head ? HeadTouch : BodyTouched);
}
void HomeCharacterAction::SetTalkSkipButton() {
  SoundSystem::Manager()->StopAllVoice();
  StartScript(Speaker(), Stands);
  isTalk_ = false;
  skipButton->Object()->SetActive(false);
  speechBalloon->Hide();
  if (const auto her = Speaker()) her->EndTalking();
}
}  // namespace Live
