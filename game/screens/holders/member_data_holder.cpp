#include "game/screens/holders/member_data_holder.h"

#include "game/data/player/player_data_utility.h"

namespace Live {
void MemberDataHolder::UpdateData() {
  allHasCharacterDataList.clear();
  for (const auto& character : PlayerDataUtility::GetCharacterDataList())
    if (const MasterCharacter* const row = character.Master()) allHasCharacterDataList.push_back(row);
}
}  // namespace Live
