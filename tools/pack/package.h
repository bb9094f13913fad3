// Writes packed files, and collects the mistakes in their sources.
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
  // `about` is JSON. A reference to another entry of the package is "@" and its name.
  void Add(std::string_view kind, std::string_view name, std::string_view about, std::string_view bytes);
  // Adds a separate file beside the packed one: for sound/home.cues.json, ".bank" becomes sound/home.bank.
  void AddFile(std::string_view ending, std::string_view bytes);
  std::string Bytes() const;                  // the packed file, without the files of AddFile
  bool Write(const std::string& path) const;  // atomic; an identical file is not touched
  bool ReadEntries(const std::string& path);  // without their bytes
  bool ReadEntries(std::istream& packed);

  struct Entry {
    std::string kind, name, about, bytes, source;
  };
  const std::vector<Entry>& Entries() const { return entries_; }
  std::vector<Entry>& Entries() { return entries_; }
  struct File {
    std::string ending, bytes;
  };
  const std::vector<File>& Files() const { return files_; }

  std::string source;                             // the file that is being imported, below content/
  std::vector<std::string> needs;                 // other packages that this one refers to
  std::vector<std::string> packedNeeds;           // those of the packed file from which the entries were read
  const std::set<std::string>* others = nullptr;  // files in its folder that do not belong to it

 private:
  std::vector<Entry> entries_;
  std::vector<File> files_;
};

// Packers that write into the same folder take turns: another one waits as long as this exists.
class Turn {
 public:
  explicit Turn(const std::string& folder);
  ~Turn();
  Turn(const Turn&) = delete;

 private:
  int folder_;
};

// Reports a mistake: "stages/harbour.glb: the mesh Floor has no positions". Packing continues, and fails at the end.
void Mistake(std::string_view file, std::string_view what, int line = 0);
bool HasMistakes(const std::string& source);  // of a file, or of any file in a folder
// Reads a JSON file below content/ with settings for packing. Its errors are reported as mistakes.
void ReadRules(const std::string& file, void* rules, const engine::Type& type);
template <class T> T ReadRules(const std::string& file) {
  T rules;
  ReadRules(file, &rules, engine::typeOf<T>);
  return rules;
}
// Calls work(0) to work(count - 1) on all cores.
void ForAll(size_t count, const std::function<void(size_t)>& work);

// The importers convert source files. Each one has a file of its own.
void ImportModel(const std::string& file, Package& into);        // glTF: textures, materials, meshes, a template, clips
inline constexpr const char* kMaterialRules = "materials.json";  // beside models: how their materials are drawn
void ImportPicture(const std::string& file, Package& into);      // PNG, JPEG
inline constexpr const char* kPictureRules = "pictures.json";    // beside pictures: their scale
void AddPicture(const std::string& name, const struct PictureFile& picture, Package& into, float scale = 1);
void ImportDrawings(const std::string& folder, Package& into);  // SVG: an atlas with its sprites
void ImportCues(const std::string& file, Package& into);        // WAV, Opus: a cue sheet
void ImportFont(const std::string& file, Package& into);        // TrueType: as it is
// Scenes, templates, materials, controllers, shaders, texts.
void ImportDocument(const std::string& file, Package& into);
void CheckText(const std::string& file);  // checks a text that the game reads itself: JSON must be valid
}  // namespace pack
