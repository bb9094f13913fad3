#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/resource_host.h"
#include "game/resources/server_keys.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "testing/http_client.h"
#include "tools/pack/packing.h"
#include "tools/server/server.h"

namespace server {
namespace {
using Live::ResourceManagerLogic;
using VX::VX_ResObject;
using VX::VX_ResourceManager;

// Who plays, and taps "again" whenever something fails.
struct Player : Live::ResourceHost, Live::DownloadView {
  Player() {
    Live::resourceHost = this;
    Live::downloadView = this;
  }
  ~Player() override {
    Live::resourceHost = nullptr;
    Live::downloadView = nullptr;
  }
  std::string ResourceUrl() const override { return url; }
  std::string MasterUrl() const override { return url; }
  void ShowDownload(int64_t, int64_t) override {}
  bool ShowError(const VX::DownloadError& error, std::function<void(bool isAgain)> answer) override {
    errors += error.text + " ";
    again = std::move(answer);
    return true;
  }
  bool StepUntil(auto holds) {
    return engine::StepUntil([&] {
      if (const auto tap = std::exchange(again, nullptr)) tap(true);
      return holds();
    });
  }
  std::string url, errors;
  std::function<void(bool isAgain)> again;
};

TEST(Downloads, ReachTheGameAsTheyWerePacked) {
  const engine::TestFolder folder;
  const std::string builtIn = folder.path + "built-in", served = folder.path + "served";
  setenv("GOSEN_CONTENT", builtIn.c_str(), 1);
  for (const auto& [file, text] : std::initializer_list<std::pair<const char*, const char*>>{
           {"settings.json", R"({"archivePassword": "secret"})"},
           {"song.json", R"({"notes": [1, 2]})"},
           {"words.txt", "hello"},
           {"small/a.txt", "a"},
           {"small/b.txt", "b"},
           {"sign.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="6" height="4"/>)"},
           {"served.json", R"({"rules": [{"files": "song.json", "key": "common/score/song.json"},
                                         {"files": "words.txt", "key": "words", "form": "Bundle"},
                                         {"files": "sign.svg", "key": "Signs/Sign_01"},
                                         {"files": "small/*.txt", "key": "small/*", "form": "Bundle", "first": 1},
                                         {"files": "sign.svg", "key": "raw/sign", "form": "Picture"}]})"}})
    ASSERT_TRUE(engine::Files::Write(folder.path + "content/" + file, text));
  std::filesystem::current_path(folder.path + "content");
  pack::PackAll(builtIn);
  EXPECT_EQ(pack::ServeAll(served, builtIn), 6u);
  std::filesystem::current_path("/");

  Server server;
  AddResources(server, served);
  server.Start();
  Live::ServerKeys keys;
  ASSERT_TRUE(engine::FromJson(ClientOf(server).Get("/keys")->body, keys));
  Player player;
  player.url = server.Address() + "resource/" + keys.resourceDataKey + "/";
  const auto manager = VX_ResourceManager::Instance();
  manager->Initialize(engine::Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  engine::Answer<VX::DownloadError> end;
  engine::Task task = Live::ServerFileManager::Instance()->BringUpToDate(keys.resourceDataHash, end);
  ASSERT_TRUE(player.StepUntil([&] { return !task.Step(); }) && end.Result().text.empty());

  server.SetFaults({.path = "/resource/", .times = 1, .damages = true});
  const engine::Ref<engine::GameObject> screen = engine::GameObject::Make("Screen");
  std::multiset<std::string> told;  // which file comes damaged, and so comes last, is up to the workers
  const auto tellSize = [&](engine::Ref<VX::VX_SpriteContainer> found) {
    const engine::vec2 size = found ? found->GetSprite("any")->pixels.size : engine::vec2(0);
    told.insert(engine::Format("{0}x{1}", size.x, size.y));
  };
  manager->LoadAsset<engine::TextFile>(VX_ResObject("words", "words"), screen,
                                       [&](auto file) { told.insert(file ? file->text : "nothing"); });
  manager->LoadAsset<VX::VX_SpriteContainer>(VX_ResObject("Signs/Sign_01", "Sign_01"), screen, tellSize);
  manager->LoadRawTextureSpriteContainer(VX_ResObject("raw/sign"), screen, tellSize);
  manager->Download("common/score/song.json", screen,
                    [&](std::string path) { told.insert(ResourceManagerLogic::GetTextFileStr(path).value_or("")); });
  EXPECT_TRUE(player.StepUntil([&] { return told.size() == 4; }));
  EXPECT_EQ(told, (std::multiset<std::string>{"6x4", "6x4", "hello", R"({"notes": [1, 2]})"}));
  EXPECT_EQ(player.errors, "ERROR_VALIDATE ");

  // Small files come together: neither of these can be had by itself.
  for (const char* const key : {"small/a", "small/b"})
    engine::Files::Remove(served + "/" + ResourceManagerLogic::GetResourceUrlFileName(key));
  manager->Downloads({"small/a", "small/b"}, screen, {.finished = [&](const auto&) { told.clear(); }});
  EXPECT_TRUE(player.StepUntil([&] { return told.empty(); }));
  EXPECT_TRUE(manager->ExistsAsset("small/a") && manager->ExistsAsset("small/b"));
  EXPECT_EQ(player.errors, "ERROR_VALIDATE ");

  bool isOver = false;
  manager->ForceUnloadAll([&] { isOver = true; });
  EXPECT_TRUE(player.StepUntil([&] { return isOver; }));
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  engine::World::Step();
}
}  // namespace
}  // namespace server
