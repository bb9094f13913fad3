// What the servers have told the client for its further requests. Only the server client and the start write it.
#pragma once

#include "game/api/records/end_point.h"
#include "game/resources/resource_host.h"

namespace Live {
struct Connection : ResourceHost {
  // From the game server.
  std::string ResourceDataKey, MasterDataKey;  // parts of the addresses of the present files
  std::string MasterDataHash;
  std::vector<Api::HashData> ResourceDataHashList;
  std::string StaticFileQueryString;  // for the addresses of pages
  std::string RequestSession, ResponseSession;
  int64_t LastApiCallTime = 0;   // 0: there was none
  bool IsReviewVersion = false;  // the app store reviews this version, which uses the review servers
  // From the account server.
  std::string NativeToken, NativeSessionId, SharedSecurityKey;
  std::string IDFV;  // the device's advertising id

  // Addresses, with '/' at the end.
  std::string ApiBaseUrl() const;
  std::string ResourceUrl() const override;
  std::string MasterUrl() const override;
};
}  // namespace Live
