#include "engine/http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/x509v3.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/engine.h"
#include "engine/files.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "testing/local_server.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {
struct Asking : Thing {
  std::vector<HttpAnswer> answers;
  std::vector<int64_t> received;
  int64_t total = -1;

  Ref<HttpCall> Send(HttpRequest request) {
    return HttpCall::Send(
        std::move(request), this, [this](HttpAnswer answer) { answers.push_back(std::move(answer)); },
        [this](int64_t now, int64_t all) { received.push_back(now), total = all; });
  }
  HttpAnswer Ask(HttpRequest request) {
    Send(std::move(request));
    return Wait();
  }
  HttpAnswer Wait() {
    StepUntil([this] { return !answers.empty(); });
    if (answers.size() != 1) return {.body = std::to_string(answers.size()) + " answers"};
    HttpAnswer answer = std::move(answers[0]);
    answers.clear();
    return answer;
  }
};

std::string HeaderOf(const HttpAnswer& answer, std::string_view name) {
  for (const auto& [itsName, value] : answer.headers)
    if (itsName == name) return value;
  return "none";
}

TEST(Http, CarriesBytesBothWays) {
  Server server;
  std::vector<int> ports;
  server.Post("/echo", [&](const httplib::Request& request, httplib::Response& response) {
    ports.push_back(request.remote_port);
    response.status = request.get_header_value("Status") == "500" ? 500 : 200;
    response.set_header("Player-Token", request.get_header_value("Token") + request.get_header_value("Content-Type"));
    response.set_content(request.body, "text/plain");
  });
  server.Get("/leads", [&](auto&, httplib::Response& response) {
    response.set_header("Old", "1");
    response.set_redirect("/here");
  });
  server.Get("/here", [](auto&, httplib::Response& response) { response.set_content("here", "text/plain"); });
  server.Start();

  Asking asking;
  const std::string bytes("\0\r\n\xff binary", 11);
  HttpAnswer answer = asking.Ask({.address = server.At("/echo"), .headers = {{"Token", "t:1"}}, .body = bytes});
  EXPECT_EQ(answer.failure, HttpFailure::None);
  EXPECT_EQ(answer.status, 200);
  EXPECT_EQ(answer.body, bytes);
  EXPECT_EQ(HeaderOf(answer, "player-token"), "t:1");
  answer = asking.Ask({.address = server.At("/echo"), .headers = {{"Status", "500"}}, .body = "x"});
  EXPECT_EQ(answer.failure, HttpFailure::None);
  EXPECT_EQ(answer.status, 500);
  EXPECT_EQ(answer.body, "x");
  answer = asking.Ask({.address = server.At("/echo"), .body = ""});
  EXPECT_TRUE(answer.status == 200 && answer.body.empty());
  EXPECT_EQ(ports, std::vector(3, ports[0]));  // all requests use the same connection

  answer = asking.Ask({.address = server.At("/leads")});
  EXPECT_EQ(answer.body, "here");
  EXPECT_EQ(HeaderOf(answer, "old"), "none");
  answer = asking.Ask({.address = server.At("/here"), .headers = {{"A", "b\r\nInjected: 1"}}});
  EXPECT_EQ(answer.failure, HttpFailure::NoConnection);
}

TEST(Http, SpeaksPlainlyOnlyToThisMachine) {
  Server server;
  int reached = 0;
  server.Get("/away", [&](auto&, httplib::Response& response) {
    response.set_redirect("http://127.0.0.2:" + std::to_string(server.port) + "/there");
  });
  server.Get("/there", [&](auto&, auto&) { ++reached; });
  server.Start();
  Asking asking;
  for (const std::string& address : {server.At("/away"), "http://127.0.0.2:" + std::to_string(server.port) + "/there",
                                     std::string("http://example.com/"), std::string("file:///etc/passwd"),
                                     std::string("ftp://127.0.0.1/"), std::string("")})
    EXPECT_EQ(asking.Ask({.address = address}).failure, HttpFailure::NoConnection) << address;
  EXPECT_EQ(reached, 0);
}

TEST(Http, TrustsNoUnknownCertificate) {
  const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  const std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -100);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 10000);
  X509_set_pubkey(certificate.get(), key.get());
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
  X509_set_issuer_name(certificate.get(), name);
  X509_sign(certificate.get(), key.get(), EVP_sha256());

  ServerOf<httplib::SSLServer> server(certificate.get(), key.get());
  std::atomic<int> reached = 0;
  server.Get("/", [&](auto&, auto&) { ++reached; });
  server.Start();
  const std::string host = "localhost:" + std::to_string(server.port);
  httplib::Client careless("https://" + host);
  careless.enable_server_certificate_verification(false);
  ASSERT_TRUE(careless.Get("/"));
  Asking asking;
  EXPECT_EQ(asking.Ask({.address = "https://" + host + "/"}).failure, HttpFailure::NoConnection);
  EXPECT_EQ(reached, 1);
}

TEST(Http, SetsNothingAsideForAnswersBeyondAllSizes) {
  const TestFolder folder;
  Server server;
  server.Get("/endless", [](auto&, httplib::Response& response) {
    response.set_content_provider(size_t(1) << 40, "a/b",
                                  [](size_t, size_t, httplib::DataSink& sink) { return sink.write("more", 4); });
  });
  server.Start();
  Asking asking;
  const std::string path = Files::Saved("endless");
  EXPECT_EQ(asking.Ask({.address = server.At("/endless"), .file = path}).failure, HttpFailure::NoConnection);
  EXPECT_EQ(asking.Ask({.address = server.At("/endless")}).failure, HttpFailure::NoConnection);
  EXPECT_FALSE(Files::Exists(path));
}

TEST(Http, WritesLargeFilesAndTellsHowFarItIs) {
  const TestFolder folder;
  Server server;
  std::string large(20'000'000, 0);
  for (size_t i = 0; i < large.size(); ++i) large[i] = char(i * i >> 7);
  server.Get("/large", [&](auto&, httplib::Response& response) {
    response.set_content_provider(large.size(), "a/b", [&](size_t from, size_t size, httplib::DataSink& sink) {
      if (from > large.size() / 2) std::this_thread::sleep_for(1ms);
      return sink.write(large.data() + from, std::min<size_t>(size, 200'000));
    });
  });
  server.Get("/empty", [](auto&, auto&) {});
  server.Start();
  Asking asking;
  const std::string path = Files::Saved("downloads/large");
  const HttpAnswer answer = asking.Ask({.address = server.At("/large"), .file = path});
  EXPECT_EQ(answer.status, 200);
  EXPECT_EQ(answer.body, "");
  EXPECT_TRUE(Files::Read(path) == large);
  EXPECT_GT(asking.received.size(), 2u);
  EXPECT_TRUE(std::is_sorted(asking.received.begin(), asking.received.end()));
  EXPECT_EQ(asking.received.back(), int64_t(large.size()));
  EXPECT_EQ(asking.total, int64_t(large.size()));

  const HttpAnswer missing = asking.Ask({.address = server.At("/missing"), .file = path});
  EXPECT_EQ(missing.status, 404);
  EXPECT_TRUE(Files::Read(path) == large);

  std::signal(SIGXFSZ, SIG_IGN);  // a limit for the size of files simulates a full disk
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit full{5'000'000, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_EQ(asking.Ask({.address = server.At("/large"), .file = path}).failure, HttpFailure::DiskFull);
  setrlimit(RLIMIT_FSIZE, &usual);
  EXPECT_TRUE(Files::Read(path) == large);
  EXPECT_EQ(Files::List(Files::Saved("downloads")).size(), 1u);

  EXPECT_EQ(asking.Ask({.address = server.At("/empty"), .file = path}).failure, HttpFailure::None);
  EXPECT_EQ(Files::Read(path), "");
}

TEST(Http, EndsWhateverTheServerDoes) {
  const TestFolder folder;
  const std::string path = Files::Saved("file"), half = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
  Files::Write(path, "old");
  struct Case {
    std::string words;
    bool stays;
    HttpFailure failure;
  };
  for (const Case& c :
       {Case{"", false, HttpFailure::NoConnection},
        {"nonsense\r\n\r\n", false, HttpFailure::NoConnection},
        {half, false, HttpFailure::NoConnection},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n4\r\nhalf\r\n", false, HttpFailure::NoConnection},
        {"HTTP/1.1 200 OK\r\nContent-Length: -5\r\n\r\nhalf", false, HttpFailure::NoConnection},
        {"", true, HttpFailure::TimedOut},
        {half, true, HttpFailure::TimedOut}}) {
    RudeServer server(c.words, c.stays);
    const std::string address = "http://127.0.0.1:" + std::to_string(server.port) + "/";
    Asking asking;
    for (const std::string& file : {std::string(), path}) {
      const HttpAnswer answer = asking.Ask({.address = address, .file = file, .silentSeconds = 0.2f});
      EXPECT_EQ(answer.failure, c.failure) << c.words;
      EXPECT_EQ(answer.body, "");
      EXPECT_EQ(answer.status, 0);
    }
    EXPECT_EQ(Files::Read(path), "old");
    EXPECT_EQ(Files::List(folder.path).size(), 1u);
  }
  Asking asking;
  EXPECT_EQ(asking.Ask({.address = "http://127.0.0.1:1/"}).failure, HttpFailure::NoConnection);
}

TEST(Http, GivesUpWhenNobodyTakesTheCall) {
  const int busy = socket(AF_INET, SOCK_STREAM, 0);  // its queue is full, so further connections get no answer
  sockaddr_in address = {.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  bind(busy, reinterpret_cast<sockaddr*>(&address), size);
  listen(busy, 0);
  getsockname(busy, reinterpret_cast<sockaddr*>(&address), &size);
  std::vector<int> others;
  for (int i = 0; i < 3; ++i) {
    others.push_back(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0));
    connect(others.back(), reinterpret_cast<sockaddr*>(&address), size);
  }
  Asking asking;
  const std::string at = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
  EXPECT_EQ(asking.Ask({.address = at, .connectSeconds = 0.2f, .silentSeconds = 5}).failure,
            HttpFailure::ConnectionTimedOut);
  for (const int other : others) close(other);
  close(busy);
}

TEST(Http, AnswersOnceAndOnlyTheLiving) {
  const TestFolder folder;
  const std::string words = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", path = Files::Saved("file");
  RudeServer silent(words, true);
  Server server;
  server.Get("/", [](auto&, httplib::Response& response) { response.set_content("yes", "text/plain"); });
  server.Start();
  const std::string slow = "http://127.0.0.1:" + std::to_string(silent.port) + "/";

  Asking stays;
  const Ref<HttpCall> call = stays.Send({.address = slow, .file = path});
  StepUntil([&] { return !stays.received.empty(); });
  EXPECT_EQ(Files::List(folder.path).size(), 1u);  // half of the file
  call->Abort();
  call->Abort();
  EXPECT_TRUE(stays.answers.empty());
  EXPECT_EQ(stays.Wait().failure, HttpFailure::Aborted);
  EXPECT_FALSE(call);
  EXPECT_EQ(Files::List(folder.path).size(), 0u);

  // The answer has arrived, but the callback was not called yet.
  const Ref<HttpCall> late = stays.Send({.address = server.At("/"), .file = path});
  std::this_thread::sleep_for(200ms);
  late->Abort();
  EXPECT_EQ(stays.Wait().failure, HttpFailure::Aborted);
  EXPECT_EQ(Files::List(folder.path).size(), 0u);

  // Its callbacks send another request and destroy the owner.
  auto goes = std::make_unique<Asking>();
  goes->Send({.address = server.At("/")});
  goes->Send({.address = slow});
  int calls = 0;
  HttpCall::Send({.address = server.At("/")}, &stays, [&](const HttpAnswer& first) {
    ++calls;
    EXPECT_EQ(first.body, "yes");
    goes.reset();
    stays.Send({.address = server.At("/")});
    Fail("in a callback");
  });
  EXPECT_EQ(stays.Wait().body, "yes");
  for (int i = 0; i < 50; ++i) World::Step();
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(stays.answers.empty());
  stays.Send({.address = slow, .file = path});  // is still running when the program ends
  StepUntil([&] { return !stays.received.empty(); });
}
}  // namespace
