/*
 * Compares the calls of two pictures in step and collects the rectangles in which they differ. On
 * the way it follows the OpenGL state that the calls set, because a draw call is only understood
 * with its program, uniforms, corners, target and textures. Changed triangles are found by
 * comparing the corners of a canvas with its former ones, and are then projected to pixels. Any
 * difference that cannot be placed on the screen ends the search without a result.
 */
#include "engine/software/moves.h"

#include <cstring>
#include <map>
#include <set>

#include <glm/common.hpp>

#include "engine/core/extent.h"
#include "engine/platform/screen.h"

namespace engine::Software {
namespace {
// Around the triangle that begins at this index, as it was and as it is. Empty if that is the same.
Extent<vec3> ChangeOf(const ShapesOnGpu& canvas, size_t index) {
  Extent<vec3> box;
  bool isSame = true;
  for (size_t i = index; i < index + 3; ++i) {
    const size_t corner = canvas.indices[i];
    const Shape::Corner &now = canvas.corners[corner], &before = canvas.before[corner];
    // Compares all bytes of a corner, so a triangle that changes without moving counts too.
    isSame &= !std::memcmp(&before, &now, sizeof now);
    box.Add(before.position);
    box.Add(now.position);
  }
  return isSame ? Extent<vec3>() : box;
}

// The place of a box on the screen. None: it reaches behind the camera.
std::optional<Rect> PlaceOf(const Extent<vec3>& box, const vec4* camera, const vec4* toWorld) {
  const vec2 size = Screen::Size();
  Extent<vec2> place;
  // The bits of `i` choose the corner: 5 is high x, low y, high z.
  for (int i = 0; i < 8; ++i) {
    const vec4 corner(i & 1 ? box.high.x : box.low.x, i & 2 ? box.high.y : box.low.y, i & 4 ? box.high.z : box.low.z,
                      1);
    // `toWorld` holds the three rows of a matrix, but `camera` holds four columns, hence the two
    // ways to multiply.
    const vec4 world(glm::dot(toWorld[0], corner), glm::dot(toWorld[1], corner), glm::dot(toWorld[2], corner), 1);
    const vec4 seen = mat4(camera[0], camera[1], camera[2], camera[3]) * world;
    if (seen.w < 1e-3f) return {};
    place.Add((vec2(seen) / seen.w * 0.5f + 0.5f) * size);
  }
  // Rounds outwards, so that pixels touched in part are included: 10.3 to 20.1 becomes 10 to 21. A
  // box beside the screen gives a rectangle without area, not none.
  const vec2 low = glm::clamp(glm::floor(place.low), vec2(0), size);
  return Rect{low, glm::clamp(glm::ceil(place.high), vec2(0), size) - low};
}

void AddFlat(const HeldCall& call, const ShapesOnGpu& canvas, const vec4* camera, const vec4* toWorld,
             FlatDraws& flat) {
  // One row of the product of both matrices, so that a single dot product takes a corner of the
  // canvas to one clip coordinate.
  const auto row = [&](int axis) {
    return camera[0][axis] * toWorld[0] + camera[1][axis] * toWorld[1] + camera[2][axis] * toWorld[2] +
           vec4(0, 0, 0, camera[3][axis]);
  };
  const vec4 distance = row(3);
  // The divisor must be the same for all corners without depth. Only then is the pixel a linear
  // function of x and y, and the division can be done once in advance.
  if (distance.w <= 0 || std::abs(distance.x) + std::abs(distance.y) > 1e-6f * distance.w) return;
  const auto pixel = [&](int axis) {
    return (row(axis) / distance.w + vec4(0, 0, 0, 1)) * 0.5f * Screen::Size()[axis];
  };
  // The key is the address of the call, so the entry is of use only as long as the calls stay
  // where they are.
  flat[&call] = {&canvas, pixel(0), pixel(1)};
}

}  // namespace

std::optional<Moves> FindMoves(const HeldCalls& calls, const HeldCalls& last, FlatDraws& flat) {
  Moves moves;
  GLuint program = 0, corners = 0, target = 0;
  bool isDeep = false;
  // Uniform values belong to a program and survive a change to another one, so the program is part
  // of the key.
  std::map<std::pair<GLuint, GLint>, const vec4*> uniforms;
  const auto uniform = [&](const char* name) { return uniforms[{program, glGetUniformLocation(program, name)}]; };
  GLenum unit = 0;
  std::set<GLenum> otherTextures;  // the units with another one than in the last picture
  auto was = last.Drawing();
  for (auto call = calls.Drawing(); call != calls.end(); ++call, ++was) {
    if (was == last.end()) return {};
    const bool isSame = *call == *was;
    // Only the choice of a texture may differ. It changes what a draw call shows, but not where.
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
        // A unit counts only while its latest texture differs. Binding the same one as in the last
        // picture takes it out again.
        if (isSame) otherTextures.erase(unit);
        else otherTextures.insert(unit);
        break;
      case GlFunction::DrawArrays:
        // The highest index puts this moment behind every triangle of the same call. Later deep
        // calls overwrite it, so the last one remains.
        if (isDeep) moves.deep = {before, ~size_t(0)};
        // Without a canvas there are no corners to tell where the other texture appears.
        if (!otherTextures.empty()) return {};
        break;
      case GlFunction::DrawElements: {
        if (isDeep) moves.deep = {before, ~size_t(0)};
        const vec4 *const camera = uniform("camera_"), *const toWorld = uniform("object_");
        const ShapesOnGpu* const canvas = ShapesOnGpu::Find(corners);
        if (canvas && camera && toWorld) AddFlat(*call, *canvas, camera, toWorld, flat);
        const bool hasChanged = canvas && canvas->HasChanged();
        if (!hasChanged && otherTextures.empty()) break;
        if (!canvas || (hasChanged && canvas->before.empty())) return {};
        const auto [kind, count, type, offset] = call->Read<GLenum, GLsizei, GLenum, const void*>();
        // The offset is in bytes: 24 with a count of 12 means the indices from 6 up to, but not
        // including, 18.
        const size_t first = reinterpret_cast<uintptr_t>(offset) / sizeof(uint32_t), end = first + size_t(count);
        const auto add = [&](const Extent<vec3>& box, size_t index) {
          const bool isOnScreen = target == Screen::Framebuffer() && camera && toWorld;
          const std::optional<Rect> place = isOnScreen ? PlaceOf(box, camera, toWorld) : std::nullopt;
          // Single triangles have a moment of their own only in flat calls. In others, all moves
          // get index 0, the start of the call.
          if (place) moves.all.push_back({*place, {before, flat.contains(&*call) ? index : 0}});
          return place.has_value();
        };
        // Another texture can change each pixel of the call, so the box surrounds all of its
        // corners as they are now. The triangles are still compared below, because their former
        // places may lie outside of it.
        if (!otherTextures.empty()) {
          Extent<vec3> all;
          for (size_t i = first; i < end; ++i) all.Add(canvas->corners[canvas->indices[i]].position);
          if (!add(all, first)) return {};
        }
        for (size_t i = first; hasChanged && i + 2 < end; i += 3)
          if (const Extent<vec3> box = ChangeOf(*canvas, i); !box.IsEmpty() && !add(box, i)) return {};
        break;
      }
      default: break;
    }
  }
  // The last picture had more calls, and what they drew is gone without a known place.
  if (was != last.end()) return {};
  return moves;
}
}  // namespace engine::Software
