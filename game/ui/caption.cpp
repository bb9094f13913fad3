/*
 * Keeps the texts of one language in a table that is read on first use, and fills captions from
 * it. Speak replaces the table and then raises Changed, on which captions show themselves again.
 */
#include "game/ui/caption.h"

#include <unordered_map>

#include "engine/assets.h"
#include "engine/program.h"

namespace Ui {
REGISTER(Caption)

namespace {
struct Message {
  std::string I, M;
  FIELDS(Message, I, M)
};
struct MessageFile {
  std::vector<Message> Messages;
  FIELDS(MessageFile, Messages)
};

Id language;
std::unordered_map<Id, std::string> texts;

void Read(Id spoken) {
  language = spoken;
  const std::string path = spoken == "ja" ? "messages/messages_ja" : "messages/messages_tw";
  const Ref<TextFile> file = BuiltIn<TextFile>(path);
  MessageFile all;
  // If reading fails, the former texts stay. The language is already set, so Language() does not
  // try again at each call.
  if (!file || !FromJson(file->text, all, path)) return;
  texts.clear();
  for (Message& message : all.Messages) texts[Id(message.I)] = std::move(message.M);
  Text::SetLanguage(spoken);
}
}  // namespace

Event<> Words::Changed;

Id Words::Language() {
  if (!language) Read(Program::Option("language") == "ja" ? Id("ja") : Id("tw"));
  return language;
}
const std::string& Words::Of(Id id) {
  // Called for its side effect of loading the texts.
  Language();
  const auto [found, isNew] = texts.try_emplace(id);
  if (isNew) found->second = id.Text();
  return found->second;
}
void Words::Speak(Id spoken) {
  if (spoken == Language()) return;
  Read(spoken);
  Changed();
}

void Caption::Awake() {
  Words::Changed.Add(this, &Caption::Show);
  Show();
}
void Caption::Show() {
  std::string text = Words::Of(id);
  for (size_t i = 0; i < values.size(); ++i) {
    const std::string mark = "{" + std::to_string(i) + "}";
    // Replaces the first occurrence of each mark: "{0}/{1}" with 3 and 5 reads "3/5".
    if (const size_t at = text.find(mark); at != text.npos) text.replace(at, mark.size(), values[i]);
  }
  Object()->Get<Text>()->text = text;
}
}  // namespace Ui
