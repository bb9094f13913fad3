// Meshes as the graphics processor has them.
#pragma once

#include "engine/render/draw.h"
#include "engine/renderer.h"

namespace engine {
struct MeshOnGpu {
  ~MeshOnGpu();
  static MeshOnGpu& Of(const Mesh& mesh);  // there to be drawn
  static MeshOnGpu& Measured(const Mesh& mesh);
  Geometry Part(size_t part) const;

  // What hangs on each bone, seen from it.
  struct Hanging {
    vec3 low{1e30f}, high{-1e30f};
  };
  std::vector<Hanging> hanging;

 private:
  friend class Mesh;
  void Measure(const Mesh& mesh);
  void Send(const Mesh& mesh);
  GLuint corners_ = 0, buffers_[2] = {};
  std::vector<size_t> ends_;  // of the parts, behind each other
  bool isSent_ = false;
};
}  // namespace engine
