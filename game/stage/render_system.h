// The root of everything in three dimensions that outlives a scene.
//
//   RenderSystem::Instance()->GetCharacterManager()->SetupHomeCharacter(...);
#pragma once

#include "game/characters/character_manager.h"
#include "game/framework/singleton.h"

namespace Live {
class RenderSystem final : public VX::SingletonBehaviour<RenderSystem> {
  FIELDS_OF(RenderSystem, VX::SingletonBehaviour<RenderSystem>, characterManager)

 public:
  Ref<CharacterManager> GetCharacterManager() const { return characterManager; }
  // Loads what every screen with characters needs. Called once behind a loading screen, it saves waiting later.
  void Initialize(std::function<void()> callback) { characterManager->SetupHomeMotion(std::move(callback)); }

  // Light, colors and focus are as they were made. Each concert begins like this.
  void ResetRenderParametar();

  Ref<CharacterManager> characterManager;

 protected:
  std::string PrefabPath() const override { return "singleton/render_system"; }
};
}  // namespace Live
