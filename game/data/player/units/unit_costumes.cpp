#include "game/data/player/units/unit_costumes.h"

#include <algorithm>

#include "game/data/player/player_data_utility.h"

namespace Live {
using Costumes = std::vector<const MasterCostume*>;

// Costumes of one category are the same dress for different idols.
static bool IsSameDress(const MasterCostume& one, const MasterCostume& other) {
  return one.CostumeCategory ? one.CostumeCategory == other.CostumeCategory : one.CostumeId == other.CostumeId;
}
// The others wear the dress of the centre, if they have it.
static bool Match(std::vector<int>& worn, const std::vector<Costumes>& closets, const MasterCostume& centre) {
  bool isAll = true;
  worn[0] = centre.CostumeId;
  for (size_t i = 1; i < worn.size(); ++i) {
    const auto same =
        std::ranges::find_if(closets[i], [&](const MasterCostume* own) { return IsSameDress(centre, *own); });
    if (same != closets[i].end()) worn[i] = (*same)->CostumeId;
    else isAll = false;
  }
  return isAll;
}
static const MasterCostume* Draw(Costumes& from) {
  const auto drawn = from.begin() + RandomInt(0, int(from.size()));
  const MasterCostume* const costume = *drawn;
  from.erase(drawn);
  return costume;
}

bool UnitUtility::ChooseCostumes(Api::PlayerUnit& unit, CostumeAutoSelectPriority wish) {
  std::vector<int>& worn = unit.CostumeIdList;
  if (worn.empty() || worn.size() != unit.MainCardNoList.size()) return false;
  std::vector<Costumes> closets;
  for (const int cardNo : unit.MainCardNoList) {
    const int character = cardNo ? PlayerDataUtility::FindPlayerCharacterId(cardNo) : 0;
    closets.push_back(character ? PlayerDataUtility::GetCharacterCostumeList(character) : Costumes());
    std::erase(closets.back(), nullptr);
  }

  bool isAll = true;
  switch (wish) {
    case CostumeAutoSelectPriority::NONE: return false;
    case CostumeAutoSelectPriority::MatchCenter: {
      const auto* const centre = MasterDataDatabase::FetchOne<&MasterCostume::CostumeId>(worn[0]);
      return centre && Match(worn, closets, *centre);
    }
    case CostumeAutoSelectPriority::MatchMainCard:
      for (size_t i = 0; i < worn.size(); ++i) {
        const int cardId = unit.MainCardNoList[i] ? PlayerDataUtility::FindPlayerCardId(unit.MainCardNoList[i]) : 0;
        const MasterCard* const card = cardId ? MasterCardUtility::FetchMasterCard(cardId) : nullptr;
        if (card && card->CostumeId) worn[i] = card->CostumeId;
        else isAll = false;
      }
      return isAll;
    case CostumeAutoSelectPriority::RandomSame:
      while (!closets[0].empty()) {
        std::vector<int> tried = worn;
        if (!Match(tried, closets, *Draw(closets[0]))) continue;
        worn = tried;
        return true;
      }
      return false;
    case CostumeAutoSelectPriority::Random:
      for (size_t i = 0; i < worn.size(); ++i)
        if (closets[i].empty()) isAll = false;
        else worn[i] = Draw(closets[i])->CostumeId;
      return isAll;
  }
  return false;
}

int UnitUtility::NextCostume(int characterId, int costumeId) {
  const Costumes all = PlayerDataUtility::GetCharacterCostumeList(characterId);
  if (all.empty()) return costumeId;
  const auto now = std::ranges::find(all, costumeId, &MasterCostume::CostumeId);
  return (now == all.end() || now + 1 == all.end() ? all.front() : *(now + 1))->CostumeId;
}

std::pair<ImageUtility::ImageType, ImageUtility::Keys> UnitUtility::PictureOfCostume(int characterId,
                                                                                     const MasterCostume& costume) {
  if (costume.CharacterId == characterId) return {ImageUtility::ImageType::cos_l, {costume.CostumeId}};
  return {ImageUtility::ImageType::item_gl, {int(ItemType::Costume), costume.CostumeId}};
}
std::string UnitUtility::NameOfCostume(int characterId, const MasterCostume& costume) {
  const auto* const other = costume.CharacterId == characterId
                                ? nullptr
                                : MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(characterId);
  return (other ? other->Name() + " " : "") + costume.CostumeName();
}
}  // namespace Live
