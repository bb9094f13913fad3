// Reads the files of a live, which the timeline editor has exported: one for the notes, one for the stage, and two for
// each place on it. They are downloaded as far as they are missing.
//
//   DataSources::LoadComplex({.scoreName = "lemon_line_hard", .danceId = 1}, this, [this](auto complex) {
//     complex ? Play(complex) : LeadBack();
//   });
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "game/live/data/complex.h"

namespace Live::DataSources {
struct LiveFiles {
  std::string scoreName;  // "lemon_line_hard", or the path of a chart of one's own, with ".json"; none: without notes
  int danceId = 0;        // 0: there is no stage
  int attribute = 1;      // one dance has other lights for each attribute of song
};
// None when there are no notes to be played although some were asked for: the log says why. What the stage lacks it
// does without.
void LoadComplex(const LiveFiles& files, Ref<Thing> asking, std::function<void(std::shared_ptr<const Complex>)> done);
std::shared_ptr<const Complex> LoadBuiltInComplex(const LiveFiles& files);  // at once, as it came with the program

// After the song: how the front one and the others behind her take it. Motion type 1: they are glad.
struct ResultFiles {
  int motionType = 1, frontMotionId = 1, backMotionId = 1;
};
void LoadResult(const ResultFiles& files, Ref<Thing> asking, std::function<void(std::shared_ptr<const Staging>)> done);
void LoadGameOver(Ref<Thing> asking, std::function<void(std::shared_ptr<const Staging>)> done);

// What such a text holds. Its name is for the log.
std::optional<Chart> ReadChart(std::string_view text, const std::string& name);  // nothing: it cannot be played
struct StagingKind {
  int position = 0;   // whose faces and mouths these are
  double offset = 0;  // seconds by which all comes later
  bool isResult = false;
};
Staging ReadStaging(std::string_view text, const std::string& name, const StagingKind& kind = {});
}  // namespace Live::DataSources
