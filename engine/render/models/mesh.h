// Meshes in the memory of the graphics processor.
#pragma once

#include "engine/core/extent.h"
#include "engine/render/draw.h"
#include "engine/renderer.h"

namespace engine {
struct MeshOnGpu {
  ~MeshOnGpu();
  static MeshOnGpu& Of(const Mesh& mesh);        // uploads it first if necessary
  static MeshOnGpu& Measured(const Mesh& mesh);  // only fills `hanging`
  Geometry Part(size_t part) const;

  std::vector<Extent<vec3>> hanging;  // the vertices that each bone moves, in the bone's space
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
