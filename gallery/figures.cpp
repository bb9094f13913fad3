// Shows the five characters side by side. They stand, or repeat another motion.
#include "engine/camera.h"
#include "game/characters/facial/eye_controller.h"
#include "game/data/session/guest_access.h"
#include "game/stage/render_system.h"

namespace Gallery {
using namespace engine;
using Live::CharacterManager, Live::CharacterUnit;

class Figures : public Component {
  FIELDS_OF(Figures, Component, costume_, spacing_, camera_, motion_)

 public:
  void Start() override {
    StartTask([this]() -> Task {
      Answer<bool> isThere;
      Live::GuestAccess::Connect(this, isThere);
      co_await isThere;
      const Ref<CharacterManager> manager = Live::RenderSystem::Instance()->GetCharacterManager();
      for (const int person : {1, 2, 3, 4, 5})
        manager->SetupHomeCharacter(person, person * 100000 + costume_, {spacing_ * float(3 - person), 0, 0}, vec3(0),
                                    [=] {
                                      manager->SetupHomeMotion(person, [=] {
                                        if (!motion_.empty()) manager->GetCharacterUnit(person)->Play(motion_, 0, 1);
                                      });
                                      Greet(*manager->GetCharacterUnit(person));
                                    });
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
  int costume_ = 2;        // 1: the uniform
  float spacing_ = 0.75f;  // meters
  Ref<Camera> camera_;
  std::string motion_;
};
REGISTER(Figures)
}  // namespace Gallery
