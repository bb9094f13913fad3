// An idol who leads through a screen: widgets/navigator. She says one of her lines, and it stands in her speech bubble.
#pragma once

#include "game/app/flow/figures/speaker.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
class NavigateCharacterManager : public Component, public IUIRefresh {
  FIELDS_OF(NavigateCharacterManager, Component, speaker_, characterId, messageType, messageIndex)

 public:
  int characterId = 0;
  int messageType = 0, messageIndex = 0;  // which of her lines; type 0: none

  void Change(int character, int voiceType, int index);
  void ChangeCharacter(int character) { Change(character, messageType, messageIndex); }
  void ChangeMessage(int voiceType, int index) { Change(characterId, voiceType, index); }
  void Refresh() override;

 private:
  Task Speak();
  Ref<Speaker> speaker_;
  TaskHandle speaking_;
};
}  // namespace Live
