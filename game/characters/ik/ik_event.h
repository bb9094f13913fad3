// The keys of a timeline for arms and heads. Characters are numbered by slots, from 1; 0 is nobody.
#pragma once

#include "game/characters/character_slots.h"
#include "game/live/data/stage_keys.h"

namespace Live {
struct IKEvent {
  std::vector<uint8_t> enable;                  // the first one: the hands reach for their places in the motion
  int ikOriginCharacter = 0, ikOriginType = 0;  // the dancer who reaches, and her hand
  int ikTargetCharacter = 0, ikTargetType = 0;  // the dancer whom she touches, and where
  bool ikFadeState = false;                     // true: lets go
  float ikFadeTime = 0;                         // seconds
  bool isDisableIk = false;
  int ikEasingType = 0, ikModifierType = 0;
  float ikModifierEndWeight = 0;
  bool ikIsExecuteChangeModifierType = false, ikIsExecuteChangeModifierEndWeight = false;
  vec3 ikBendGoalEndLocalPosition{0};
  bool ikIsExecuteChangeBendGoalLocalPosition = false;
  float modifierTweenDuration = 0;
  bool ikIsExecuteChangeShoulderPositionDiff = false;
  vec3 ikDiffShoulderLocalPosition{0};
  float ikShoulderLocalPositionTweenDuration = 0;
  bool ikIsExecuteChangeShoulderRotation = false;
  vec3 ikShoulderLocalRotation{0};
  float ikShoulderLocalRotationTweenDuration = 0;
  bool ikIsExecuteAllResetShoulderTransform = false;
  vec3 leftGoalIkLocalPosition{0}, rightGoalIkLocalPosition{0};
  FIELDS(IKEvent, enable, ikOriginCharacter, ikOriginType, ikTargetCharacter, ikTargetType, ikFadeState, ikFadeTime,
         isDisableIk, ikEasingType, ikModifierType, ikModifierEndWeight, ikIsExecuteChangeModifierType,
         ikIsExecuteChangeModifierEndWeight, ikBendGoalEndLocalPosition, ikIsExecuteChangeBendGoalLocalPosition,
         modifierTweenDuration, ikIsExecuteChangeShoulderPositionDiff, ikDiffShoulderLocalPosition,
         ikShoulderLocalPositionTweenDuration, ikIsExecuteChangeShoulderRotation, ikShoulderLocalRotation,
         ikShoulderLocalRotationTweenDuration, ikIsExecuteAllResetShoulderTransform, leftGoalIkLocalPosition,
         rightGoalIkLocalPosition)
};

void ExecuteIK(const CharacterSlots& characters, const IKEvent& event);
void ExecuteNeckIK(const CharacterSlots& characters, const IKEvent& event);
}  // namespace Live
