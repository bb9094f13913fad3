// For actions that tell a machine all about a card of the player.
#pragma once

#include "engine/machine.h"
#include "game/data/player/units/unit_utility.h"

namespace Live {
class CardTeller : public Action {
  FIELDS_OF(CardTeller, Action, _CardNo, _CardId, _Level, _Exp, _SkillLevel, _LimitBreak, _EvolveFlag, _ProtectFlag,
            _Rarity, _Evolve, _characterId, _AfterEvolveCardId, _skillId, _leaderSkillId, _name, _attribute, _maxLevel)

 protected:
  void Tell(const CardPair& card) const;  // an empty one changes nothing

 private:
  Out<int> _CardNo, _CardId, _Level, _Exp, _SkillLevel, _LimitBreak;
  Out<bool> _EvolveFlag, _ProtectFlag;
  Out<RarityType> _Rarity;
  Out<bool> _Evolve;
  Out<int> _characterId, _AfterEvolveCardId, _skillId, _leaderSkillId;
  Out<std::string> _name;
  Out<AttributeType> _attribute;
  Out<int> _maxLevel;
};
}  // namespace Live
