#include "game/app/flow/popups/popup_button.h"

#include "engine/image.h"

namespace Live {
void PopupButton::Setup(Data data, std::function<void(const Data&)> onClick) {
  text->text = data.text;
  if (const Ref<Widget> face = button->Object()->GetBelow<Image>(Search::All)) face->color = data.color;
  ClearData();
  button->Clicked.Add(button, [=] {
    if (onClick) onClick(data);
  });
}
void PopupButtonUtil::SetButtonData(std::vector<PopupButton>& popupButtons, const std::vector<PopupButton::Data>& datas,
                                    std::function<void(const PopupButton::Data&)> clickButtonDelegate) {
  if (!Assert(!popupButtons.empty(), "[SetButtonData] popupButtons is Empty!")) return;
  for (size_t i = 0; i < popupButtons.size(); ++i) {
    popupButtons[i].SetActive(i < datas.size());
    if (i < datas.size()) popupButtons[i].Setup(datas[i], clickButtonDelegate);
    else popupButtons[i].ClearData();
  }
}
}  // namespace Live
