#pragma once

namespace engine {
void PrintTree();  // prints all objects with their positions and components
}
