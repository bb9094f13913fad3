// The server that the game talks to, on this machine. Each group of calls stands in a file of its own, with a function
// that adds them:
//
//   void AddTime(Server& server) {
//     server.Add("/api/time", [](const Request&) { return Answer{.body = ToJson(Now())}; });
//   }
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace server {
using Headers = std::vector<std::pair<std::string, std::string>>;

struct Request {
  std::string rest;  // of the path, behind that of the call
  Headers headers;   // names in small letters
  std::string body;
};
struct Answer {
  int status = 200;
  std::string body;
  Headers headers;
};
using Call = std::function<Answer(const Request&)>;  // on any thread; what it throws is logged, and becomes status 500

// What goes wrong on purpose, for tests.
struct Faults {
  std::string path;      // of these calls, as it begins; all others are as always
  int times = 1 << 30;   // so many answers, then all is well
  float seconds = 0;     // they come so much later
  int status = 0;        // they refuse with this one
  int cutAfter = -1;     // the connection ends after so many bytes of the body
  bool damages = false;  // one byte of the body is another one
};

class Server {
 public:
  Server();  // has its address, where requests wait for Start()
  ~Server();
  // A path that ends in '/' is that of all below it.
  void Add(std::string path, Call call);
  void Start();
  std::string Address() const;  // "http://127.0.0.1:40123/"
  void SetFaults(Faults faults);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

// The files that were packed into `folder`, and the keys under which they are found now.
void AddResources(Server& server, std::string folder);
std::function<Headers()> KeyHeaders(const std::string& folder);  // the same, as the game's answers carry them
}  // namespace server
