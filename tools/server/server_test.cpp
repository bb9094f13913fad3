#include "tools/server/server.h"

#include <gtest/gtest.h>

#include <latch>
#include <set>

#include "engine/files.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "testing/folder.h"
#include "testing/http_client.h"
#include "tools/server/connections.h"

namespace server {
namespace {
class ResourceServer : public testing::Test {
 protected:
  void SetUp() override {
    AddResources(server, folder.path + "served");
    server.Start();
  }
  void Write(const std::string& name, std::string_view text) {
    ASSERT_TRUE(engine::Files::Write(folder.path + "served/" + name, text));
  }
  std::string Get(const std::string& path) {
    httplib::Client client = ClientOf(server);
    const auto answer = client.Get(path);
    return !answer ? "none" : answer->status == 200 ? answer->body : std::to_string(answer->status);
  }
  int Connect(const std::string& text) {
    const std::string address = server.Address();
    sockaddr_in to{};
    to.sin_family = AF_INET;
    to.sin_port = htons(uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
    to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int client = ::socket(AF_INET, SOCK_STREAM, 0);
    EXPECT_EQ(::connect(client, reinterpret_cast<const sockaddr*>(&to), sizeof to), 0);
    EXPECT_EQ(::send(client, text.data(), text.size(), 0), ssize_t(text.size()));
    return client;
  }
  const engine::TestFolder folder;
  Server server;
  const std::string list = Live::ResourceManagerLogic::GetResourceSqliteFileName();
  const std::string name = Live::ResourceManagerLogic::GetResourceUrlFileName("common/a");
};

TEST_F(ResourceServer, TheKeyFollowsFromTheList) {
  EXPECT_EQ(Get("/keys"), "500");  // nothing is packed
  Write(list, "one");
  const std::string one = Get("/keys");
  EXPECT_EQ(one,
            R"({"resourceDataKey":"fe05bcdcdc492801",)"
            R"("resourceDataHash":"fe05bcdcdc4928012781a5f1a2a77cbb5398e106","masterDataKey":"","masterDataHash":""})");
  EXPECT_EQ(Get("/keys"), one);
  Write(list, "two");
  EXPECT_NE(Get("/keys"), one);
}

TEST_F(ResourceServer, OnlyPackedFilesAreToBeHad) {
  Write(name, "bytes");
  Write("packed.json", "notes");
  Write("../" + name, "secret");
  const std::pair<std::string, std::string> cases[] = {{"/resource/key/" + name, "bytes"},
                                                       {"/resource/key/packed.json", "404"},
                                                       {"/resource/key/..%2fpacked.json", "404"},
                                                       {"/resource/key/../../" + name, "bytes"},
                                                       {"/" + name, "404"},
                                                       {"/resource/", "404"}};
  for (const auto& [path, expected] : cases) EXPECT_EQ(Get(path), expected) << path;
}

TEST_F(ResourceServer, RefusesWhatIsBeyondAllSizes) {
  httplib::Client client = ClientOf(server);
  client.set_read_timeout(60);
  EXPECT_EQ(client.Post("/keys", std::string(65 << 10, 'x'), "text/plain")->status, 413);
  const auto endless = [](size_t, httplib::DataSink& sink) { return sink.write("xxxx", 4); };
  const auto answer = client.Post("/keys", endless, "text/plain");
  EXPECT_TRUE(!answer || answer->status == 411);
}

// Neither a header nor a small body makes the server work with more than it was sent.
TEST_F(ResourceServer, GivesNoPartsAndUnpacksNothing) {
  Write(name, "bytes");
  const auto file = ClientOf(server).Get("/resource/key/" + name, {{"Range", "bytes=0-1,1-2"}});
  EXPECT_EQ(file->body, "bytes");
  server.Add("/echo", [](const Request& request) { return Answer{.body = request.body}; });
  const std::string packed = "\x1f\x8b packed";
  for (const char* const form : {"gzip", "br"})
    EXPECT_EQ(ClientOf(server).Post("/echo", {{"Content-Encoding", form}}, packed, "text/plain")->body, packed);
}

TEST_F(ResourceServer, SendsNoBodyToWhoAsksForTheHead) {
  Write(list, "one");
  Write(name, "bytes");
  for (const std::string& path : {"/resource/key/" + name, std::string("/keys")}) {
    const int client = Connect("HEAD " + path + " HTTP/1.1\r\n\r\n");
    std::string head(1000, ' ');
    head.resize(size_t(std::max<ssize_t>(::recv(client, head.data(), head.size(), MSG_WAITALL), 0)));
    ::close(client);
    EXPECT_TRUE(head.find("Content-Length: ") != head.npos && head.ends_with("\r\n\r\n")) << head;
  }
}

// However many begin at once, and however late they read.
TEST_F(ResourceServer, AllDownloadsComeWhole) {
  const std::string bytes(5 << 20, 'x');
  Write(name, bytes);
  std::vector<int> clients;
  for (int i = 0; i < 100; ++i) clients.push_back(Connect("GET /resource/key/" + name + " HTTP/1.1\r\n\r\n"));
  EXPECT_EQ(Get("/resource/key/" + name).size(), bytes.size());
  for (const int client : clients) {
    std::string part(1 << 20, ' ');
    size_t size = 0;
    for (ssize_t count; (count = ::recv(client, part.data(), part.size(), 0)) > 0;) size += size_t(count);
    EXPECT_GT(size, bytes.size());
    ::close(client);
  }
}

TEST(Connections, AllThatBeginAtOnceFindAPort) {
  const int port = Connections(0, {}).Port();
  for (int round = 0; round < 100; ++round) {
    std::vector<std::unique_ptr<Connections>> all(4);
    std::latch begin(ptrdiff_t(all.size()));
    std::vector<std::jthread> threads;
    for (auto& one : all)
      threads.emplace_back([&] {
        begin.arrive_and_wait();
        one = std::make_unique<Connections>(port, nullptr);
      });
    threads.clear();
    std::set<int> ports;
    for (const auto& one : all) ports.insert(one->Port());
    ASSERT_EQ(ports.size(), all.size());
  }
}

// None of them waits for a thread that waits for another one.
TEST_F(ResourceServer, ManyKeepTheirConnections) {
  Write(list, "one");
  std::vector<std::unique_ptr<httplib::Client>> clients;
  for (int i = 0; i < 100; ++i) {
    clients.push_back(std::make_unique<httplib::Client>(ClientOf(server)));
    clients.back()->set_keep_alive(true);
    clients.back()->set_read_timeout(4);  // a thread that was held by a connection would be free after 5 s
  }
  for (int round = 0; round < 3; ++round)
    for (auto& client : clients) ASSERT_TRUE(client->Get("/keys"));
}

// Neither silence and half requests nor answers that nobody receives keep others waiting.
TEST_F(ResourceServer, SlowClientsDelayNobody) {
  Write(list, "one");
  Write(name, std::string(8 << 20, 'x'));
  std::vector<int> slow;
  const std::string half = "POST /keys HTTP/1.1\r\nContent-Length: 9\r\n\r\nhalf";
  const std::string all = "GET /resource/key/" + name + " HTTP/1.1\r\n\r\n";
  for (int i = 0; i < 300; ++i) slow.push_back(Connect(i < 10 ? all : i % 2 ? half : ""));
  httplib::Client client = ClientOf(server);
  client.set_read_timeout(4);
  for (int i = 0; i < 10; ++i) {
    EXPECT_TRUE(client.Get("/keys"));
    for (const int one : slow) ::send(one, "G", 1, MSG_NOSIGNAL);
  }
  for (const int one : slow) ::close(one);
}

TEST_F(ResourceServer, FaultsComeWhereAndAsOftenAsTheyAreAskedFor) {
  Write(name, "bytes");
  Write(list, "list");
  const std::string path = "/resource/key/" + name;
  const std::pair<Faults, std::string> cases[] = {
      {{.status = 503}, "503"}, {{.cutAfter = 3}, "none"}, {{.damages = true}, "byues"}, {{.seconds = 0.01f}, "bytes"}};
  for (auto [faults, expected] : cases) {
    faults.path = "/resource/";
    faults.times = 1;
    server.SetFaults(faults);
    EXPECT_EQ(Get("/keys").front(), '{');
    EXPECT_EQ(Get(path), expected);
    EXPECT_EQ(Get(path), "bytes");
  }
}
}  // namespace
}  // namespace server
