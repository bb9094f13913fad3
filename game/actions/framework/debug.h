// The functions of engine/log.h by their old names.
#pragma once

#include "engine/log.h"
#include "engine/ref.h"
#include "game/framework/words.h"

namespace VX::VX_Debug {
// Adds the name and the class of `context` when that still exists.
void LogError(std::string_view message, const Ref<Thing>& context = nullptr);

template <class... Args> void LogErrorFormat(std::string_view pattern, const Args&... args) {
  engine::LogError(pattern, args...);
}

// Logs the message when the condition is false, and the program continues: if (!VX_Debug::Assert(list, "no list"))
// return;
template <class Condition> bool Assert(const Condition& holds, std::string_view message) {
  return engine::Assert(holds, "{0}", message);
}
}  // namespace VX::VX_Debug
