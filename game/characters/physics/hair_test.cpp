#include "game/characters/physics/hair.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/frame.h"

using namespace engine;

namespace {
// A head 1.4 m above the floor with one tail of three joints behind it, and the bones that keep hair off.
class HairTest : public testing::Test {
 protected:
  HairTest() {
    Scene::Active()->SetFrameRate(60);
    for (const char* name : {"Spine", "Spine2", "Left_Shoulder", "Left_Arm", "Left_Fore_Arm", "Left_Hand",
                             "Right_Shoulder", "Right_Arm", "Right_Fore_Arm", "Right_Hand"})
      Add(name, body, {0, 0.5f, 1});
    head = Add("Head", body, {0, 1.4f, 0});
    Ref<GameObject> above = Add("Hair_Tail_1", head, {0, 0.2f, -0.15f});
    for (const char* name : {"Hair_Tail_2", "Hair_Tail_3"}) above = Add(name, above, {0, -0.2f, 0});
    tip = above;
    hair.Attach(*body, *body);
    hair.Update(true);
  }
  ~HairTest() override {
    body->DestroyNow();
    Scene::Active()->SetFrameRate(30);
  }
  static Ref<GameObject> Add(const char* name, Ref<GameObject> parent, const vec3& place) {
    const Ref<GameObject> made = GameObject::Make(name, parent);
    made->localPosition = place;
    return made;
  }
  vec3 Tip() const { return head->PointToLocal(tip->Position()); }

  Ref<GameObject> body = GameObject::Make("Body"), head, tip;
  Live::Hair hair;
};

TEST_F(HairTest, FollowsLateAndComesToRestWithoutAJump) {
  const vec3 rest = Tip();
  vec3 before = tip->Position();
  float farthest = 0;
  for (int frame = 0; frame < 240; ++frame) {
    if (frame < 30) head->localPosition.x += 0.02f;
    hair.Update(false);
    EXPECT_LT(glm::distance(tip->Position(), before), 0.05f) << frame;
    EXPECT_GT(glm::distance(tip->Position(), head->PointToWorld({0, 0.12f, 0})), 0.112f) << frame;
    before = tip->Position();
    farthest = std::max(farthest, rest.x - Tip().x);
  }
  EXPECT_GT(farthest, 0.03f);
  EXPECT_LT(glm::distance(Tip(), rest), 0.005f);
}

TEST_F(HairTest, StartsAtRestAfterAJump) {
  const vec3 rest = Tip();
  head->localPosition = {3, 1.2f, -2};
  head->SetLocalAngles({0, 90, 0});
  hair.Update(true);
  EXPECT_LT(glm::distance(Tip(), rest), 0.005f);
}
}  // namespace
