// The buttons of a popup that has a fixed number of them and shows as many as it needs:
//
//   PopupButtonUtil::SetButtonData(buttons_, {{TextOf("WRD80001112"), Look::mint, [this] { Go(); }}}, Press);
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/framework/words.h"

namespace Live {
class PopupButton {
 public:
  struct Data {
    std::string text;
    Color color = kWhite;
    std::function<void()> buttonAction = nullptr;  // for the one who hears of the touch
  };
  Ref<Button> button;
  Ref<Text> text;
  FIELDS(PopupButton, button, text)

  void Setup(Data data, std::function<void(const Data&)> onClick);
  void ClearData() { button->Clicked.Remove(button.Get()); }
  void SetActive(bool isActive) { button->Object()->SetActive(isActive); }
};

namespace PopupButtonUtil {
void SetButtonData(std::vector<PopupButton>& popupButtons, const std::vector<PopupButton::Data>& datas,
                   std::function<void(const PopupButton::Data&)> clickButtonDelegate);
}
}  // namespace Live
