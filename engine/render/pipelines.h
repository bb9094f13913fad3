// Compiles shaders before they are needed.
//
// A driver compiles a shader when something is first drawn with it, and again for each other blend state, layout of
// vertices, or format of a texture or target. Each of these combinations is called a pipeline. In software it takes up
// to 100 ms. content/shaders/pipelines.txt lists those that players meet. Soon after the start, a process of its own
// compiles them, and the driver keeps the results on the disk. Then the game draws each of them once, some in every few
// frames, so that the first picture of a concert takes no longer than the others.
//
// `./run --pipelines content/shaders/pipelines.txt` adds those of a run to the list.
#pragma once

#include <string>

#include "engine/render/draw.h"

namespace engine::Pipelines {
void RecordTo(std::string file);  // written at the end of the program
void Record(const Geometry& geometry, const MaterialOnGpu& material, size_t pass, const Texture* target);
void WriteRecorded();
extern bool areRecorded;

// The driver has shaders of its own for copying pictures, which it does not keep on the disk. The first three calls
// compile them, at a moment at which nothing moves.
void PrepareCopy();

// In the game: starts the process, and draws what it has compiled, a few pipelines in each call.
void PrepareNext();
// In that process: compiles them. Returns when the results are on the disk.
int CompileAll();
}  // namespace engine::Pipelines
