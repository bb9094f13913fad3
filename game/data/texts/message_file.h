// The contents of single files of texts, which the dictionaries don't take up.
#pragma once

#include "game/data/texts/message_manager.h"

namespace Live {
// Nothing when the file is missing, empty or damaged.
std::optional<MessageManager::MessageFile> LoadMessageFile(MessageManager::LoadMessageType type,
                                                           const std::string& file);
std::string ToText(const MessageManager::MessageFile& file);  // a line for each id, and one for its text
}  // namespace Live
