// What the world does with this module in each frame.
#pragma once

namespace engine {
void DeliverAnswers();  // calls those who wait for HTTP requests
namespace Device {
void ShowDueNotices();  // logs the notifications whose time has come
}
}  // namespace engine
