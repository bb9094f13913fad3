#include "tools/server/server.h"

#include <httplib.h>

#include <map>
#include <mutex>
#include <thread>

#include "engine/log.h"
#include "engine/utf8.h"

namespace server {
static constexpr size_t kThreads = 16;         // as many clients can be slow at the same time
static constexpr size_t kMostBody = 64 << 10;  // the game sends less

std::string Request::Header(std::string_view name) const {
  for (const auto& [known, value] : headers)
    if (std::ranges::equal(known, name, {}, engine::ToLower, engine::ToLower)) return value;
  return {};
}

struct Server::Inside {
  const Call* Find(const std::string& path, Request& request) const;
  std::optional<Faults> TakeFaults(const std::string& path);
  void Answer(const httplib::Request& asked, httplib::Response& response);

  httplib::Server http;
  int port = 0;
  socket_t socket = INVALID_SOCKET;
  std::thread thread;
  std::map<std::string, Call, std::greater<>> calls;  // the longest matching path is found first
  std::mutex mutex;
  Faults faults{.times = 0};
};

const Call* Server::Inside::Find(const std::string& path, Request& request) const {
  for (auto at = calls.lower_bound(path); at != calls.end(); ++at)
    if (path == at->first || (at->first.back() == '/' && path.starts_with(at->first))) {
      request.rest = path.substr(at->first.size());
      return &at->second;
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
static void Send(const Answer& answer, size_t size, httplib::Response& response) {
  response.status = answer.status;
  for (const auto& [name, value] : answer.headers) response.set_header(name, value);
  const char* type = "application/octet-stream";
  if (size >= answer.body.size()) return response.set_content(answer.body, type);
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
  else if (const Call* call = Find(asked.path, request)) try {
      answer = (*call)(request);
    } catch (...) {
      engine::LogException(asked.path);
      answer = {.status = 500};
    }
  if (fault && fault->damages && !answer.body.empty()) answer.body[answer.body.size() / 2] ^= 1;
  Send(answer, fault && fault->cutAfter >= 0 ? size_t(fault->cutAfter) : answer.body.size(), response);
}

Server::Server(int port) : inside_(std::make_unique<Inside>()) {
  httplib::Server& http = inside_->http;
  const auto answer = [this](const httplib::Request& asked, httplib::Response& response) {
    inside_->Answer(asked, response);
  };
  http.Get(".*", answer).Post(".*", answer);
  http.new_task_queue = [] { return new httplib::ThreadPool(kThreads); };
  http.set_keep_alive_max_count(1);  // a client that keeps its connection would keep a thread
  http.set_tcp_nodelay(true);        // the body of an answer does not wait until the client confirms its headers
  http.set_payload_max_length(kMostBody);
  http.set_pre_routing_handler([](const httplib::Request& asked, httplib::Response& response) {
    using enum httplib::Server::HandlerResponse;
    if (!asked.has_header("Transfer-Encoding")) return Unhandled;
    response.status = 411;  // it does not tell how much will come
    return Handled;
  });
  http.set_socket_options([this](socket_t socket) {  // by default two servers could share a port
    const int yes = 1;
    ::setsockopt(inside_->socket = socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  const bool isOpen = port && http.bind_to_port("127.0.0.1", port);
  inside_->port = isOpen ? port : http.bind_to_any_port("127.0.0.1");
  if (inside_->port < 0) engine::Fail("there is no free port on this machine");
  ::listen(inside_->socket, SOMAXCONN);  // the library lets only five callers wait, and may hang up on the others
}
Server::~Server() {
  inside_->http.stop();
  if (inside_->thread.joinable()) inside_->thread.join();
}
void Server::Add(std::string path, Call call) { inside_->calls[std::move(path)] = std::move(call); }
void Server::Start() {
  inside_->thread = std::thread([this] { inside_->http.listen_after_bind(); });
  while (!inside_->http.is_running()) std::this_thread::yield();
}
std::string Server::Address() const { return "http://127.0.0.1:" + std::to_string(inside_->port) + "/"; }
void Server::SetFaults(Faults faults) {
  const std::lock_guard lock(inside_->mutex);
  inside_->faults = std::move(faults);
}
}  // namespace server
