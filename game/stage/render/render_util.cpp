#include "game/stage/render/render_util.h"

#include <algorithm>

#include "game/framework/command_line.h"

namespace Live::RenderUtil {
RenderSize FitRenderSize(vec2 screen) {
  constexpr float most = 1280;
  const float share = std::min(1.0f, most / std::max({screen.x, screen.y, 1.0f}));
  const int width = std::max(1, int(screen.x * share)), height = std::max(1, int(screen.y * share));
  return {width, height, float(std::max(width, height)) / most};
}

void FitQuality(int inSoftware) {
  if (commandLine.quality) SetQuality(*commandLine.quality);
  else if (DrawsInSoftware() && !commandLine.HasOwnQuality()) SetQuality(inSoftware);
}

void CopyCamera(Camera& to, const Camera& from) {
  GameObject& object = *to.Object();
  object.SetPosition(from.Object()->Position());
  object.SetRotation(from.Object()->Rotation());
  to.fieldOfView = from.fieldOfView;
  to.halfHeight = from.halfHeight;
  to.near = from.near;
  to.far = from.far;
}
}  // namespace Live::RenderUtil
