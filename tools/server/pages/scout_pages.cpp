// The chances of a scout, and its new cards. Names come from the game's messages, in the language of the player.
#include "engine/date.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/shop.h"
#include "tools/server/pages/pages.h"

namespace server {
namespace {
std::string Message(std::string_view id, std::string_view about = "") {
  return Format("<data value=\"{0}\" about=\"{1}\"></data>", id, about);
}
std::string Percent(double share) {
  char text[32];
  std::snprintf(text, sizeof text, "%.4g%%", share * 100);
  return text;
}
const char* NameOf(RarityType rarity) {
  return rarity == RarityType::UR ? "UR" : rarity == RarityType::SR ? "SR" : rarity == RarityType::R ? "R" : "N";
}

// The offer that is open, or the last one.
const MasterGacha* Find(const Game& game, int id) {
  const MasterGacha* found = nullptr;
  for (const MasterGacha* gacha : game.master.All<&MasterGacha::GachaId>(id))
    if (!found || gacha->StartTime <= game.now) found = gacha;
  return found;
}
std::vector<const MasterGachaOddsTable*> CardsOf(const Game& game, const MasterGacha& gacha) {
  const auto rows = game.master.All<&MasterGachaOddsTable::OddsTableId>(gacha.OddsTableId);
  std::vector<const MasterGachaOddsTable*> cards(rows.begin(), rows.end());
  std::erase_if(cards, [](const auto* row) { return row->RewardType != int(ItemType::Card); });
  std::ranges::stable_sort(cards, [](const auto* a, const auto* b) {
    return std::pair(a->RateUpFlag, a->RewardRarity) > std::pair(b->RateUpFlag, b->RewardRarity);
  });
  return cards;
}

std::string Day(int64_t time) {
  const Date::Calendar day = Date{time, kZone}.ToCalendar();
  return Format("{0}/{1:00}/{2:00} {3:00}:{4:00}", day.year, day.month, day.day, day.hour, day.minute);
}
}  // namespace

std::string RatesPage(Game& game, int gachaId, bool isSpecial) {
  const MasterGacha* gacha = Find(game, gachaId);
  if (!gacha) return {};
  const std::vector<const MasterGachaOddsTable*> cards = CardsOf(game, *gacha);
  // Cards are drawn by their share in the sum of all rates.
  double all = 0;
  for (const auto* row : cards) all += row->RewardRate;
  all = std::max(all, 1.);
  const double allSpecial = gacha->SpecialProbabilitySr + gacha->SpecialProbabilityUr;
  std::map<int, double> normal, special;  // the share of each rarity
  for (const auto* row : cards) normal[row->RewardRarity] += row->RewardRate / all;
  if (allSpecial > 0)
    special = {{int(RarityType::SR), gacha->SpecialProbabilitySr / allSpecial},
               {int(RarityType::UR), gacha->SpecialProbabilityUr / allSpecial}};

  const auto shares = [](const std::map<int, double>& rates) {
    std::string html;
    for (const auto& [rarity, rate] : rates | std::views::reverse)
      if (rate > 0)
        html += Format("<tr><th>{0}</th><meter value=\"{1}\"></meter><b>{2}</b></tr>\n", NameOf(RarityType(rarity)),
                       rate, Percent(rate));
    return html;
  };
  std::string html = shares(isSpecial ? special : normal);
  if (!isSpecial && allSpecial > 0)
    html += "<h2>" + Message(gacha->MbGachaSrInformationId) + "</h2>\n" + shares(special) + "<h2>" +
            Message("WRD70070022") + "</h2>\n";
  for (const auto* row : cards) {
    const auto* card = game.master.One<&MasterCard::CardId>(row->RewardId);
    double rate = row->RewardRate / all;
    if (isSpecial) rate *= special[row->RewardRarity] / normal[row->RewardRarity];
    if (!card || rate <= 0) continue;
    const std::string& name = game.master.One<&MasterCharacter::CharacterId>(card->CharacterId)->MbNameId;
    html += Format("<tr><img src=\"idol:{0}\">{1}<small>{2}</small><b>{3}</b></tr>\n", card->CharacterId,
                   Message(card->MbCardNameId), row->RateUpFlag ? Message("WRD70070020", name) : Message(name),
                   Percent(rate));
  }
  return html;
}

std::string NewCardsPage(Game& game, int gachaId) {
  const MasterGacha* gacha = Find(game, gachaId);
  if (!gacha) return {};
  std::vector<const MasterGachaOddsTable*> cards = CardsOf(game, *gacha);
  const bool hasNew = std::ranges::any_of(cards, &MasterGachaOddsTable::AppealFlag);
  std::erase_if(cards, [&](const auto* row) {  // a scout without new cards shows its best ones
    return hasNew ? !row->AppealFlag : row->RewardRarity != cards.front()->RewardRarity;
  });
  std::string html;
  for (const auto* row : cards)
    if (const auto* card = game.master.One<&MasterCard::CardId>(row->RewardId))
      html += Format("<figure><img src=\"card:{0}\"><th>{1}</th>{2}<small>{3}</small><p>{4}</p></figure>\n",
                     card->CardId, NameOf(RarityType(row->RewardRarity)), Message(card->MbCardNameId),
                     Message(game.master.One<&MasterCharacter::CharacterId>(card->CharacterId)->MbNameId),
                     hasNew ? Message(gacha->MbGachaTopDetailId) : "");
  if (gacha->ScheduleDisplayFlag)
    html += Format("<tr><th>期間</th>{0} ～ {1}</tr>\n", Day(gacha->StartTime), Day(gacha->EndTime));
  return html;
}
}  // namespace server
