// The bones at which others look when they look at a character. The keys of a song know them by their numbers.
#pragma once

#include <array>

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live {
using namespace engine;

class CharacterFocusBone : public Component {
  FIELDS_OF(CharacterFocusBone, Component)

 public:
  std::array<Ref<GameObject>, 8> focusBone;  // at first from the head to the feet
  void Awake() override;
};
}  // namespace Live
