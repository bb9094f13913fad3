#include "game/data/player/units/card_teller.h"

#include "game/data/master/queries/cards.h"

namespace Live {
void CardTeller::Tell(const CardPair& card) const {
  const auto& [master, player] = card;
  if (!master) return;
  _CardNo = player.CardNo;
  _CardId = player.CardId;
  _Level = player.Level;
  _Exp = player.Exp;
  _SkillLevel = player.SkillLevel;
  _LimitBreak = player.LimitBreak;
  _EvolveFlag = player.EvolveFlag == 1;
  _ProtectFlag = player.ProtectFlag == 1;
  _Rarity = RarityType(master->CardRarity);
  _Evolve = MasterCardUtility::AlreadyEvolve(master->CardRarity);
  _characterId = master->CharacterId;
  _AfterEvolveCardId = master->AfterEvolveId;
  _skillId = master->SkillId;
  _leaderSkillId = master->LeaderSkillId;
  _name = master->CardName();
  _attribute = AttributeType(master->Attribute);
  _maxLevel = MasterCardBaseUtility::FindMaxLevel(master->CardRarity);
}
}  // namespace Live
