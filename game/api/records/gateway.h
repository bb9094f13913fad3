// Endpoints of the account platform, which creates the session that player/register needs. These requests go to that
// platform instead of the game server, and their answers have no Result.
#pragma once

#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("native/session", RequestGatewayNativeSessionCreate, ResponseGatewayNativeSessionCreate)
struct RequestGatewayNativeSessionCreate {
  std::string UUID;    // identifies the device
  int deviceType = 0;  // always 2
  std::string nativeToken;
  FIELDS(RequestGatewayNativeSessionCreate, UUID, deviceType, nativeToken)
};
struct ResponseGatewayNativeSessionCreate {
  std::string nativeSessionId;
  std::string sharedSecurityKey;  // the key that encrypts requests to the game server
  FIELDS(ResponseGatewayNativeSessionCreate, nativeSessionId, sharedSecurityKey)
};

ENDPOINT("api/native/v1/utility/nativetoken", RequestUtilityNativeTokenCreate, ResponseUtilityNativeTokenCreate)
struct RequestUtilityNativeTokenCreate : EmptyRequest {};
struct ResponseUtilityNativeTokenCreate {
  std::string nativeToken;
  FIELDS(ResponseUtilityNativeTokenCreate, nativeToken)
};
}  // namespace Live::Api
