/*
 * Keeps the mouth of a speaking character moving: while the talking flag is set, Update collects
 * frame time and, once more than 0.15 seconds have passed, fades to another of the seven shapes in
 * lips_. End clears the flag and fades to a closing shape. CrossFade must be set before either
 * happens, since calling an empty std::function throws.
 */
#include "game/characters/facial/home_lipsync_controller.h"

#include "game/characters/facial/facial_preset.h"

namespace Live {
static constexpr float kTransition = 0.15f;  // seconds

HomeLipsyncController::Lips HomeLipsyncController::LipsOf(LipsyncType type, LipsyncStrength strength) {
  constexpr size_t vowels[2][3] = {{0, 5, 10}, {20, 15, 25}};  // where they begin in the list of names
  Lips lips;
  // Small picks the second row, so Sad and Small give the names from 25 to 29.
  for (size_t i = 0; i < 5; ++i) lips[i] = kLipNames[vowels[strength == Small][type] + i];
  lips[5] = "904_Cat_Mouse";
  lips[6] = "905_Kissing_Mouse";
  return lips;
}

void HomeLipsyncController::Reset() {
  isTalking_ = false;
  lips_ = LipsOf(Smile, Large);
  closeLipType_ = Normal;
}

void HomeLipsyncController::Update(float seconds) {
  if (!isTalking_) return;
  elapsed_ += seconds;
  if (elapsed_ <= kTransition) return;
  elapsed_ = 0;
  ChangeLip();
}

// Never the same shape twice in a row.
void HomeLipsyncController::ChangeLip() {
  last_ = (last_ + size_t(RandomInt(1, int(lips_.size())))) % lips_.size();
  CrossFade(lips_[last_], kTransition);
}

void HomeLipsyncController::End(std::string_view expression) {
  constexpr std::string_view closed[] = {"900_Small_Smile", "906_Natural_Mouse6", "902_Henoji"};
  isTalking_ = false;
  elapsed_ = 0;
  CrossFade(expression.empty() ? closed[closeLipType_] : expression, kTransition);
  lips_ = LipsOf(Smile, Large);
}
}  // namespace Live
