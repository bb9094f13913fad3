#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/fields.h"
#include "engine/picture/kinds.h"
#include "tools/pack/package.h"

namespace fs = std::filesystem;
using namespace engine;

// What runs over a surface, as light over an arch, needs a picture without an end.
TEST(ModelPacking, PicturesRepeatUnlessTheirSamplerForbidsIt) {
  const fs::path file = fs::temp_directory_path() / ("model_test_" + std::to_string(getpid()) + ".gltf");
  std::ofstream(file) << R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{}],
    "samplers": [{"wrapS": 33071}], "textures": [{"source": 0}, {"source": 1, "sampler": 0}],
    "images": [{"name": "free", "mimeType": "image/png", "uri": "data:image/png;base64,AAAA"},
               {"name": "held", "mimeType": "image/png", "uri": "data:image/png;base64,AAAA"}]})";
  pack::Package package;
  package.source = file;
  pack::ImportModel(file, package);
  fs::remove(file);

  int found = 0;
  for (const auto& entry : package.Entries()) {
    PackedTexture about;
    if (entry.kind != "texture" || !FromJson(entry.about, about)) continue;
    ++found;
    EXPECT_EQ(about.repeats, entry.name == "free") << entry.name;
  }
  EXPECT_EQ(found, 2);
}
