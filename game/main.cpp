#include "engine/world.h"

int main() { engine::World::Step(); }
