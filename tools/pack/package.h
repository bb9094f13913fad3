// A packed file while it is written, and the mistakes that were found on the way.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace pack {
class Package {
 public:
  explicit Package(std::string source) : source(std::move(source)) {}
  // `about` is JSON. What refers to another entry of the package writes "@" and its name.
  void Add(std::string_view kind, std::string_view name, std::string_view about, std::string_view bytes);
  bool Write(const std::string& path) const;
  const std::string source;  // below content/

 private:
  struct Entry {
    std::string kind, name, about, bytes;
  };
  std::vector<Entry> entries_;
};

// "stages/harbour.glb: the mesh Floor has no positions". Packing goes on, and fails at its end.
void Mistake(std::string_view file, std::string_view what, int line = 0);

// What becomes of a source file. Each importer stands in a file of its own.
void ImportModel(const std::string& file, Package& into);       // glTF: textures, materials, meshes, a template, clips
void ImportPicture(const std::string& file, Package& into);     // PNG, JPEG
void ImportDrawings(const std::string& folder, Package& into);  // SVG: an atlas with its sprites
void ImportDocument(const std::string& file,
                    Package& into);  // scenes, templates, materials, controllers, shaders, texts
}  // namespace pack
