// The unit that the player edits. It changes on the server only when it is complete and the player has decided. Until
// then its cards are kept here, for each unit.
#pragma once

#include <map>

#include "game/api/records/data/cards.h"
#include "game/screens/data_holder.h"

namespace Live {
class MemoryDataHolder final : public DataHolder<MemoryDataHolder, SceneMenuType::AnyType> {
 public:
  int currentCardIndex = -1;  // the place for which the player chooses a card; -1: none
  int currentCardNo = 0;      // the card that is chosen for it; 0: none

  static int currentUnitNo();  // 0: there is none
  static std::string Name();
  static void Turn(int by);  // to another unit

  void InitCurrentUnitCardNoList() { GiveUp(currentUnitNo()); }
  void GiveUp(int unitNo) { edited_.erase(unitNo); }  // it is again as the server has it
  void GiveUpAll() { edited_.clear(); }
  const std::vector<int>& MainCurrentUnitCardNoList() const;  // an empty place has 0
  // A card that is in the unit already, evolved or not, changes places with the one that stood there. 0 empties it.
  void SetMainCurrentUnitCardNo(int cardIndex, int cardNo);
  void Take(const std::vector<int>& cards);  // from the first place on

  bool IsChangeCurrentUnitCardNoList() const { return IsChanged(currentUnitNo()); }
  bool IsAnyChanged() const;
  bool IsEnableChangeUnitByCurrentUnitCardNoList() const;  // it has changed, and has no empty place
  void ChangeUnitByCurrentUnitCardNoList(Ref<Thing> caller, Callback callback);
  void Dissolve(Ref<Thing> caller, Callback callback);  // all its places become empty
  // Saves a changed copy of the current unit. New cards wear their own costumes.
  void SaveUnitData(Api::PlayerUnit unit, Ref<Thing> caller, Callback callback);

 private:
  bool IsChanged(int unitNo) const;
  std::map<int, std::vector<int>> edited_;
};
}  // namespace Live
