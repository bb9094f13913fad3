#include "game/characters/dancer.h"

#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/world.h"
#include "game/live/score_engine.h"

using namespace Live;
using Live::InGame::ScoreEngine;

namespace {
Live::StageEvent Slip(double time, bool isEnd) {
  Live::StageEvent event;
  event.ElapsedTime = time;
  event.EventType = Live::EventType::Miss;
  event.endFlag = isEnd;
  event.source = Json(R"({"missMotionIndex": 3, "missMotionTargetId": 4})");
  return event;
}

std::string SeenDancers() {
  std::string places;
  for (int place = 1; place <= 5; ++place)
    if (World::Find("Dancer" + std::to_string(place))->GetBelow<MeshRenderer>()->isVisible)
      places += std::to_string(place);
  return places;
}

TEST(Dancer, WhoSlipsIsSeenAlone) {
  ScoreEngine director;
  director.IsFailMotionExecute = [] { return true; };
  const auto complex = std::make_shared<Live::Complex>();
  complex->danceId = 1;
  complex->song.events = {Slip(1, false)};
  complex->miss[2].events = {Slip(1, true)};
  const Ref<GameObject> concert = Copy(BuiltIn<GameObject>("stage/concert"));
  director.Play(complex);
  auto playUntil = [&, frame = 0](double time) mutable {
    for (; frame < time * 60; ++frame) director.Update(frame / 60.0);
    World::Step();
  };
  playUntil(1);
  EXPECT_EQ(SeenDancers(), "12345");
  playUntil(1.8);
  EXPECT_EQ(SeenDancers(), "4");
  const vec3 hips = concert->GetBelow("Dancer4")->GetBelow("Hips")->Position();
  EXPECT_NEAR(concert->GetBelow<Camera>()->Object()->Position().x, hips.x, 0.001f) << "the camera follows her";
  playUntil(3);
  EXPECT_EQ(SeenDancers(), "12345");
  concert->DestroyNow();
  World::Step();
}
}  // namespace
