/*
 * While isDebug is set, the late update of the focus camera overwrites its object's view angle,
 * place and rotation from static settings. The bird's eye functions only write those settings, so
 * their effect shows at the next late update. Apart from that, one component puts back a transform
 * that it stored when enabled, and another logs place and angles.
 */
#include "game/stage/focus_cameras.h"

#include "engine/log.h"
#include "engine/rotation.h"
#include "game/stage/render_system.h"

namespace Live {
REGISTER(FocusEachCharacterCamera)
REGISTER(LatchRotation)
REGISTER(CameraDebugLog)

void FocusEachCharacterCamera::LateUpdate() {
  if (!isDebug) return;
  GameObject& camera = *Object();
  camera.Get<Camera>()->fieldOfView = fieldOfView;
  // Index 0 asks for position 1, and the overview's 5 for position 6. Without a unit or a bone,
  // the fixed view below applies.
  const auto unit = RenderSystem::Instance()->GetCharacterManager()->GetFormationCharacter(targetCharacterIndex + 1);
  const Ref<GameObject> bone = unit ? unit->Bone(focusPoint == FocusPoint::WholeBody ? "Spine1" : "Head") : nullptr;
  if (!bone) {
    camera.SetPosition(fixedPoint);
    camera.SetRotation(FromAngles(fixedRotate));
    return;
  }
  struct Framing {
    float fixed, facing;  // distances from her
  };
  // The rows follow the order of FocusPoint: UpperBody is 1 and gets 1.9 or 1.3.
  constexpr Framing framings[] = {{3.7f, 3}, {1.9f, 1.3f}, {1.21f, 0.71f}};
  const auto [fixed, facing] = framings[int(focusPoint)];
  const vec3 target = bone->Position(), before = camera.Position();
  vec3 place = target + (isFixedPointCamera ? vec3(0, 0, fixed) : Normal(bone->VectorToWorld({0, 0, 1})) * facing);
  // Each frame closes a hundredth of the gap in x and a tenth in z: a gap of 2 shrinks by 0.02 or
  // 0.2.
  if (fixedXAxis) place = {Lerp(before.x, place.x, 0.01f), before.y, Lerp(before.z, place.z, 0.1f)};
  camera.SetPosition(place);
  camera.SetRotation(isFixedPointCamera ? FromAngles(fixedRotate) : LookAlong(target - place));
}

static void Film(bool isDebug, const vec3& from, const vec3& angles) {
  FocusEachCharacterCamera::isDebug = isDebug;
  // Quitting selects the first dancer again.
  FocusEachCharacterCamera::targetCharacterIndex = isDebug ? FocusEachCharacterCamera::overview : 0;
  FocusEachCharacterCamera::fixedPoint = from;
  FocusEachCharacterCamera::fixedRotate = angles;
}
void BirdsEyeViewCamera::StartBirdsEye() { Film(true, {0, 8, 12}, {30, 180, 0}); }
void BirdsEyeViewCamera::QuitBirdsEye() { Film(false, {0, 1, 5.5f}, {0, 180, 0}); }

void LatchRotation::OnEnable() {
  position_ = Object()->localPosition;
  rotation_ = Object()->LocalRotation();
  scale_ = Object()->localScale;
}
// The values are local, so a parent that moves still carries the object along.
void LatchRotation::LateUpdate() {
  Object()->localPosition = position_;
  Object()->SetLocalRotation(rotation_);
  Object()->localScale = scale_;
}

void CameraDebugLog::Update() {
  const vec3 place = Object()->Position(), angles = ToAngles(Object()->Rotation());
  LogInfo("pos:{0:00.000},{1:00.000},{2:00.000} rot:{3:00.000},{4:00.000},{5:00.000}", place.x, place.y, place.z,
          angles.x, angles.y, angles.z);
}
}  // namespace Live
