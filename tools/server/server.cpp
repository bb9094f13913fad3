#include "tools/server/server.h"

#include <httplib.h>

#include <map>
#include <mutex>
#include <thread>

#include "engine/log.h"
#include "engine/utf8.h"
#include "tools/server/connections.h"

namespace server {
static constexpr size_t kMostBody = 64 << 10;  // the game sends less

std::string Request::Header(std::string_view name) const {
  for (const auto& [known, value] : headers)
    if (std::ranges::equal(known, name, {}, engine::ToLower, engine::ToLower)) return value;
  return {};
}

namespace {
// The library reads a request from it, and writes the answer.
class Exchange : public httplib::Stream {
 public:
  explicit Exchange(std::string_view request) : left_(request) {}
  bool is_readable() const override { return !left_.empty(); }
  bool is_writable() const override { return true; }
  ssize_t read(char* to, size_t size) override {
    const size_t count = left_.copy(to, size);
    left_.remove_prefix(count);
    return ssize_t(count);
  }
  ssize_t write(const char* from, size_t size) override { return answer.append(from, size), ssize_t(size); }
  void get_remote_ip_and_port(std::string&, int&) const override {}
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return INVALID_SOCKET; }
  std::string answer;

 private:
  std::string_view left_;
};
}  // namespace

struct Server::Inside : httplib::Server {
  explicit Inside(int port);
  std::shared_ptr<const Call> Find(const std::string& path, Request& request);
  std::optional<Faults> TakeFaults(const std::string& path);
  void Answer(const httplib::Request& asked, httplib::Response& response);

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

// Closes the connection after `size` bytes of the body.
static void Send(Answer answer, size_t size, httplib::Response& response) {
  response.status = answer.status;
  for (const auto& [name, value] : answer.headers) response.set_header(name, value);
  const char* type = "application/octet-stream";
  if (size >= answer.body.size()) {
    response.set_content("", type);
    response.body = std::move(answer.body);
    return;
  }
  response.set_content_provider(answer.body.size(), type,
                                [=, body = answer.body](size_t from, size_t, httplib::DataSink& sink) {
                                  return from < size && sink.write(body.data() + from, size - from);
                                });
}
void Server::Inside::Answer(const httplib::Request& asked, httplib::Response& response) {
  const std::optional<Faults> fault = TakeFaults(asked.path);
  if (fault) std::this_thread::sleep_for(std::chrono::duration<float>(fault->seconds));
  if (fault && fault->status) return void(response.status = fault->status);

  Request request{.headers = {asked.headers.begin(), asked.headers.end()}, .body = asked.body};
  server::Answer answer{.status = 404};
  if (fault && fault->answer) answer = *fault->answer;
  else if (const auto call = Find(asked.path, request)) try {
      answer = (*call)(request);
    } catch (...) {
      engine::LogException(asked.path);
      answer = {.status = 500};
    }
  if (fault && fault->damages && !answer.body.empty()) answer.body[answer.body.size() / 2] ^= 1;
  const size_t size = fault && fault->cutAfter >= 0 ? size_t(fault->cutAfter) : answer.body.size();
  Send(std::move(answer), size, response);
}

Server::Inside::Inside(int port)
    : connections(port, [this](const std::string& request) {
        Exchange exchange(request);
        bool isClosed = false;
        process_request(exchange, true, isClosed, nullptr);
        return std::move(exchange.answer);
      }) {
  const auto answer = [this](const httplib::Request& asked, httplib::Response& response) { Answer(asked, response); };
  Get(".*", answer).Post(".*", answer);
  set_payload_max_length(kMostBody);
  set_pre_routing_handler([](const httplib::Request& asked, httplib::Response& response) {
    using enum httplib::Server::HandlerResponse;
    if (!asked.has_header("Transfer-Encoding")) return Unhandled;
    response.status = 411;  // it does not tell how much will come
    return Handled;
  });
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
