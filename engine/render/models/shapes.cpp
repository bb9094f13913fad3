#include "engine/render/models/shapes.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <unordered_map>

namespace engine {
static auto& All() {
  static auto& all = *new std::unordered_map<GLuint, const ShapesOnGpu*>;
  return all;
}
const ShapesOnGpu* ShapesOnGpu::Find(GLuint name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : found->second;
}

static ShapesOnGpu* Make() {
  auto* const made = new ShapesOnGpu;
  gl.GenVertexArrays(1, &made->name);
  gl.GenBuffers(2, made->buffers);
  gl.BindVertexArray(made->name);
  Drawing::ForgetCorners();
  gl.BindBuffer(GL_ARRAY_BUFFER, made->buffers[0]);
  const auto use = [](GLuint place, GLint count, GLenum type, size_t offset) {
    gl.VertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(Shape::Corner),
                           reinterpret_cast<const void*>(offset));
    gl.EnableVertexAttribArray(place);
  };
  use(0, 3, GL_FLOAT, offsetof(Shape::Corner, position));
  use(3, 4, GL_UNSIGNED_BYTE, offsetof(Shape::Corner, color));
  use(4, 2, GL_FLOAT, offsetof(Shape::Corner, uv));
  use(5, 4, GL_UNSIGNED_BYTE, offsetof(Shape::Corner, outlineColor));
  use(6, 2, GL_FLOAT, offsetof(Shape::Corner, field));
  All()[made->name] = made;
  return made;
}
ShapeBuffer::~ShapeBuffer() {
  if (!onGpu_) return;
  All().erase(onGpu_->name);
  gl.DeleteVertexArrays(1, &onGpu_->name);
  gl.DeleteBuffers(2, onGpu_->buffers);
  delete onGpu_;
}

void ShapeBuffer::Write() {
  if (!GlIsThere()) return;
  if (!onGpu_) onGpu_ = Make();
  ShapesOnGpu& its = *onGpu_;
  const bool isAgain = its.HasChanged();  // `before` is about a whole frame
  const bool isSimilar = !isAgain && its.corners.size() == corners.size() && its.indices == indices;
  its.before.swap(its.corners);
  its.corners.swap(corners);
  if (isSimilar) {
    const auto isSame = [](const Shape::Corner& a, const Shape::Corner& b) { return !std::memcmp(&a, &b, sizeof a); };
    const auto first = std::ranges::mismatch(its.corners, its.before, isSame).in1;
    const auto end =
        std::mismatch(its.corners.rbegin(), std::reverse_iterator(first), its.before.rbegin(), isSame).first.base();
    if (first == end) return;
    const std::span changed(first, end);
    gl.BindBuffer(GL_ARRAY_BUFFER, its.buffers[0]);
    gl.BufferSubData(GL_ARRAY_BUFFER, (first - its.corners.begin()) * GLintptr(sizeof *first),
                     GLsizeiptr(changed.size_bytes()), changed.data());
  } else {
    its.before.clear();
    its.indices.swap(indices);
    gl.BindVertexArray(its.name);
    Drawing::ForgetCorners();
    gl.BindBuffer(GL_ARRAY_BUFFER, its.buffers[0]);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, its.buffers[1]);
    const auto send = [](GLenum kind, auto all) {
      gl.BufferData(kind, GLsizeiptr(all.size_bytes()), all.data(), GL_DYNAMIC_DRAW);
    };
    send(GL_ARRAY_BUFFER, std::span(its.corners));
    send(GL_ELEMENT_ARRAY_BUFFER, std::span(its.indices));
  }
  its.frame = Drawing::Frame();
}

void DrawShapes(const ShapeBuffer& buffer, const ShapeRun& run) {
  // For pictures, text and plain colors, on canvases on the screen and in the world.
  static auto* const usual = new Own<Material>[6];
  if (!buffer.onGpu_ || !GlIsThere()) return;
  const int sort = run.isText ? 1 : run.texture ? 0 : 2;
  Own<Material>& kind = usual[sort + 3 * run.hasDepth];
  if (!kind) {
    constexpr const char* shaders[] = {"Canvas/Picture", "Canvas/Text", "Canvas/Plain"};
    kind = Material::Make(shaders[sort]);
    kind->Set("_Depth", float(run.hasDepth ? Depth::lessEqual : Depth::off));
  }
  Geometry geometry{.corners = buffer.onGpu_->name, .begin = run.begin, .end = run.end, .hasIndices = true};
  geometry.picture = run.texture ? run.texture : &Drawing::White();
  if (run.toWorld) geometry.Place(*run.toWorld);
  geometry.inside = run.inside;
  Drawing::Draw(geometry, run.material ? *run.material : *kind, -1);
}
}  // namespace engine
