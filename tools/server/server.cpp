#include "tools/server/server.h"

#include <sys/stat.h>

#include <map>
#include <mutex>
#include <thread>

#include "engine/files.h"
#include "engine/log.h"
#include "tools/server/connections.h"

namespace server {
static constexpr size_t kMostBody = 64 << 10;  // the game sends less

std::string Request::Header(std::string_view name) const { return std::string(HeaderOf(head, name)); }

struct Server::Inside {
  explicit Inside(int port) : connections(port, [this](const std::string& request) { return ReplyTo(request); }) {}
  std::shared_ptr<const Call> Find(const std::string& path, Request& request);
  std::optional<Faults> TakeFaults(const std::string& path);
  Answer AnswerTo(const std::string& path, Request request);
  Reply ReplyTo(const std::string& text);

  std::mutex mutex;
  std::map<std::string, std::shared_ptr<const Call>, std::greater<>> calls;  // the longest path is found first
  Faults faults{.times = 0};
  Connections connections;
};

std::shared_ptr<const Call> Server::Inside::Find(const std::string& path, Request& request) {
  const std::lock_guard lock(mutex);
  for (auto at = calls.lower_bound(path); at != calls.end(); ++at)
    if (path == at->first || (at->first.back() == '/' && path.starts_with(at->first))) {
      request.rest = path.substr(at->first.size());
      return at->second;
    }
  return nullptr;
}
std::optional<Faults> Server::Inside::TakeFaults(const std::string& path) {
  const std::lock_guard lock(mutex);
  if (!path.starts_with(faults.path) || faults.times <= 0) return {};
  --faults.times;
  return faults;
}

Answer Server::Inside::AnswerTo(const std::string& path, Request request) {
  if (!request.Header("Transfer-Encoding").empty()) return {.status = 411};  // it does not tell how much will come
  if (request.body.size() > kMostBody) return {.status = 413};
  if (const auto call = Find(path, request)) try {
      return (*call)(request);
    } catch (...) {
      engine::LogException(path);
      return {.status = 500};
    }
  return {.status = 404};
}

static Reply ReplyWith(Answer answer) {
  Reply reply;
  size_t size = answer.body.size();
  if (!answer.file.empty()) {
    std::FILE* const file = std::fopen(answer.file.c_str(), "rbe");
    if (!file) engine::Fail(answer.file + " cannot be read");
    reply.file.reset(file, std::fclose);
    struct stat about {};
    ::fstat(::fileno(file), &about);
    size = size_t(about.st_size);
  }
  reply.text = "HTTP/1.1 " + std::to_string(answer.status) + " \r\nConnection: close\r\n";
  answer.headers.emplace_back("Content-Length", std::to_string(size));
  for (const auto& [name, value] : answer.headers) reply.text += name + ": " + value + "\r\n";
  reply.text += "\r\n" + answer.body;
  return reply;
}

// A request is "POST /path?more HTTP/1.1", headers, an empty line, and the body. The game uses nothing else of HTTP:
// whoever asks for parts of a file gets all of it, and a packed body is taken as it is.
Reply Server::Inside::ReplyTo(const std::string& text) {
  const size_t from = text.find(' ') + 1, end = text.find("\r\n\r\n");
  if (!from || end == text.npos) return ReplyWith({.status = 400});
  const std::string path = text.substr(from, text.find_first_of(" ?\r", from) - from);
  const std::optional<Faults> fault = TakeFaults(path);
  if (fault) std::this_thread::sleep_for(std::chrono::duration<float>(fault->seconds));
  if (fault && fault->status) return ReplyWith({.status = fault->status});

  Answer answer = fault && fault->answer ? *fault->answer
                                         : AnswerTo(path, {.head = text.substr(0, end), .body = text.substr(end + 4)});
  if (!fault) {
    Reply reply = ReplyWith(std::move(answer));
    if (text.starts_with("HEAD ")) reply = {.text = reply.text.substr(0, reply.text.find("\r\n\r\n") + 4)};
    return reply;
  }
  if (!answer.file.empty()) answer.body = engine::Files::Read(std::exchange(answer.file, {})).value();
  if (fault->damages && !answer.body.empty()) answer.body[answer.body.size() / 2] ^= 1;
  Reply reply = ReplyWith(answer);
  const size_t cut = answer.body.size() - std::min(answer.body.size(), size_t(fault->cutAfter));  // none for -1
  reply.text.resize(reply.text.size() - cut);
  return reply;
}

Server::Server(int port) : inside_(std::make_unique<Inside>(port)) {}
Server::~Server() = default;
void Server::Add(std::string path, Call call) {
  const std::lock_guard lock(inside_->mutex);
  inside_->calls[std::move(path)] = std::make_shared<const Call>(std::move(call));
}
void Server::Start() { inside_->connections.Start(); }
std::string Server::Address() const { return "http://127.0.0.1:" + std::to_string(inside_->connections.Port()) + "/"; }
void Server::SetFaults(Faults faults) {
  const std::lock_guard lock(inside_->mutex);
  inside_->faults = std::move(faults);
}
}  // namespace server
