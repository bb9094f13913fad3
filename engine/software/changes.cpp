#include <GLES3/gl3.h>

#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>

#include <glm/common.hpp>

#include "engine/core/extent.h"
#include "engine/platform/screen.h"
#include "engine/render/still_picture.h"
#include "engine/software/software.h"
#include "engine/widget.h"

namespace engine::Software {
namespace {
// What canvases have sent last, by the names of their vertex arrays.
struct Sent {
  std::vector<Shape::Corner> corners;
  std::vector<uint32_t> indices;
};
std::unordered_map<GLuint, Sent> sent;
struct Triangle {
  size_t index;  // of its first corner
  Extent<vec3> box;
};
using Triangles = std::unordered_map<GLuint, std::vector<Triangle>>;  // by the vertex arrays that contain them

std::optional<Extent<vec2>> changes = Extent<vec2>();  // since the last TakeChanges; none: everything

template <class T> std::vector<T> ListOf(const std::byte* data, GLsizeiptr size) {
  std::vector<T> list(size_t(size) / sizeof(T));
  if (!list.empty()) std::memcpy(list.data(), data, list.size() * sizeof(T));
  return list;
}

// The triangles that differ. None: all of them may.
std::optional<std::vector<Triangle>> Compare(const Sent& before, const Sent& now) {
  if (before.corners.size() != now.corners.size() || before.indices != now.indices) return {};
  std::vector<bool> differs(now.corners.size());
  for (size_t i = 0; i < differs.size(); ++i)
    differs[i] = std::memcmp(&before.corners[i], &now.corners[i], sizeof(Shape::Corner)) != 0;
  std::vector<Triangle> all;
  for (size_t i = 0; i + 2 < now.indices.size(); i += 3) {
    const auto corners = std::span(now.indices).subspan(i, 3);
    if (std::ranges::none_of(corners, [&](uint32_t corner) { return differs[corner]; })) continue;
    Triangle& changed = all.emplace_back(i);
    for (const uint32_t corner : corners)
      changed.box.Add(before.corners[corner].position), changed.box.Add(now.corners[corner].position);
  }
  return all;
}

// Reads what canvases send before anything is drawn. False: a whole one has changed.
bool ReadCanvases(HeldCalls::Iterator call, HeldCalls::Iterator end, Triangles& changed) {
  bool isKnown = true;
  GLuint canvas = 0;
  Sent now;
  for (; call != end; ++call) {
    if (call->function == GlFunction::BindVertexArray) canvas = std::get<0>(call->Read<GLuint>());
    if (call->function != GlFunction::BufferData) continue;
    const std::byte* data = nullptr;
    const auto [size, target] = call->Read<GLsizeiptr, GLenum>();
    const bool hasData = std::get<3>(call->Read<GLsizeiptr, GLenum, GLenum, GLuint>(&data));
    if (target == GL_ARRAY_BUFFER && hasData) now.corners = ListOf<Shape::Corner>(data, size);
    if (target != GL_ELEMENT_ARRAY_BUFFER || !hasData) continue;
    now.indices = ListOf<uint32_t>(data, size);
    auto triangles = Compare(sent[canvas], now);
    isKnown &= triangles.has_value();
    if (triangles) changed[canvas] = std::move(*triangles);
    sent[canvas] = std::move(now);
  }
  return isKnown;
}

// The place of a box on the screen. False: it reaches behind the camera.
bool AddPlace(const Extent<vec3>& box, const vec4* camera, const vec4* toWorld, Extent<vec2>& place) {
  for (int i = 0; i < 8; ++i) {
    const vec4 corner(i & 1 ? box.high.x : box.low.x, i & 2 ? box.high.y : box.low.y, i & 4 ? box.high.z : box.low.z,
                      1);
    const vec4 world(glm::dot(toWorld[0], corner), glm::dot(toWorld[1], corner), glm::dot(toWorld[2], corner), 1);
    const vec4 seen = mat4(camera[0], camera[1], camera[2], camera[3]) * world;
    if (seen.w < 1e-3f) return false;
    place.Add((vec2(seen) / seen.w * 0.5f + 0.5f) * Screen::Size());
  }
  return true;
}

// Where the triangles are drawn. None: nobody knows, or not on the screen itself.
std::optional<Extent<vec2>> FindPlaces(HeldCalls::Iterator call, HeldCalls::Iterator end, const Triangles& changed) {
  Extent<vec2> place;
  GLuint program = 0, corners = 0, target = 0;
  std::map<std::pair<GLuint, GLint>, const vec4*> uniforms;
  const auto uniform = [&](const char* name) { return uniforms[{program, glGetUniformLocation(program, name)}]; };
  for (; call != end; ++call) {
    switch (call->function) {
      case GlFunction::UseProgram: program = std::get<0>(call->Read<GLuint>()); break;
      case GlFunction::BindVertexArray: corners = std::get<0>(call->Read<GLuint>()); break;
      case GlFunction::BindFramebuffer: target = std::get<1>(call->Read<GLenum, GLuint>()); break;
      case GlFunction::Uniform4fv: {
        const std::byte* values = nullptr;
        const GLint at = std::get<0>(call->Read<GLint, GLsizei>(&values));
        uniforms[{program, at}] = reinterpret_cast<const vec4*>(values);
        break;
      }
      case GlFunction::DrawElements: {
        const auto found = changed.find(corners);
        if (found == changed.end()) break;
        const auto [kind, count, type, offset] = call->Read<GLenum, GLsizei, GLenum, const void*>();
        const size_t first = reinterpret_cast<uintptr_t>(offset) / sizeof(uint32_t), last = first + size_t(count);
        for (const Triangle& triangle : found->second) {
          if (triangle.index < first || triangle.index >= last) continue;
          const vec4 *const camera = uniform("camera_"), *const toWorld = uniform("object_");
          if (target != Screen::Framebuffer() || !camera || !toWorld || !AddPlace(triangle.box, camera, toWorld, place))
            return {};
        }
        break;
      }
      default: break;
    }
  }
  return place;
}

Rect InPixels(const Extent<vec2>& place, const vec2& size) {
  if (place.IsEmpty()) return {};
  const vec2 low = glm::clamp(glm::floor(place.low), vec2(0), size);
  return {low, glm::clamp(glm::ceil(place.high), vec2(0), size) - low};
}

// Carries out all calls, but those that draw on the screen only inside of this rectangle.
void DrawInside(const HeldCalls& calls, const Rect& place) {
  const auto left = GLint(place.min.x), bottom = GLint(place.min.y);
  const auto right = GLint(place.Max().x), top = GLint(place.Max().y);
  GLuint target = 0;
  bool isCut = false;  // by the picture itself
  GLint own[4] = {};
  for (const HeldCall& call : calls) {
    const auto isScissor = [&] { return std::get<0>(call.Read<GLenum>()) == GL_SCISSOR_TEST; };
    switch (call.function) {
      case GlFunction::Enable:
      case GlFunction::Disable:
        if (!isScissor()) call.CarryOut();
        else isCut = call.function == GlFunction::Enable;
        break;
      case GlFunction::Scissor: {
        const auto [x, y, width, height] = call.Read<GLint, GLint, GLsizei, GLsizei>();
        own[0] = x, own[1] = y, own[2] = x + width, own[3] = y + height;
        break;
      }
      case GlFunction::BindFramebuffer:
        if (const auto [kind, name] = call.Read<GLenum, GLuint>(); kind != GL_READ_FRAMEBUFFER) target = name;
        call.CarryOut();
        break;
      case GlFunction::Clear:
      case GlFunction::BlitFramebuffer:
      case GlFunction::DrawArrays:
      case GlFunction::DrawElements: {
        const bool isOnScreen = target == Screen::Framebuffer();
        GLint open[] = {left, bottom, right, top};
        if (!isOnScreen) std::copy_n(own, 4, open);
        else if (isCut)
          for (int i = 0; i < 4; ++i) open[i] = i < 2 ? std::max(open[i], own[i]) : std::min(open[i], own[i]);
        if (isOnScreen || isCut) {
          if (open[0] >= open[2] || open[1] >= open[3]) break;
          glEnable(GL_SCISSOR_TEST);
          glScissor(open[0], open[1], open[2] - open[0], open[3] - open[1]);
        }
        call.CarryOut();
        glDisable(GL_SCISSOR_TEST);
        break;
      }
      default: call.CarryOut();
    }
  }
}

bool DrawChanges(const HeldCalls& before, const HeldCalls& calls) {
  const auto isTarget = [](const HeldCall& call) { return call.function == GlFunction::BindFramebuffer; };
  const auto drawing = [&](const HeldCalls& all) {
    auto call = all.begin();
    while (call != all.end() && !isTarget(*call)) ++call;
    return call;
  };
  if (before.bytes.empty()) sent.clear();  // canvases may have sent something since then
  const auto first = drawing(calls), firstBefore = drawing(before);
  Triangles changed;
  const bool isKnown = ReadCanvases(calls.begin(), first, changed);
  std::optional<Extent<vec2>> place;
  if (isKnown && !before.bytes.empty() && std::ranges::equal(calls.From(first), before.From(firstBefore)))
    place = FindPlaces(first, calls.end(), changed);
  const vec2 size = Screen::Size();
  const Rect pixels = place ? InPixels(*place, size) : Rect();
  constexpr float most = 0.5f;  // of the picture
  if (calls.bytes.empty() || !place || pixels.size.x * pixels.size.y > most * size.x * size.y) {
    changes = {};
    return false;
  }
  DrawInside(calls, pixels);
  if (changes && !place->IsEmpty()) changes->Add(place->low), changes->Add(place->high);
  return true;
}
}  // namespace

void DrawOnlyChanges() { StillPicture::drawChanges = DrawChanges; }
Rect TakeChanges(const vec2& size) {
  const auto all = std::exchange(changes, Extent<vec2>());
  return all ? InPixels(*all, size) : Rect{vec2(0), size};
}
}  // namespace engine::Software
