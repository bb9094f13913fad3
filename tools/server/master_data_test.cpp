#include <gtest/gtest.h>

#include <filesystem>

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/common.h"
#include "game/data/master/tables/shop.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/resource_host.h"
#include "game/resources/server_keys.h"
#include "testing/folder.h"
#include "testing/http_client.h"
#include "testing/master_tables.h"
#include "tools/pack/packing.h"
#include "tools/server/game/master.h"
#include "tools/server/server.h"

namespace server {
namespace {
using Live::MasterCommon;
using Live::MasterDataDatabase;
using Live::MasterGacha;

struct MasterDownload : testing::Test, Live::ResourceHost {
  MasterDownload() {
    Live::resourceHost = this;
    engine::Files::Write(served + "/" + Live::ResourceManagerLogic::GetResourceSqliteFileName(), "a list");
    AddResources(server, served);
    server.Start();
  }
  ~MasterDownload() override {
    Live::resourceHost = nullptr;
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    MasterDataDatabase::RemoveInstance();
    engine::World::Step();
  }
  void Pack(const std::string& value) {
    engine::Files::Write(folder.path + "master/tables.txt", "common: common_key!$ common_value$\n");
    engine::Files::Write(folder.path + "master/master_common.tsv", "common_key\tcommon_value\nlife\t" + value + "\n");
    std::filesystem::current_path(folder.path);
    EXPECT_TRUE(pack::ServeTables(served));
    EXPECT_FALSE(pack::ServeTables(served));
    std::filesystem::current_path("/");
  }
  // What the game's next start does.
  bool Start() {
    httplib::Client client = ClientOf(server);
    EXPECT_TRUE(engine::FromJson(client.Get("/keys")->body, keys));
    engine::Answer<VX::DownloadError> end;
    engine::Task task = MasterDataDatabase::BringUpToDate(keys.masterDataHash, end);
    for (const double real = engine::Now.real; task.Step();) engine::World::Step(real, false);
    return end.Result().text.empty();
  }
  static std::string Life() {
    const MasterCommon* life = MasterDataDatabase::FetchOne<&MasterCommon::CommonKey>("life");
    return life ? life->CommonValue : "none";
  }
  std::string ResourceUrl() const override { return {}; }
  std::string MasterUrl() const override { return server.Address() + "resource/" + keys.masterDataKey + "/"; }

  const engine::TestFolder folder;
  const std::string served = folder.path + "served";
  Server server;
  Live::ServerKeys keys;
};

TEST(MasterData, TimesGoBeyond2038) {
  constexpr int64_t in2100 = 4'102'444'800;
  Live::TestTables tables;
  tables.Put<MasterGacha>({{.GachaId = 1, .EndTime = in2100}});
  EXPECT_EQ(MasterDataDatabase::FetchOne<&MasterGacha::GachaId>(1)->EndTime, in2100);
  const Master ofServer(tables.DbFilePath());
  EXPECT_EQ(ofServer.One<&MasterGacha::GachaId>(1)->EndTime, in2100);
}

TEST_F(MasterDownload, AChangedTableReachesTheNextStart) {
  Pack("1");
  EXPECT_EQ(Life(), "none");
  EXPECT_TRUE(Start());
  EXPECT_EQ(Life(), "1");
  server.SetFaults({.path = "/resource/", .status = 500});
  EXPECT_TRUE(Start());  // nothing has changed, so nothing is asked for

  Pack("2");
  server.SetFaults({.path = "/resource/", .times = 1, .damages = true});
  EXPECT_FALSE(Start());
  EXPECT_EQ(Life(), "1");
  EXPECT_TRUE(Start());
  EXPECT_EQ(Life(), "2");
}
}  // namespace
}  // namespace server
