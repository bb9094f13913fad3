// Shows one idol as a live model, in front of a picture and behind the widgets of its page: screens/member/model-page.
//
//   viewer_->Load(2, 200001, [this] { board_->Show(2); });
//   viewer_->ChangeCostume(200002, [this](bool isWorn) { ... });
//
// A page shows her in a fixed shot, until a preview lets the player turn, move and enlarge her. There is one model at a
// time, whatever the number of viewers: a load waits for the one before it.
#pragma once

#include "engine/camera.h"
#include "engine/canvas.h"
#include "game/sound/live_sound_manager.h"
#include "game/stage/render/smooth_picture.h"
#include "game/stage/render_system.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
using namespace engine;

// Where the middle of her body appears on a page of 1280 x 720 units, and how many meters the page is high there.
struct ModelShot {
  vec2 place{640, 360};
  float height = 2;
  FIELDS(ModelShot, place, height)
};

class ModelViewer : public Component, public VX::IOnDeactiveBegin, public VX::IOnDeactiveEnd {
  FIELDS_OF(ModelViewer, Component, camera_, field_, background_, limitXRotate)

 public:
  static constexpr int frameOrder = FrameOrder::songCamera;  // she looks at the camera where it is now
  enum class Orientation { Landspace, Portrait };
  float limitXRotate = -0.5f;

  // The callbacks come once, also when something was missing. Touches are blocked until then. Once the player leaves
  // the page, nobody comes, changes or is told.
  void Load(int characterId, int costumeId, std::function<void()> done);
  void ChangeCostume(int costumeId, std::function<void(bool isWorn)> done);
  void Release();
  Ref<CharacterUnit> Unit() const { return unit_; }  // none while she loads
  bool IsLoadCompleted() const { return unit_ && !isLoading_; }
  void Say(LiveSoundManager::CardVoiceType line);
  void Talk(const std::function<void(Speech)>& play);  // moves her lips to the voice that `play` begins

  // Her look stays as it is, or follows the camera again.
  void ChangeFixedLook(bool isFixed);
  bool EnableFixedLook() const { return isLookFixed_; }
  Event<bool> onChangedFixedLook;

  // Where she stands, in meters from the middle of the picture: with the middle of her body, or with her feet. She
  // stays in the picture. Whoever comes after her stands there too.
  enum class PivotType { Center, Foot };
  void SetPivotType(PivotType type);
  void SetPivotPosition(const vec3& place);
  void SetPivotEulerAngle(const vec3& angles);
  vec2 GetXYRange() const;  // how wide and high the picture is where she stands
  vec3 ClampPosition(const vec3& place) const;
  bool CanTranslate(const vec3& place) const { return unit_ && std::abs(place.y) <= GetXYRange().y / 2; }
  // Turns the floor below her, which never leans to the front, nor farther back than `limitXRotate`.
  void SetRootEulerAngle(const vec3& angles);
  void RotateRootWorld(const vec3& angles);
  bool CanRotate(float z) const { return z <= 0 && z >= limitXRotate; }  // of the direction that is up on the floor
  void SetBackground(const std::string& assetKey, const std::string& spriteName, std::function<void()> done = nullptr);

  void Show(const ModelShot& shot, float seconds = 0.4f);  // glides there
  // The player's view in the preview. Angles are in degrees, the zoom goes from 0 to 1, and a shift of 1 is half of
  // the page.
  void ShowFree();
  void UpdateCameraAngleX(float change);
  void UpdateCameraAngleY(float change);
  void UpdateCameraDistance(float change);
  void UpdateOffsetPoint(vec2 change);
  void ResetCameraTransform();
  float DistanceRate() const { return free_.zoom; }
  void SwitchOrientation(Orientation orientation);

  void Awake() override;
  void LateUpdate() override;
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;
  void OnDestroy() override { Leave(); }

 private:
  struct Free {
    float x = 90, y = 270;  // around her, and from her height to above her
    float zoom = 0.3f;
    vec2 shift{0, -0.16f};
  };
  struct View {
    float x, y, distance;
    vec2 shift;
  };
  View Wanted() const;
  void Glide(float seconds = 0.4f);
  void Dress();
  void Stand();
  void Leave();
  Task LoadTask(int characterId, int costumeId, std::function<void()> done);
  Task ChangeTask(int costumeId, std::function<void(bool)> done);
  Task Speak(LiveSoundManager::CardVoiceType line);
  static Ref<CharacterManager> Characters() { return RenderSystem::Instance()->GetCharacterManager(); }

  Ref<Camera> camera_;
  Ref<Camera> field_;  // shows the background behind her
  SmoothPicture smooth_;
  Ref<Image> background_;
  Ref<CharacterUnit> unit_;
  int characterId_ = 0;
  Ref<GameObject> body_;  // of her model; none when somebody else has cleared it away
  bool isLoading_ = false, isLookFixed_ = false, isLeaving_ = false, hasLeft_ = false;
  PivotType pivotType_ = PivotType::Center;
  vec3 pivot_{0}, pivotAngles_{0};
  std::optional<ModelShot> shot_;  // none: the player moves the camera
  Free free_;
  Orientation orientation_ = Orientation::Landspace;
  View now_{90, 270, 8, vec2(0)}, from_ = now_;
  float left_ = 0;  // of the way to another shot
  Tween glide_;
  TaskHandle speaking_;
};
NAMES(ModelViewer::Orientation, Landspace, Portrait)
NAMES(ModelViewer::PivotType, Center, Foot)
}  // namespace Live
