// A text without a message id, in both languages.
#pragma once

#include "engine/fields.h"
#include "game/data/settings/region_const.h"

namespace Live {
struct Said {
  std::string tw, ja;
  FIELDS(Said, tw, ja)

  const std::string& Now() const {
    return Live::RegionConst::Language() == Live::GameConst::Language::Japanese ? ja : tw;
  }
};
}  // namespace Live
