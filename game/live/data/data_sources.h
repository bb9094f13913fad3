// Loads the data of a live from the exports of the timeline editor: one file for the chart, one for the stage events,
// and two for each formation position.
//
//   DataSources::LoadComplex({.scoreName = "lemon_line_hard", .danceId = 1}, this, [this](auto complex) {
//     complex ? Play(complex) : LeadBack();
//   });
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "game/live/data/complex.h"

namespace Live {
struct BasicInGamePrepareData;
}
namespace Live::DataSources {
struct Worn {
  std::string name;            // of a costume, a head or an accessory: "cos00100002_normal", "001", "acc00000001"
  std::vector<int> positions;  // of the dancers who wear it
};
struct LiveFiles {
  std::string scoreName;        // "lemon_line_hard", or the path of a chart file with ".json"; empty: no notes
  int danceId = 0;              // 0: no staging
  int attribute = 1;            // one dance has separate events for each attribute
  std::vector<Worn> worn = {};  // then the staging has only the events of these things
};
LiveFiles SongOf(const BasicInGamePrepareData& live);
// Calls back with null when the chart is missing or broken, and the log says why. Missing staging files are ignored.
void LoadComplex(const LiveFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Complex>)> done);
// Reads only built-in files, and returns at once.
std::shared_ptr<const Complex> LoadBuiltInComplex(const LiveFiles& files);
// The asset keys of all files, also of those that do not exist.
std::vector<std::string> Keys(const LiveFiles& files);
std::vector<std::string> KeysOfEndings();  // of all results and of a game over

// The staging of the result, for the dancer in front and those behind her. Motion type 1 is the good result.
struct ResultFiles {
  int motionType = 1, frontMotionId = 1, backMotionId = 1;
};
void LoadResult(const ResultFiles& files, Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done);
void LoadGameOver(Ref<Thing> owner, std::function<void(std::shared_ptr<const Staging>)> done);
}  // namespace Live::DataSources
