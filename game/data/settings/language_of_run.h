// Another language for one run of the program, as --language asks for it. The player's own one is saved meanwhile.
#pragma once

#include <optional>
#include <utility>

#include "game/data/config/game_const.h"

namespace Live {
class LanguageOfRun {
 public:
  using Language = GameConst::Language;

  void Replace(Language& setting, Language shown) {
    own_ = std::exchange(setting, shown);
    shown_ = shown;
  }
  // Calls `save` while the setting has the player's own language. What the player has chosen since is saved as it is.
  void Save(Language& setting, const auto& save) {
    const Language present = setting;
    if (present != shown_) own_.reset();
    setting = own_.value_or(present);
    try {
      save();
    } catch (...) {
      setting = present;
      throw;
    }
    setting = present;
  }

 private:
  Language shown_ = {};
  std::optional<Language> own_;
};
}  // namespace Live
