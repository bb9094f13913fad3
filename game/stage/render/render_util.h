// Sizes and settings that cameras share.
#pragma once

#include "engine/camera.h"

namespace Live::RenderUtil {
using namespace engine;

// The size of pictures that are drawn before they come to the screen. The longer side has at most 1280 pixels, the
// shape is that of the screen.
struct RenderSize {
  int width = 0, height = 0;
  float sizeRate = 1;  // the width as a share of 1280
};
RenderSize FitRenderSize(vec2 screen);
inline RenderSize GetRenderSize() { return FitRenderSize(ScreenSize()); }

bool HasSize(const Ref<Texture>& picture, int width, int height);  // a missing one has not

// Without a graphics processor only a low quality runs smoothly. The option --quality chooses another one.
void FitQuality(int inSoftware);
void FitQualityOfPage();  // outside lives; the last one may have been a video, which has a quality of its own

void CopyCamera(Camera& to, const Camera& from);  // its position and its lens

// For a place on the screen, in pixels, also when the camera draws a picture of another size.
vec2 ScreenToViewportPoint(vec2 position);  // from 0 to 1
vec3 ScreenToWorldPoint(const Camera& camera, const vec3& positionAndDistance);
vec3 ScreenPointToRay(const Camera& camera, vec2 position);  // the direction from the camera

// The family of compressed textures that this device reads best.
enum class TextureFormatGroup { None = -1, PVRTC, ETC, ETC2, DXT, ATC, ASTC };
NAMES(TextureFormatGroup, None, PVRTC, ETC, ETC2, DXT, ATC, ASTC)
TextureFormatGroup GetBestTextureFormatGroup();
}  // namespace Live::RenderUtil
