// The standard dialog with a title, a text and buttons. Every button closes it.
//
//   CommonPopup::Create()->Ask(question, [this] { Sell(); });
//   CommonPopup::Create()->Tell(title, text, [this] { Leave(); });
#pragma once

#include "game/app/flow/popups/live_popup_base.h"

namespace Live {
enum class CommonPopupHeaderType { Empty, Confirmation, ApiError };
enum class CommonPopupButtonType { Ok_No = 1, ApiErrorRetry, ApiErrorEscape_ApiErrorContact };

class CommonPopup : public LIVE_PopupBase {
  FIELDS_OF(CommonPopup, LIVE_PopupBase, headerObject_, headerText_, mainText_, buttons_)

 public:
  enum class Size { Normal, Large };
  enum class ButtonColor { Red, Blue, Gray };  // the main action, its alternative, and a button that only closes
  enum class HeaderIcon { None, Caution };     // Caution: system dialogs show that something went wrong
  struct ButtonData {
    std::string text;
    ButtonColor color = ButtonColor::Gray;
    std::function<void()> buttonAction = nullptr;
  };

  static Ref<CommonPopup> Create();  // the popup is destroyed after it has closed
  using LIVE_PopupBase::Open;
  // A question with the buttons for yes and no, and a message with one button. Nothing has to follow.
  Ref<CommonPopup> Ask(const std::string& question, std::function<void()> yes, std::function<void()> no = nullptr);
  Ref<CommonPopup> Tell(const std::string& title, const std::string& text, std::function<void()> then = nullptr);
  // The first button is the rightmost one.
  Ref<CommonPopup> Open(const std::string& title, const std::string& text, std::vector<ButtonData> buttons) {
    return Open(Size::Normal, HeaderIcon::None, title, text, std::move(buttons));
  }
  Ref<CommonPopup> Open(Size size, HeaderIcon headerIcon, const std::string& headerText, const std::string& mainText,
                        std::vector<ButtonData> buttons);
  Ref<CommonPopup> Open(Size size, HeaderIcon headerIcon, CommonPopupHeaderType headerType, const std::string& mainText,
                        CommonPopupButtonType buttonType, std::vector<std::function<void()>> actions);
  Ref<CommonPopup> OptionMainTextSize(int size);        // call it before Open; only for the next opening
  Ref<CommonPopup> OptionWindowSize(const vec2& size);  // call it after Open

  // Set it after Open; it is used only once. If it is empty, the back key presses the last button.
  std::function<void()> OnBackKeyAction;
  void OnBackKey() override;

 protected:
  bool NeedsFiles() const override { return false; }  // it may ask about a download that does not move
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
