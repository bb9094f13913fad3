/*
 * Adapts the engine to OpenGL drivers that draw on the processor. It limits their threads,
 * recognizes them by the name of their renderer, and rewrites shaders so that uniform values reach
 * the fragment shader as flat inputs. The thread limit must be set before the driver starts, while
 * the renderer can only be asked with a current context.
 */
#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>
#include <thread>

#include "engine/device.h"
#include "engine/platform/screen.h"
#include "engine/software/software.h"

namespace engine {
void Software::PrepareDriver() {
  const int cores = int(std::thread::hardware_concurrency());
  // With 8 cores the driver gets 6 threads. An unknown number of cores is reported as 0 and still
  // gives one. A value that is already in the environment stays.
  setenv("LP_NUM_THREADS", std::to_string(std::max(1, cores - 2)).c_str(), 0);
}

bool Software::Draws() {
  const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  const std::string_view renderer = name ? name : "";
  return renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe") || renderer.starts_with("SwiftShader");
}
bool Device::HasGraphicsProcessor() { return !Screen::IsOpen() || !Software::Draws(); }

static void Replace(std::string& text, const std::string& what, const std::string& with) {
  // Goes on behind the inserted text, so a replacement that contains `what` is not replaced again.
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
    text.replace(at, what.size(), with);
}
void Software::PassValues(const Shader::Source& text, const Shader::Pass& pass, std::string& vertex,
                          std::string& fragment) {
  std::string inputs, outputs, assignments;
  for (const Shader::Property& property : text.properties) {
    if (property.kind == Shader::Property::Sampler) continue;
    if ((pass.shared + pass.fragment).find(property.text) == std::string::npos) continue;
    // A matrix takes four places in a row: at 3, it is passed as value3_ to value6_.
    for (uint32_t i = property.at; i < property.at + (property.kind == Shader::Property::Matrix ? 4 : 1); ++i) {
      const std::string value = "values_[" + std::to_string(i) + "]", passed = "value" + std::to_string(i) + "_";
      Replace(fragment, value, passed);
      inputs += "flat in vec4 " + passed + ";\n";
      outputs += "flat out vec4 " + passed + ";\n";
      assignments += passed + " = " + value + ";\n";
    }
  }
  if (inputs.empty()) return;
  Replace(fragment, "uniform vec4 values_[" + std::to_string(text.blockSize) + "];\n", inputs);
  // The former main runs first, then the new one copies the values from the uniform array, which
  // the vertex shader keeps.
  Replace(vertex, "void main()", "void main_()");
  vertex += outputs + "void main() {\nmain_();\n" + assignments + "}\n";
}
}  // namespace engine
