// Lets the namespaces of the game use the names of the engine without `engine::`.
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
