// The back key on the screen on which stories are read.
#include "engine/machine.h"
#include "game/story/player/message_view.h"

namespace Live {
// Closes what is open, down to the window with the words. Then the player sees the picture.
ACTION(AdventureBackKeyAction, OwnerObject messageView) { messageView.Get<MessageView>()->OnBackKey(); }
}  // namespace Live
