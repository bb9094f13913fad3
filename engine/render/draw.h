// Draw calls. OpenGL state that has not changed is not set again.
#pragma once

#include "engine/camera.h"
#include "engine/render/shader.h"

namespace engine {
// The final values of a material, combined with the globals and the shader's defaults.
struct MaterialOnGpu {
  MaterialOnGpu() = default;
  MaterialOnGpu(Shader& its, uint32_t itsKeywords);    // without values
  static MaterialOnGpu& Of(const Material& material);  // updates it first
  ShaderProgram& Get(size_t pass, bool isSkinned);

  Shader* shader = nullptr;
  uint32_t version = 0, keywords = 0, stamp = 0;
  std::vector<vec4> values;
  std::vector<Ref<Texture>> textures;
  std::vector<DrawState> states;  // one for each pass

 private:
  void Resolve(const Material& material);
  uint32_t ownStamp_ = 0, globalStamp_ = 0;
  int quality_ = -1;
  std::vector<ShaderProgram*> programs_;
};

// Triangles in vertex buffers.
struct Geometry {
  GLuint corners = 0;         // a vertex array
  size_t begin = 0, end = 0;  // a range of indices, or of vertices without indices
  bool hasIndices = false, isMirrored = false;
  const Rect* inside = nullptr;                               // the scissor rectangle in pixels
  const Texture* picture = nullptr;                           // replaces the material's _MainTex
  vec4 rows[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};  // the rows of the matrix to world space
  size_t bones = kNoBones;                                    // the offset in the frame's buffer of bones
  static constexpr size_t kNoBones = ~size_t(0);

  void Place(const mat4& toWorld);
};

// The values of a camera for shaders.
struct View {
  mat4 viewProjection{1}, view{1}, projection{1};
  vec4 position{0}, pictureSize{0};
};

namespace Drawing {
void Begin();  // begins a frame, and sets all OpenGL state again
int64_t Frame();
void Use(const View& view);
const View& Current();
void SetTarget(const Texture* texture);  // null: the screen
const Texture* Target();
void BindTarget();  // only needed for reading pixels; drawing binds it automatically
// Call these after binding another framebuffer, vertex array or program directly.
void ForgetTarget();
void ForgetCorners();
void ForgetProgram();
void Clear(Camera::Clear clear, const Color& color, const Rect* inside = nullptr);  // inside: only these pixels
void FillsTarget();  // what is drawn next covers the whole target, so that its color need not be cleared
void Draw(const Geometry& geometry, const Material& material, int pass);  // -1: all
void DrawPass(const Geometry& geometry, MaterialOnGpu& material, size_t pass);
bool Copy(const Texture& from);  // fills the target; false: `from` is no target itself, or has another size
const Texture& White();
extern uint64_t placesOfBones;  // for a CachedPlaces: bones stay as they are while the world is drawn. 0: it isn't
extern bool isHidden;           // draws everything without changing a pixel, see DrawAhead

// Geometry that is only valid in the current frame.
struct Corner {
  vec3 position;
  vec2 uv;
  uint32_t color;
};
Geometry Stream(std::span<const Corner> triangles);
// Corners clockwise from the lower left.
Geometry StreamQuad(const vec3 (&corners)[4], vec2 uvFrom, vec2 uvTo, uint32_t color);
vec3 ToCamera(const vec3& point);  // the direction from the point to the camera
// Room for three rows of each bone, up to 256 bones, and its place in the frame's buffer. It lasts until the next call.
std::pair<vec4*, size_t> AddBones(size_t count);
}  // namespace Drawing
}  // namespace engine
