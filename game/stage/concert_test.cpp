#include "game/stage/concert.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/camera.h"
#include "game/characters/dancer.h"

using namespace Live;

namespace {
// A stage with a song of its own: dance 1, in which the fourth dancer slips from 1 s to 2 s, if `slips`.
struct Stage {
  explicit Stage(bool slips) {
    director.IsFailMotionExecute = [slips] { return slips; };
    const auto complex = std::make_shared<Complex>();
    complex->danceId = 1;
    complex->song.events = {Slip(1, false)};
    complex->miss[2].events = {Slip(1, true)};
    concert->Follow(director, [this] { return director.ElapsedTime(); });
    director.Play(complex);
  }
  ~Stage() { concert->Object()->DestroyNow(); }

  static StageEvent Slip(double time, bool isEnd) {
    StageEvent event;
    event.ElapsedTime = time;
    event.EventType = EventType::Miss;
    event.endFlag = isEnd;
    event.source = Json(R"({"missMotionIndex": 3, "missMotionTargetId": 4})");
    return event;
  }
  void PlayUntil(double time) {
    for (; frame < time * 60; ++frame) director.Update(frame / 60.0);
  }
  std::string VisibleDancers() const {
    std::string places;
    for (int place = 1; place <= 5; ++place)
      if (HipsOf(place)->GetAbove<Dancer>()->Object()->GetBelow<MeshRenderer>()->isVisible)
        places += std::to_string(place);
    return places;
  }
  Ref<GameObject> HipsOf(int place) const { return Dancer::AllHips(*concert->Object())[size_t(place)]; }

  InGame::ScoreEngine director;
  Ref<Concert> concert = Copy(BuiltIn<Concert>("stage/concert"));
  int frame = 0;
};

TEST(Concert, TwoStagesPlaySideBySide) {
  {
    Stage slipping(true), dancing(false);
    slipping.PlayUntil(1.8);
    dancing.PlayUntil(20);
    World::Step();
    EXPECT_EQ(slipping.VisibleDancers(), "4");
    EXPECT_EQ(dancing.VisibleDancers(), "12345");
    const vec3 hips = slipping.HipsOf(4)->Position();
    EXPECT_NEAR(slipping.concert->Object()->GetBelow<Camera>()->Object()->Position().x, hips.x, 0.001f);
    EXPECT_GT(glm::distance(dancing.HipsOf(4)->Position(), hips), 0.1f);

    const vec3 place = dancing.HipsOf(1)->Position();
    slipping.PlayUntil(3);
    World::Step();
    EXPECT_EQ(slipping.VisibleDancers(), "12345");
    EXPECT_EQ(dancing.HipsOf(1)->Position(), place) << "her own song rests";
  }
  World::Step();
}

TEST(Concert, APoorResultIsForTheFrontDancerAlone) {
  {
    Stage stage(false);
    stage.PlayUntil(1);
    const auto result = std::make_shared<Staging>();
    StageEvent& sad = result->events.emplace_back();
    sad.EventType = EventType::Result;
    sad.source = Json(R"({"resultMotionType": 2, "resultMotionName": "07action_13sad_normal1"})");
    stage.director.PlayEnding(result, {.kind = InGame::Performance::Result, .position = 3});
    const Ref<GameObject> head = stage.HipsOf(3)->GetBelow("Head");
    float upright = 0, lowest = 10;
    for (int i = 0; i < 180; ++i) {
      stage.PlayUntil(1.1 + i / 60.0);
      World::Step();
      upright = std::max(upright, head->Position().y);
      lowest = std::min(lowest, head->Position().y);
    }
    EXPECT_EQ(stage.VisibleDancers(), "3");
    EXPECT_GT(upright - lowest, 0.01f) << "she hangs her head";
  }
  World::Step();
}

TEST(Dancer, StandsBreathesAndBlinksWithoutASong) {
  const Ref<GameObject> dancer = Copy(BuiltIn<GameObject>("stage/concert")->Child("Dancer3"));
  const auto isEyeOpen = [&] {
    for (const Ref<MeshRenderer>& renderer : dancer->GetAllBelow<MeshRenderer>())
      for (size_t i = 0; i < renderer->materials.size(); ++i)
        if (renderer->materials[i]->name == "eye_L") return renderer->OwnMaterial(int(i)).GetFloat("_Open") == 1;
    return false;
  };
  World::Step();
  World::Step();
  const Ref<GameObject> hand = dancer->GetBelow("Left_Hand"), chest = dancer->GetBelow("Spine2");
  EXPECT_LT(hand->Position().y, chest->Position().y);
  const vec3 before = chest->Position();
  float moved = 0;
  int openFrames = 0, closedFrames = 0;
  for (int frame = 0; frame < 300; ++frame) {
    World::Step();
    moved = std::max(moved, glm::distance(chest->Position(), before));
    ++(isEyeOpen() ? openFrames : closedFrames);
  }
  EXPECT_GT(moved, 0.001f);
  EXPECT_LT(moved, 0.3f);
  EXPECT_GT(closedFrames, 0);
  EXPECT_GT(openFrames, 10 * closedFrames);
  dancer->DestroyNow();
  World::Step();
}
}  // namespace
