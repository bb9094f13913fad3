#include "game/app/flow/popups/common_popup.h"

#include <algorithm>

#include "game/app/flow/popups/popup_object_hold.h"
#include "game/data/master/master_text.h"
#include "game/data/texts/message_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(CommonPopup)

// ---- titles and buttons

std::string CommonPopupDataConst::GetHeaderText(CommonPopupHeaderType type) {
  switch (type) {
    case CommonPopupHeaderType::Confirmation: return TextOf("WRD80001183");
    case CommonPopupHeaderType::ApiError: return TextOf("WRD80001184");
    default: return {};
  }
}
std::vector<CommonPopup::ButtonData> CommonPopupDataConst::CreateButtonData(
    CommonPopupButtonType type, std::vector<std::function<void()>> actions) {
  using Color = CommonPopup::ButtonColor;
  actions.resize(2);  // those that are missing do nothing
  switch (type) {
    case CommonPopupButtonType::Ok_No:
      return {{TextOf("WRD80001181"), Color::Red, actions[0]}, {TextOf("WRD80001182"), Color::Blue, actions[1]}};
    case CommonPopupButtonType::ApiErrorRetry: return {{TextOf("WRD80001178"), Color::Blue, actions[0]}};
    case CommonPopupButtonType::ApiErrorEscape_ApiErrorContact:
      return {{TextOf("WRD80001179"), Color::Red, actions[0]}, {TextOf("WRD80001180"), Color::Blue, actions[1]}};
  }
  return {};
}

// ---- the dialog

Ref<CommonPopup> CommonPopup::Create() {
  return VX::VX_UI_PopupManager::CreateOncePopup<CommonPopup>(PopupObjectHold::commonPopup);
}

void CommonPopup::OnAwake() {
  for (size_t i = 0; i < buttons_.size(); ++i)
    buttons_[i]->Clicked.Add(this, [this, i] {
      if (i < buttonData_.size()) Answer(buttonData_[i].buttonAction);
    });
}

Ref<CommonPopup> CommonPopup::Open(Size size, HeaderIcon headerIcon, const std::string& headerText,
                                   const std::string& mainText, std::vector<ButtonData> buttons) {
  constexpr int textSize = 22;
  if (headerIcon == HeaderIcon::Caution)
    Object()->name = "Warning";  // tells an automatic player that something is wrong
  Contents()->size = size == Size::Large ? vec2(704, 468) : vec2(600, 372);
  headerObject_->SetActive(!headerText.empty());
  headerText_->text = headerText;
  mainText_->text = mainText;
  mainText_->size = float(std::exchange(mainTextSize_, std::nullopt).value_or(textSize));
  OnBackKeyAction = nullptr;
  buttonData_ = std::move(buttons);
  buttonData_.resize(std::min(buttonData_.size(), buttons_.size()));
  Arrange();
  Open();
  return this;
}
Ref<CommonPopup> CommonPopup::Open(Size size, HeaderIcon headerIcon, CommonPopupHeaderType headerType,
                                   const std::string& mainText, CommonPopupButtonType buttonType,
                                   std::vector<std::function<void()>> actions) {
  return Open(size, headerIcon, CommonPopupDataConst::GetHeaderText(headerType), mainText,
              CommonPopupDataConst::CreateButtonData(buttonType, std::move(actions)));
}
Ref<CommonPopup> CommonPopup::Ask(const std::string& question, std::function<void()> yes, std::function<void()> no) {
  return Open(Size::Normal, HeaderIcon::None, CommonPopupHeaderType::Confirmation, question,
              CommonPopupButtonType::Ok_No, {std::move(yes), std::move(no)});
}
Ref<CommonPopup> CommonPopup::Tell(const std::string& title, const std::string& text, std::function<void()> then) {
  return Open(title, text, {{TextOf("WRD80001112"), ButtonColor::Red, std::move(then)}});
}
Ref<CommonPopup> CommonPopup::OptionMainTextSize(int size) {
  mainTextSize_ = size;
  return this;
}
Ref<CommonPopup> CommonPopup::OptionWindowSize(const vec2& size) {
  Contents()->size = size;
  Arrange();
  return this;
}

void CommonPopup::Arrange() {
  constexpr float gap = 20, widest = 252, border = 40, below = 112;
  const float above = headerObject_->IsActive() ? 104 : 48;
  GameObject& text = *mainText_->Object();
  text.size = {-2 * border, -(above + below)};
  text.localPosition.y = (below - above) / 2;

  const auto count = float(buttonData_.size());
  const float width = std::min(widest, (Contents()->size.x - 2 * border + gap) / std::max(count, 1.0f) - gap);
  for (size_t i = 0; i < buttons_.size(); ++i) {
    GameObject& button = *buttons_[i]->Object();
    button.SetActive(i < buttonData_.size());
    if (i >= buttonData_.size()) continue;
    const bool isMain = buttonData_.size() == 1 || buttonData_[i].color == ButtonColor::Red;
    const std::string sprite = isMain ? "look/parts/button-primary" : "look/parts/button-secondary";
    button.size.x = width;
    button.localPosition.x = ((count - 1) / 2 - float(i)) * (width + gap);
    button.Get<Image>()->sprite = BuiltIn<Sprite>(sprite);
    buttons_[i]->pressed = BuiltIn<Sprite>(sprite + "-pressed");
    const Ref<Text> label = button.GetBelow<Text>();
    label->text = buttonData_[i].text;
    label->color = isMain ? kWhite : Color(0.071f, 0.204f, 0.247f, 1);
  }
}

// The first answer counts, however many fingers and keys come while it closes.
void CommonPopup::Answer(std::function<void()> action) {
  if (CurrentState() != PopupState::Active) return;
  OnBackKeyAction = nullptr;
  Close();
  if (action) action();
}
void CommonPopup::OnBackKey() {
  if (CurrentState() != PopupState::Active) return;
  if (buttonData_.empty() && !OnBackKeyAction) return;  // only the program closes it
  const auto last = buttonData_.empty() ? nullptr : buttonData_.back().buttonAction;
  const auto action = OnBackKeyAction ? OnBackKeyAction : last;
  Answer(action);
  BackKeyCallback();
}
}  // namespace Live
