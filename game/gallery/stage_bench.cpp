// What a frame of the stage costs: the game's own part, all but the graphics driver's work, and the whole picture at
// each quality.
#include <benchmark/benchmark.h>

#include <glm/mat4x4.hpp>

#include "engine/camera.h"
#include "engine/core/core.h"
#include "engine/picture/draw.h"
#include "engine/program/screen.h"
#include "engine/world.h"

using namespace engine;

namespace {
int64_t draws = 0;
template <class Result, class... Args> Result GL_APIENTRY Nothing(Args...) {
  if constexpr (!std::is_void_v<Result>) return Result();
}
template <class Result, class... Args> void Empty(Result(GL_APIENTRY*& function)(Args...)) {
  function = Nothing<Result, Args...>;
}

enum Part { Game, Engine, Picture };

void ShowTheStage(benchmark::State& state) {
  const auto part = Part(state.range(0));
  static const Gl real = (Screen::Open({.width = 1280, .height = 720}), GlIsThere(), gl);
  const Ref<Scene> scene = Scene::Load("gallery/stage");
  while (scene && !scene->IsLoaded()) World::Step();
  if (!scene) return state.SkipWithError("the stage is not there");
  SetQuality(int(state.range(1)));  // the show may have chosen its own
  SetQuality(int(state.range(1)));
  const auto step = [](bool isSeen) { World::Step(Now.real + Now.delta, isSeen); };
  for (int i = 0; i < 240; ++i) step(i % 8 == 0);  // all looks are drawn ahead, and the song plays

  draws = 0;
  if (part == Picture) {
    gl.DrawElements = [](GLenum mode, GLsizei count, GLenum type, const void* from) {
      ++draws;
      real.DrawElements(mode, count, type, from);
    };
  } else {
#define F(name) Empty(gl.name);
    GL_FUNCTIONS(F)
#undef F
  }
  for (auto _ : state) {
    step(part != Game);
    if (part != Picture) continue;
    uint32_t pixel = 0;  // reading one waits for all of them
    gl.ReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
  }
  gl = real;
  state.counters["draws"] = benchmark::Counter(double(draws), benchmark::Counter::kAvgIterations);
  scene->Unload();
  World::Step();
}
BENCHMARK(ShowTheStage)
    ->ArgNames({"part", "quality"})
    ->Args({Game, 1})
    ->Args({Engine, 1})
    ->Args({Picture, 0})
    ->Args({Picture, 1})
    ->Args({Picture, 2})
    ->Args({Picture, 3})
    ->Unit(benchmark::kMicrosecond)
    ->MeasureProcessCPUTime()
    ->Iterations(200);
}  // namespace
