// Replays the motions of the home room on all figures in the picture. The buttons step through them, and the log names
// each one with its length.
#include <algorithm>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/renderer.h"
#include "engine/text.h"
#include "game/stage/render_system.h"

namespace Gallery {
using namespace engine;
using Live::CharacterUnit;

// Stays level with its target on one axis.
class ChaseCamera : public Component {
  FIELDS_OF(ChaseCamera, Component)

 public:
  Ref<GameObject> target;
  void LateUpdate() override {
    if (!target) return;
    const vec3 place = Object()->Position();
    Object()->SetPosition({target->Position().x, place.y, place.z});
  }
};
REGISTER(ChaseCamera)

class CharacterUnitDebug : public Component {
  FIELDS_OF(CharacterUnitDebug, Component, camera_, name_, back_, next_, first_)

 public:
  void Start() override {
    back_->Clicked.Add(this, [this] { Play(motions_.size() - 1); });
    next_->Clicked.Add(this, [this] { Play(1); });
    StartTask([this]() -> Task {
      co_await Until([] { return Live::RenderSystem::Exist(); });  // the figures make it when they are connected
      co_await Until([this] { return Middle() && Middle()->HasMotion(first_); });
      camera_->target = Middle()->Bone("Hips");
      LogBones(*Middle()->head);
      for (const Controller::State& state : Middle()->bodyAnimator->controller->states)
        if (state.clip && Middle()->HasMotion(state.clip->name)) motions_.push_back(state.clip->name);
      motion_ = size_t(std::ranges::find(motions_, first_) - motions_.begin());
      Play(0);
    });
  }

 private:
  static Ref<Live::CharacterManager> Figures() { return Live::RenderSystem::Instance()->GetCharacterManager(); }
  static Ref<CharacterUnit> Middle() { return Figures()->GetFormationCharacter(3); }
  void Play(size_t way) {
    if (motions_.empty()) return;
    motion_ = (motion_ + way) % motions_.size();
    name_->text = motions_[motion_];
    for (const Ref<CharacterUnit>& unit : Figures()->characterUnits)
      if (unit->HasMotion(motions_[motion_])) unit->CrossFadeBodyAnimation(motions_[motion_], 0.5f);
    Figures()->PrintPlayTime(3);
  }
  static void LogBones(const GameObject& head) {
    for (const Ref<MeshRenderer>& mesh : head.GetAllBelow<MeshRenderer>()) {
      LogInfo("MeshName : {0}", mesh->Object()->name);
      for (const Ref<GameObject>& bone : mesh->bones) LogInfo("  BoneName : {0}", bone->name);
    }
  }

  Ref<ChaseCamera> camera_;
  Ref<Text> name_;
  Ref<Button> back_, next_;
  std::string first_;
  std::vector<std::string> motions_;
  size_t motion_ = 0;
};
REGISTER(CharacterUnitDebug)
}  // namespace Gallery
