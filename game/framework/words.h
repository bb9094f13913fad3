// The engine's words are the game's words.
#pragma once

namespace engine {}
namespace VX {
using namespace engine;
}
namespace Live {
using namespace engine;
}
namespace HXBase {
using namespace engine;
}
