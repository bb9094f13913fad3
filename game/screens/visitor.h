// What the songs, cards and profiles remember until the program ends.
#pragma once

#include <set>

#include "game/data/master/tables/cards.h"
#include "game/framework/singleton.h"
#include "game/screens/cards/card_choice.h"
#include "game/sound/live_sound_manager.h"

namespace Live {
class Visitor final : public VX::SingletonBehaviour<Visitor> {
 public:
  int person = 1;    // whose profile is opened next
  std::string song;  // the jacket of the last one
  std::set<std::string> likedSongs{"jacket_00000001"};
  CardChoice choice;
  vec2 albumPosition{0};
};

// Downloads her voice first, if necessary. The voice stops when `asking` is destroyed.
void LetSpeak(Ref<Component> asking, const MasterCard& card, LiveSoundManager::CardVoiceType type);
}  // namespace Live
