// Endpoints of the account platform, which gives the session that player/register asks for. They are posted there, not
// to the game server, and their answers have no Result.
#pragma once

#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("native/session", RequestGatewayNativeSessionCreate, ResponseGatewayNativeSessionCreate)
struct RequestGatewayNativeSessionCreate {
  std::string UUID;    // of the device
  int deviceType = 0;  // always 2
  std::string nativeToken;
  FIELDS(RequestGatewayNativeSessionCreate, UUID, deviceType, nativeToken)
};
struct ResponseGatewayNativeSessionCreate {
  std::string nativeSessionId;
  std::string sharedSecurityKey;  // enciphers what goes to the game server
  FIELDS(ResponseGatewayNativeSessionCreate, nativeSessionId, sharedSecurityKey)
};

ENDPOINT("api/native/v1/utility/nativetoken", RequestUtilityNativeTokenCreate, ResponseUtilityNativeTokenCreate)
struct RequestUtilityNativeTokenCreate : EmptyRequest {};
struct ResponseUtilityNativeTokenCreate {
  std::string nativeToken;
  FIELDS(ResponseUtilityNativeTokenCreate, nativeToken)
};
}  // namespace Live::Api
