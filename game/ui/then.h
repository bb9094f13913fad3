// For actions that wait for a task:
//
//   STAYING_ACTION(Refresh, OwnerObject _list) { StartTask(Then(ListOn(_list)->Refresh(), [this] { Finish(); })); }
#pragma once

#include <functional>

#include "engine/task.h"
#include "game/framework/words.h"

namespace Live {
inline Task Then(Task task, std::function<void()> done) {
  co_await std::move(task);
  done();
}
}  // namespace Live
