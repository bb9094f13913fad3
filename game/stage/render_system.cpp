#include "game/stage/render_system.h"

namespace Live {
REGISTER(RenderSystem)
}  // namespace Live
