// The game's plain dialog: a title, a text, and buttons, each of which closes it.
//
//   CommonPopup::Create()->Open(CommonPopup::Size::Normal, CommonPopup::HeaderIcon::None,
//                               CommonPopupHeaderType::Confirmation, text, CommonPopupButtonType::Ok_No,
//                               {[this] { Sell(); }});
#pragma once

#include "game/app/flow/popups/live_popup_base.h"

namespace Live {
enum class CommonPopupHeaderType { Empty, Confirmation, ApiError };
enum class CommonPopupButtonType { Ok_No = 1, ApiErrorRetry, ApiErrorEscape_ApiErrorContact };

class CommonPopup : public LIVE_PopupBase {
  FIELDS_OF(CommonPopup, LIVE_PopupBase, headerObject_, headerText_, mainText_, buttons_)

 public:
  enum class Size { Normal, Large };
  enum class ButtonColor { Red, Blue, Gray };  // the main one, its opposite, one that only closes
  enum class HeaderIcon { None, Caution };     // the design has none: accepted and not shown
  struct ButtonData {
    std::string text;
    ButtonColor color = ButtonColor::Gray;
    std::function<void()> buttonAction = nullptr;
  };

  static Ref<CommonPopup> Create();  // ends when it has closed
  using LIVE_PopupBase::Open;
  // The first button stands at the right end.
  Ref<CommonPopup> Open(Size size, HeaderIcon headerIcon, const std::string& headerText, const std::string& mainText,
                        std::vector<ButtonData> buttons);
  Ref<CommonPopup> Open(Size size, HeaderIcon headerIcon, CommonPopupHeaderType headerType, const std::string& mainText,
                        CommonPopupButtonType buttonType, std::vector<std::function<void()>> actions);
  Ref<CommonPopup> OptionMainTextSize(int size);        // before Open, for this time
  Ref<CommonPopup> OptionWindowSize(const vec2& size);  // behind Open

  // Set behind Open, for this time. Without one the back key means the last button, which is the opposite of the first.
  std::function<void()> OnBackKeyAction;
  void OnBackKey() override;

 protected:
  void OnAwake() override;

 private:
  void Answer(std::function<void()> action);
  void Arrange();

  Ref<GameObject> headerObject_;
  Ref<Text> headerText_, mainText_;
  std::vector<Ref<Button>> buttons_;
  std::vector<ButtonData> buttonData_;
  std::optional<int> mainTextSize_;
};
NAMES(CommonPopupHeaderType, Empty, Confirmation, ApiError)
NAMES(CommonPopupButtonType, Ok_No, ApiErrorRetry, ApiErrorEscape_ApiErrorContact)
NAMES(CommonPopup::Size, Normal, Large)
NAMES(CommonPopup::ButtonColor, Red, Blue, Gray)
NAMES(CommonPopup::HeaderIcon, None, Caution)

// The titles and buttons that many dialogs share.
namespace CommonPopupDataConst {
std::string GetHeaderText(CommonPopupHeaderType type);
std::vector<CommonPopup::ButtonData> CreateButtonData(CommonPopupButtonType type,
                                                      std::vector<std::function<void()>> actions);
}  // namespace CommonPopupDataConst
}  // namespace Live
