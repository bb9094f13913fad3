#include "game/stage/render/render_util.h"

#include <algorithm>

#include "engine/developer.h"
#include "engine/device.h"
#include "game/data/session/saved_player.h"
#include "game/framework/command_line.h"

namespace Live::RenderUtil {
RenderSize FitRenderSize(vec2 screen) {
  constexpr float most = 1280;
  const float share = std::min(1.0f, most / std::max({screen.x, screen.y, 1.0f}));
  const int width = std::max(1, int(screen.x * share)), height = std::max(1, int(screen.y * share));
  return {width, height, float(std::max(width, height)) / most};
}

bool HasSize(const Ref<Texture>& picture, int width, int height) {
  return picture && picture->Width() == width && picture->Height() == height;
}

void FitQuality(int inSoftware) {
  if (commandLine.quality) SetQuality(*commandLine.quality);
  else if (!Device::HasGraphicsProcessor() && !commandLine.HasOwnQuality()) SetQuality(inSoftware);
}
void FitQualityOfPage() {
  SavedPlayer::ApplyDanceModeSpec();
  FitQuality(1);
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

vec2 ScreenToViewportPoint(vec2 position) { return position / ScreenSize(); }
vec3 ScreenToWorldPoint(const Camera& camera, const vec3& positionAndDistance) {
  return camera.ToWorld(vec3(ScreenToViewportPoint(positionAndDistance) * camera.Size(), positionAndDistance.z));
}
vec3 ScreenPointToRay(const Camera& camera, vec2 position) {
  return Normal(ScreenToWorldPoint(camera, vec3(position, 1)) - camera.Object()->Position());
}

TextureFormatGroup GetBestTextureFormatGroup() {
  using enum TextureFormatGroup;
  constexpr std::pair<TextureFormatGroup, const char*> extensions[] = {{DXT, "GL_EXT_texture_compression_s3tc"},
                                                                       {ATC, "GL_AMD_compressed_ATC_texture"},
                                                                       {PVRTC, "GL_IMG_texture_compression_pvrtc"},
                                                                       {ASTC, "GL_KHR_texture_compression_astc_ldr"}};
  for (const auto& [group, extension] : extensions)
    if (GlHas(extension)) return group;
  return ETC2;  // OpenGL ES 3 always has it
}
}  // namespace Live::RenderUtil
