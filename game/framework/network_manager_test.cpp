/*
 * Runs the manager against local servers, some proper and some that misbehave, and compares what
 * the callbacks were told. Each test queues requests and then steps frames until enough answers
 * have come; these are gathered as text lines such as "None/200 yes". Tests move the frames' clock
 * by hand, so a time-out of a minute passes without a real wait. Counters in the servers show how
 * often a request was tried, and the number of temporary files shows whether anything was left
 * behind.
 */
#include "game/framework/network_manager.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "engine/files.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "testing/local_server.h"

namespace VX {
namespace {
using namespace std::chrono_literals;
using State = VX_HttpRequestState;

struct Network : testing::Test {
  TestFolder folder;
  ServerOf<httplib::Server> server;
  Thing owner;
  double real = Now.real;  // the frames' clock stands still, unless a test moves it
  std::string told;
  Ref<VX_NetworkManager> manager;

  void SetUp() override {
    // Must be there before the manager is made, as it clears this folder when it starts. The first
    // test checks that the file is gone.
    Files::Write(Files::Saved("nettemp/left"), "from the last run");
    manager = VX_NetworkManager::Instance();
  }
  void TearDown() override {  // the next test has another folder
    VX_NetworkManager::RemoveInstance();
    World::Step(real, false);
  }
  // Adds one line per finished request: error, status and body. Told counts the line ends, so
  // bodies in these tests must not contain any.
  VX_HttpRequest::OnRequestFinishedDelegate Tell() {
    return [this](VX_HttpRequest& request, const VX_HttpResponse& response) {
      told += NameOf(request.GetError()) + "/" + std::to_string(response.getStatusCode()) + " " +
              response.getRawData() + "\n";
    };
  }
  VX_NetworkManager::Request Get(const std::string& address, bool toFile = false) {
    const auto request = manager->CreateRequest(address, &owner, Tell());
    request->useTemporaryFile = toFile;
    return request;
  }
  bool StepUntil(auto holds) { return engine::StepUntil(holds, real); }
  std::string Told(int lines = 1) {
    // Frames have to run here, since callbacks are made in Update. The text is handed over and
    // emptied, so each check sees only its own answers.
    StepUntil([&] { return std::count(told.begin(), told.end(), '\n') >= lines; });
    for (int i = 0; i < 5; ++i) World::Step(real, false);  // nothing more may come
    return std::exchange(told, {});
  }
  size_t Files() { return engine::Files::List(manager->TemporaryPath()).size(); }
};

TEST_F(Network, SendsInOrderOneByOneAndDownloadsSideBySide) {
  EXPECT_EQ(Files(), 0u);
  std::atomic<int> now = 0, most = 0;
  server.Post("/echo", [&](const httplib::Request& request, httplib::Response& response) {
    most = std::max<int>(most, ++now);
    std::this_thread::sleep_for(20ms);
    --now;
    response.status = 500;
    response.set_header("Player-Token", request.get_header_value("Token"));
    response.set_content(request.body + request.get_header_value("Cache-Control"), "text/plain");
  });
  server.Get("/wait", [&](auto&, auto&) {
    most = std::max<int>(most, ++now);
    // Holds on until three are at work or about two seconds have passed, so the requests overlap
    // if the manager allows it.
    for (int i = 0; i < 2000 && most < 3; ++i) std::this_thread::sleep_for(1ms);
    --now;
  });
  server.Start();

  std::string token;
  for (const char* body : {"a", "b", "c"}) {
    const auto post = manager->CreatePostRequest(server.At("/echo"), &owner, [&](auto& request, auto& response) {
      Tell()(request, response);
      token += response.getHeaders()["player-token"].at(0);
      // The first callback throws. The posts behind it must still be sent and told, which the
      // three t's show.
      if (token == "t") Fail("in a callback");
    });
    post->AddHeader("Token", "t");
    // A field without a name becomes the body as it is; named fields are encoded and joined by
    // '&', as the form below shows.
    post->AddField(std::string(body));
    post->keepAlive = false;
    EXPECT_TRUE(manager->Send(post));
    EXPECT_FALSE(manager->Send(post) || manager->SendBackground(post));
  }
  const auto form = manager->CreatePostRequest(server.At("/echo"), &owner, Tell());
  form->AddField("name", "a b&c");
  form->AddField("id", "7");
  manager->Send(form);
  EXPECT_EQ(Told(4),
            "None/500 ano-cache\nNone/500 bno-cache\nNone/500 cno-cache\n"
            "None/500 name=a%20b%26c&id=7no-cache\n");
  EXPECT_EQ(token, "ttt");
  EXPECT_EQ(most, 1);

  for (const int count : {0, 9}) {
    manager->SetMaxBackgroundThreadsCount(count);
    EXPECT_EQ(manager->MaxBackgroundThreadsCount(), 5);
  }
  manager->SetMaxBackgroundThreadsCount(3);
  for (int i = 0; i < 4; ++i) manager->SendBackground(Get(server.At("/wait")));
  EXPECT_EQ(Told(4), "None/200 \nNone/200 \nNone/200 \nNone/200 \n");
  EXPECT_EQ(most, 3);
  EXPECT_THROW(VX_HttpRequest("", VX_HttpMethods::Put, &owner, nullptr, nullptr), std::runtime_error);
}

TEST_F(Network, GivesUpAnAnswerWithoutEnd) {
  static std::atomic<int64_t> sent = 0;  // the server may still send when the test is over
  static std::atomic<int> calls = 0;
  server.Get("/endless", [](auto&, httplib::Response& response) {
    ++calls;
    response.set_chunked_content_provider("a/b", [](size_t, httplib::DataSink& sink) {
      static const std::string piece(100'000, 'x');
      std::this_thread::sleep_for(1ms);
      return (sent += 100'000) < 400'000'000 && sink.write(piece.data(), piece.size());
    });
  });
  server.Start();
  const auto request = Get(server.At("/endless"), true);
  // Reached after about ten pieces of 100,000. The server would go on to 400,000,000, so a total
  // below 100,000,000 shows that the transfer was broken off.
  request->mostBytes = 1'000'000;
  manager->SendBackground(request);
  EXPECT_EQ(Told(), "Error/500 \n");
  EXPECT_LT(sent, 100'000'000);
  EXPECT_EQ(calls, 1) << "another try would be as long";
  EXPECT_EQ(Files(), 0u);
}

TEST_F(Network, TriesADownloadAgainAndGivesItWholeOrNotAtAll) {
  static const std::string large(3'000'000, 'x');  // the server may still send when the test is over
  static std::atomic<int> calls = 0;
  server.Get("/cut", [&](const httplib::Request& request, httplib::Response& response) {
    // The first two tries end half way and the third is whole, but only if the request still
    // carries its header when it is sent again.
    const bool isWhole = ++calls > 2 && request.get_header_value("Token") == "t";
    response.set_content_provider(large.size(), "a/b", [&, isWhole](size_t from, size_t size, httplib::DataSink& sink) {
      return (isWhole || from < large.size() / 2) && sink.write(&large[from], std::min<size_t>(size, 100'000));
    });
  });
  server.Get("/moved", [](auto&, httplib::Response& response) { response.status = 304; });
  server.Start();

  const std::string path = Files::Saved("song");
  const auto request = manager->CreateRequest(server.At("/cut"), &owner, [&](auto& request, auto& response) {
    Tell()(request, response);
    // The file has to be moved within the callback; left where it is, it is removed afterwards,
    // which the count at the end checks.
    EXPECT_TRUE(Files::Move(response.temporaryFile, path));
  });
  request->useTemporaryFile = true;
  request->AddHeader("Token", "t");
  manager->SendBackground(request);
  EXPECT_EQ(Told(), "None/200 \n");
  EXPECT_EQ(calls, 3);
  EXPECT_TRUE(Files::Read(path) == large);
  EXPECT_GE(VX_NetworkManager::DownloadSize(), large.size());

  manager->SendBackground(Get(server.At("/cut"), true));  // without its token
  EXPECT_EQ(Told(), "Error/500 \n");
  // The first try and three more: 3 + 4 = 7.
  EXPECT_EQ(calls, 7);
  manager->SendBackground(Get(server.At("/missing"), true));
  EXPECT_EQ(Told(), "None/404 \n");
  manager->SendBackground(Get(server.At("/moved"), true));
  EXPECT_EQ(Told(), "Error/500 \n");

  // Without this the signal would end the process at the limit; now the write fails instead. Only
  // the soft limit is lowered, so it can be raised again below.
  std::signal(SIGXFSZ, SIG_IGN);  // a limit takes the place of a full disk
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit full{1'000'000, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  // Without the token the server sends 1,500,000 bytes before it cuts, more than the limit of
  // 1,000,000, so storage fails first. That is not tried again: 7 + 1 = 8.
  const auto tooLarge = Get(server.At("/cut"), true);
  manager->SendBackground(tooLarge);
  EXPECT_EQ(Told(), "StorageOverflow/500 \n");
  setrlimit(RLIMIT_FSIZE, &usual);
  EXPECT_TRUE(tooLarge->HasError() && tooLarge->WriteBackError());
  EXPECT_EQ(calls, 8);
  EXPECT_EQ(Files(), 0u);
}

TEST_F(Network, EndsWhateverTheServerDoes) {
  const std::string half = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
  for (const std::string& words : {std::string(), std::string("nonsense\r\n\r\n"), half}) {
    RudeServer rude(words, false);
    manager->Send(Get(rude.At("/")));
    EXPECT_EQ(Told(), "Error/500 \n") << words;
    // A get is tried four times, but a post only once, which makes five in all.
    EXPECT_EQ(rude.calls, 4);
    manager->Send(manager->CreatePostRequest(rude.At("/"), &owner, Tell()));
    EXPECT_EQ(Told(), "Error/500 \n") << words;
    EXPECT_EQ(rude.calls, 5);
  }
  manager->Send(Get("http://127.0.0.1:1/"));
  EXPECT_EQ(Told(), "Error/500 \n");
}

TEST_F(Network, CountsTheSecondsUntilTheNextPiece) {
  std::atomic<int> allowed = 1;
  server.Get("/slow", [&](auto&, httplib::Response& response) {
    response.set_content_provider(5, "a/b", [&](size_t from, size_t, httplib::DataSink& sink) {
      while (int(from) >= allowed) std::this_thread::sleep_for(1ms);
      return sink.write("x", 1);
    });
  });
  server.Start();
  int64_t received = 0;
  const auto slow = manager->CreateRequest(server.At("/slow"), &owner, Tell(),
                                           [&](auto&, int64_t now, int64_t total) { received = total == 5 ? now : 0; });
  slow->useTemporaryFile = true;
  manager->SendBackground(slow);
  // Four waits of 9 seconds are 36 in all, well over the 10 that a get is given below. It succeeds
  // because each piece starts the count anew.
  for (; allowed < 5; ++allowed, real += 9) StepUntil([&] { return received == allowed; });
  EXPECT_EQ(Told(), "None/200 \n");

  // Without a file the whole answer has these seconds, and a request is told once however often it was tried.
  RudeServer silent("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", true);
  const auto wait = [&](VX_NetworkManager::Request request, int seconds, int calls) {
    const int before = silent.calls;
    manager->Send(request);
    for (int i = 1; i <= calls; ++i) {
      StepUntil([&] { return silent.calls == before + i; });
      // Half a second short of the limit the request still runs; one more second takes it past.
      // With 10 seconds and 4 tries the callback comes once, after the last.
      real += seconds - 0.5;
      for (int k = 0; k < 3; ++k) World::Step(real, false);
      EXPECT_EQ(told, "");
      EXPECT_TRUE(request->IsProcessing());
      real += 1;
    }
    EXPECT_EQ(Told(), "TimedOut/500 \n");
    EXPECT_EQ(silent.calls, before + calls);
  };
  wait(Get(silent.At("/")), 10, 4);
  const auto post = manager->CreatePostRequest(silent.At("/"), &owner, Tell());
  post->responseTimeout = 30;
  wait(post, 30, 1);
  const auto patient = manager->CreatePostRequest(silent.At("/"), &owner, Tell());
  // With 0 the manager's requestTimeout takes over, which is 60.
  patient->responseTimeout = 0;
  wait(patient, 60, 1);
}

TEST_F(Network, GivesUpForGood) {
  RudeServer silent("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", true);
  server.Get("/", [](auto&, httplib::Response& response) { response.set_content("yes", "text/plain"); });
  server.Start();

  int64_t received = 0;
  const auto half =
      manager->CreateRequest(silent.At("/"), &owner, Tell(), [&](auto&, int64_t now, int64_t) { received = now; });
  half->useTemporaryFile = true;
  manager->SendBackground(half);
  // Only one may run at a time by default, so this one waits in line and never reaches the server:
  // silent.calls is still 1 further down.
  manager->SendBackground(Get(silent.At("/")));
  StepUntil([&] { return received; });
  EXPECT_EQ(Files(), 1u);
  // Aborting leaves the requests in their line, so both are still told, unlike at RemoveInstance.
  manager->AbortAllBackgroundProcess();
  const std::string ends = Told(2);  // in the order in which the worker and the frame notice
  EXPECT_TRUE(ends == "Error/500 \nAborted/500 \n" || ends == "Aborted/500 \nError/500 \n") << ends;
  EXPECT_EQ(Files(), 0u);
  const auto early = Get(server.At("/"));
  early->Abort();
  manager->Send(early);
  EXPECT_EQ(Told(), "Error/500 \n");

  // An answer that has come, but was not yet told.
  manager->SetMaxBackgroundThreadsCount(2);
  const auto late = Get(server.At("/"), true);
  manager->SendBackground(manager->CreateRequest(server.At("/"), &owner, [&](auto&, auto&) { late->Abort(); }));
  manager->SendBackground(late);
  // One frame sends both, and the pause lets both answers arrive. Then the first callback aborts
  // `late`, which must end with status 500 and leave no file.
  World::Step(real, false);
  std::this_thread::sleep_for(300ms);
  EXPECT_TRUE(Told().ends_with("/500 \n"));
  EXPECT_EQ(Files(), 0u);
  EXPECT_EQ(silent.calls, 1);

  // Nobody is left to be told.
  auto gone = std::make_unique<Thing>();
  const auto unheard = manager->CreateRequest(server.At("/"), gone.get(), Tell());
  unheard->useTemporaryFile = true;
  manager->Send(unheard);
  gone.reset();
  // Requests go one at a time, so an answer to this one proves that the unheard one before it is
  // finished.
  manager->Send(Get(server.At("/")));
  EXPECT_EQ(Told(), "None/200 yes\n");
  EXPECT_EQ(Files(), 0u);
  // Still under way when the manager goes. The frames after that give a late callback the chance
  // to show itself.
  manager->Send(Get(silent.At("/")));
  World::Step(real, false);
  VX_NetworkManager::RemoveInstance();
  for (int i = 0; i < 20; ++i, std::this_thread::sleep_for(1ms)) World::Step(real, false);
  EXPECT_EQ(told, "");
}
}  // namespace
}  // namespace VX
