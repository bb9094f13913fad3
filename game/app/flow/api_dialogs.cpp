#include "game/app/flow/api_dialogs.h"

#include <memory>

#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"

namespace Live {
namespace {
// An answer counts once, whether a button gives it or the dialog breaks off.
std::function<void()> Once(std::function<void()> closed) {
  return [left = std::make_shared<std::function<void()>>(std::move(closed))] {
    if (const auto action = std::exchange(*left, nullptr)) action();
  };
}

Ref<CommonPopup> Open(const std::string& header, const std::string& text, const std::string& button,
                      std::function<void()> closed) {
  const auto once = Once(std::move(closed));
  const Ref<CommonPopup> popup =
      GameSystem::Instance()->OpenSystemPopup(CommonPopup::Size::Normal, CommonPopup::HeaderIcon::Caution, header, text,
                                              {{button, CommonPopup::ButtonColor::Red, once}});
  popup->ClosedEvent.Add(GameSystem::Instance(), once);
  return popup;
}

struct Dialogs final : ApiHost {
  void ShowDialog(const std::string& header, const std::string& text, const std::string& button,
                  std::function<void()> closed) override {
    Open(header, text, button, std::move(closed));
  }
  void ShowNoConnection(const std::string& header, const std::string& text, const std::string& button, bool isRetry,
                        std::function<void()> closed) override {
    const Ref<CommonPopup> popup = Open(header, text, button, std::move(closed));
    popup->Object()->name = isRetry ? "Retry" : "Offline";  // for automatic players
  }
  void ShowNewDay(const std::string& header, const std::string& text, const std::string& button,
                  std::function<void()> closed) override {
    const auto once = Once(std::move(closed));
    GameSystem::Instance()
        ->OpenNewDayPopup(header, text, {{button, CommonPopup::ButtonColor::Red, once}})
        ->ClosedEvent.Add(GameSystem::Instance(), once);
  }
  void ShowMaintenance(const std::string& text, int64_t end, std::function<void()> closed) override {
    const auto once = Once(std::move(closed));
    GameSystem::Instance()->OpenMaintenancePopup(text, end, once)->ClosedEvent.Add(GameSystem::Instance(), once);
  }
  void ShowWaiting(bool isShown) override {
    if (GameSystem::Exist()) GameSystem::Instance()->LoadingManager()->SetActive(LoadingType::Server, isShown);
  }
  void ChangeScene(const std::string& name) override { GameManager::Instance()->ChangeScene(name); }
  void BackToTitle() override { GameManager::Instance()->BackToTitleScene(); }
};
}  // namespace

ApiHost& ApiDialogs() {
  static Dialogs dialogs;
  return dialogs;
}
}  // namespace Live
