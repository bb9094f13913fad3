// Permissions such as "android.permission.WRITE_EXTERNAL_STORAGE". Linux does not ask the player, so every permission
// is granted.
#pragma once

#include <functional>

#include "game/framework/singleton.h"

class PermissionManager : public VX::SingletonBehaviour<PermissionManager> {
 public:
  bool HasPermission(std::string_view /*name*/) const { return true; }
  // Calls one of the two callbacks, if it is set.
  void RequestPermission(std::string_view name, const std::function<void()>& onPermit,
                         const std::function<void()>& onForbid) {
    const auto& answer = HasPermission(name) ? onPermit : onForbid;
    if (answer) answer();
  }
};
