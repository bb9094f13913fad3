// Requests and answers of the game server. A request is posted to the path of its endpoint as JSON, and the server
// replies with an answer, also as JSON.
//
// Each area of the server has its own header: card.h declares the endpoint "card/sell" with its request and answer.
// Records that several areas share are in data/.
//
//   - Members have the same names and order as in the JSON.
//   - An answer can omit lists and records, so they are optionals. An omitted list leaves the player's data as it is,
//     while an empty list can replace a full one.
//   - Flags are 0 or 1. Other numbers with a special meaning have an enumeration in data/kinds.h.
//   - Times are Unix seconds of the server's clock.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
// What the game has to know about an endpoint besides its records. Its ENDPOINT line ends with these marks, if any.
struct EndPointMarks {
  enum Mark : unsigned {
    Reads = 1,          // takes nothing from the player. He can do without the answer: a later one tells the same
    BeforeSession = 2,  // is encrypted with the key of the settings, because there may be no other one yet
    WithoutClock = 4,   // the server's clock is not yet the player's
    TellsNewDay = 8,    // when a new day has begun, this call leads to the title
    Undisturbed = 16,   // the player plays, pays or logs in, and is not told about newer files now
  };
};

// The path, the marks and the answer of a request: EndPoint<RequestCardSell>::path is "card/sell", its Answer
// ResponseCardSell.
template <class Request> struct EndPoint;
#define ENDPOINT(address, Request, Response, ...)                    \
  struct Request;                                                    \
  struct Response;                                                   \
  template <> struct EndPoint<Request> : EndPointMarks {             \
    static constexpr std::string_view path = address;                \
    static constexpr unsigned marks = 0 __VA_OPT__(| (__VA_ARGS__)); \
    using Answer = Response;                                         \
  };

template <class T> using List = std::optional<std::vector<T>>;

struct EmptyRequest {
  FIELDS(EmptyRequest)
};
struct EmptyResponse {
  int Result = 0;  // 0 means success; every answer begins with this field
  FIELDS(EmptyResponse, Result)
};

// A file on the resource server and the SHA-1 of its contents. An HTTP header of each answer lists them.
struct HashData {
  std::string file, hash;
  FIELDS(HashData, file, hash)
};
}  // namespace Live::Api
