#include "engine/core/core.h"
#include "engine/outside/outside.h"

namespace engine {
void DeliverAnswers() { Device::ShowDueNotices(); }
}  // namespace engine
