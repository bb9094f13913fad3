#include "engine/software/moves.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <set>
#include <span>

#include <glm/common.hpp>

#include "engine/platform/screen.h"

namespace engine::Software {
namespace {
std::unordered_map<GLuint, Sent> sent;

template <class T> std::span<const T> ListOf(const std::byte* data, GLsizeiptr size) {
  return {reinterpret_cast<const T*>(data), size_t(size) / sizeof(T)};
}

// What differs from the last time, and takes its place there. None: everything may.
std::optional<Changed> Compare(Sent& before, std::span<const Shape::Corner> corners,
                               std::span<const uint32_t> indices) {
  if (before.corners.size() != corners.size() || !std::ranges::equal(before.indices, indices)) {
    before.corners.assign(corners.begin(), corners.end());
    before.indices.assign(indices.begin(), indices.end());
    return {};
  }
  static std::vector<bool> differs;
  differs.assign(corners.size(), false);
  Changed all{.first = corners.size()};
  for (size_t i = 0; i < corners.size(); ++i) {
    if (!std::memcmp(&before.corners[i], &corners[i], sizeof(Shape::Corner))) continue;
    differs[i] = true;
    all.first = std::min(all.first, i);
    all.end = i + 1;
  }
  for (size_t i = 0; i + 2 < indices.size() && all.end; i += 3) {
    const auto three = indices.subspan(i, 3);
    if (std::ranges::none_of(three, [](uint32_t corner) { return differs[corner]; })) continue;
    Triangle& changed = all.triangles.emplace_back(i);
    for (const uint32_t corner : three)
      changed.box.Add(before.corners[corner].position), changed.box.Add(corners[corner].position);
  }
  for (size_t i = all.first; i < all.end; ++i) before.corners[i] = corners[i];
  return all;
}

}  // namespace

bool ReadCanvases(HeldCalls::Iterator call, HeldCalls::Iterator end, Changes& changed) {
  bool isKnown = true;
  GLuint canvas = 0;
  std::span<const Shape::Corner> corners;
  for (; call != end; ++call) {
    if (call->function == GlFunction::BindVertexArray) canvas = std::get<0>(call->Read<GLuint>());
    if (call->function != GlFunction::BufferData) continue;
    const std::byte* data = nullptr;
    const auto [size, target] = call->Read<GLsizeiptr, GLenum>();
    const bool hasData = std::get<3>(call->Read<GLsizeiptr, GLenum, GLenum, GLuint>(&data));
    if (target == GL_ARRAY_BUFFER && hasData) corners = ListOf<Shape::Corner>(data, size);
    if (target != GL_ELEMENT_ARRAY_BUFFER || !hasData) continue;
    auto its = Compare(sent[canvas], corners, ListOf<uint32_t>(data, size));
    isKnown &= its.has_value();
    if (its) changed[canvas] = std::move(*its);
  }
  return isKnown;
}

void ForgetCanvases() { sent.clear(); }

namespace {
// The place of a box on the screen. None: it reaches behind the camera.
std::optional<Rect> PlaceOf(const Extent<vec3>& box, const vec4* camera, const vec4* toWorld) {
  const vec2 size = Screen::Size();
  Extent<vec2> place;
  for (int i = 0; i < 8; ++i) {
    const vec4 corner(i & 1 ? box.high.x : box.low.x, i & 2 ? box.high.y : box.low.y, i & 4 ? box.high.z : box.low.z,
                      1);
    const vec4 world(glm::dot(toWorld[0], corner), glm::dot(toWorld[1], corner), glm::dot(toWorld[2], corner), 1);
    const vec4 seen = mat4(camera[0], camera[1], camera[2], camera[3]) * world;
    if (seen.w < 1e-3f) return {};
    place.Add((vec2(seen) / seen.w * 0.5f + 0.5f) * size);
  }
  const vec2 low = glm::clamp(glm::floor(place.low), vec2(0), size);
  return Rect{low, glm::clamp(glm::ceil(place.high), vec2(0), size) - low};
}

void AddFlat(const HeldCall& call, const Sent& canvas, const vec4* camera, const vec4* toWorld, FlatDraws& flat) {
  const auto row = [&](int axis) {
    return camera[0][axis] * toWorld[0] + camera[1][axis] * toWorld[1] + camera[2][axis] * toWorld[2] +
           vec4(0, 0, 0, camera[3][axis]);
  };
  const vec4 distance = row(3);
  if (distance.w <= 0 || std::abs(distance.x) + std::abs(distance.y) > 1e-6f * distance.w) return;
  const auto pixel = [&](int axis) {
    return (row(axis) / distance.w + vec4(0, 0, 0, 1)) * 0.5f * Screen::Size()[axis];
  };
  flat[&call] = {&canvas, pixel(0), pixel(1)};
}

}  // namespace

std::optional<Moves> FindMoves(const HeldCalls& calls, const HeldCalls& last, const Changes& changed, FlatDraws& flat) {
  Moves moves;
  GLuint program = 0, corners = 0, target = 0;
  bool isDeep = false;
  std::map<std::pair<GLuint, GLint>, const vec4*> uniforms;
  const auto uniform = [&](const char* name) { return uniforms[{program, glGetUniformLocation(program, name)}]; };
  GLenum unit = 0;
  std::set<GLenum> otherTextures;  // the units with another one than in the last picture
  auto was = last.Drawing();
  for (auto call = calls.Drawing(); call != calls.end(); ++call, ++was) {
    if (was == last.end()) return {};
    const bool isSame = *call == *was;
    if (!isSame && (call->function != GlFunction::BindTexture || was->function != GlFunction::BindTexture)) return {};
    const size_t before = calls.BytesBefore(*call);
    switch (call->function) {
      case GlFunction::UseProgram: program = std::get<0>(call->Read<GLuint>()); break;
      case GlFunction::BindVertexArray: corners = std::get<0>(call->Read<GLuint>()); break;
      case GlFunction::BindFramebuffer: target = std::get<1>(call->Read<GLenum, GLuint>()); break;
      case GlFunction::Enable:
      case GlFunction::Disable:
        if (std::get<0>(call->Read<GLenum>()) == GL_DEPTH_TEST) isDeep = call->function == GlFunction::Enable;
        break;
      case GlFunction::Uniform4fv: {
        const std::byte* values = nullptr;
        const GLint at = std::get<0>(call->Read<GLint, GLsizei>(&values));
        uniforms[{program, at}] = reinterpret_cast<const vec4*>(values);
        break;
      }
      case GlFunction::ActiveTexture: unit = std::get<0>(call->Read<GLenum>()); break;
      case GlFunction::BindTexture:
        if (isSame) otherTextures.erase(unit);
        else otherTextures.insert(unit);
        break;
      case GlFunction::DrawArrays:
        if (isDeep) moves.deep = {before, ~size_t(0)};
        if (!otherTextures.empty()) return {};
        break;
      case GlFunction::DrawElements: {
        if (isDeep) moves.deep = {before, ~size_t(0)};
        const vec4 *const camera = uniform("camera_"), *const toWorld = uniform("object_");
        const auto canvas = sent.find(corners);
        if (canvas != sent.end() && camera && toWorld) AddFlat(*call, canvas->second, camera, toWorld, flat);
        const auto found = changed.find(corners);
        if (found == changed.end() && otherTextures.empty()) break;
        const auto [kind, count, type, offset] = call->Read<GLenum, GLsizei, GLenum, const void*>();
        const size_t first = reinterpret_cast<uintptr_t>(offset) / sizeof(uint32_t), end = first + size_t(count);
        const auto add = [&](const Triangle& part) {
          const bool isOnScreen = target == Screen::Framebuffer() && camera && toWorld;
          const std::optional<Rect> place = isOnScreen ? PlaceOf(part.box, camera, toWorld) : std::nullopt;
          if (place) moves.all.push_back({*place, {before, flat.contains(&*call) ? part.index : 0}});
          return place.has_value();
        };
        if (!otherTextures.empty()) {
          if (canvas == sent.end()) return {};
          Triangle all{first, {}};
          for (size_t i = first; i < end; ++i) all.box.Add(canvas->second.corners[canvas->second.indices[i]].position);
          if (!add(all)) return {};
        }
        if (found != changed.end())
          for (const Triangle& triangle : found->second.triangles)
            if (triangle.index >= first && triangle.index < end && !add(triangle)) return {};
        break;
      }
      default: break;
    }
  }
  if (was != last.end()) return {};
  return moves;
}
}  // namespace engine::Software
