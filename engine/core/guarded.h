// Calls into game code, which can throw.
#pragma once

#include "engine/core/long_frames.h"
#include "engine/log.h"

namespace engine {
// A call into game code that is under way. Exceptions and failed assertions name it in the log.
class CallInto : public FramePart {
 public:
  template <class Owner> CallInto(std::string_view name, const Owner& owner) : FramePart(name, owner) {
    current = this;
  }
  ~CallInto() { current = outer_; }

  static inline constinit thread_local const CallInto* current = nullptr;

 private:
  const CallInto* outer_ = current;
};

// Calls game code. Exceptions are logged and do not leave this function. `owner` is a Thing, a Ref, or a function that
// returns its description.
template <class Owner, class Call> void Guarded(std::string_view name, const Owner& owner, Call call) {
  const CallInto into(name, owner);
  try {
    call();
  } catch (...) {
    LogException("");
  }
}
}  // namespace engine
