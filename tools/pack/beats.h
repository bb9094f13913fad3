// The beats of a song, which stand in NAME.json beside its sound.
#pragma once

#include <filesystem>

#include "engine/files.h"
#include "engine/json.h"

namespace pack {
struct Beats {
  float bpm = 0;
  double first_beat = -1, length = 0;  // seconds; -1: not told
  std::vector<double> preview;         // where the part to try begins and ends
  FIELDS(Beats, bpm, first_beat, length, preview)
};
inline std::filesystem::path BeatsFileOf(std::filesystem::path sound) { return sound.replace_extension(".json"); }
inline Beats BeatsOf(const std::filesystem::path& sound) {
  const std::string file = BeatsFileOf(sound);
  Beats beats;
  const bool isThere = engine::Files::Exists(file);
  return isThere && engine::FromJson(engine::Files::Read(file).value_or(""), beats, file) ? beats : Beats();
}
}  // namespace pack
