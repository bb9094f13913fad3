// The unit that the player edits. It changes on the server only when it is complete and the player has decided.
#pragma once

#include "game/screens/data_holder.h"

namespace Live {
class MemoryDataHolder final : public DataHolder<MemoryDataHolder, SceneMenuType::AnyType> {
 public:
  int currentUnitNo = 0;      // 0: none yet
  int currentCardIndex = -1;  // the place for which the player chooses a card; -1: none
  int currentCardNo = 0;      // the card that is chosen for it; 0: none

  void HoldData();  // begins with the cards that the unit has, or with the first unit
  void InitCurrentUnitCardNoList();
  const std::vector<int>& MainCurrentUnitCardNoList() const { return cards_; }  // an empty place has 0
  // A card that is in the unit already, evolved or not, changes places with the one that stood there. 0 empties it.
  void SetMainCurrentUnitCardNo(int cardIndex, int cardNo);

  bool IsChangeCurrentUnitCardNoList() const;
  bool IsEnableChangeUnitByCurrentUnitCardNoList() const;  // it has changed, and has no empty place
  void ChangeUnitByCurrentUnitCardNoList(Ref<Thing> caller, Callback callback);
  // Saves a changed copy of the current unit. New cards wear their own costumes.
  void SaveUnitData(Api::PlayerUnit unit, Ref<Thing> caller, Callback callback);

 protected:
  void OnInitialize() override { HoldData(); }

 private:
  std::vector<int> cards_;
};
}  // namespace Live
