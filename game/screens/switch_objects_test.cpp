#include "game/screens/switch_objects.h"

#include <gtest/gtest.h>

#include "engine/world.h"

namespace Live {
namespace {
struct SwitchObjects : testing::Test {
  Ref<GameObject> Make() { return objects.emplace_back(GameObject::Make("One")); }
  std::string Shown() const {
    std::string all;
    for (const Ref<GameObject>& object : objects) all += object->IsActive() ? '1' : '0';
    return all;
  }
  ~SwitchObjects() override {
    for (const Ref<GameObject>& object : objects) object->Destroy();
    World::Step();
  }
  std::vector<Ref<GameObject>> objects;
};

TEST_F(SwitchObjects, ShowWhatBelongsToAValue) {
  const Ref<GameObject> a = Make(), b = Make(), c = Make(), picture = Make();
  SwitchArrayObject{{a, b}}.Switch(1);
  EXPECT_EQ(Shown(), "0111");
  SwitchArrayObject{{a, b}}.Switch(-1);
  EXPECT_EQ(Shown(), "0011");
  const SwitchRarityObject rarity{{{RarityType::N, a}, {RarityType::UR, b}, {RarityType::UR, c}}};
  rarity.Switch(RarityType::UR);
  EXPECT_EQ(Shown(), "0111");
  const SwitchCardRarityObject both{
      {{RarityType::UR, AttributeType::Cool, a}, {RarityType::UR, AttributeType::Active, b}}};
  both.Switch(RarityType::UR, AttributeType::Cool);
  EXPECT_EQ(Shown(), "1011");
  const SwitchAttributeObject attribute{{{AttributeType::Active, a, nullptr}, {AttributeType::Cool, nullptr, nullptr}},
                                        picture->Add<Image>()};
  attribute.Switch(AttributeType::Cool);
  EXPECT_EQ(Shown(), "0011") << "a row may have no object";
  attribute.Switch(AttributeType::AllMusic);
  EXPECT_EQ(Shown(), "0010");
  using enum LivePlayTargetRank;
  const Own<Sprite> sign(new Sprite);
  const IconControl ranks{{{C, a, nullptr}, {B, b, nullptr}, {A, c, sign}, {S, picture, nullptr}},
                          picture->Get<Image>()};
  ranks.Active(A);
  EXPECT_EQ(Shown(), "1110");
  ranks.Switch(A);
  EXPECT_EQ(Shown(), "0010");
  EXPECT_EQ(picture->Get<Image>()->sprite, Ref<Sprite>(sign));
  const SwitchingDifficultyObj several{{a, b}, {}, {}, {c}};
  several.DeactiveAll();
  several.Activate(DifficultyType::Easy);
  several.SetActive(DifficultyType::MusicVideo, true);
  EXPECT_EQ(Shown(), "1100");
}
}  // namespace
}  // namespace Live
