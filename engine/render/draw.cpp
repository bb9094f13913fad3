#include "engine/render/draw.h"

#include <algorithm>
#include <cstddef>
#include <ranges>

#include <glm/ext/vector_uint4_sized.hpp>
#include <glm/matrix.hpp>

#include "engine/core/costs.h"
#include "engine/core/extent.h"
#include "engine/core/long_frames.h"
#include "engine/platform/screen.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"

namespace engine {
void Geometry::Place(const mat4& m) {
  for (int i = 0; i < 3; ++i) rows[i] = {m[0][i], m[1][i], m[2][i], m[3][i]};
  isMirrored = glm::determinant(glm::mat3(m)) < 0;
}

namespace Drawing {
uint64_t placesOfBones = 0;
bool isHidden = false;
namespace {
int64_t frame = 0;
View view;
uint32_t viewStamp = 1;
const Texture* target = nullptr;
bool isTargetBound = false, isScreenClear = false;
bool isDepthDue = false;             // the screen's depth is cleared when something tests it, which canvases do not
TargetOnGpu* targetOnGpu = nullptr;  // null: the screen

// The current OpenGL state. Invalid values mean that it is unknown.
struct Known {
  GLuint program = ~0u, corners = ~0u;
  size_t bones = Geometry::kNoBones;
  int mirrored = -1;
  bool isSet = false;
  DrawState state;
} known;

// A buffer for one frame. Each frame asks for new memory, because the graphics processor may still be reading that of
// the last one.
struct FrameMemory {
  GLuint name = 0;
  size_t size = 0, used = 0;
  bool isFresh = false;
};
FrameMemory stream, bones;
GLuint streamCorners = 0;
std::vector<vec4> boneRows;        // of the current frame
constexpr size_t kBonesUnit = 16;  // a uniform block must be aligned to 256 bytes

// Size of the shader's uniform block in rows; the buffer must always contain a complete block.
constexpr size_t kBlock = 3 * 256;

void SendBones() {
  const size_t size = (boneRows.size() + kBlock) * sizeof(vec4);
  if (!bones.name) gl.GenBuffers(1, &bones.name);
  gl.BindBuffer(GL_UNIFORM_BUFFER, bones.name);
  if (!std::exchange(bones.isFresh, true) || bones.size < size) {
    if (bones.size < size) bones.size = size * 2;
    gl.BufferData(GL_UNIFORM_BUFFER, GLsizeiptr(bones.size), nullptr, GL_STREAM_DRAW);
    bones.used = 0;
  }
  const std::span<const std::byte> rest = std::as_bytes(std::span(boneRows)).subspan(bones.used);
  gl.BufferSubData(GL_UNIFORM_BUFFER, GLintptr(bones.used), GLsizeiptr(rest.size()), rest.data());
  bones.used += rest.size();
}

GLenum NameOnGpu(Blend factor) {
  switch (factor) {
    case Blend::zero: return GL_ZERO;
    case Blend::one: return GL_ONE;
    case Blend::targetColor: return GL_DST_COLOR;
    case Blend::sourceColor: return GL_SRC_COLOR;
    case Blend::oneMinusTargetColor: return GL_ONE_MINUS_DST_COLOR;
    case Blend::sourceAlpha: return GL_SRC_ALPHA;
    case Blend::oneMinusSourceColor: return GL_ONE_MINUS_SRC_COLOR;
    case Blend::targetAlpha: return GL_DST_ALPHA;
    case Blend::oneMinusTargetAlpha: return GL_ONE_MINUS_DST_ALPHA;
    case Blend::sourceAlphaSaturated: return GL_SRC_ALPHA_SATURATE;
    case Blend::oneMinusSourceAlpha: return GL_ONE_MINUS_SRC_ALPHA;
  }
  return GL_ONE;
}

void Apply(const DrawState& state) {
  if (known.isSet && known.state == state) return;
  const DrawState& old = known.state;
  const bool all = !known.isSet;
  const auto turn = [](GLenum what, bool on) {
    if (on) gl.Enable(what);
    else gl.Disable(what);
  };
  if (all || !std::equal(state.blend, state.blend + 4, old.blend)) {
    turn(GL_BLEND, state.Blends());
    gl.BlendFuncSeparate(NameOnGpu(state.blend[0]), NameOnGpu(state.blend[1]), NameOnGpu(state.blend[2]),
                         NameOnGpu(state.blend[3]));
  }
  if (all || state.depth != old.depth) {
    turn(GL_DEPTH_TEST, state.depth != Depth::off);
    // OpenGL has them in the same order.
    if (state.depth != Depth::off) gl.DepthFunc(GL_NEVER + GLenum(state.depth) - GLenum(Depth::never));
  }
  if (all || state.cull != old.cull) {
    turn(GL_CULL_FACE, state.cull != Cull::off);
    gl.CullFace(state.cull == Cull::front ? GL_FRONT : GL_BACK);
  }
  if (all || state.writesColor != old.writesColor || state.writesAlpha != old.writesAlpha)
    gl.ColorMask(state.writesColor, state.writesColor, state.writesColor, state.writesAlpha);
  if (all || state.writesDepth != old.writesDepth) gl.DepthMask(state.writesDepth);
  known.state = state;
  known.isSet = true;
}
}  // namespace

void Begin() {
  ++frame;
  known = {};
  target = nullptr;
  isTargetBound = isScreenClear = isDepthDue = false;
  stream.isFresh = bones.isFresh = false;
  boneRows.clear();
  TextureOnGpu::ForgetBindings();
  gl.Disable(GL_SCISSOR_TEST);
  gl.VertexAttrib4f(3, 1, 1, 1, 1);  // the default for vertices without colors
}
int64_t Frame() { return frame; }

void Use(const View& next) {
  view = next;
  ++viewStamp;
}
const View& Current() { return view; }

void SetTarget(const Texture* next) {
  if (target != next) isTargetBound = false;
  target = next;
}
const Texture* Target() { return target; }
static vec2 TargetSize() { return target ? vec2(target->Width(), target->Height()) : Screen::Size(); }
static void Cut(const Rect& inside) {
  gl.Scissor(Floor(inside.min.x), Floor(inside.min.y), std::max(0, Ceil(inside.size.x)),
             std::max(0, Ceil(inside.size.y)));
  gl.Enable(GL_SCISSOR_TEST);
}
void BindTarget() {
  if (isTargetBound) return;
  gl.BindFramebuffer(GL_FRAMEBUFFER, target ? TextureOnGpu::Framebuffer(*target) : Screen::Framebuffer());
  gl.Viewport(0, 0, GLsizei(TargetSize().x), GLsizei(TargetSize().y));
  isTargetBound = true;
  targetOnGpu = target ? TextureOnGpu::Of(*target).target.get() : nullptr;
  if (!target && !isHidden && !std::exchange(isScreenClear, true)) Drawing::Clear(Camera::DepthAndColor, kBlack);
}
void ForgetTarget() { isTargetBound = false; }
void ForgetCorners() { known.corners = ~0u; }
void ForgetProgram() { known.program = ~0u; }

static void ClearNow(Camera::Clear clear, const Color& color, const Rect* inside) {
  BindTarget();
  DrawState open = known.state;
  open.writesColor = open.writesAlpha = open.writesDepth = true;
  Apply(open);
  if (targetOnGpu && clear == Camera::DepthAndColor && !inside) targetOnGpu->isOld = false;
  if (clear == Camera::DepthAndColor) gl.ClearColor(color.r, color.g, color.b, color.a);
  if (inside) Cut(*inside);
  // Nothing uses the stencil, and keeping it takes longer.
  gl.Clear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (clear == Camera::DepthAndColor ? GL_COLOR_BUFFER_BIT : 0u));
  if (inside) gl.Disable(GL_SCISSOR_TEST);
}
void Clear(Camera::Clear clear, const Color& color, const Rect* inside) {
  if (clear == Camera::Nothing) return;
  if (!target && !inside) {
    isDepthDue = clear == Camera::Depth && isScreenClear;
    if (isDepthDue) return;
    isScreenClear |= clear == Camera::DepthAndColor;
  }
  ClearNow(clear, color, inside);
}
void FillsTarget() {
  if (!target && !std::exchange(isScreenClear, true)) isDepthDue = true;
}

// This takes less time than a shader.
bool Copy(const Texture& from) {
  const TextureOnGpu& its = TextureOnGpu::Of(from);
  if (!its.target || !its.target->framebuffer || TargetSize() != vec2(its.width, its.height)) return false;
  TextureOnGpu::ToRead(from);
  FillsTarget();
  BindTarget();
  if (targetOnGpu) targetOnGpu->isOld = false;
  gl.BindFramebuffer(GL_READ_FRAMEBUFFER, its.target->resolved ? its.target->resolved : its.target->framebuffer);
  gl.BlitFramebuffer(0, 0, its.width, its.height, 0, 0, its.width, its.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  ForgetTarget();
  return true;
}

// The texture that replaces a missing one.
static const Texture& Point(const Color& color) {
  static auto* const points = new Own<Texture>[3];
  Own<Texture>& point = points[color == kWhite ? 0 : color == kBlack ? 1 : 2];
  if (!point) {
    const glm::u8vec4 rgba(color * 255.0f);
    point = Texture::Make(1, 1, Pixels::Rgba8, std::as_bytes(std::span(&rgba, 1)));
  }
  return *point;
}
const Texture& White() { return Point(kWhite); }

void DrawPass(const Geometry& geometry, MaterialOnGpu& material, size_t pass) {
  const bool isSkinned = geometry.bones != Geometry::kNoBones;
  ShaderProgram& program = material.Get(pass, isSkinned);
  BindTarget();  // a new target is made in the place of the first texture
  // The first one comes last, because new textures are uploaded in its place.
  for (const Shader::Property& property : std::views::reverse(material.shader->What().properties)) {
    if (property.kind != Shader::Property::Sampler) continue;
    const Texture* texture =
        geometry.picture && property.name == "_MainTex" ? geometry.picture : material.textures[property.at].Get();
    const Texture& bound = texture ? *texture : Point(property.value);
    TextureOnGpu::Bind(bound, int(property.at));
  }
  BindTarget();  // again, because resolving a texture may have changed the target
  if (!target && material.states[pass].depth != Depth::off && std::exchange(isDepthDue, false))
    ClearNow(Camera::Depth, kClear, nullptr);
  Apply(material.states[pass]);
  // Adding to an older picture changes it in every frame.
  if (targetOnGpu && std::exchange(targetOnGpu->isOld, false) && known.state.Blends()) StillPicture::Renew();
  if (known.mirrored != geometry.isMirrored) gl.FrontFace(geometry.isMirrored ? GL_CCW : GL_CW);
  known.mirrored = geometry.isMirrored;

  if (known.program != program.name) gl.UseProgram(known.program = program.name);
  if (program.camera >= 0 && std::exchange(program.cameraStamp, viewStamp) != viewStamp)
    gl.Uniform4fv(program.camera, 14, &view.viewProjection[0][0]);
  if (program.values >= 0 && std::exchange(program.valuesStamp, material.stamp) != material.stamp)
    gl.Uniform4fv(program.values, GLsizei(material.values.size()), &material.values[0][0]);
  if (program.object >= 0) gl.Uniform4fv(program.object, 3, &geometry.rows[0][0]);
  if (isSkinned) {
    if (!bones.isFresh || bones.used < boneRows.size() * sizeof(vec4)) SendBones();
    if (known.bones != geometry.bones)
      gl.BindBufferRange(GL_UNIFORM_BUFFER, 0, bones.name, GLintptr(geometry.bones * sizeof(vec4)),
                         kBlock * sizeof(vec4));
    known.bones = geometry.bones;
  }

  if (known.corners != geometry.corners) gl.BindVertexArray(known.corners = geometry.corners);
  static constexpr Rect nowhere{};
  const Rect* inside = isHidden ? &nowhere : geometry.inside;
  if (inside) Cut(*inside);
  const auto count = GLsizei(geometry.end - geometry.begin);
  const FramePart part("the draw call", material.shader->Name());
  ++costs.drawCalls;
  costs.triangles += count / 3;
  if (geometry.hasIndices)
    gl.DrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT,
                    reinterpret_cast<const void*>(geometry.begin * sizeof(uint32_t)));
  else gl.DrawArrays(GL_TRIANGLES, GLint(geometry.begin), count);
  if (inside) gl.Disable(GL_SCISSOR_TEST);
}

void Draw(const Geometry& geometry, const Material& material, int pass) {
  if (geometry.begin == geometry.end) return;
  MaterialOnGpu& its = MaterialOnGpu::Of(material);
  for (size_t i = 0; i < its.states.size(); ++i)
    if (pass < 0 || i == size_t(pass)) DrawPass(geometry, its, i);
}

Geometry Stream(std::span<const Corner> triangles) {
  const size_t size = triangles.size_bytes();
  const bool isNew = !stream.name;
  if (isNew) {
    gl.GenBuffers(1, &stream.name);
    gl.GenVertexArrays(1, &streamCorners);
  }
  gl.BindVertexArray(known.corners = streamCorners);
  gl.BindBuffer(GL_ARRAY_BUFFER, stream.name);
  const bool isFirst = !std::exchange(stream.isFresh, true);
  if (isFirst) stream.used = 0;
  const bool isFull = stream.used + size > stream.size;
  if (isFull) stream.size = std::max({size * 2, stream.size * 2, size_t(64 << 10)});
  if (isFirst || isFull) {
    stream.used = 0;
    gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(stream.size), nullptr, GL_STREAM_DRAW);
  }
  if (isNew) {
    constexpr GLsizei stride = sizeof(Corner);
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    gl.VertexAttribPointer(0, 3, GL_FLOAT, false, stride, at(offsetof(Corner, position)));
    gl.VertexAttribPointer(4, 2, GL_FLOAT, false, stride, at(offsetof(Corner, uv)));
    gl.VertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, true, stride, at(offsetof(Corner, color)));
    for (const GLuint i : {0u, 3u, 4u}) gl.EnableVertexAttribArray(i);
  }
  gl.BufferSubData(GL_ARRAY_BUFFER, GLintptr(stream.used), GLsizeiptr(size), triangles.data());
  Geometry geometry{.corners = streamCorners};
  geometry.begin = stream.used / sizeof(Corner);
  geometry.end = geometry.begin + triangles.size();
  stream.used += size;
  return geometry;
}

Geometry StreamQuad(const vec3 (&c)[4], vec2 from, vec2 to, uint32_t color) {
  const Corner corners[] = {{c[0], from, color}, {c[1], {from.x, to.y}, color}, {c[2], to, color}, {c[0], from, color},
                            {c[2], to, color},   {c[3], {to.x, from.y}, color}};
  return Stream(corners);
}
vec3 ToCamera(const vec3& point) {
  const bool isFlat = view.projection[2][3] == 0;  // orthographic
  return isFlat ? vec3(view.view[0][2], view.view[1][2], view.view[2][2]) : vec3(view.position) - point;
}

std::pair<vec4*, size_t> AddBones(size_t count) {
  const size_t at = boneRows.size();
  boneRows.resize((at + 3 * count + kBonesUnit - 1) / kBonesUnit * kBonesUnit);
  return {boneRows.data() + at, at};
}
}  // namespace Drawing
}  // namespace engine
