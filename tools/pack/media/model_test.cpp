#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/animator.h"
#include "engine/assets.h"
#include "engine/cipher.h"
#include "engine/engine.h"
#include "engine/render/asset_formats.h"
#include "engine/renderer.h"
#include "testing/folder.h"
#include "tools/pack/importers.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/packing.h"

using namespace engine;

namespace {
// A triangle on an arm that moves by (1, 0, 0) in two seconds.
std::string Triangle() {
  const float data[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, /* times */ 0, 2, /* places */ 2, 0, 0, 3, 0, 0, 0};
  return R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
    "nodes": [{"name": "Body", "children": [1]}, {"name": "Arm", "translation": [2, 0, 0], "mesh": 0}],
    "meshes": [{"name": "hand", "primitives": [{"attributes": {"POSITION": 0}, "material": 0}]}],
    "materials": [{"name": "skin"}],
    "animations": [{"name": "wave", "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}],
                    "samplers": [{"input": 1, "output": 2}]}],
    "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                  {"bufferView": 1, "componentType": 5126, "count": 2, "type": "SCALAR"},
                  {"bufferView": 2, "componentType": 5126, "count": 2, "type": "VEC3"}],
    "bufferViews": [{"buffer": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 8},
                    {"buffer": 0, "byteOffset": 44, "byteLength": 24}],
    "buffers": [{"byteLength": 72, "uri": "data:application/octet-stream;base64,)" +
         engine::Cipher::ToBase64({reinterpret_cast<const char*>(data), sizeof data}) + R"("}]})";
}

TEST(Models, StandInALeftHandedWorldWithTheirMotions) {
  const TestFolder folder;
  const std::string file = folder.path + "body.gltf", packed = folder.path + "body.bundle";
  std::ofstream(file) << Triangle();
  pack::Package without;
  pack::ImportModel(file, without);
  EXPECT_EQ(pack::TakeMistakes().size(), 1u);  // nobody said how skin is drawn

  std::ofstream(folder.path + pack::kMaterialRules) << R"([{"is": {"shader": "Surface"}}])";
  pack::Package package;
  pack::ImportModel(file, package);
  EXPECT_EQ(pack::TakeMistakes(), std::set<std::string>());
  ASSERT_TRUE(package.Write(packed));

  const BundleUse use = Bundle::Open(packed);
  for (int i = 0; i < 5000 && !use.IsOver(); ++i) {
    World::Step();
    usleep(1000);
  }
  const Ref<Bundle> bundle = use;
  ASSERT_TRUE(bundle);
  const Ref<GameObject> body = Copy(bundle->Get<GameObject>("body")), arm = body->Child("Arm");
  ASSERT_TRUE(arm);
  EXPECT_EQ(arm->localPosition, vec3(-2, 0, 0));
  const Ref<Mesh> mesh = arm->Get<MeshRenderer>()->mesh;
  ASSERT_EQ(mesh->positions.size(), 3u);
  EXPECT_EQ(mesh->positions[1], vec3(-1, 0, 0));
  EXPECT_EQ(mesh->triangles[0], (std::vector<uint32_t>{0, 2, 1}));

  const Ref<ClipPlayer> player = body->Add<ClipPlayer>();
  player->clips = {bundle->Get<Clip>("wave")};
  player->Sample("wave", 1);
  EXPECT_EQ(arm->localPosition, vec3(-2.5f, 0, 0));
  body->Destroy();
  World::Step();
}

// The game looks for a dance by the name of its file, and modelling programs call each motion "Take 001".
TEST(Models, AMotionAloneIsCalledLikeItsFile) {
  const TestFolder folder;
  const std::string file = folder.path + "dance007_1.gltf";
  std::string text = Triangle();
  text.erase(text.find(R"(, "mesh": 0)"), 11);
  const size_t meshes = text.find(R"("meshes")");
  text.erase(meshes, text.find(R"("animations")") - meshes);
  std::ofstream(file) << text;
  pack::Package package;
  pack::ImportModel(file, package);
  ASSERT_EQ(package.Entries().size(), 1u);
  EXPECT_EQ(package.Entries()[0].name, "dance007_1");
}

// What runs over a surface, as light over an arch, needs a picture without an end.
TEST(Models, PicturesRepeatUnlessTheirSamplerForbidsIt) {
  const TestFolder folder;
  const std::string file = folder.path + "picture.gltf";
  std::ofstream(file) << R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{}],
    "samplers": [{"wrapS": 33071}], "textures": [{"source": 0}, {"source": 1, "sampler": 0}],
    "images": [{"name": "free", "mimeType": "image/png", "uri": "data:image/png;base64,AAAA"},
               {"name": "held", "mimeType": "image/png", "uri": "data:image/png;base64,AAAA"}]})";
  pack::Package package;
  package.source = file;
  pack::ImportModel(file, package);

  int found = 0;
  for (const auto& entry : package.Entries()) {
    PackedTexture about;
    if (entry.kind != "texture" || !FromJson(entry.about, about)) continue;
    ++found;
    EXPECT_EQ(about.repeats, entry.name == "free") << entry.name;
  }
  EXPECT_EQ(found, 2);
}
}  // namespace
