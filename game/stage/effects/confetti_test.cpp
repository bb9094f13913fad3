#include <gtest/gtest.h>

#include "engine/world.h"
#include "game/stage/effects/effect_controller.h"
#include "testing/picture.h"

using namespace Live;

namespace {
std::string Playing(const Effect::EffectController& paper) {
  std::string names;
  for (const auto& one : paper.Object()->GetAllBelow<ConfettiEffect>())
    if (one->isVisible) names += one->Object()->name + " ";
  return names;
}

TEST(EffectController, PaperFollowsTheSongAlsoBackwards) {
  const Ref<Effect::EffectController> paper = Copy(BuiltIn<Effect::EffectController>("stages/paper"));
  const auto at = [&](double seconds) {
    paper->OnUpdate(seconds);
    return Playing(*paper);
  };
  paper->PlayConfetti("confetti_x", 1);
  EXPECT_EQ(at(2), "") << "there is no such paper";
  paper->PlayConfetti("confetti_b", 10);
  EXPECT_EQ(at(9), "");
  EXPECT_EQ(at(30), "confetti_b ");
  paper->PlayConfetti("confetti_b", 20);
  EXPECT_EQ(at(15), "confetti_b ") << "paper that falls already does not begin anew";
  paper->StopConfetti(40);
  EXPECT_EQ(at(45), "confetti_b ") << "the last pieces still come down";
  EXPECT_EQ(at(80), "");
  EXPECT_EQ(at(39), "confetti_b ");
  paper->StopPlayingEffect();
  EXPECT_EQ(at(39), "");
  paper->PlayStoppedEffect();
  EXPECT_EQ(at(39), "confetti_b ");
  paper->StopAll();
  EXPECT_EQ(at(39), "");
  paper->Object()->DestroyNow();
  World::Step();
}

TEST(EffectController, EachCannonOfAStageFiresOnce) {
  const Ref<Effect::EffectController> paper = Copy(BuiltIn<Effect::EffectController>("stages/paper"));
  const Ref<GameObject> stage = GameObject::Make("Stage");
  const Ref<GameObject> cannons = GameObject::Make("cannons", stage);
  GameObject::Make("Cannon_tape1", cannons);
  GameObject::Make("Cannon_Tape", cannons);
  for (int i = 0; i < 2; ++i) paper->SetStage(*stage);
  paper->PlayCannon(5);
  paper->OnUpdate(6);
  EXPECT_EQ(Playing(*paper), "Tape(Clone) Shreds(Clone) ");
  paper->OnUpdate(20);
  EXPECT_EQ(Playing(*paper), "");
  paper->Object()->DestroyNow();
  stage->DestroyNow();
  World::Step();
}

struct Paper : PictureTest {};
TEST_F(Paper, InTheAirFliesOnWhenMoreOfItIsShot) {
  const Ref<Effect::EffectController> paper = Copy(BuiltIn<Effect::EffectController>("stages/paper"));
  const Ref<GameObject> stage = GameObject::Make("Stage");
  GameObject::Make("Cannon", GameObject::Make("cannons", stage))->localPosition = {0, 1, 0};
  paper->SetStage(*stage);
  const Ref<Camera> camera = MakeCamera();
  camera->halfHeight = 2;
  camera->Object()->localPosition = {0, 1, -9};
  const auto count = [&](double seconds) {
    paper->OnUpdate(seconds);
    Draw();
    int pieces = 0;
    for (int i = 0; i < 64 * 64; ++i) pieces += At(i % 64, i / 64) != kBlackPixel;
    return pieces;
  };
  paper->PlayCannon(5);
  const int flying = count(6);
  EXPECT_GT(flying, 20);
  paper->PlayCannon(6);
  EXPECT_GE(count(6.01), flying * 9 / 10);
  paper->Object()->DestroyNow();
}
}  // namespace
