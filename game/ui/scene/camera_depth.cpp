#include "game/ui/scene/camera_depth.h"

#include "engine/camera.h"
#include "game/framework/debug.h"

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
  VX_Debug::Assert(false, "depth is not find..., Invalid.");
  return 0;
}

void CameraDepthControl::Initialize() {
  const Ref<Camera> camera = Object()->Get<Camera>();
  camera->depth = float(CameraDepthManager::GetDepth(cameraDepth)) + float(minorDepth) * 0.01f;
  switch (cameraDepth) {
    case CameraDepth::UIPopup:
    case CameraDepth::OutGameTapEffect:
    case CameraDepth::InGameUIForOutGame: break;  // as their scenes have it
    default: camera->clear = Camera::Depth;       // what lies behind stays in the picture
  }
}
}  // namespace VX
