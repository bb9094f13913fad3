// Meshes in the memory of the graphics processor.
#pragma once

#include <array>

#include "engine/core/extent.h"
#include "engine/render/draw.h"
#include "engine/renderer.h"

namespace engine {
struct MeshOnGpu {
  ~MeshOnGpu();
  static MeshOnGpu& Of(const Mesh& mesh);        // uploads it first if necessary
  static MeshOnGpu& Measured(const Mesh& mesh);  // only fills `hanging`
  Geometry Part(size_t part) const;

  std::vector<Extent<vec3>> hanging;          // the vertices that each bone moves, in the bone's space
  std::vector<std::array<vec4, 3>> bindRows;  // the rows of the bind poses
  struct {
    const MeshRenderer* of = nullptr;
    uint64_t in = 0;
    Bounds bounds;
  } last;  // the bounds that were measured last, and in which drawing of the world
  bool isSkinned = false;
  bool isFromFile = false;  // nobody writes its lists, so they are given up once they are sent
  size_t size = 0;          // in bytes

 private:
  friend class Mesh;
  void Measure(const Mesh& mesh);
  void Send(const Mesh& mesh);
  GLuint corners_ = 0, buffers_[2] = {};
  std::vector<size_t> ends_;  // the end of each part in the list of indices
  bool isSent_ = false;
};
}  // namespace engine
