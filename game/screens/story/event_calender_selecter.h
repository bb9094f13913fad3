// Steps through the periods of the event calendar, or asks in a popup which one is wanted. Its value is the id of the
// period; 0 means all of them.
#pragma once

#include "engine/text.h"
#include "game/app/flow/widgets/selecter_button.h"

namespace Live {
class EventCalenderSelecter : public SelecterButtonBase<int> {
  FIELDS_OF(EventCalenderSelecter, SelecterButtonBase<int>, calenderText, selectButton)

 public:
  Ref<Text> calenderText;
  Ref<Button> selectButton;
  void Awake() override;

 protected:
  std::vector<int> CreateDataList() override;
  void OnChangedData(const int& eventCalendarId) override;

 private:
  void OnSelectButton();
};
}  // namespace Live
