#include "engine/program.h"

int main(int argc, char** argv) {
  return engine::Program::Run(argc, argv, {.title = "ゴセンパレード", .firstScene = "gallery/menu"});
}
