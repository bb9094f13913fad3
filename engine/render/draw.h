// One draw after the other: what is already so is not said to the driver again.
#pragma once

#include "engine/camera.h"
#include "engine/render/shader.h"

namespace engine {
// What a material, and the globals behind it, come to for its shader.
struct MaterialOnGpu {
  static MaterialOnGpu& Of(const Material& material);  // as it stands now
  Program& Get(size_t pass, bool isSkinned);

  Shader* shader = nullptr;
  uint32_t version = 0, keywords = 0, stamp = 0;
  std::vector<vec4> values;
  std::vector<Ref<Texture>> textures;
  std::vector<DrawState> states;  // of the passes

 private:
  void Resolve(const Material& material);
  uint32_t ownStamp_ = 0, globalStamp_ = 0;
  int quality_ = -1;
  std::vector<Program*> programs_;
};

// Triangles in buffers.
struct Geometry {
  GLuint corners = 0;         // a vertex array
  size_t begin = 0, end = 0;  // of its indices, or of its corners
  bool hasIndices = false, isMirrored = false;
  const Rect* inside = nullptr;                               // pixels outside of which nothing is drawn
  const Texture* picture = nullptr;                           // in place of the material's _MainTex
  vec4 rows[3] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};  // from the mesh into the world
  size_t bones = kNoBones;                                    // in the frame's buffer of bones
  static constexpr size_t kNoBones = ~size_t(0);

  void Place(const mat4& toWorld);
};

// What shaders know of a camera.
struct View {
  mat4 viewProjection{1}, view{1}, projection{1};
  vec4 position{0}, pictureSize{0};
};

namespace Drawing {
void Begin();  // of a frame: nothing is known about the driver's state
int64_t Frame();
void Use(const View& view);
const View& Current();
void SetTarget(const Texture* texture);  // none: the screen
const Texture* Target();
void BindTarget();     // for reading; draws do it themselves
void ForgetTarget();   // another framebuffer was bound
void ForgetCorners();  // another vertex array was
void ForgetProgram();  // another program is in use
void Clear(Camera::Clear clear, const Color& color);
void Draw(const Geometry& geometry, const Material& material, int pass);  // -1: all
const Texture& White();
extern bool isHidden;  // draws do all but change pixels

// These are forgotten with the frame.
struct Corner {
  vec3 position;
  vec2 uv;
  uint32_t color;
};
Geometry Stream(std::span<const Corner> triangles);
Geometry StreamQuad(const vec3 (&corners)[4], vec2 uvFrom, vec2 uvTo, uint32_t color);  // clockwise from its lower left
vec3 ToCamera(const vec3& point);             // the direction in which the camera sees it, turned round
size_t AddBones(std::span<const vec4> rows);  // three to a bone, up to 256 bones
}  // namespace Drawing
}  // namespace engine
