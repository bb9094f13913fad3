// How the game server is called: a request record is posted to the path of its endpoint, and an answer record comes
// back, both as JSON.
//
// Each area of the server has its header here: "card/sell" stands in card.h, its request and its answer below it. What
// several areas carry stands in data/.
//
//   - Members have the names and the order of the JSON.
//   - An answer may leave out lists and records. They are optionals there, for what is absent changes nothing in the
//     player's data, while an empty list may replace a full one.
//   - Flags are 0 or 1. The other kinds are named in data/kinds.h.
//   - Times are Unix seconds by the server's clock.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
// Of a request: its path, and the Answer that comes back. EndPoint<RequestCardSell>::path is "card/sell".
template <class Request> struct EndPoint;
#define ENDPOINT(address, Request, Response)          \
  struct Request;                                     \
  struct Response;                                    \
  template <> struct EndPoint<Request> {              \
    static constexpr std::string_view path = address; \
    using Answer = Response;                          \
  };

template <class T> using List = std::optional<std::vector<T>>;

struct EmptyRequest {
  FIELDS(EmptyRequest)
};
struct EmptyResponse {
  int Result = 0;  // 0: success. Every answer begins with it.
  FIELDS(EmptyResponse, Result)
};

// A file that the resource server has, and the SHA-1 of its contents. A header of each answer lists them.
struct HashData {
  std::string file, hash;
  FIELDS(HashData, file, hash)
};
}  // namespace Live::Api
