// The idols for the screens about members.
#pragma once

#include "game/data/master/tables/characters.h"
#include "game/screens/data_holder.h"

namespace Live {
class MemberDataHolder final : public DataHolder<MemberDataHolder, SceneMenuType::Member> {
 public:
  std::vector<const MasterCharacter*> allHasCharacterDataList;  // those that the player has, in the order of lists
  std::optional<int> SelectedScrollDataIndex;                   // where the list opens again

  void UpdateData();

 protected:
  void OnInitialize() override { UpdateData(); }
};
}  // namespace Live
