// All texts of the game by their ids, in the player's language:
//
//   title_->text = MessageManager::Instance().GetRawMessage("WRD80001121");
//
// Those that come with the program are there from the first call on. Downloaded ones add to them and take their place.
// The lines of a story are kept apart, one episode at a time.
#pragma once

#include <unordered_map>

#include "engine/event.h"
#include "engine/fields.h"
#include "game/framework/singleton.h"

namespace Live {
class MessageManager final : public VX::Singleton<MessageManager> {
 public:
  enum class MessageType { SystemMessage, StoryMessage };
  // Which folder a file lies in. All but the first and the last are stories.
  enum class LoadMessageType {
    SystemMessage,
    MainStoryMessage,
    CharacterStoryMessage,
    SubStoryMessage,
    CouplingStoryMessage,
    Test,
    Tutorial,
    Character,
    EventStory,
    BuiltinMessage,
  };
  struct MessageData {
    std::string I, M;  // id, and text with '|' between its lines
    FIELDS(MessageData, I, M)
  };
  struct MessageFile {
    std::vector<MessageData> Messages;  // an id that begins with '#' is a heading for people
    FIELDS(MessageFile, Messages)
  };

  // An id without a text gives one that names it.
  std::string GetRawMessage(std::string_view key, MessageType type = MessageType::SystemMessage) const;
  Event<> Changed;  // other texts hold now

  void InitializeStreamingAssets();  // only what comes with the program: at the start, and in another language
  void InitializeDownloadMessage();
  // What is known stays when the file is missing, empty or damaged: then it is downloaded anew, and its texts follow.
  // `add`: to those that are there.
  void LoadMessage(LoadMessageType type, const std::string& file, bool add);
  void RemoveMessage(LoadMessageType type);

  // The next ReplaceValue puts `convertString` wherever its text says `variableString`; then all are forgotten.
  void SetValue(std::string variableString, std::string convertString);
  std::string ReplaceValue(std::string message);

 protected:
  void OnInitialize() override { InitializeStreamingAssets(); }

 private:
  struct Dictionary {
    std::unordered_map<std::string, std::string> texts;
    int begun = 0;  // how often it was begun anew: what was asked for before comes too late
  };
  Dictionary& GetDictionary(LoadMessageType type);
  void Take(Dictionary& dictionary, MessageFile file, bool add);

  Dictionary system_, story_;
  std::vector<std::pair<std::string, std::string>> variableStrings_;
};
}  // namespace Live
