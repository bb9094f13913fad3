// The client of the account server, which opens the session that the game server asks for.
//
//   co_await QuorvinManager::Instance()->NativeSessionCreate();
#pragma once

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

class QuorvinManager final : public VX::SingletonBehaviour<QuorvinManager> {
 public:
  // Both end when the session of DataManager has its id and key. A failure leads to the title, or tries again.
  Task NativeSessionCreate();  // for the token that the game server gave
  Task NativeTokenCreate();    // gets one from the account server first

  static std::string CreateUUID();  // 36 signs that nobody can guess, for they open the account

 private:
  // `read` returns false for an answer without what is needed.
  Task _Send(std::string address, std::string json, std::function<bool(const std::string& json)> read);
};
}  // namespace Live
