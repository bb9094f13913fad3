// What the player allows the program to do: "android.permission.WRITE_EXTERNAL_STORAGE". Where the game runs now,
// nothing is asked and everything is granted.
#pragma once

#include <functional>

#include "game/framework/singleton.h"

class PermissionManager : public VX::SingletonBehaviour<PermissionManager> {
 public:
  bool HasPermission(std::string_view /*name*/) const { return true; }
  // One of the two is called, if it is there.
  void RequestPermission(std::string_view name, const std::function<void()>& onPermit,
                         const std::function<void()>& onForbid) {
    const auto& answer = HasPermission(name) ? onPermit : onForbid;
    if (answer) answer();
  }
};
