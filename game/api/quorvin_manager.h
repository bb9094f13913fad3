// The client of the account server, which opens the session that the game server asks for.
//
//   co_await QuorvinManager::Instance()->NativeSessionCreate();
#pragma once

#include "engine/cipher.h"
#include "game/api/api_call.h"
#include "game/framework/singleton.h"

namespace Live {
// Describes the device at registration.
struct SystemInformation {
  SystemInformation();
  std::string OsType, ProcessorType;
  int MemorySize = 0;  // megabytes
  std::string IOSGen, DeviceModel, DeviceType = "Handheld", GraphicsDeviceName;
  FIELDS(SystemInformation, OsType, ProcessorType, MemorySize, IOSGen, DeviceModel, DeviceType, GraphicsDeviceName)
};

// What a signed request to the account platform carries in its header.
struct QuorvinRequestHeader {
  std::string oauth_nonce, oauth_signature, oauth_signature_method = "HMAC-SHA1", oauth_timestamp, oauth_token,
                                            oauth_version = "1.0";
  FIELDS(QuorvinRequestHeader, oauth_nonce, oauth_signature, oauth_signature_method, oauth_timestamp, oauth_token,
         oauth_version)
};

class QuorvinManager final : public VX::SingletonBehaviour<QuorvinManager> {
 public:
  // Both tasks end when DataManager has the id and the key of the session. After a failure the game retries or returns
  // to the title screen.
  Task NativeSessionCreate();  // uses the token from the game server
  Task NativeTokenCreate();    // first requests a token from the account server

  static std::string CreateUUID();  // 36 random characters, unguessable because they give access to the account
  // Gives this device a UUID if it has none. False: it could not be kept for the next start. The player reads that, and
  // comes to the title.
  static bool CheckUUID();

  // Texts for signatures.
  static std::string calcMd5(std::string_view text) { return Cipher::Md5(text); }
  static std::string ToHexString(std::string_view bytes) { return Cipher::ToHex(bytes); }
  static std::string FromHexString(std::string_view text) { return Cipher::FromHex(text); }
  static std::string GetValue(const std::vector<std::string>& list) { return list.empty() ? "" : list.front(); }

 private:
  // `read` returns false if the answer lacks required data.
  Task _Send(std::string address, std::string json, std::function<bool(const std::string& json)> read);
};
}  // namespace Live
