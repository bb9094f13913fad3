#include <cstdlib>

#include "engine/canvas.h"
#include "game/app/flow/figures/navigate_character_manager.h"
#include "game/app/flow/figures/packed_sprite_image.h"
#include "game/sound/sound_system.h"
#include "testing/frames.h"
#include "testing/master_tables.h"
#include "testing/picture.h"

namespace Live {
namespace {
class FiguresTest : public PictureTest {};

TEST_F(FiguresTest, AFaceFadesWithItsBody) {
  const Ref<PackedSpriteData> data = GameObject::Make("data")->Add<PackedSpriteData>();
  const std::string body = "chr_00000001_1", face = body + "_f_02", patch = body + "_f_03";
  for (const std::string& name : {body, face, patch})
    data->sprites.push_back({name, BuiltIn<Sprite>("pictures/figures/" + body + "/" + name)});
  data->positionList = {{"face", body, {442, 679}}, {"cheek", face, {40, 0}}};
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  const Ref<PackedSpriteImage> figure = GameObject::Make("Figure", canvas->Object())->Add<PackedSpriteImage>();
  figure->LoadExImage(data);
  figure->DisplayImage(body);
  const auto look = [&](float alpha) {
    figure->color.a = alpha;
    Draw();
    std::vector<int> all;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) {
        const Rgba pixel = At(x, y);
        all.insert(all.end(), {pixel.r, pixel.g, pixel.b});
      }
    return all;
  };
  const std::vector<int> calm = look(1);
  figure->DisplayImage(1);
  EXPECT_NE(look(1), calm) << "the second sprite lies on the first one";
  figure->HideImage(1);
  EXPECT_EQ(look(1), calm);
  figure->SetPosition("face", face);
  const std::vector<int> none = look(0), half = look(0.5f), whole = look(1);
  EXPECT_NE(calm, whole);
  EXPECT_NE(none, whole);
  // Her face is a little above the middle of the picture, and seven pixels wide.
  for (size_t i = 0; i < whole.size(); ++i)
    if (whole[i] != calm[i]) {
      const int x = int(i / 3) % 64, y = int(i / 3) / 64;
      ASSERT_TRUE(x >= 30 && x <= 38 && y >= 34 && y <= 41) << x << " " << y;
    }
  int worst = 0;
  for (size_t i = 0; i < whole.size(); ++i) worst = std::max(worst, std::abs(2 * half[i] - none[i] - whole[i]));
  EXPECT_LE(worst, 4);

  figure->HideImage(face);
  figure->DisplayImage(face);
  EXPECT_EQ(look(1), whole) << "it has kept its place";
  figure->HideImage(body);
  figure->DisplayImage(body);
  EXPECT_EQ(look(1), whole);
  figure->LoadExImage(data);  // shown first, and then placed
  figure->DisplayImage(body);
  figure->DisplayImage(face);
  figure->SetPosition("face", face);
  EXPECT_EQ(look(1), whole) << "there is only one face";

  EXPECT_TRUE(figure->GetPosition("face"));
  EXPECT_EQ(figure->GetPosition("face"), figure->GetPosition("face"));
  EXPECT_FALSE(figure->GetPosition("hat"));
  figure->SetPosition("cheek", patch);
  EXPECT_NE(look(1), whole);
  figure->HideImage(face);
  EXPECT_EQ(look(1), calm) << "what stands on it hides with it";
}

TEST_F(FiguresTest, ANavigatorSaysHerLine) {
  TestTables tables;
  tables.PutAll();
  const Ref<NavigateCharacterManager> navigator = Copy(BuiltIn<NavigateCharacterManager>("widgets/navigator"));
  const Ref<GameObject> speech = navigator->Object()->GetBelow("Speech");
  const Ref<Text> words = speech->GetBelow("Words")->Get<Text>();
  navigator->ChangeCharacter(3);
  EXPECT_FALSE(speech->IsActive());
  constexpr int missions = 17, titles = 22;
  navigator->ChangeMessage(missions, 0);
  EXPECT_TRUE(speech->IsActive());
  const std::string hers = words->text;
  EXPECT_FALSE(hers.empty());
  for (const auto& [person, line] : {std::pair(3, titles), {4, missions}}) {
    navigator->Change(person, line, 0);
    EXPECT_FALSE(words->text.empty());
    EXPECT_NE(words->text, hers);
  }
  words->Object()->size.x = 100;
  navigator->ChangeMessage(titles, 0);
  EXPECT_GE(words->Object()->size.y, words->WantedSize(100).y) << "its lines would end within words";
  navigator->Object()->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
