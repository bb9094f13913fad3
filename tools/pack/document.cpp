// Imports scenes, templates, controllers and other text files.
#include <algorithm>
#include <filesystem>

#include "engine/detail/document.h"
#include "engine/files.h"
#include "tools/pack/importers.h"
#include "tools/pack/mistakes.h"

namespace pack {
void CheckText(const std::string& file) {
  engine::Mistakes mistakes;
  if (file.ends_with(".json")) engine::Json(engine::Files::Read(file).value_or(""), file, &mistakes);
  for (const std::string& mistake : mistakes) Mistake(file, mistake);
}

// The kind of a document: "home.scene.json" is a "scene". Files with other endings are stored unchanged.
void ImportDocument(const std::string& file, Package& into) {
  const std::string full = std::filesystem::path(file).filename();
  const size_t point = full.find('.'), last = full.rfind('.');
  const std::string name = full.substr(0, point), kind = point < last ? full.substr(point + 1, last - point - 1) : "";
  const std::string text = engine::Files::Read(file).value_or("");
  if (full.ends_with(".shader")) return into.Add("shader", name, "", text);
  if (!full.ends_with(".json") || kind.empty()) {
    CheckText(file);
    return into.Add("text", name, "", text);
  }
  if (kind == "take") return into.Add("text", name, text, "");  // the check replaces the document by its export
  static constexpr std::string_view kinds[] = {"scene",      "template", "machine", "material",
                                               "controller", "clip",     "look"};
  if (!std::ranges::count(kinds, kind)) return Mistake(file, "nobody knows files of this ending");
  into.Add(kind, name, text, "");
}
}  // namespace pack
