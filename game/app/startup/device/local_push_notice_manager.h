// Tells a player who is away that the energy is full again. The notice is only there while the game is in the
// background or closed.
#pragma once

#include "game/framework/singleton.h"

namespace Live {
class LocalPushNoticeManager final : public VX::SingletonBehaviour<LocalPushNoticeManager> {
 public:
  void RegisterNotifications();
  void CancelAllNotifications();

  void OnApplicationPause(bool isPaused) override;
  void OnApplicationFocus(bool isFocused) override;
  void OnApplicationQuit() override { RegisterNotifications(); }

 protected:
  void OnInitialize() override { CancelAllNotifications(); }

 private:
  enum class PushRegisterState { None, Unregistered, Registered };
  static void RegisterStamina();
  PushRegisterState currentState_ = PushRegisterState::None;
};
}  // namespace Live
