// How the values of a card grow. The game shows and plays them, and its server counts with them, too; each reads the
// tables in its own way.
#pragma once

#include <cmath>

#include "engine/maths.h"
#include "game/data/master/queries/cards.h"

namespace Live::CardRules {
constexpr bool IsSuited(const MasterCard& card, AttributeType music) {
  return music == AttributeType::AllAttribute || (music != AttributeType::NONE && int(music) == card.Attribute);
}

// With the square of the level.
inline int Grown(int max, int min, int maxLevel, int level) {
  if (maxLevel < 2) return 0;
  const float grown = float(level - 1) / float(maxLevel - 1);
  return Round(float(min) + float(max - min) * (grown * grown));
}

struct Bonuses {
  float suited = 1;   // the factor for a suited song
  double broken = 1;  // that of the limit breaks
};
// `maxLevel`: that of the evolved card. Each bonus is rounded up before the next one is applied.
inline MasterCardUtility::CardParameters Parameters(const MasterCard& card, int level, int maxLevel, bool isMain,
                                                    const Bonuses& bonuses) {
  const auto grown = [&](int max, int min) { return Grown(max, min, maxLevel, level); };
  MasterCardUtility::CardParameters values{0,
                                           grown(card.VocalMax, card.VocalMin),
                                           grown(card.DanceMax, card.DanceMin),
                                           grown(card.VisualMax, card.VisualMin),
                                           grown(card.PhysicalMax, card.PhysicalMin),
                                           grown(card.MentalMax, card.MentalMin),
                                           isMain ? grown(card.LifeMax, card.LifeMin) : 0};
  int& all = values[size_t(CardParameterType::All)];
  for (auto i = size_t(CardParameterType::Vocal); i <= size_t(CardParameterType::Mental); ++i) {
    int& value = values[i];
    if (!isMain) value = int(std::ceil(float(value) * 0.25f));
    value = int(std::ceil(bonuses.suited * float(value)));
    value = int(std::ceil(float(bonuses.broken * value)));
    all += value;
  }
  return values;
}
}  // namespace Live::CardRules
