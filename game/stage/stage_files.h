// The files of a stage. Some stages come with the program, all others are downloads, so that new songs can bring their
// own. The master table of stages has the number of the model as its attribute.
//
//   StageFiles::Load(3, Object(), [this](const StageFiles& files) { Build(files); });
#pragma once

#include <functional>

#include "engine/object.h"

namespace Live {
using namespace engine;

struct StageFiles {
  int number = 0;
  Ref<GameObject> model;
  Ref<GameObject> moves;  // takes of what moves on it by itself
  std::string marks;      // a text about its lamps, screens and audience

  static int NumberOf(int stageId);  // 0: the tables don't know this stage
  // Downloads stay in memory as long as the keeper. The first stage stands in for a missing one.
  static void Load(int number, Ref<Component> keeper, std::function<void(StageFiles)> done);
  static std::vector<std::string> MissingKeys(int number);  // of files that are still to be downloaded
};
}  // namespace Live
