// The player's account: the ids that support asks for, and the move to another device.
#include "engine/cipher.h"
#include "engine/machine.h"
#include "game/api/quorvin_manager.h"
#include "game/data/master/master_text.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/texts/message_manager.h"

namespace Live {
// The name of the account for support, with a hash that proves that it comes from the game.
ACTION(LIVE_DataManager_GetNativeTagName, std::string& nativeTagName, std::string& hash) {
  nativeTagName = DataManager::Instance()->NativeTagName();
  hash = Cipher::Md5(NetworkSetting::QuorvinSupportPageHashSalt() + nativeTagName);
}
ACTION(LIVE_DataManager_GetCustomerId, std::string& customerId) { customerId = DataManager::Instance()->CustomerId(); }

// The page on which the account gets ready to move, and the id of this device, which may be missing.
ACTION(LIVE_DataManager_GetDataTransferRegisterData, std::string& url, std::string& uuid) {
  url = NetworkSetting::QuorvinTransferRegisterUrl();
  uuid = DataManager::Instance()->Uuid();
}
// The page that takes an account to this device, which gets its id now if it has none.
ACTION(LIVE_DataManager_GetDataTransferData, std::string& url, std::string& uuid) {
  const Ref<DataManager> session = DataManager::Instance();
  if (session->Uuid().empty()) session->SetUuid(QuorvinManager::CreateUUID());
  url = NetworkSetting::QuorvinTransferDoUrl();
  uuid = session->Uuid();
}
// Tells whether this device has an id.
ACTION(LIVE_DataManager_GetDataTransferDataCheck, EventName isAvailableEvent, EventName isUnavailableEvent) {
  Send(DataManager::Instance()->Uuid().empty() ? isUnavailableEvent : isAvailableEvent);
}
ACTION(LIVE_DataManager_GetFailedToCreateUuidString, std::string& bodyString) { bodyString = TextOf("WRD80002033"); }
}  // namespace Live
