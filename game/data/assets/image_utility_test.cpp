/*
 * Checks the way from a picture type and its keys to a picture on screen. The first test compares
 * the names that GetLoadAssetInfo builds, and the second looks for such names in a real list of
 * served files. The last two put one picture on a test server and load it, first through
 * ImageUtility directly and then through actions of a state machine. Loading goes on while the
 * world steps, so these tests start a load and then step the server until the callback or event
 * has arrived. The singletons are shared state, and the fixture removes them after each test.
 */
#include "game/data/assets/image_utility.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "game/data/settings/local_data_manager.h"
#include "game/framework/utility/string_utility.h"
#include "testing/actions.h"
#include "testing/resource_server.h"

namespace Live {
namespace {
using namespace HXBase::Utility;
using ImageUtility::GetLoadAssetInfo;
using enum ImageUtility::ImageType;

// The body of the destructor runs before the members are destroyed, so the singletons go while the
// server and the folder still exist. The step afterwards lets the world deal with what was removed
// before the next test starts.
struct Pictures : testing::Test {
  TestFolder folder;
  ResourceServer server;
  ~Pictures() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
};

// The number formats differ by type: card_l pads to eight digits, cs_st to seven, and sys_noti_sql
// not at all. For item_m the first key is an ItemType and chooses the folder: Music leads to
// jackets, Event to event items, and Money, which is 7, gives the "07" in "item_m_jp_07_00000000".
// NONE and the number 19 have no picture and give an empty key.
TEST_F(Pictures, HaveNamesForTheirNumbers) {
  const struct {
    ImageUtility::ImageType type;
    ImageUtility::Keys keys;
    const char* key;
  } cases[] = {{card_l, {1}, "card/card_l_jp/card_l_jp_00000001"},
               {cs_st, {5}, "characterstory/cs_st/cs_st_0000005"},
               {chr_sql, {3, 1}, "character/chr_sql/chr_sql_00000003_1"},
               {sys_noti_sql, {3}, "character/chr_sql/sys_noti_sql_3"},
               {item_m, {int(ItemType::Music), 123}, "jacket/jacket_00000123"},
               {item_m, {int(ItemType::Event), 7}, "event/evt_item/evt_item_00000007"},
               {item_m, {int(ItemType::Money), 0}, "item/item_m_jp/item_m_jp_07_00000000"},
               {NONE, {1}, ""},
               {ImageUtility::ImageType(19), {1}, ""}};
  // The language decides between "jp" and "tw" in a key, so it has to be set before the keys are
  // built. It changes in memory only, as Save is not called, and the next call of GetLoadAssetInfo
  // already follows it.
  LocalDataManager::Instance()->localData.settingData.language = GameConst::Language::Japanese;
  for (const auto& [type, keys, key] : cases) EXPECT_EQ(GetLoadAssetInfo(type, keys).assetKey, key);
  EXPECT_EQ(GetLoadAssetInfo(Story_Banner, {2}).assetName, "img_StoryBanner_02");
  LocalDataManager::Instance()->localData.settingData.language = GameConst::Language::Taiwan;
  EXPECT_EQ(GetLoadAssetInfo(card_l, {1}).assetKey, "card/card_l_tw/card_l_tw_00000001");
}

TEST_F(Pictures, OfEveryKindThatScreensShowAreServed) {
  // Types for which the list need not have a file. A type that is not named here must have at
  // least one, or the test fails with its key.
  const ImageUtility::ImageType unseen[] = {
      card_s,          chr_sp, chr_c, chr_sqll,   chr_pic,       sd_s, Story_Character_Story,
      item_strengthen, item_l, lgb_l, gacha_tips, background_ms, fs_bg};
  const std::string list = ResourceManagerLogic::GetResourceSqliteFileName();
  // The list has to lie at the path of the database before the manager is asked for its data
  // below.
  ASSERT_TRUE(Files::Copy(Files::BuiltIn("") + "../served/" + list, ServerFileManager::DbFilePath()));
  const auto& files = ServerFileManager::Instance()->GetAllDataList();
  for (int type = 1; type <= int(fs_bg); ++type) {
    if (std::ranges::count(unseen, ImageUtility::ImageType(type))) continue;
    // Two keys are given because some types, such as chr_sql, need a second one. The key is put
    // into lower case to match the keys of the list.
    const std::string key = StringUtility::ToLower(GetLoadAssetInfo(ImageUtility::ImageType(type), {1, 1}).assetKey);
    // Cuts the number off the end, since picture 1 need not exist for each type:
    // "card/card_l_tw/card_l_tw_00000001" becomes "card/card_l_tw/card_l_tw". For an empty key,
    // npos + 1 wraps to 0 and the beginning is empty too.
    const std::string beginning = key.substr(0, key.find_last_not_of("0123456789_") + 1);
    EXPECT_TRUE(std::ranges::any_of(files, [&](const auto& file) { return file.key.starts_with(beginning); })) << key;
  }
}

TEST_F(Pictures, AreShownDownloadedAndHeld) {
  // The test leaves the language at its default, and the name with "tw" is found only if that is
  // Taiwan.
  server.Put("title/title_tw/title_tw_00000001", Hidden(TwoPixels()));
  ASSERT_TRUE(server.BringUpToDate());
  const auto image = GameObject::Make("Title")->Add<VX::VX_ImageCustom>();
  std::string told;
  // Without a picture type there is nothing to wait for: the callback comes with false before
  // LoadAsset returns, so no step is needed.
  ImageUtility::LoadAsset(image, NONE, {1}, [&](bool isThere) { told += isThere ? "yes " : "no "; });
  EXPECT_EQ(told, "no ");
  // The last argument asks for a delayed load, which shows at once as a weight of 100. The answers
  // are appended to one string, so "no yes " also proves that neither callback came twice.
  ImageUtility::LoadAsset(
      image, title, {1}, [&](bool isThere) { told += isThere ? "yes " : "no "; }, true);
  EXPECT_EQ(image->LoadWeight, 100);
  ASSERT_TRUE(server.StepUntil([&] { return told == "no yes "; }));
  EXPECT_EQ(image->spriteContainer()->mainTexture->Width(), 2);

  // The answer is an absolute path. The text left from before starts with "n", so the wait cannot
  // end too early.
  ImageUtility::Download(title, {1}, image, [&](const std::string& path) { told = path; });
  ASSERT_TRUE(server.StepUntil([&] { return told.starts_with('/'); }));
  ImageUtility::LoadResource(title, {1}, image,
                             [&](const VX::VX_SpriteCustom& handle) { told = handle.Resource() ? "held" : "lost"; });
  ASSERT_TRUE(server.StepUntil([&] { return told == "held"; }));
  // With NONE the callback still comes, at once, with a handle that holds nothing. It writes
  // "none" because the text is still "held" from the load before.
  ImageUtility::LoadResource(NONE, {}, image,
                             [&](const VX::VX_SpriteCustom& handle) { told = handle.Resource() ? "held" : "none"; });
  EXPECT_EQ(told, "none");
}

// Runs five sets of parameters through both actions. Here "state" holds the expected flag as a
// digit, or nothing if no event is to come. Keys [2] name a picture that is not served: the event
// arrives all the same, with the flag false. The weights show the default of delayLoadMode:
// delayed without an event (100), not delayed with one (0). "On" and "Off" override this.
TEST_F(Pictures, AreLoadedByMachines) {
  server.Put("title/title_tw/title_tw_00000001", Hidden(TwoPixels()));
  ASSERT_TRUE(server.BringUpToDate());
  const struct {
    const char *with, *state;
    int weight;
  } cases[] = {{R"("keys": [1], "loadCompleteEvent": "loadCompleteEvent")", "1", 0},
               {R"("keys": [2], "loadCompleteEvent": "loadCompleteEvent")", "0", 0},
               {R"("keys": [1])", "", 100},
               {R"("keys": [1], "delayLoadMode": "Off")", "", 0},
               {R"("keys": [1], "loadCompleteEvent": "loadCompleteEvent", "delayLoadMode": "On")", "1", 100}};
  // Each text starts inside the quoted name of the action and leaves the object of its parameters
  // open; the template below finishes both. The braces in "title_tw_{0:00000000}" survive because
  // the text is an argument of Format and not its pattern. With key 1 they give
  // "title_tw_00000001", the served file.
  constexpr const char* ways[] = {
      R"(Manual": {"rootPathName": "title/title_tw", "fileFormatName": "title_tw_{0:00000000}")",
      R"(ByImageType": {"imageType": "title")"};
  for (const char* way : ways)
    for (const auto& [with, state, weight] : cases) {
      // Doubled braces come out as single ones, {0} takes the parameters and {1} the action. The
      // machine goes from "It" to "Rest" when the action has finished, and from anywhere to "Told"
      // when the load reports its end, so the two can be told apart.
      const Ref<Machine> machine = RunMachine(Format(R"({{"variables": {{"isThere": null}},
      "states": {{"It": {{"finished": "Rest", "actions": [{{"LIVE_ImageUtility_LoadAsset_{1},
        "getSucceededFlag": {{"variable": "isThere"}}, {0}}}}}]}}, "Rest": {{}}, "Told": {{}}}},
      "anywhere": {{"loadCompleteEvent": "Told"}}}})",
                                                     with, way),
                                              "VX_ImageCustom");
      EXPECT_FALSE(machine->State() == "It") << "the action does not wait";
      EXPECT_EQ(machine->Object()->Get<VX::VX_ImageCustom>()->LoadWeight, weight) << with;
      if (*state) {
        ASSERT_TRUE(server.StepUntil([&] { return machine->State() == "Told"; })) << way << with;
        EXPECT_EQ(machine->Get("isThere").As<bool>(), *state == '1') << way;
      }
      // The object goes and the world steps once, so that the next case starts without this
      // machine.
      machine->Object()->Destroy();
      World::Step();
    }
}
}  // namespace
}  // namespace Live
