// A packed file while it is written, and the mistakes that were found on the way.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

namespace pack {
class Package {
 public:
  // `about` is JSON. What refers to another entry of the package writes "@" and its name.
  void Add(std::string_view kind, std::string_view name, std::string_view about, std::string_view bytes);
  // For what is read in another way: of sound/home.cues.json, ".bank" becomes sound/home.bank.
  void AddFile(std::string_view ending, std::string_view bytes);
  std::string Bytes() const;                  // the packed file, without what AddFile() was given
  bool Write(const std::string& path) const;  // whole or not at all; what is the same stays as it is
  bool ReadEntries(const std::string& path);  // without their bytes

  struct Entry {
    std::string kind, name, about, bytes, source;
  };
  const std::vector<Entry>& Entries() const { return entries_; }
  struct File {
    std::string ending, bytes;
  };
  const std::vector<File>& Files() const { return files_; }

  std::string source;                             // the file that is being imported, below content/
  std::vector<std::string> needs;                 // other packages that this one refers to
  const std::set<std::string>* others = nullptr;  // files that belong to none, though they lie in a folder of this one

 private:
  std::vector<Entry> entries_;
  std::vector<File> files_;
};

// "stages/harbour.glb: the mesh Floor has no positions". Packing goes on, and fails at its end.
void Mistake(std::string_view file, std::string_view what, int line = 0);
bool HasMistakes(const std::string& source);  // or a file in it
// Reads a JSON file below content/ that says how others are packed. What it gets wrong becomes mistakes.
void ReadRules(const std::string& file, void* rules, const engine::Type& type);
template <class T> T ReadRules(const std::string& file) {
  T rules;
  ReadRules(file, &rules, engine::typeOf<T>);
  return rules;
}
// Calls work(0) to work(count - 1) on all cores.
void ForAll(size_t count, const std::function<void(size_t)>& work);

// What becomes of a source file. Each importer stands in a file of its own.
void ImportModel(const std::string& file, Package& into);        // glTF: textures, materials, meshes, a template, clips
inline constexpr const char* kMaterialRules = "materials.json";  // beside models: how their materials are drawn
void ImportPicture(const std::string& file, Package& into);      // PNG, JPEG
void AddPicture(const std::string& name, const struct PictureFile& picture, Package& into);
void ImportDrawings(const std::string& folder, Package& into);  // SVG: an atlas with its sprites
void ImportCues(const std::string& file, Package& into);        // WAV, Opus: a cue sheet
// Scenes, templates, materials, controllers, shaders, texts.
void ImportDocument(const std::string& file, Package& into);
void CheckText(const std::string& file);  // that the game reads by itself: JSON has to be sound
}  // namespace pack
