// The same song twice, as a player has it.
#include <map>

#include <glm/geometric.hpp>

#include "game/live/in_game_core.h"
#include "game/stage/render_system.h"
#include "testing/played_game.h"
#include "testing/prepared_live.h"

namespace Live::InGame {
namespace {
using Places = std::map<std::string, vec3>;
void FindPlaces(const GameObject& object, const std::string& path, Places& places) {
  if (!object.IsActive()) return;
  places[path + object.name] = object.Position();
  for (const Ref<GameObject>& child : object.Children()) FindPlaces(*child, path + object.name + "/", places);
}

struct PlayedLive : PlayedGame {};
TEST_F(PlayedLive, LooksAgainAsItDidTheFirstTime) {
  ASSERT_TRUE(LogIn());
  PrepareLive("triangle_hard");  // two of its microphones stand
  ASSERT_TRUE(DownloadLive());
  const Ref<AutoPlayer> thumbs = GameObject::Make("Thumbs")->Add<AutoPlayer>();
  thumbs->Object()->KeepBeyondScenes();
  GameManager::Instance()->ChangeScene("Master");
  const auto time = [] { return InGameCore::Exist() ? InGameCore::Instance()->scoreTime.ElapsedTime() : 0; };
  constexpr double moment = 38, end = 95;
  Places seen[2];
  for (Places& now : seen) {
    if (&now != seen) ASSERT_EQ(Go({{"Master", "Front/Again"}, {"Master"}}), "");
    ASSERT_TRUE(Until([&] { return time() > 0 && time() < moment - 2; }));
    InGameCore::Instance()->Seek(moment - 2);
    ASSERT_TRUE(Until([&] { return time() >= moment; }));
    FindPlaces(*RenderSystem::Instance()->GetCharacterManager()->Object(), "", now);
    InGameCore::Instance()->Seek(end);
    ASSERT_TRUE(Until([&] { return time() >= end; }));
  }
  EXPECT_EQ(seen[0].size(), seen[1].size());
  for (const auto& [what, place] : seen[0]) EXPECT_LT(glm::distance(seen[1][what], place), 0.1f) << what;
  thumbs->Object()->Destroy();
}
}  // namespace
}  // namespace Live::InGame
