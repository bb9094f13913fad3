#include "game/screens/member/model/profile_scene_utility.h"

#include "engine/scroll_area.h"
#include "game/screens/member/model/tween_ui.h"
#include "testing/canvas.h"

namespace Live {
namespace {
class ProfilePieces : public CanvasFixture {};

TEST_F(ProfilePieces, WhomThePlayerDropsOnThePageIsShownNext) {
  const Ref<ScrollArea> list = Show<ScrollArea>(R"({"name": "List", "size": [400, 600],
    "components": [{"is": "ScrollArea"}, {"is": "MemberIcon", "with": {"memberIcon": "Icon", "s": ""}}],
    "children": [{"name": "Icon"}]})");
  World::Step();
  ProfileSceneUtility& shared = Session<ProfileSceneUtility>();
  const struct {
    const char* what;
    vec2 first, last;
    bool isDropped;
  } cases[] = {
      {"onto the page", {0, 60}, {-400, 0}, true}, {"beside it", {0, 60}, {-250, 0}, false},
      {"above it", {0, 60}, {-400, 210}, false},   {"sideways, which scrolls", {60, 0}, {-400, 0}, false},
      {"hardly moved", {0, 40}, {0, 45}, false},
  };
  for (const auto& [what, first, last, isDropped] : cases) {
    ProfileSceneUtility::selectCharacterId() = 1;
    shared.isUpdateProfile = false;
    constexpr vec2 from(300, 0);
    FingerDown(from);
    shared.isCellTap = true;  // the row under the finger says so
    shared.catchCharacterId = 3;
    FingerMove(from + first);
    FingerMove(from + last);
    FingerUp(from + last);
    EXPECT_EQ(ProfileSceneUtility::selectCharacterId(), isDropped ? 3 : 1) << what;
    EXPECT_EQ(shared.isUpdateProfile, isDropped) << what;
    EXPECT_FALSE(shared.isCellTap);
    EXPECT_TRUE(list->isDraggable);
    World::Step();
  }
}

TEST_F(ProfilePieces, AButtonClearsThePageAwayAndAnotherBringsItBack) {
  const Ref<GameObject> page = Show<Component>(R"({"name": "Page",
    "components": [{"is": "ProfileSceneModeChange", "with": {"page": {"tweenUI": ["Board"]}, "Zoommode": "Zoom"}}],
    "children": [{"name": "Board", "size": [300, 100], "components": [{"is": "TweenUI"}]},
                 {"name": "Zoom", "active": false}]})")
                                   ->Object();
  World::Step();
  for (const bool isZoom : {true, false}) {
    page->Send(isZoom ? "OnLupeButton" : "OnZoomBackBackButton");
    StepSeconds(0.3f);
    EXPECT_EQ(page->Child("Zoom")->IsActive(), isZoom);
    EXPECT_EQ(page->Child("Board")->Get<Group>()->alpha, isZoom ? 0 : 1);
  }
}
}  // namespace
}  // namespace Live
