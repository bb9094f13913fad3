#pragma once

namespace engine {
void PrintTree();  // all objects with their places and components, indented below their parents
}
