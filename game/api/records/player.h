// Endpoints of the account and the profile.
#pragma once

#include "game/api/records/data/players.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
// ---- before the login

ENDPOINT("player/nativetoken", RequestPlayerNativeToken, ResponsePlayerNativeToken, BeforeSession | WithoutClock)
struct RequestPlayerNativeToken {
  int Region = 0;
  FIELDS(RequestPlayerNativeToken, Region)
};
struct ResponsePlayerNativeToken {
  int Result = 0;
  std::string NativeToken;
  FIELDS(ResponsePlayerNativeToken, Result, NativeToken)
};

ENDPOINT("player/register", RequestPlayerRegister, ResponsePlayerRegister, BeforeSession | WithoutClock)
struct RequestPlayerRegister {
  int Region = 0;
  std::string NativeSessionId;
  std::string SystemInformation;  // a JSON record that describes the device
  std::string TerminalId;         // the advertising id of the device
  std::string DeviceId;
  FIELDS(RequestPlayerRegister, Region, NativeSessionId, SystemInformation, TerminalId, DeviceId)
};
struct ResponsePlayerRegister {
  int Result = 0;
  int PlayerId = 0;
  std::string PlayerUniqueId, NativeTagName, CustomerId;
  FIELDS(ResponsePlayerRegister, Result, PlayerId, PlayerUniqueId, NativeTagName, CustomerId)
};

ENDPOINT("player/migratecheck", RequestPlayerMigrateCheck, ResponsePlayerMigrateCheck, BeforeSession | WithoutClock)
struct RequestPlayerMigrateCheck {
  int Region = 0;
  std::string NativeSessionId;
  FIELDS(RequestPlayerMigrateCheck, Region, NativeSessionId)
};
struct ResponsePlayerMigrateCheck {
  int Result = 0;
  int NativeUserStatus = 0;  // 1: the account can be moved to this device
  FIELDS(ResponsePlayerMigrateCheck, Result, NativeUserStatus)
};

ENDPOINT("player/nativesession", RequestPlayerNativeSession, ResponsePlayerNativeSession, BeforeSession)
struct RequestPlayerNativeSession {
  std::string NativeSessionId;
  FIELDS(RequestPlayerNativeSession, NativeSessionId)
};
struct ResponsePlayerNativeSession : EmptyResponse {};

ENDPOINT("player/gettoken", RequestPlayerGetToken, ResponsePlayerGetToken, BeforeSession)
struct RequestPlayerGetToken {
  std::string PlayerUniqueId;
  FIELDS(RequestPlayerGetToken, PlayerUniqueId)
};
struct ResponsePlayerGetToken {
  int Result = 0;
  int64_t Expire = 0;
  FIELDS(ResponsePlayerGetToken, Result, Expire)
};

// ---- profile

ENDPOINT("player/playdata", RequestPlayerPlayData, ResponsePlayerPlayData, Reads)
struct RequestPlayerPlayData : EmptyRequest {};
struct ResponsePlayerPlayData {
  int Result = 0;
  std::optional<PlayerPlayData> PlayData;
  FIELDS(ResponsePlayerPlayData, Result, PlayData)
};

ENDPOINT("player/updateintro", RequestPlayerUpdateIntro, ResponsePlayerUpdateIntro)
struct RequestPlayerUpdateIntro {
  std::string Introduction;
  FIELDS(RequestPlayerUpdateIntro, Introduction)
};
using RequestTitleUpdateIntro = RequestPlayerUpdateIntro;  // its older name
struct ResponsePlayerUpdateIntro {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  FIELDS(ResponsePlayerUpdateIntro, Result, PlayerInfo)
};

ENDPOINT("player/updatename", RequestPlayerUpdateName, ResponsePlayerUpdateName)
struct RequestPlayerUpdateName {
  std::string Name;
  FIELDS(RequestPlayerUpdateName, Name)
};
struct ResponsePlayerUpdateName {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  FIELDS(ResponsePlayerUpdateName, Result, PlayerInfo)
};
}  // namespace Live::Api
