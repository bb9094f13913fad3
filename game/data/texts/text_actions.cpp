// The texts of messages.
#include "engine/machine.h"
#include "engine/text.h"
#include "game/data/texts/message_manager.h"

namespace Live {
ACTION(LIVE_MessageManager_GetRawMessage, MessageId _messageKey, std::string& _message) {
  _message = MessageManager::Instance()->GetRawMessage(_messageKey.Text());
}
}  // namespace Live
