// How calls fail. The first digit of a server's result tells what the game does: see BehaviorErrorCode.
#pragma once

#include "game/framework/http_request.h"

namespace Live {
// Failures of the connection.
enum class NetworkError {
  ERROR_ABORTED = 1010,
  ERROR_NETWORK_ERROR = 1020,
  ERROR_HTTP_ERROR = 1030,
  ERROR_TIME_OUT = 1040,
  ERROR_CONNECTION_TIMED_OUT = 1050,
  ERROR_VALIDATE = 1699,
  ERROR_SQLITE = 1799,
  ERROR_DISK_WRITE = 1899,
  ERROR_UNDEFINED = 1999,
};
NAMES(NetworkError, ERROR_ABORTED, ERROR_NETWORK_ERROR, ERROR_HTTP_ERROR, ERROR_TIME_OUT, ERROR_CONNECTION_TIMED_OUT,
      ERROR_VALIDATE, ERROR_SQLITE, ERROR_DISK_WRITE, ERROR_UNDEFINED)
NetworkError ToNetworkError(VX::VX_HttpRequestState state);
// For a request that has ended with an error status, which is no failure of the connection: logs its address, and
// returns the name for the dialog, "HTTP 404".
std::string TellHttpError(const VX::VX_HttpRequest& request);

enum class BehaviorErrorCode {
  CLIENT_ACTION_NULL,
  CLIENT_ACTION_TO_TITLE,
  CLIENT_ACTION_RETRY,
  CLIENT_ACTION_NOTHING,  // the caller handles the error
  CLIENT_ACTION_IGNORE,   // the same
  CLIENT_ACTION_STOP,
  CLIENT_MAINTENANCE_PARTIAL,
  CLIENT_MAINTENANCE_TOTAL,
  CLIENT_FORCE_UPDATE,
};

// Results with a special meaning.
enum class ApiError {
  ERROR_RESPONSE_PARSE_FAILURED = 999900,  // set by the game when it cannot read the answer
  // With the next three, the server does not know the device's account.
  ERROR_QUORVIN_LOGIN_NOT_FIND = 1170004,
  ERROR_SYSTEM_PLAYERTOKEN_WRONG = 1190106,
  ERROR_SYSTEM_PLAYER_PUBLIC_ID_NOT_FIND = 1190114,
  ERROR_SYSTEM_PLAYERTOKEN_EXPIRED = 1190108,
  ERROR_ABNORMAL_EXCEPTION = 2999999,  // nobody expected this; another attempt can succeed
  ERROR_MAINTENANCE_PARTIAL = 6700000,
  ERROR_MAINTENANCE_ALL = 7700000,
};
NAMES(ApiError, ERROR_RESPONSE_PARSE_FAILURED, ERROR_QUORVIN_LOGIN_NOT_FIND, ERROR_SYSTEM_PLAYERTOKEN_WRONG,
      ERROR_SYSTEM_PLAYER_PUBLIC_ID_NOT_FIND, ERROR_SYSTEM_PLAYERTOKEN_EXPIRED, ERROR_ABNORMAL_EXCEPTION,
      ERROR_MAINTENANCE_PARTIAL, ERROR_MAINTENANCE_ALL)
}  // namespace Live
