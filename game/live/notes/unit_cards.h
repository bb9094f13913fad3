// Who plays a live: the cards and skills of the unit and its guest, as the master data and the player's cards make
// them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/data/config/game_enums.h"
#include "game/framework/words.h"

namespace Live::InGame {
enum class CardParameterType { NONE, Vocal, Dance, Visual, Physical, Mental, Life, All };

struct UnitCard {
  std::array<float, 7> parameters{};  // by CardParameterType
  AttributeType attribute = AttributeType::NONE;
};

struct UnitSkill {
  int category = 0;  // of the master data; leader skills have numbers of their own
  bool isLeader = false;
  int cardId = 0;
  AttributeType attribute = AttributeType::NONE;
  std::string name, voiceName;
  float probability = 0;  // to begin, at each interval; from 0 to 1
  float period = 0;       // seconds that it lasts
  float value = 0;
  std::array<int, 3> arguments{};  // the first is the interval in seconds
  int sortNumber = 0;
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
