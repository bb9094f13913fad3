#include "game/characters/character_tables.h"

#include <gtest/gtest.h>

using namespace Live;

namespace {
TEST(CharacterTables, FindAccessoriesByCostumeOrByHand) {
  AccessoryInformations all;
  ASSERT_TRUE(FromJson(R"({"accessoryinformation": [
    {"CharacterId": "1", "CostumeId": "100001", "AccessoryId": "00000001", "AttachPart": "head", "AttachBone": "Head"},
    {"CharacterId": "1", "CostumeId": "100001", "AccessoryId": "00000009"},
    {"CharacterId": "x", "CostumeId": "", "AccessoryId": "10000001", "AttachBone": "Right_Hand",
     "TranslateX": "2", "TranslateY": "-1.5", "RotateY": "ninety", "ScaleZ": "0.5"}]})",
                       all));
  EXPECT_EQ(all.GetAccessoryInformation(1, 100001)->AccessoryId, "00000001");
  EXPECT_FALSE(all.GetAccessoryInformation(2, 100001));
  EXPECT_FALSE(all.GetAccessoryInformation(0, 0)) << "texts that are no numbers name nobody";
  EXPECT_FALSE(all.Get2ndAccessoryInformation(10000001, "Left_Hand"));
  const AccessoryInformation* const microphone = all.Get2ndAccessoryInformation(10000001, "Right_Hand");
  ASSERT_TRUE(microphone);
  EXPECT_EQ(microphone->Translation(), vec3(-0.02f, -0.015f, 0));
  EXPECT_EQ(microphone->Rotation(), vec3(0));
  EXPECT_EQ(microphone->Scale(), vec3(1, 1, 0.5f));
}

TEST(CharacterTables, ADanceWithoutAnEntryHasTheUsualPlaces) {
  MotionInfoFormations all;
  ASSERT_TRUE(FromJson(R"({"motionInfo": [{"MusicId": "001", "Formations": [3, 2, 1, 4, 5]}]})", all));
  EXPECT_EQ(all.GetMotionFormation("001").Formations[2], 1);
  EXPECT_EQ(all.GetMotionFormation("1").Formations, (std::vector<int>{1, 2, 3, 4, 5}));
}

TEST(CharacterTables, AFormationKeepsWhatIsGoodOfIt) {
  using Slots = std::vector<int>;
  const struct {
    const char* formation;
    Slots slots;
    std::vector<uint8_t> appeals;
  } cases[] = {
      {R"({"Formations": [3, 2, 1, 4, 5], "StandMicMotionNames": ["a", "b", "c", "d"],
           "IsExistAppealMotion": [true, false, true, true, true]})",
       {3, 2, 1, 4, 5},
       {1, 0, 1, 1, 1}},
      {R"({"Formations": [0, 2, 3, 4, 6], "IsExistAppealMotion": [true, true]})", {1, 2, 3, 4, 5}, {0, 0, 0, 0, 0}},
      {R"({"Formations": [2, 1, 3]})", {1, 2, 3, 4, 5}, {0, 0, 0, 0, 0}},
      {R"({"Formations": [1, 1, 3, 4, 5]})", {1, 2, 3, 4, 5}, {0, 0, 0, 0, 0}},
  };
  for (const auto& [text, slots, appeals] : cases) {
    MotionInfoFormation one;
    ASSERT_TRUE(FromJson(text, one)) << text;
    one.Complete();
    EXPECT_EQ(one.Formations, slots) << text;
    EXPECT_EQ(one.IsExistAppealMotion, appeals) << text;
    EXPECT_EQ(one.StandMicMotionNames, std::vector<std::string>(5)) << text;
  }
}

TEST(CharacterTables, PartsOfMotionsThatRepeat) {
  const PartLoopMotions all = ReadPartLoopMotions({{"nod", "30", "90", "0.1", "0.2"},
                                                   {"nod", "1", "2", "3", "4"},
                                                   {"bow", "abc", "60", "0", "0"},
                                                   {"", "1", "2", "3", "4"},
                                                   {"short"}});
  EXPECT_EQ(all.size(), 2u);
  EXPECT_EQ(all.at("nod").loopEndFrame_, 90);
  EXPECT_EQ(all.at("nod").toLoopEndCrossFadeDuration_, 0.2f);
  EXPECT_EQ(all.at("bow").loopStartFrame_, 0);
}
}  // namespace
