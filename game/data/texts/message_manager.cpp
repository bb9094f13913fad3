/*
 * Loads message files into two dictionaries, one for the system's texts and one for a story, and
 * looks texts up in them by id. LoadMessage reads the file; when that fails, it downloads the
 * file, unless it is built in, and reads it again. Take then stores the texts and tells the
 * listeners. Downloaded system texts are laid over the built-in ones, so InitializeDownloadMessage
 * has to follow InitializeStreamingAssets.
 */
#include "game/data/texts/message_file.h"

#include <algorithm>

#include "engine/canvas.h"
#include "game/data/settings/region_const.h"
#include "game/framework/utility/string_utility.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
static constexpr const char *MessageFilePath = "common/message/", *ReloadMessageFilePath = "common/story/",
                            *BuiltinMessageFilePath = "builtin/message/", *SystemMessageFile = "system_message.json";
// By LoadMessageType.
static constexpr const char* LocalPath[] = {"",      "mainstory/", "characterstory/", "substory/",   "couplingstory/",
                                            "test/", "tutorial/",  "character/",      "eventstory/", "/"};

// ---- files

static std::string PathOf(MessageManager::LoadMessageType type, const std::string& file) {
  using enum MessageManager::LoadMessageType;
  const std::string language = RegionConst::GetLanguageString();
  if (type == SystemMessage) return MessageFilePath + language + "/" + file;
  if (type == BuiltinMessage) return BuiltinMessageFilePath + language + "/" + file;
  // The type is the index here, so LocalPath must keep the order of the enum: Tutorial with
  // second.json gives common/story/tutorial/second.json. Stories have no folder for the language.
  return ReloadMessageFilePath + (LocalPath[size_t(type)] + file);
}
// Nothing, too, when there are no texts in it.
static std::optional<MessageManager::MessageFile> Read(MessageManager::LoadMessageType type, const std::string& path) {
  std::optional<MessageManager::MessageFile> file;
  if (type != MessageManager::LoadMessageType::BuiltinMessage) {
    file = ResourceManagerLogic::GetJsonToClass<MessageManager::MessageFile>(LocalFileManager::GetFilePath(path));
  } else if (const auto text = BuiltIn<TextFile>(path.substr(0, path.rfind('.')))) {
    // The file is made before it is parsed, so a failed parse has to take it away again.
    if (!FromJson(text->text, file.emplace(), path)) file.reset();
  }
  if (file && file->Messages.empty()) file.reset();
  return file;
}

std::optional<MessageManager::MessageFile> LoadMessageFile(MessageManager::LoadMessageType type,
                                                           const std::string& file) {
  return Read(type, PathOf(type, file));
}
std::string ToText(const MessageManager::MessageFile& file) {
  std::string text;
  for (const MessageManager::MessageData& message : file.Messages) text += message.I + "\n" + message.M + "\n";
  return text;
}

void MessageManager::LoadMessage(LoadMessageType type, const std::string& file, bool add) {
  Dictionary& dictionary = GetDictionary(type);
  // Counted even when this load fails later, so answers to earlier loads of this dictionary no
  // longer get in.
  if (!add) ++dictionary.begun;
  const std::string path = PathOf(type, file);
  if (auto read = Read(type, path)) return Take(dictionary, std::move(*read), add);
  if (type == LoadMessageType::BuiltinMessage) return;

  // The texts of the other language only come when the player chooses it.
  if (Files::Exists(LocalFileManager::GetFilePath(path)))
    LogError("{0} is empty or damaged, and is downloaded anew", path);
  // The lambda keeps the count of this moment. Loads with add don't raise it, so several of them
  // can be under way together, but a later reset makes their answers stale.
  VX::VX_ResourceManager::Instance()->Download(
      path, this, [this, &dictionary, type, path, add, begun = dictionary.begun](const std::string& downloaded) {
        if (downloaded.empty() || begun != dictionary.begun) return;
        if (auto read = Read(type, path)) Take(dictionary, std::move(*read), add);
      });
}
void MessageManager::Take(Dictionary& dictionary, MessageFile file, bool add) {
  // Cleared only here, with the new texts at hand, so a failed load leaves the old ones.
  if (!add) dictionary.texts.clear();
  for (MessageData& message : file.Messages) {
    if (message.I.empty() || message.I.starts_with('#')) continue;
    std::ranges::replace(message.M, '|', '\n');
    // When an id comes twice, the later text wins, within a file and across files.
    dictionary.texts.insert_or_assign(std::move(message.I), std::move(message.M));
  }
  Changed();
  Text::SayAll();
}

// This runs with the static initialization, so it only stores the lookup; the manager is asked for
// when a text needs a message.
static const bool textsFindMessages = [] {
  Text::findMessage = [](Id id) { return MessageManager::Instance()->GetRawMessage(id.Text()); };
  return true;
}();

// The first load replaces the system dictionary, downloaded texts included, and the others add to
// it, so their order decides which text an id gets.
void MessageManager::InitializeStreamingAssets() {
  Text::SetLanguage(Id(std::string_view(RegionConst::GetLanguageString())));
  LoadMessage(LoadMessageType::BuiltinMessage, "builtin_message.json", false);
  LoadMessage(LoadMessageType::BuiltinMessage, "network_message.json", true);
  LoadMessage(LoadMessageType::BuiltinMessage, "ui_builtin_message.json", true);
  LoadMessage(LoadMessageType::BuiltinMessage, SystemMessageFile, true);  // as they were when the program was made
  LoadMessage(LoadMessageType::BuiltinMessage, "master_message.json", true);
}
void MessageManager::InitializeDownloadMessage() {
  LoadMessage(LoadMessageType::SystemMessage, SystemMessageFile, true);
}

// ---- texts

MessageManager::Dictionary& MessageManager::GetDictionary(LoadMessageType type) {
  return type == LoadMessageType::SystemMessage || type == LoadMessageType::BuiltinMessage ? system_ : story_;
}
void MessageManager::RemoveMessage(LoadMessageType type) {
  Dictionary& dictionary = GetDictionary(type);
  // Without this, a download under way could fill the dictionary again after it was cleared.
  ++dictionary.begun;
  dictionary.texts.clear();
}

std::string MessageManager::GetRawMessage(std::string_view key, MessageType type) const {
  const auto& texts = (type == MessageType::StoryMessage ? story_ : system_).texts;
  const auto found = texts.find(std::string(key));
  if (found != texts.end()) return found->second;
  return Format("<Empty Message (Key: {0})>", key.empty() ? "Null" : key);
}

void MessageManager::SetValue(std::string variableString, std::string convertString) {
  variableStrings_.emplace_back(std::move(variableString), std::move(convertString));
}
std::string MessageManager::ReplaceValue(std::string message) {
  // The list is emptied before the loop starts. Replacements run in the order of SetValue, each on
  // the result of the one before: with $a to $b and then $b to x, $a ends as x.
  for (const auto& [variable, value] : std::exchange(variableStrings_, {}))
    message = HXBase::Utility::StringUtility::Replace(std::move(message), variable, value);
  return message;
}

// The outer marks are added last, so the loop doesn't turn them into 『』 too.
std::string Quoted(std::string words) {
  for (const auto& [mark, inner] : {std::pair{"\n", ""}, {"「", "『"}, {"」", "』"}})
    words = HXBase::Utility::StringUtility::Replace(std::move(words), mark, inner);
  return "「" + words + "」";
}
}  // namespace Live

template void VX::Singleton<Live::MessageManager>::Create();
