// Shows the five characters side by side. They stand, or repeat another motion.
#include "engine/camera.h"
#include "game/characters/facial/eye_controller.h"
#include "game/data/assets/asset_load_utility.h"
#include "game/data/session/guest_access.h"
#include "game/stage/render_system.h"

namespace Gallery {
using namespace engine;
using Live::CharacterManager, Live::CharacterUnit;
using Live::ResourcePath::GetMotionFilePath, Live::ResourcePath::MotionType;

class Figures : public Component {
  FIELDS_OF(Figures, Component, costume_, spacing_, camera_, motion_, from_, speed_)

 public:
  void Start() override {
    StartTask([this]() -> Task {
      Answer<bool> isThere;
      Live::GuestAccess::Connect(this, isThere);
      co_await isThere;
      const Ref<CharacterManager> manager = Live::RenderSystem::Instance()->GetCharacterManager();
      const Ref<Figures> page(this);  // the viewer may have left it when somebody comes
      const auto welcome = [=, this](int person) {
        if (!page) return;
        manager->SetupHomeMotion(person, [=, this] {
          if (page) Show(manager->GetCharacterUnit(person));
        });
        Greet(*manager->GetCharacterUnit(person));
      };
      for (const int person : {1, 2, 3, 4, 5})
        manager->SetupHomeCharacter(person, person * 100000 + costume_, {spacing_ * float(3 - person), 0, 0}, vec3(0),
                                    [=] { welcome(person); });
    });
  }
  void OnDestroy() override {
    if (Live::RenderSystem::Exist()) Live::RenderSystem::Instance()->GetCharacterManager()->CleanupHomeCharacterAll();
  }

 private:
  // She turns to the viewer.
  void Greet(CharacterUnit& unit) const {
    if (!unit.eyeController) return;
    unit.eyeController->GazeAt(camera_->Object());
    unit.SetLookAtObject(true);
  }
  void Show(const Ref<CharacterUnit>& unit) const {
    if (motion_.empty()) return;
    const auto play = [=, this] { unit->Play(motion_, from_, speed_); };
    if (unit->HasMotion(motion_)) play();
    else unit->SetupMotion({{GetMotionFilePath(MotionType::Dance), motion_}}, play);
  }
  int costume_ = 2;        // 1: the uniform
  float spacing_ = 0.75f;  // meters
  Ref<Camera> camera_;
  std::string motion_;          // of the home room, or a dance like "dance001_3"
  float from_ = 0, speed_ = 1;  // seconds in it; 0: a single pose
};
REGISTER(Figures)
}  // namespace Gallery
