// Chooses whose voice replaces the sounds of buttons: an idol, or nobody.
#pragma once

#include "engine/text.h"
#include "game/app/flow/widgets/selecter_button.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class ButtonVoiceSelecter : public SelecterButtonBase<int> {
  FIELDS_OF(ButtonVoiceSelecter, SelecterButtonBase, picture_, name_)

 protected:
  std::vector<int> CreateDataList() override;  // ids of MasterCharacterMessage; 0: nobody
  void OnChangedData(const int& characterMessageId) override;

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_;
};
}  // namespace Live
