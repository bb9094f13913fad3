// How the commands are called in scripts.
#include <map>

#include "game/stage/render_system.h"
#include "game/story/script/avatar_commands.h"
#include "game/story/script/script_engine.h"
#include "game/story/script/story_commands.h"

namespace Live {
// Gives every command type a function with the same signature, so that one table can hold them
// all.
template <class T> static std::unique_ptr<CommandBase> Make() { return std::make_unique<T>(); }

// Finds the maker by name, makes the command and lets it read its parameters. The name must match
// exactly, capitals included. The mistake is written only when the result is null, so callers
// should look at the result first.
std::unique_ptr<CommandBase> MakeCommand(const ScriptData& entry, std::string& mistake) {
  // Built at the first call and kept. The keys only point to their text, which works because they
  // are literals. A command missing from this table cannot be called by a script.
  static const std::map<std::string_view, std::unique_ptr<CommandBase> (*)()> commands{
      {"CharNum", Make<CharacterNumCommand>},
      {"CharMove", Make<CharacterMoveCommand>},
      {"CharVoice", Make<CharacterVoiceCommand>},
      {"CharLight", Make<CharacterLightCommand>},
      {"CharClear", Make<CharacterClearCommand>},
      {"Emotion", Make<EmotionCommand>},
      {"BG", Make<BGCommand>},
      {"Text", Make<TextCommand>},
      {"BgmPlay", Make<BgmPlayCommand>},
      {"BgmStop", Make<BgmStopCommand>},
      {"SE", Make<SECommand>},
      {"SeStop", Make<SeStopCommand>},
      {"Wait", Make<WaitCommand>},
      {"Fade", Make<FadeCommand>},
      {"Fade_White", Make<FadeWhiteCommand>},
      {"End", Make<EndCommand>},
      {"Title", Make<SetChapterCommand>},
      {"CharIn", Make<CharacterInCommand>},
      {"CharSlideIn", Make<CharacterSlideInCommand>},
      {"CharOut", Make<CharacterOutCommand>},
      {"CharSlideOut", Make<CharacterSlideOutCommand>},
      {"CharAnim", Make<CharacterAnimationCommand>},
      {"CharFace", Make<CharacterFaceCommand>},
      {"CharPosFree", Make<CharacterPosFreeCommand>},
      {"CharPosFreeReturn", Make<CharacterPosFreeReturnCommand>},
      {"CharDelayAction", Make<CharacterDelayActionCommand>},
      {"Monolog", Make<MonologCommand>},
      {"Narration", Make<NarrationCommand>},
      {"ContinueNarration", Make<ContinueNarrationCommand>},
      {"Place", Make<PlaceCommand>},
      {"CardBG", Make<CardBGCommand>},
      {"SceneChangeEffect", Make<SceneChangeEffectCommand>},
      {"BoxAnim", Make<TextBoxAnimationCommand>},
      {"BoxOnOff", Make<BoxSwitchCommand>},
      {"Tutorial", Make<TutorialActionCommand>},
      {"3DCharActionStart", Make<AvatarActionStartCommand>},
      {"3DCharActionEnd", Make<AvatarActionEndCommand>},
      {"3DCharFacial", Make<AvatarActionFacialCommand>},
      {"3DCharMotion", Make<AvatarActionMotionCommand>},
      {"3DCharMessage", Make<AvatarActionMessageCommand>},
      {"3DCharVoice", Make<AvatarActionVoiceCommand>},
      {"3DCharLipSink", Make<AvatarActionLipSinkCommand>},
      {"3DCharMotionStop", Make<AvatarActionMotionStopCommand>},
      {"3DCharAutoBlink", Make<AvatarActionAutoBlinkCommand>},
      {"3DCharLookAt", Make<AvatarActionLookAtCommand>},
      {"3DCharStartStand", Make<AvatarActionStartStandCommand>},
  };
  const auto found = commands.find(entry.Command);
  if (found == commands.end()) return mistake = Format("there is no command \"{0}\"", entry.Command), nullptr;
  std::unique_ptr<CommandBase> command = found->second();
  // Read is virtual: the motion and message commands do their lookups in this call, once per
  // command, and Execute later passes on the finished values.
  if (command->Read(entry.Parameter)) return command;
  return mistake = Format("the parameters of {0} are not right", entry.Command), nullptr;
}

// ---- commands that look something up when their script is loaded

bool AvatarActionMotionCommand::Read(const std::vector<std::string>& parameters) {
  if (!Command::Read(parameters)) return false;
  std::string& motion = std::get<0>(values_);
  // Takes the number out and leaves an empty name behind, so the returns below that find nothing
  // cannot pass the number on as if it were a name.
  const std::string id = std::exchange(motion, "");
  if (!RenderSystem::Exist()) return true;
  // Each row holds the number and then the name, and shorter rows are skipped. With a row of "12"
  // and "wave", the parameter "12" becomes "wave". Numbers are compared as texts, so "012" would
  // not match.
  for (const auto& row : RenderSystem::Instance()->GetCharacterManager()->GetMotionList())
    if (row.size() > 1 && row[0] == id) return motion = row[1], true;
  // An unknown motion still counts as read. With false, MakeCommand would drop the whole command,
  // and its listeners would not hear of it at all.
  return true;
}
bool AvatarActionMessageCommand::Read(const std::vector<std::string>& parameters) {
  if (!Command::Read(parameters)) return false;
  std::string& message = std::get<0>(values_);
  // The word "null" is left as it is so that listeners can recognise it. Without a MessageManager
  // the text also stays as the script wrote it.
  if (message != "null" && MessageManager::Exist()) message = StoryText(message);
  return true;
}
}  // namespace Live
