// The texts of the game by message id, in the player's language:
//
//   title_->text = MessageManager::Instance()->GetRawMessage("WRD80001121");
//
// Built-in texts are available from the first call on. Downloaded texts are added and replace those with the same id.
// The lines of a story are in a separate dictionary, which holds one episode.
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

  // An unknown id gives a placeholder with that id.
  std::string GetRawMessage(std::string_view key, MessageType type = MessageType::SystemMessage) const;
  Event<> Changed;  // the dictionaries have changed

  void InitializeStreamingAssets();  // loads the built-in texts: at the start, and after a change of the language
  void InitializeDownloadMessage();
  // Loads a file into the dictionary of its type, and downloads it first when it is missing, empty or damaged. Until
  // then the present texts stay. With `add` the new texts join the present ones; otherwise they replace them.
  void LoadMessage(LoadMessageType type, const std::string& file, bool add);
  void RemoveMessage(LoadMessageType type);

  // Registers a replacement for the next call of ReplaceValue, which applies all of them and then clears the list.
  void SetValue(std::string variableString, std::string convertString);
  std::string ReplaceValue(std::string message);

 protected:
  void OnInitialize() override { InitializeStreamingAssets(); }

 private:
  struct Dictionary {
    std::unordered_map<std::string, std::string> texts;
    int begun = 0;  // counts resets, so that an answer from before the last one is ignored
  };
  Dictionary& GetDictionary(LoadMessageType type);
  void Take(Dictionary& dictionary, MessageFile file, bool add);

  Dictionary system_, story_;
  std::vector<std::pair<std::string, std::string>> variableStrings_;
};

// Speech in quotation marks, without line breaks. Quotation marks inside of it become 『』.
std::string Quoted(std::string words);
}  // namespace Live
extern template void VX::Singleton<Live::MessageManager>::Create();
