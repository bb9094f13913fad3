// The commands of stories, with their parameters.
#pragma once

#include <array>

#include "game/story/script/script_command.h"

namespace Live {
// The text of a message, in the dictionary of the story that is being read.
std::string StoryText(const std::string& messageId);

// ---- the places of the characters. They begin with 1, positions are units from the middle

// How long somebody slides: 6, 4 or 2 seconds, written as 1, 2 and anything else.
struct SlideTime {
  float seconds = 2;
};
bool ReadParameter(const std::string& text, SlideTime& value);
enum class SlideWay { Right = 1, Left };
bool ReadParameter(const std::string& text, SlideWay& value);
// The name of a sign for a feeling, like "EMO_007". 99 is none.
struct Emotion {
  std::string name;
};
bool ReadParameter(const std::string& text, Emotion& value);

struct CharacterNumCommand : Command<CharacterNumCommand, int> {};  // how many places there are; empties the stage
// character, position, seconds, whether she is there at once
struct CharacterMoveCommand : Command<CharacterMoveCommand, int, float, float, bool> {};
struct CharacterLightCommand : Command<CharacterLightCommand, int, bool> {};  // character, whether she is lit
struct CharacterClearCommand : Command<CharacterClearCommand> {};
struct EmotionCommand : Command<EmotionCommand, int, Emotion> {};
// character, place, face, costume, whether she fades in
struct CharacterInCommand : Command<CharacterInCommand, int, int, int, int, bool> {};
struct CharacterSlideInCommand : Command<CharacterSlideInCommand, int, int, int, int, SlideTime, SlideWay> {};
struct CharacterOutCommand : Command<CharacterOutCommand, int, bool> {};
struct CharacterSlideOutCommand : Command<CharacterSlideOutCommand, int, SlideTime, SlideWay> {};
struct CharacterAnimationCommand : Command<CharacterAnimationCommand, int, int> {};  // character, 1 hops, 2 and 3 nod
struct CharacterFaceCommand : Command<CharacterFaceCommand, int, int> {};
// character, place, position, face, whether she fades in
struct CharacterPosFreeCommand : Command<CharacterPosFreeCommand, int, int, float, int, bool> {};
// character, whether she fades, seconds
struct CharacterPosFreeReturnCommand : Command<CharacterPosFreeReturnCommand, int, bool, int> {};
// character, face, emotion, animation, delay
struct CharacterDelayActionCommand : Command<CharacterDelayActionCommand, int, int, Emotion, int, float> {};

// ---- pictures

struct BGCommandFade {
  enum Type { Cross, Dim, None } type = None;
};
bool ReadParameter(const std::string& text, BGCommandFade& value);
struct BGCommand : StoppingCommand<BGCommand, int, BGCommandFade, float> {};  // background, how, seconds
// card, whether it is a moment of its own, whether it appears or goes
struct CardBGCommand : Command<CardBGCommand, int, bool, bool> {};
enum class FadeType { In, Out };  // Out is written as 2
bool ReadParameter(const std::string& text, FadeType& value);
struct FadeCommand : StoppingCommand<FadeCommand, FadeType, float> {};
struct FadeWhiteCommand : StoppingCommand<FadeWhiteCommand, FadeType, float> {};
struct SceneChangeEffectCommand : Command<SceneChangeEffectCommand, int, bool> {};  // shows nothing

// ---- words. Messages are ids of the story's dictionary

class TextCommand : public CommandBase {
 public:
  static inline Event<const TextCommand&> OnExecute;
  std::vector<int> Speakers;   // at most three
  int characterCount = 0;      // of the speakers, who may be more
  bool isByEverybody = false;  // whatever the count says
  std::string messageId, VoiceName;
  std::string CharacterName() const;
  static std::string NameIdOf(int characterId);  // the message with the name
  std::string Message() const { return StoryText(messageId); }

  bool Read(const std::vector<std::string>& parameters) override;
  void Execute(ScriptEngine& engine) override;
  bool IsSpoken() const override { return true; }
};
inline constexpr int kEverybody = 901;  // as a speaker
// message, voice, whether it gets light again afterwards
struct NarrationCommand : Command<NarrationCommand, std::string, std::string, bool> {};
enum class ContinueNarrationPattern { Start = 1, Continue, End };
bool ReadParameter(const std::string& text, ContinueNarrationPattern& value);
struct ContinueNarrationCommand
    : Command<ContinueNarrationCommand, std::string, std::string, ContinueNarrationPattern> {};
// messages: number of the episode, place, title, summary
struct SetChapterCommand : StoppingCommand<SetChapterCommand, std::string, std::string, std::string, std::string> {};
struct MonologCommand : Command<MonologCommand, int, std::string, std::string> {};  // shows nothing
struct PlaceCommand : Command<PlaceCommand, std::string> {};                        // the message with its name
struct TextBoxAnimationCommand : Command<TextBoxAnimationCommand, int> {};          // shows nothing
struct BoxSwitchCommand : Command<BoxSwitchCommand, bool> {};  // shows or hides the window of the text

// ---- sounds

struct CharacterVoiceCommand : Command<CharacterVoiceCommand, std::string> {
  void Execute(ScriptEngine& engine) override;
};
struct BgmPlayCommand : Command<BgmPlayCommand, int, float> {  // music, seconds of its fade
  void Execute(ScriptEngine& engine) override;
};
struct BgmStopCommand : Command<BgmStopCommand, bool, float> {  // whether it fades, and how long
  void Execute(ScriptEngine& engine) override;
};
struct SECommand : Command<SECommand, std::string, float> {
  void Execute(ScriptEngine& engine) override;
};
struct SeStopCommand : Command<SeStopCommand, std::string> {
  void Execute(ScriptEngine& engine) override;
};

// ---- the script itself

struct WaitCommand : Command<WaitCommand, float> {
  void Execute(ScriptEngine& engine) override;
};
struct EndCommand : StoppingCommand<EndCommand> {};
struct TutorialActionCommand : Command<TutorialActionCommand, int> {};

// A new command begins as a copy of this one. Scripts know it by the name that it gets in script_commands.cpp.
struct TemplateCommand : Command<TemplateCommand, int, float, std::string, bool> {};
}  // namespace Live
