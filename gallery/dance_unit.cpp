// The dancers of a song, one at a time and from nearby. The buttons choose who is seen, and close and open her eyes.
#include "engine/button.h"
#include "engine/text.h"
#include "gallery/face_camera.h"
#include "game/characters/facial/eye_controller.h"
#include "game/data/session/guest_access.h"
#include "game/stage/render_system.h"

namespace Gallery {
using Live::CharacterManager;

class DanceUnit : public Component {
  FIELDS_OF(DanceUnit, Component, face_, number_, back_, next_, blink_)

 public:
  void Start() override {
    back_->Clicked.Add(this, [this] { Show((face_->position + 3) % 5 + 1); });
    next_->Clicked.Add(this, [this] { Show(face_->position % 5 + 1); });
    blink_->Clicked.Add(this, [this] {
      isClosed_ = !isClosed_;
      if (const Ref<Live::CharacterUnit> unit = Dancers()->GetFormationCharacter(face_->position); unit->eyeController)
        unit->eyeController->SetBlink(true, true, isClosed_);
    });
    StartTask([this]() -> Task {
      constexpr int anyDance = 3;
      Answer<bool> isThere;
      Live::GuestAccess::Connect(this, isThere);
      co_await isThere;
      co_await Dancers()->SetupDanceCharacter(std::make_shared<Live::Complex>(Live::Complex{.danceId = anyDance}));
      for (const Ref<GameObject>& dancer : Dancers()->Characters) dancer->SetActive(false);
      Show(3);
    });
  }
  void OnDestroy() override {
    if (!Live::RenderSystem::Exist()) return;
    Dancers()->CleanupDanceCharacter();
    Dancers()->AllCharacterView();
  }

 private:
  static Ref<CharacterManager> Dancers() { return Live::RenderSystem::Instance()->GetCharacterManager(); }
  void Show(int position) {
    Dancers()->ChangeFacialViewerCharacter(face_->position = position);
    number_->text = std::to_string(position);
  }

  Ref<FaceCamera> face_;
  Ref<Text> number_;
  Ref<Button> back_, next_, blink_;
  bool isClosed_ = false;
};
REGISTER(DanceUnit)
}  // namespace Gallery
