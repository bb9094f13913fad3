#include "engine/program.h"

int main(int argc, char** argv) {
  return engine::Program::Run(argc, argv,
                              {.title = "ゴセンパレード",
                               .firstScene = "gallery/menu",
                               .options = {{"from", "SECONDS", "the gallery's song begins here"},
                                           {"hands", "", "the gallery's notes are missed unless somebody hits them"},
                                           {"language", "ja|tw", "what the game speaks until the player chooses"},
                                           {"quality", "0-3", "how much the picture shows; 0 is for slow machines"}}});
}
