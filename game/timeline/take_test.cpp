#include "game/timeline/take.h"

#include <gtest/gtest.h>

#include "engine/world.h"
#include "game/timeline/target.h"
#include "game/timeline/tracks/moving_tracks.h"
#include "game/timeline/tracks/value_tracks.h"

using namespace Pavorine;

namespace {
// What an author does with a take.
struct Editing : testing::Test {
  ~Editing() override {
    stage->Destroy();
    World::Step();
  }
  Ref<GameObject> stage = GameObject::Make("Stage"), boat = GameObject::Make("Boat", stage);
  Ref<PVTakeData> take = GameObject::Make("Take", stage)->Add<PVTakeData>();
  Ref<PVTranslationTrack> track = take->AddTrack<PVTranslationTrack>(boat);

  std::string Frames() const {
    std::string frames;
    for (const PVTranslationKey& key : track->keys) frames += std::to_string(key.frame) + " ";
    return frames;
  }
};

TEST_F(Editing, TracksGetNumbersNamesAndTheirOrder) {
  EXPECT_EQ(track->id, 2);
  const auto look = take->AddTrack<PVOrientationTrack>(boat);
  look->id = 7;
  take->folders.ReplaceElement(3, 7);
  const auto shown = take->AddTrack<PVGOSetActiveTrack>(boat);
  EXPECT_EQ(shown->id, 8);
  EXPECT_EQ(take->Tracks().back(), look) << "it turns after the others have moved";
  take->DeleteTrack(2);
  EXPECT_EQ(take->Tracks().size(), 2u);
  EXPECT_EQ(take->folders.InOrder(), (std::vector{7, 8}));
}

TEST_F(Editing, MusicIsChosenFromTheSheetsOfTheProgram) {
  const std::vector<std::string> all = PVTakeData::GetMusicFile();
  EXPECT_TRUE(std::ranges::count(all, "music"));
}

TEST_F(Editing, KeysAreFoundByTheirFrames) {
  for (const int frame : {30, 10, 20}) track->AddKey(frame);
  EXPECT_EQ(Frames(), "10 20 30 ");
  EXPECT_EQ(track->GetKeyContainingFrame(5)->frame, 10);
  EXPECT_EQ(track->GetKeyContainingFrame(25)->frame, 20);
  EXPECT_EQ(track->GetKeyFrameAfterFrame(30), 10);
  EXPECT_EQ(track->GetKeyFrameAfterFrame(30, false), -1);
  EXPECT_EQ(track->GetKeyFrameBeforeFrame(10), 30);
  EXPECT_EQ(track->GetKeyFrameRatiosInBetween(10, 30), std::vector{0.5f});
  EXPECT_TRUE(track->GetKeyFrameRatiosInBetween(10, 25).empty());
}

TEST_F(Editing, KeysMoveAndGo) {
  track->keys.resize(4);
  for (const int i : {0, 1, 2, 3}) track->keys[size_t(i)].frame = std::array{-3, 12, 12, 20}[size_t(i)];
  track->keys[2].position.x = 1;
  EXPECT_EQ(track->DeleteDuplicateKeys(), 1);
  EXPECT_EQ(track->keys[1].position.x, 0) << "the first one stays";
  EXPECT_EQ(track->ShiftOutOfBoundsKeys(), 4);
  EXPECT_EQ(track->ShiftOutOfBoundsKeys(), 0);
  EXPECT_EQ(Frames(), "1 16 24 ");
  track->OffsetKeysFromBy(16, 4);
  EXPECT_EQ(Frames(), "1 20 28 ");
  EXPECT_EQ(take->GetLastFrame(), 28);
  take->AddTrack<PVGOSetActiveTrack>(boat)->AddKey(0);
  EXPECT_EQ(take->GetFirstFrame(), 0);
  EXPECT_EQ(take->DeleteKeys(21, 100), 1);
  EXPECT_EQ(Frames(), "1 20 ");
}

TEST_F(Editing, KeysAreTakenOutAndCopied) {
  const auto other = take->AddTrack<PVTranslationTrack>(stage);
  for (const int frame : {1, 100, 101}) track->AddKey(frame), other->AddKey(frame + 1).position.x = 7;
  track->CopyTo(*other);
  EXPECT_EQ(other->target, boat);
  EXPECT_EQ(other->keys[0].frame, 1);
  EXPECT_TRUE(take->HasKeyAfter(100));
  const PVTrack::Keys removed = take->RemoveKeysAfter(100);
  ASSERT_EQ(removed.size(), 2u);
  EXPECT_EQ(removed[0]->frame, 101);
  EXPECT_FALSE(take->HasKeyAfter(100));
  EXPECT_EQ(take->RemoveKeysBefore(2).size(), 2u);
  EXPECT_EQ(Frames(), "100 ");
  take->RevertToDefault();
  EXPECT_TRUE(take->Tracks().empty());
  EXPECT_EQ(take->Object()->name, "Take 1");
}

TEST_F(Editing, ObjectsAreReplacedByTheirCopies) {
  const Ref<GameObject> lamp = GameObject::Make("Lamp", stage), copy = GameObject::Make("Copy", stage);
  const auto look = take->AddTrack<PVOrientationTrack>(boat);
  look->AddKey(1).target = lamp;
  const auto color = take->AddTrack<PVPropertyTrack>(lamp);
  color->fieldName = "SpriteRenderer.color";
  EXPECT_EQ(take->GetDependencies(), (std::vector{boat, lamp}));
  EXPECT_EQ(take->UpdateDependencies({copy, stage}, {lamp, boat}), std::vector{lamp}) << "the copy has no picture";
  EXPECT_EQ(look->keys[0].target, copy);
  EXPECT_EQ(track->target, stage);
  EXPECT_EQ(color->target, lamp);
}

TEST_F(Editing, KeysAreMadeWhereAnObjectHasBeenMoved) {
  EXPECT_FALSE(take->AutoKey(boat, 61));
  const auto turn = take->AddTrack<PVRotationTrack>(boat);
  boat->localPosition = vec3(3, 0, 0);
  EXPECT_TRUE(take->AutoKey(boat, 61));
  EXPECT_TRUE(turn->keys.empty());
  track->AddKey(1);
  track->UpdateCache();
  take->PreviewFrame(31);
  EXPECT_FLOAT_EQ(boat->localPosition.x, 1.5f);
  EXPECT_FALSE(take->AutoKey(boat, 31)) << "it is where the take has put it";
  EXPECT_FALSE(take->AutoKey(stage, 31));
}

TEST_F(Editing, FoldersMoveIntoTheirOwnFolders) {
  TrackFolders folders{.groups = {}};  // a document may have none
  const int a = folders.AddGroup(), b = folders.AddGroup("", a), c = folders.AddGroup("", b);
  EXPECT_EQ((std::array{a, b, c}), (std::array{-1, -2, -3}));
  for (const int track : {2, 3, 4}) folders.AddToGroup(track, c);
  folders.AddToGroup(5, 0);
  EXPECT_EQ(folders.InOrder(), (std::vector{a, b, c, 2, 3, 4, 5}));
  EXPECT_EQ(folders.GetTrackIDsForRange(5, 2), (std::vector{3, 4}));
  EXPECT_TRUE(folders.GetTrackIDsForRange(8, 9).empty());

  EXPECT_EQ(folders.GetElementLocationIndex(3), 5);
  EXPECT_EQ(folders.GetElementRootGroup(3, a), b);
  EXPECT_EQ(folders.GetElementRootGroup(3, c), 2);
  EXPECT_EQ(folders.GetElementRootGroup(5, a), 1);
  folders.MoveToGroup(a, c);
  EXPECT_EQ(folders.InOrder(), (std::vector{b, c, 2, 3, 4, a, 5}));
  folders.MoveToGroup(5, 0, 0, true);
  EXPECT_EQ(folders.InOrder().front(), 5);
  folders.MoveGroupElement(5, 2);
  EXPECT_EQ(folders.InOrder(), (std::vector{b, c, 2, 5, 3, 4, a}));
  EXPECT_TRUE(folders.DeleteGroup(c, false).empty());
  EXPECT_EQ(folders.InOrder(), (std::vector{b, 2, 5, 3, 4, a}));

  const TrackFolders::Heights heights{30, 10, 20, [](int track) { return track == 2; }};
  EXPECT_EQ(folders.GetElementY(3, heights), 20 + 30 + 10);
  EXPECT_EQ(folders.GetElementsHeight(b, heights), 20 + 30 + 3 * 10 + 2 * 20) << "an empty folder has room for one";
  folders.GetGroup(b)->foldout = false;
  EXPECT_EQ(folders.DeleteGroup(b, true), (std::vector{2, 5, 3, 4}));
  EXPECT_TRUE(folders.InOrder().empty());

  TrackFolders inItself{.groups = {{0, "", {-1}}, {-1, "", {-1, 2}}}};
  EXPECT_EQ(inItself.InOrder(), (std::vector{-1, 2}));
  EXPECT_EQ(inItself.GetElementsHeight(-1, heights), 20 + 20 + 30);
  EXPECT_EQ(inItself.DeleteGroup(-1, true), std::vector{2});
}

TEST_F(Editing, PathsNameObjects) {
  const Ref<GameObject> mast = GameObject::Make("Mast", boat);
  const std::pair<const char*, Ref<GameObject>> cases[] = {{".", stage},      {"Boat/Mast", mast},
                                                           {"/Stage", stage}, {"", nullptr},
                                                           {"Mast", nullptr}, {"/Missing/Boat", nullptr}};
  for (const auto& [path, object] : cases) {
    EXPECT_EQ(PVUtil::GetTarget(stage, path), object) << path;
    if (object && object != stage) EXPECT_EQ(PVUtil::GetPath(stage, object), path);
  }
  EXPECT_EQ(PVUtil::GetPath(boat, stage), "/Stage");
  EXPECT_EQ(PVUtil::GetTarget(mast, "../../Take"), take->Object());
  EXPECT_EQ(PVUtil::CreateTarget(stage, "Pier/Lamp").size(), 2u);
  EXPECT_TRUE(PVUtil::CreateTarget(stage, "Pier/Lamp").empty());
  EXPECT_EQ(PVUtil::CreateTarget(boat, "../Pier/Rope"), std::vector{stage->Child("Pier/Rope")});
}
}  // namespace
