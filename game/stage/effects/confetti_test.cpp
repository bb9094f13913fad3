#include <gtest/gtest.h>

#include "engine/world.h"
#include "game/stage/effects/effect_controller.h"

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
}  // namespace
