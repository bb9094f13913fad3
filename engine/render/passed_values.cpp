#include "engine/render/shader.h"

namespace engine {
static void Replace(std::string& text, const std::string& what, const std::string& with) {
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
    text.replace(at, what.size(), with);
}
void Shader::PassValues(const Source& text, const Pass& pass, std::string& vertex, std::string& fragment) {
  std::string inputs, outputs, assignments;
  for (const Property& property : text.properties) {
    if (property.kind == Property::Sampler) continue;
    if ((pass.shared + pass.fragment).find(property.text) == std::string::npos) continue;
    for (uint32_t i = property.at; i < property.at + (property.kind == Property::Matrix ? 4 : 1); ++i) {
      const std::string value = "values_[" + std::to_string(i) + "]", passed = "value" + std::to_string(i) + "_";
      Replace(fragment, value, passed);
      inputs += "flat in vec4 " + passed + ";\n";
      outputs += "flat out vec4 " + passed + ";\n";
      assignments += passed + " = " + value + ";\n";
    }
  }
  if (inputs.empty()) return;
  Replace(fragment, "uniform vec4 values_[" + std::to_string(text.blockSize) + "];\n", inputs);
  Replace(vertex, "void main()", "void main_()");
  vertex += outputs + "void main() {\nmain_();\n" + assignments + "}\n";
}
}  // namespace engine
