// The picture of an idol that follows a finger out of a list of idols. Dropped on the page, she is the one it shows
// next.
#include <glm/geometric.hpp>

#include "engine/scroll_area.h"
#include "game/screens/member/model/profile_scene_utility.h"

namespace Live {
class MemberIcon : public Component {
  FIELDS_OF(MemberIcon, Component, memberIcon_, s_)

 public:
  void Start() override { Shared().isCellTap = false; }
  void Update() override {
    if (Touches().empty()) return;
    const Touch& touch = Touches().front();
    const vec2 place = touch.On(*memberIcon_->Parent());
    if (touch.phase >= Touch::Ended) return Drop();
    if (!std::exchange(isDown_, true)) firstTapPosition_ = place;
    // A finger that moves sideways scrolls the list.
    constexpr float patience = 50;
    const vec2 way = place - firstTapPosition_;
    if (!isScroll_ && !isIconMove_ && glm::length(way) > patience) {
      isScroll_ = std::abs(way.x) > std::abs(way.y);
      isIconMove_ = !isScroll_;
      s_->isDraggable = isScroll_;
    }
    if (isIconMove_ && Shared().isCellTap) memberIcon_->localPosition = vec3(place, 0);
  }

 private:
  static ProfileSceneUtility& Shared() { return Session<ProfileSceneUtility>(); }
  void Drop() {
    isDown_ = isScroll_ = isIconMove_ = Shared().isCellTap = false;
    s_->isDraggable = true;
    const vec3 place = std::exchange(memberIcon_->localPosition, vec3(2000));
    if (place.x <= -387 || place.x >= 0 || place.y <= -100 || place.y >= 200) return;
    ProfileSceneUtility::selectCharacterId() = Shared().catchCharacterId;
    Shared().isUpdateProfile = Shared().isUpdateCell = true;
  }
  Ref<GameObject> memberIcon_;
  Ref<ScrollArea> s_;  // the list
  vec2 firstTapPosition_{0};
  bool isDown_ = false, isScroll_ = false, isIconMove_ = false;
};
REGISTER(MemberIcon)
}  // namespace Live
