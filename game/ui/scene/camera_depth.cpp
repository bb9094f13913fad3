#include "game/ui/scene/camera_depth.h"

#include "engine/canvas.h"
#include "engine/log.h"

namespace VX {
REGISTER(CameraDepthControl)

int CameraDepthManager::GetDepth(CameraDepth layer) {
  switch (layer) {
    case CameraDepth::UIBackGround: return 59;
    case CameraDepth::UIDefault: return 60;
    case CameraDepth::InGameUI: return 65;
    case CameraDepth::UIPopup: return 70;
    case CameraDepth::InGameUIForOutGame: return 75;
    case CameraDepth::UIModal: return 80;
    case CameraDepth::SystemUI: return 90;
    case CameraDepth::SystemDebug: return 95;
    case CameraDepth::OutGameTapEffect: return 98;
  }
  Assert(false, "depth is not find..., Invalid.");
  return 0;
}

// Screens without a camera of their own, such as that of a live, lie below all popups.
[[maybe_unused]] static const float screenDepth = Canvas::screenDepth =
    float(CameraDepthManager::GetDepth(CameraDepth::InGameUI));

void CameraDepthControl::Initialize() {
  const Ref<Camera> camera = Object()->Get<Camera>();
  camera->depth = float(CameraDepthManager::GetDepth(cameraDepth)) + float(minorDepth) * 0.01f;
  switch (cameraDepth) {
    case CameraDepth::UIPopup:
    case CameraDepth::OutGameTapEffect:
    case CameraDepth::InGameUIForOutGame: break;  // keep the value of their scene
    default: camera->clear = Camera::Depth;       // keeps the colours that are drawn already
  }
}
}  // namespace VX
