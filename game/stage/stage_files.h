// The files of a stage. Some stages come with the program, all others are downloads, so that new songs can bring their
// own. The master table of stages has the number of the model as its attribute.
//
//   StageFiles::Load(3, Object(), [this](const StageFiles& files) { Build(files); });
#pragma once

#include <functional>

#include "engine/files.h"
#include "game/characters/resource_loader.h"

namespace Live {
using namespace engine;

struct StageFiles {
  int number = 0;
  Ref<GameObject> model;
  Ref<GameObject> moves;  // takes of its moving parts
  std::string marks;      // a text about its lamps, screens and audience

  static int NumberOf(int stageId);  // 0: the tables don't know this stage
  // Downloads stay in memory as long as the keeper. The first stage stands in for a missing one.
  static void Load(int number, Ref<Component> keeper, std::function<void(StageFiles)> done);
  static std::vector<std::string> Keys(int number, int danceId);  // of all downloads, with the cameras of the dance
};

// Decodes a file that comes with the program on a worker thread. Its pictures take longer than a frame. Without such a
// file it calls `then` at once.
void ReadStageFile(const std::string& path, Ref<Component> keeper, std::function<void()> then);

// Other files of songs: cameras, films and sceneries. The server has those of later songs in a folder; `path` is that
// of a file that only comes with the program.
template <class T> void LoadStageFile(const std::string& path, const std::string& folder, Ref<Component> keeper,
                                      std::function<void(Ref<T>)> done) {
  const std::string name = path.substr(path.rfind('/') + 1);
  if (ResourceLoader::IsExist(folder + name)) ResourceLoader().LoadAssetBundle<T>(keeper, folder + name, name, done);
  else done(BuiltIn<T>(path));
}
inline constexpr const char* kCameraFolder = "resource3d/motions/camera/";
}  // namespace Live
