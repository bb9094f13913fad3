#include "game/story/script/story_commands.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "game/data/master/master_text.h"
#include "game/framework/utility/string_utility.h"
#include "game/sound/sound_system.h"
#include "game/story/script/script_engine.h"

namespace Live {
using HXBase::Utility::StringUtility::ParseInt;

// ---- parameters

bool ReadParameter(const std::string& text, int& value) {
  const std::optional<int> number = ParseInt(text);
  value = number.value_or(0);
  return number.has_value();
}
bool ReadParameter(const std::string& text, float& value) {
  const char* const end = text.data() + text.size();
  const auto [at, error] = std::from_chars(text.data(), end, value);
  return error == std::errc() && at == end && std::isfinite(value);
}
bool ReadParameter(const std::string& text, bool& value) {
  int number = 0;
  const bool fits = ReadParameter(text, number);
  value = number == 1;
  return fits;
}
bool ReadParameter(const std::string& text, SlideTime& value) {
  value.seconds = text == "1" ? 6 : text == "2" ? 4 : 2;
  return true;
}
template <class Choice> static bool ReadChoice(const std::string& text, Choice& value) {
  int number = 0;
  const bool fits = ReadParameter(text, number);
  value = Choice(number);
  return fits;
}
bool ReadParameter(const std::string& text, SlideWay& value) { return ReadChoice(text, value); }
bool ReadParameter(const std::string& text, ContinueNarrationPattern& value) { return ReadChoice(text, value); }
bool ReadParameter(const std::string& text, Emotion& value) {
  int number = 0;
  const bool fits = ReadParameter(text, number);
  value.name = number == 99 ? "" : Format("EMO_{0:000}", number);
  return fits;
}
bool ReadParameter(const std::string& text, BGCommandFade& value) {
  int number = 0;
  const bool fits = ReadParameter(text, number);
  value.type = number == 1 ? BGCommandFade::Cross : number == 2 ? BGCommandFade::Dim : BGCommandFade::None;
  return fits;
}
bool ReadParameter(const std::string& text, FadeType& value) {
  int number = 0;
  const bool fits = ReadParameter(text, number);
  value = number == 2 ? FadeType::Out : FadeType::In;
  return fits;
}

// ---- words

std::string StoryText(const std::string& messageId) {
  return MessageManager::Instance()->GetRawMessage(messageId, MessageManager::MessageType::StoryMessage);
}

bool TextCommand::Read(const std::vector<std::string>& parameters) {
  if (parameters.size() < 5) return false;
  Speakers.resize(3);
  for (size_t i = 0; i < 3; ++i)
    if (!ReadParameter(parameters[i], Speakers[i])) return false;
  if (!ReadParameter(parameters[3], characterCount)) return false;
  isByEverybody = Speakers.front() == kEverybody;
  Speakers.resize(size_t(std::clamp(characterCount, 0, 3)));
  messageId = parameters[4];
  if (parameters.size() > 5) VoiceName = parameters[5];
  return true;
}
void TextCommand::Execute(ScriptEngine& engine) {
  engine.WaitFlag = true;
  OnExecute(*this);
}

// Grown-up idols, and the same ones in other times, have ids of their own.
std::string TextCommand::NameIdOf(int characterId) {
  constexpr int group = 1'000'000, member = 100'000;
  const int way = characterId / group, who = characterId % group;
  const int first = way == 1 ? 0 : way >= 11 && way <= 17 ? way - 10 : -1;
  if (first >= 0 && who % member == 1 && who / member >= 1 && who / member <= 5)
    return Format("WRD81{0:000000}", 5 * first + who / member);
  switch (characterId) {
    case 90'100'001: return "WRD81000041";
    case 999: return "WRD81000042";
    case kEverybody: return "WRD81000043";
    default: return "WRD" + std::to_string(characterId);
  }
}
std::string TextCommand::CharacterName() const {
  if (characterCount > 3) {
    std::string name;
    for (const char digit : std::to_string(characterCount)) name += std::string("\xEF\xBC") + char(0x90 + digit - '0');
    return name + "人";
  }
  std::string names;
  for (const int id : Speakers) names += (names.empty() ? "" : " ") + TextOf(NameIdOf(id));
  return names;
}

// ---- sounds

void CharacterVoiceCommand::Execute(ScriptEngine& engine) {
  const auto& [voice] = values_;
  SoundSystem::Manager()->StopAllVoice();
  SoundSystem::Manager()->PlayVoice(voice);
  Command::Execute(engine);
}
void BgmPlayCommand::Execute(ScriptEngine&) {
  const auto& [music, fade] = values_;
  SoundSystem::Manager()->PlayAdventureBgm(music, 1, fade);
}
void BgmStopCommand::Execute(ScriptEngine&) {
  const auto& [isFading, fade] = values_;
  SoundSystem::Manager()->StopBgm(isFading ? fade : 0);
}
void SECommand::Execute(ScriptEngine& engine) {
  SoundSystem::Manager()->PlaySe(HXBase::Utility::StringUtility::ToLower(std::get<0>(values_)));
  Command::Execute(engine);
}
void SeStopCommand::Execute(ScriptEngine& engine) {
  SoundSystem::Manager()->StopSe(HXBase::Utility::StringUtility::ToLower(std::get<0>(values_)));
  Command::Execute(engine);
}

void WaitCommand::Execute(ScriptEngine& engine) {
  engine.WaitTime = std::get<0>(values_);
  Command::Execute(engine);
}
}  // namespace Live
