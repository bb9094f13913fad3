// The HTTP server that the game talks to, on the same machine. Each group of calls has a file of its own, with a
// function that adds them:
//
//   void AddTime(Server& server) {
//     server.Add("/api/time", [](const Request&) { return Answer{.body = ToJson(Now())}; });
//   }
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace server {
using Headers = std::vector<std::pair<std::string, std::string>>;

struct Request {
  std::string Header(std::string_view name) const;  // empty: there is none; capital letters make no difference
  std::string rest;                                 // the part of the path after that of the call
  std::string head;                                 // the first line, and the headers
  std::string body;
};
struct Answer {
  int status = 200;
  std::string body;
  Headers headers;
  std::string file = {};  // the path of one that is sent in place of the body
};
using Call = std::function<Answer(const Request&)>;  // any thread; an exception is logged and answered with status 500

// A fault that the server simulates, for tests.
struct Faults {
  std::string path;                   // applies to paths that begin with this
  int times = 1 << 30;                // number of faulty answers
  float seconds = 0;                  // delay of each answer
  int status = 0;                     // 0: unchanged
  int cutAfter = -1;                  // closes the connection after this many bytes of the body; -1: never
  bool damages = false;               // changes one byte of the body
  std::optional<Answer> answer = {};  // sent instead of making the call
};

class Server {
 public:
  // Opens the port, or any other one if it is taken. Requests wait until Start is called.
  explicit Server(int port = 0);
  ~Server();
  // A path that ends in '/' also handles all paths below it. A call that is added later takes the place of the first.
  void Add(std::string path, Call call);
  void Start();
  std::string Address() const;  // "http://127.0.0.1:40123/"
  void SetFaults(Faults faults);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

// Serves the packed files in `folder`, and their current version keys.
void AddResources(Server& server, std::string folder);
std::function<Headers()> KeyHeaders(const std::string& folder);  // the keys as headers, for the game server's answers
}  // namespace server
