// Servers on this machine, for tests: one that works and one that does not.
#pragma once

#include <arpa/inet.h>
#include <httplib.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <string>
#include <thread>
#include <vector>

namespace engine {
// Runs servers on threads of their own that end with their objects. ServerOf puts an httplib
// server on a free port: Start must come before At, because the port is known only then, and the
// destructor stops and joins. RudeServer works on a bare socket instead, so its words need not be
// HTTP, and it listens as soon as it is made.
template <class Base> struct ServerOf : Base {
  using Base::Base;
  int port = 0;
  std::thread thread;
  void Start() {
    this->set_keep_alive_timeout(1);  // it waits so long at its end
    port = this->bind_to_any_port("0.0.0.0");
    thread = std::thread([this] { this->listen_after_bind(); });
    while (!this->is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  std::string At(const std::string& path) { return "http://127.0.0.1:" + std::to_string(port) + path; }
  ~ServerOf() {
    this->stop();
    if (thread.joinable()) thread.join();
  }
};
using Server = ServerOf<httplib::Server>;

// Says the same to everybody, whatever was asked.
class RudeServer {
 public:
  RudeServer(std::string words, bool stays) : words_(std::move(words)), stays_(stays) {
    // No port is set here, so the system picks a free one, which getsockname reads back.
    sockaddr_in address = {.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
    listen(socket_, 10);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread_ = std::thread([this] {
      for (int guest; (guest = accept(socket_, nullptr, nullptr)) >= 0;) {
        ++calls;
        char asked[1000];
        // Without MSG_NOSIGNAL, a guest who has already hung up could end the whole process with
        // SIGPIPE.
        if (recv(guest, asked, sizeof asked, 0) > 0) send(guest, words_.data(), words_.size(), MSG_NOSIGNAL);
        if (stays_) guests_.push_back(guest);
        else close(guest);
      }
    });
  }
  ~RudeServer() {
    // This makes the waiting accept fail, which ends the loop. After the join nobody else touches
    // guests_, so it needs no lock.
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
    for (const int guest : guests_) close(guest);
  }
  std::string At(const std::string& path) { return "http://127.0.0.1:" + std::to_string(port) + path; }
  int port;
  std::atomic<int> calls = 0;

 private:
  std::string words_;
  bool stays_;
  int socket_ = socket(AF_INET, SOCK_STREAM, 0);
  std::vector<int> guests_;
  std::thread thread_;
};
}  // namespace engine
