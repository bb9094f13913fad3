// One of the five characters. Its object is a slot of the CharacterManager, which fills it:
//
//   const Ref<CharacterUnit> unit = manager->GetFormationCharacter(3);
//   unit->Play("06greeting_09daytime_normal1", 0, 0.3f, [this] { Answer(); });
//
// character_model.h has her parts, and character_motion.h her motions.
#pragma once

#include "engine/tween.h"
#include "game/characters/character_motion.h"
#include "game/characters/facial/home_lipsync_controller.h"
#include "game/frame_order.h"

namespace Live {
class CharacterUnit final : public CharacterMotion {
  FIELDS_OF(CharacterUnit, CharacterMotion)

 public:
  static constexpr int frameOrder = FrameOrder::characters;

  int GetUnitPositionIndex() const { return Object()->SiblingIndex() + 1; }  // the number of her slot, 1 to 5
  Ref<GameObject> Bone(std::string_view name) const { return body ? body->GetBelow(name) : nullptr; }  // slow
  // Her lips move while a voice without keys is heard.
  void StartTalking() { homeLipsync_.Start(); }
  void EndTalking();
  // The mood of what she says next, from `delay` seconds on.
  void SetLipsyncTask(HomeLipsyncController::LipsyncType type, HomeLipsyncController::LipsyncStrength strength,
                      float delay);

  void SetVisible(bool isVisible);  // unseen, she moves on, so that lamps and cameras can follow her
  bool IsVisible() const { return isVisible_; }
  // Colors all of her, apart from the light of the stage. White is as she is. The ease is a number of a timeline.
  void SetAmbientColor(const Color& color, float seconds, int ease = 0);
  void ResetAmbientColor() {
    ambientColorTween_.Stop();
    ShowAmbientColor(kWhite);
  }
  void Awake() override;
  void Update() override;
  void Cleanup() override;

 private:
  void ShowAmbientColor(const Color& color);
  Color ambientColor_ = kWhite;
  Tween ambientColorTween_;
  HomeLipsyncController homeLipsync_;
  TaskHandle homeLipsyncTask_;
};
}  // namespace Live
