// Words that nobody speaks. They stand on the five lines, which run along with them. More rows follow on a new sheet.
#pragma once

#include "engine/canvas.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
class AdventureNarrationManager : public InstantBehaviour<AdventureNarrationManager> {
  FIELDS_OF(AdventureNarrationManager, InstantBehaviour<AdventureNarrationManager>, sheet_, rows_, lines_, dots_)

 public:
  void Awake() override;
  void Update() override;
  void OnTap() { isTouched_ = true; }  // completes the words, or goes on

 private:
  void Begin(const std::string& message, const std::string& voice, bool dims, bool undims, float rest);
  Task Narrate(std::string text, std::string voice, bool dims, bool undims, float rest);
  Task ShowSheet(std::vector<std::string> rows, float rest);  // until the player has read it
  Task Write(size_t row);
  void Show(size_t row, int signs);

  Ref<Group> sheet_;
  std::vector<Ref<Text>> rows_;
  std::vector<Ref<GameObject>> lines_;
  std::vector<float> restingLengths_;
  std::vector<Ref<Plate>> dots_;  // behind the last line, while it waits for a touch
  bool isTouched_ = false;
};

// A row ends with its sentence. One that is too long is broken at a comma, or wherever it has to be.
std::vector<std::string> NarrationRows(const std::string& text);
}  // namespace Live
