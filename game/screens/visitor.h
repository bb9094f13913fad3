// What the cards and profiles remember until the program ends.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/data/master/tables/cards.h"
#include "game/framework/singleton.h"
#include "game/screens/cards/card_choice.h"
#include "game/sound/live_sound_manager.h"

namespace Live {
class Visitor final : public VX::SingletonBehaviour<Visitor> {
 public:
  int person = 1;  // the idol whose profile opens next
  CardChoice choice;
  vec2 albumPosition{0};
  int openCardNo = 0;  // the card whose page leads to the present screen; it opens again on the way back
  MissionCategory missions = MissionCategory::Daily;  // the tab on which the missions open next
  int rankGroup = 0;    // the places with which the ranking of the event opens next; 0: those around the player
  int eventPeriod = 0;  // the eventCalendarId of the period whose event stories open next; 0: all of them
};

// Plays a voice line of a card, and downloads it first if necessary. It stops when `asking` is destroyed.
void LetSpeak(Ref<Component> asking, const MasterCard& card, LiveSoundManager::CardVoiceType type);
}  // namespace Live
