#include "game/screens/home/room/script_host.h"

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/voices.h"
#include "game/sound/sound_system.h"
#include "game/story/script/avatar_commands.h"
#include "game/story/script/script_manager.h"

namespace Live {
void ScriptHost::Awake() {
  const auto forMe = [this](auto pass) {
    return [this, pass](auto... values) {
      if (acting_) pass(values...);
    };
  };
  const auto forHer = [=, this](auto pass) {
    return forMe([=, this](auto... values) { pass(*acting_->Object()->Get<HomeCharacterScriptAction>(), values...); });
  };
  using Steps = HomeCharacterScriptAction;
  AvatarActionStartCommand::OnExecute.Add(this, forMe([this](int actionId) { SetAnimationTextAndVoice(actionId); }));
  AvatarActionFacialCommand::OnExecute.Add(
      this, forHer([](Steps& her, int face, float delay, bool isBlink) { her.SetFacial(face, delay, isBlink); }));
  AvatarActionMotionCommand::OnExecute.Add(
      this, forHer([](Steps& her, std::string name, float delay, float start) { her.SetMotion(name, delay, start); }));
  AvatarActionLipSinkCommand::OnExecute.Add(this, forMe([this](int type, int size, float delay) {
                                              using Lips = HomeLipsyncController;
                                              if (const auto her = Speaker())
                                                her->SetLipsyncTask(Lips::LipsyncType(Clamp(type, 0, int(Lips::Sad))),
                                                                    size == Lips::Small ? Lips::Small : Lips::Large,
                                                                    delay);
                                            }));
  AvatarActionMotionStopCommand::OnExecute.Add(
      this, forHer([](Steps& her, float stop, float restart) { her.SetMotionStop(stop, restart); }));
  AvatarActionEndCommand::OnExecute.Add(this, forHer([this](Steps& her, int) {
                                          her.StartCharacterActionAnimation();
                                          OnActionEnd(acting_);
                                        }));
  AvatarActionAutoBlinkCommand::OnExecute.Add(
      this, forHer([](Steps& her, float delay, bool isEnable) { her.SetAutoBlink(delay, isEnable); }));
  AvatarActionLookAtCommand::OnExecute.Add(
      this, forHer([](Steps& her, float delay, int object) { her.SetLookAt(delay, object); }));
  AvatarActionStartStandCommand::OnExecute.Add(this, forMe([this](float delay) { SetStartStand(delay); }));
}
void ScriptHost::AnswerTouches(HomeCamera& camera, std::function<void(BodyTouch, int)> answer) {
  for (const Ref<ScriptHost>& other : World::FindAll<ScriptHost>(Search::All)) camera.Hit.Remove(other.Get());
  camera.Hit.Add(this, std::move(answer));
}

bool ScriptHost::StartScript(const Ref<CharacterUnit>& who, int actionId) {
  const auto steps = who ? who->Object()->Get<HomeCharacterScriptAction>() : nullptr;
  if (!steps) return false;
  steps->ResetCoroutine();
  acting_ = who;
  const ScriptParam script(ScriptType::Character, {who->CharacterIndex});
  const bool isKnown = ScriptManager::Instance()->StartCharacterMotionScript(Object(), script, actionId);
  acting_ = nullptr;
  return isKnown;
}
// An action that is missing, or that does not say when she has finished, must not leave her deaf.
void ScriptHost::StartTalk(int actionId) {
  standing_.Stop();
  const Ref<CharacterUnit> her = Speaker();
  talking_ = her ? her->body : nullptr;
  StartScript(her, actionId);
  if (standing_.IsOver()) talking_ = nullptr;
}
void ScriptHost::SetStartStand(float delay) {
  standing_.Stop();
  standing_ = StartTask([=, this]() -> Task {
    co_await Seconds(delay);
    talking_ = nullptr;
  });
}

void ScriptHost::SetAnimationTextAndVoice(int actionId) {
  const Ref<CharacterUnit> her = Speaker();
  const auto* const person =
      her ? MasterDataDatabase::FetchOne<&MasterCharacter::CharacterKeyId>(her->CharacterIndex) : nullptr;
  if (!person) return;
  for (const MasterVoiceTable& line : MasterDataDatabase::FetchAll<MasterVoiceTable>()) {
    if (line.CharacterId == person->CharacterId && line.ScriptId == actionId)
      return SetLine(line.VoiceFile, MessageId(line.MbVoiceWordId));
  }
}
Ref<SoundSourceCue> ScriptHost::SetVoice(const std::string& voiceName) {
  const Ref<CharacterUnit> her = Speaker();
  if (!her) return nullptr;
  const auto end = [her, body = her->body] {
    if (body) her->EndTalking();
  };
  const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
  sounds->StopAllVoice();
  const Ref<SoundSourceCue> voice = sounds->PlayVoice(voiceName, 1, her->body, end);
  her->StartTalking();
  mute_.Stop();
  if (!voice)  // her words are there to be read, and so she says them
    mute_ = StartTask([=]() -> Task {
      co_await Seconds(2);
      end();
    });
  return voice;
}

int ScriptHost::PickHeadTouch(std::vector<int> more) const {
  more.insert(more.begin(), {1101, 1102, 1103, 1104, 1105, 1106, 1501, 1502, 1503, 1504, 1505, 1506});
  return more[size_t(RandomInt(0, int(more.size())))];
}
}  // namespace Live
