#include <cmath>

#include "game/data/master/tables/skills.h"
#include "tools/server/game/features/lives.h"
#include "tools/server/game/game.h"

namespace server {
namespace {
constexpr double kWhole = 1e7;  // 100 % in the tables

// All five parameters of a card together, for a song of this attribute.
double PowerOf(const Master& master, const PlayerCard& card, int attribute, bool isMain) {
  const MasterCard& kind = *master.One<&MasterCard::CardId>(card.CardId);
  const int top = master.One<&MasterCardBase::CardRarity>(kind.CardRarity + kind.CardRarity % 2)->MaxLevel;
  const double grown = std::pow(double(card.Level - 1) / (top - 1), 2);
  const auto* limit = master.One<&MasterLimitBreakTable::CardRarity, &MasterLimitBreakTable::LimitBreakCount>(
      kind.CardRarity, card.LimitBreak);
  constexpr const char* settings[] = {"", "live_attribute_active", "live_attribute_cool", "live_attribute_pretty"};
  const double bonus = (attribute == kind.Attribute ? master.Setting(settings[attribute]) / kWhole : 1) *
                       (1 + (limit ? limit->RateStatus / kWhole : 0)) * (isMain ? 1 : .25);
  double power = 0;
  for (const auto& [least, most] :
       {std::pair{kind.VocalMin, kind.VocalMax}, std::pair{kind.DanceMin, kind.DanceMax},
        std::pair{kind.VisualMin, kind.VisualMax}, std::pair{kind.PhysicalMin, kind.PhysicalMax},
        std::pair{kind.MentalMin, kind.MentalMax}})
    power += (least + (most - least) * grown) * bonus + 3;  // each step of the game's rounds up
  return power;
}

double LeaderBonus(const Master& master, const PlayerCard& card) {
  const auto* skill =
      master.One<&MasterLeaderSkill::LeaderSkillId>(master.One<&MasterCard::CardId>(card.CardId)->LeaderSkillId);
  return skill && skill->LeaderSkillCategory == int(LeaderSkillCategory::ParameterUp)
             ? skill->LeaderSkillArgument3 / kWhole
             : 0;
}

// What its skill adds to each note while it works: of all cards together, or only the best one.
void AddSkill(const Master& master, const PlayerCard& card, double& together, double& best) {
  const auto* skill = master.One<&MasterSkill::SkillId>(master.One<&MasterCard::CardId>(card.CardId)->SkillId);
  const auto* value = skill ? master.One<&MasterSkillVariable::ProbabilityId>(skill->ValueId) : nullptr;
  if (!value) return;
  const int levels[] = {value->Level1Argument, value->Level2Argument, value->Level3Argument, value->Level4Argument,
                        value->Level5Argument, value->Level6Argument, value->Level7Argument, value->Level8Argument,
                        value->Level9Argument, value->Level10Argument};
  const double share = levels[std::clamp(card.SkillLevel, 1, 10) - 1] / kWhole;
  const auto category = SkillCategory(skill->SkillCategory);
  if (category == SkillCategory::ComboBonus) together += share;
  else if (category < SkillCategory::TimingEasy || category >= SkillCategory::ScoreUp_ComboOnlyPerfect)
    best = std::max(best, share);
}
}  // namespace

int64_t MostPoints(Player& player, const MasterLivePlay& play, const RunningLive& live) {
  const Master& master = player.game.master;
  const int attribute = master.One<&MasterMusic::MusicId>(play.MusicId)->Attribute;
  const int notes = master.One<&MasterLivePlayTarget::LivePlayId>(play.LivePlayId)->ComboConditionS;
  double power = 0, leaders = 1, together = 0, best = 0;
  const auto add = [&](Player& owner, int no, bool isMain) {
    if (const PlayerCard* card = owner.Find<PlayerCard>(no)) power += PowerOf(master, *card, attribute, isMain);
  };
  for (const int no : live.Cards) {
    add(player, no, true);
    if (const PlayerCard* card = player.Find<PlayerCard>(no)) AddSkill(master, *card, together, best);
  }
  for (const int no : live.Subs) add(player, no, false);
  if (const PlayerCard* card = live.Cards.empty() ? nullptr : player.Find<PlayerCard>(live.Cards[0]))
    leaders += LeaderBonus(master, *card);
  if (Player* guest = live.Guest ? player.game.Find(live.Guest) : nullptr)
    if (const PlayerCard* card = guest->Find<PlayerCard>(guest->CenterCardNo())) {
      add(*guest, card->CardNo, true);
      leaders += LeaderBonus(master, *card);
    }

  // Harder charts are worth more, and so is a long combo.
  constexpr double levels[] = {0,  0,   0,  0,  .01, .02, .03, .05, .075, .1,  .125, .2, .25,
                               .3, .35, .5, .6, .7,  .8,  .9,  1,   1.1,  1.2, 1.3,  1.4};
  constexpr std::pair<double, double> combos[] = {{.95, .8}, {.8, .5},  {.65, .4}, {.5, .3},
                                                  {.35, .2}, {.2, .15}, {.1, .1},  {0, 0}};
  const double tension = master.Setting("live_fever_correction") / kWhole - 1;
  const double each = power * leaders / notes * (1 + levels[std::clamp(play.ViewDifficulty, 0, 24)]);
  double points = 11. * notes;  // ten for each in the fever, and what is rounded
  for (int note = 1; note <= notes; ++note) {
    const auto* share = std::ranges::find_if(combos, [&](auto& row) { return double(note) / notes >= row.first; });
    points += each * (1 + share->second + together + tension + best);
  }
  return int64_t(points);
}
}  // namespace server
