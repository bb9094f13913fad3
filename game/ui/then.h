// For actions that wait: for a task, or for what others call back.
//
//   STAYING_ACTION(Refresh, OwnerObject _list) { StartTask(Then(ListOn(_list)->Refresh(), [this] { Finish(); })); }
//   STAYING_ACTION(Ask, OwnerObject _dialog) { DialogOn(_dialog)->Open(While(this, [this] { Finish(); })); }
#pragma once

#include <functional>

#include "engine/task.h"
#include "game/framework/words.h"

namespace Live {
inline Task Then(Task task, std::function<void()> done) {
  co_await std::move(task);
  done();
}
// A callback that does nothing once its owner has ended, like an action whose state was left.
template <class Call> auto While(Ref<Thing> owner, Call call) {
  return [=](const auto&... values) {
    if (owner) call(values...);
  };
}
}  // namespace Live
