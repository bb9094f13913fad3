// What the framework reports to the developer. Errors are always told; the switch in engine/log.h silences information.
#pragma once

#include "engine/log.h"
#include "engine/ref.h"
#include "game/framework/words.h"

namespace VX::VX_Debug {
// With the name and the class of what it is about, when that is still there.
void LogError(std::string_view message, const Ref<Thing>& context = nullptr);

template <class... Args> void LogErrorFormat(std::string_view pattern, const Args&... args) {
  engine::LogError(pattern, args...);
}

// Reports when it does not hold, and the program goes on: if (!VX_Debug::Assert(list, "no list")) return;
template <class Condition> bool Assert(const Condition& holds, std::string_view message) {
  return engine::Assert(holds, "{0}", message);
}
}  // namespace VX::VX_Debug
