// The root of everything in three dimensions that outlives a scene: it has the characters, and leads to the room of the
// home screen and to the stage.
//
//   RenderSystem::Instance()->GetCharacterManager()->SetupHomeCharacter(...);
#pragma once

#include "game/characters/character_manager.h"
#include "game/framework/singleton.h"

namespace Live {
class StageManager;

// The room of the home screen. Its folder lies above this one, so it installs itself.
struct IHomeStage {
  virtual Task SetupStage() = 0;  // shows it
  virtual void CleanupStage() = 0;
  static inline Ref<GameObject> (*Find)() = nullptr;
};

class RenderSystem final : public VX::SingletonBehaviour<RenderSystem> {
  FIELDS_OF(RenderSystem, VX::SingletonBehaviour<RenderSystem>, characterManager)

 public:
  Ref<CharacterManager> GetCharacterManager() const { return characterManager; }
  const MotionInfoFormations& LoadMotionInfoJson() const { return characterManager->Tables().formations; }
  // Loads what every screen with characters needs. Called once behind a loading screen, it saves waiting later.
  void Initialize(std::function<void()> callback) { characterManager->SetupHomeMotion(std::move(callback)); }

  // The room. The callback comes when it is seen, or gone.
  Task SetActive3D(bool flag, std::function<void()> callback);
  void SetActiveHomeManager(bool isEnable) { IHomeStage::Find()->SetActive(isEnable); }

  // The stage of the concert that was made last.
  Task LoadStageObject(int danceId);  // the stage of the live's parameters, or the one that belongs to the dance
  void OnActiveStageManager();
  void OnDeActiveStageManager();  // takes it down

  void SetAvatarManager(bool flag);  // shows or hides all characters, in their usual light
  // Light, colors and focus are as they were made. Each concert begins like this.
  void ResetRenderParameter();

  Ref<CharacterManager> characterManager;
  Ref<StageManager> stageManager;

 protected:
  std::string PrefabPath() const override { return "singleton/render_system"; }
  void OnInitialize() override;
};
}  // namespace Live
