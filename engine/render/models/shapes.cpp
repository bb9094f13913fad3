#include "engine/render/models/shapes.h"

#include <cstddef>

namespace engine {
struct ShapesOnGpu {
  GLuint corners = 0, buffers[2] = {};
};

ShapeBuffer::~ShapeBuffer() {
  if (!onGpu_) return;
  gl.DeleteVertexArrays(1, &onGpu_->corners);
  gl.DeleteBuffers(2, onGpu_->buffers);
  delete onGpu_;
}

void ShapeBuffer::Write(std::span<const Shape::Corner> corners, std::span<const uint32_t> indices) {
  if (!GlIsThere()) return;
  const bool isNew = !onGpu_;
  if (isNew) {
    onGpu_ = new ShapesOnGpu;
    gl.GenVertexArrays(1, &onGpu_->corners);
    gl.GenBuffers(2, onGpu_->buffers);
  }
  gl.BindVertexArray(onGpu_->corners);
  Drawing::ForgetCorners();
  gl.BindBuffer(GL_ARRAY_BUFFER, onGpu_->buffers[0]);
  gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, onGpu_->buffers[1]);
  gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size_bytes()), corners.data(), GL_DYNAMIC_DRAW);
  gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_DYNAMIC_DRAW);
  if (!isNew) return;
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
  Geometry geometry{.corners = buffer.onGpu_->corners, .begin = run.begin, .end = run.end, .hasIndices = true};
  geometry.picture = run.texture ? run.texture : &Drawing::White();
  if (run.toWorld) geometry.Place(*run.toWorld);
  geometry.inside = run.inside;
  Drawing::Draw(geometry, run.material ? *run.material : *kind, -1);
}
}  // namespace engine
