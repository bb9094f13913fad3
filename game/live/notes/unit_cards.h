// Who plays a live: the cards and skills of the unit and its guest, as the master data and the player's cards make
// them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
struct UnitCard {
  std::array<float, 7> parameters{};  // by CardParameterType
  AttributeType attribute = AttributeType::NONE;
};

// Of a card, which begins by chance and lasts for a while, or of a leader, which always holds.
struct UnitSkill {
  SkillCategory category = SkillCategory::NONE;
  LeaderSkillCategory leaderCategory = LeaderSkillCategory::NONE;  // NONE: it is a card's
  int cardId = 0;
  AttributeType attribute = AttributeType::NONE;  // of its card
  std::string name, voiceName;
  float value = 0;  // a share, or life

  int interval = 0;                                        // seconds from one chance to the next
  float probability = 0;                                   // to begin then, from 0 to 1
  float period = 0;                                        // seconds that it lasts
  TimingResultType timingResult = TimingResultType::None;  // the lowest that it improves or rewards

  AttributeType targetAttribute = AttributeType::AllAttribute;  // whom a leader helps
  CardParameterType targetParameter = CardParameterType::All;
};

struct UnitStrength {
  std::vector<UnitCard> cards;  // of the unit, then the guest's, then the sub members'
  std::vector<UnitSkill> skills;
  int musicLevel = 0;                         // as it is shown, 0 to 24: harder charts are worth more
  float tensionBonus = 0;                     // the share that a full gauge adds to each note
  std::array<float, 6> damage{};              // life that each judgement costs, by TimingResultType
  std::array<int, 4> rankScores{1, 1, 1, 1};  // for S, A, B and C
};
}  // namespace Live::InGame
