// Moves the lips of a character who talks without keys: the mouth takes random shapes while her voice is heard.
//
//   unit->StartTalking();
#pragma once

#include <array>
#include <functional>

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live {
using namespace engine;

class HomeLipsyncController {
 public:
  enum LipsyncType { Smile, Normal, Sad };
  enum LipsyncStrength { Large = 0, Small = 10 };

  std::function<void(std::string_view lip, float seconds)> CrossFade;  // plays a motion of the mouth

  void SetMood(LipsyncType type) { closeLipType_ = type; }  // how she closes her mouth from now on
  void SetLips(LipsyncType type, LipsyncStrength strength) { lips_ = LipsOf(type, strength); }  // until she has talked
  void Start() { isTalking_ = true; }
  // Closes the mouth, in the shape of her expression if that has one.
  void End(std::string_view expression = {});
  void Reset();                // for another character: she is silent, and has no mood yet
  void Update(float seconds);  // once a frame

 private:
  using Lips = std::array<std::string_view, 7>;
  void ChangeLip();
  static Lips LipsOf(LipsyncType type, LipsyncStrength strength);
  Lips lips_ = LipsOf(Smile, Large);
  LipsyncType closeLipType_ = Normal;
  size_t last_ = 0;
  float elapsed_ = 0;
  bool isTalking_ = false;
};
}  // namespace Live
