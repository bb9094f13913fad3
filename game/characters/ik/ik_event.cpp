/*
 * Carries out timeline keys by finding the controllers of two slots and calling their setters.
 * ExecuteIK treats the target first, then the whole group, then the origin, whose part is skipped
 * if its slot has no controller. ExecuteNeckIK needs both. Numbers from the key are clamped before
 * they become enums, so one that is too large means the last value.
 */
#include "game/characters/ik/ik_event.h"

#include "game/characters/ik/ik_controller.h"

namespace Live {
// Null for an empty slot as well as for a unit without a controller.
static Ref<IKController> Of(const CharacterSlots& characters, int slot) {
  const Ref<CharacterUnit> unit = characters.GetFormationCharacter(slot);
  return unit ? unit->ikController : nullptr;
}

void ExecuteIK(const CharacterSlots& characters, const IKEvent& event) {
  const auto hands = IKController::IKOriginType(Clamp(event.ikOriginType, 0, IKController::BothHand));
  const auto part = IKController::IKTargetType(Clamp(event.ikTargetType, 0, IKController::Mic));
  const Ref<IKController> origin = Of(characters, event.ikOriginCharacter),
                          target = Of(characters, event.ikTargetCharacter);
  // The target's shoulders can change without an origin. Here ikTargetType names the joints to
  // move, and Mic moves none.
  if (target && event.ikIsExecuteChangeShoulderPositionDiff)
    target->ChangeShoulderLocalPosition(event.ikDiffShoulderLocalPosition, event.ikShoulderLocalPositionTweenDuration,
                                        part, event.ikEasingType);
  if (target && event.ikIsExecuteChangeShoulderRotation)
    target->ChangeShoulderLocalRotation(event.ikShoulderLocalRotation, event.ikShoulderLocalRotationTweenDuration, part,
                                        event.ikEasingType);
  if (event.ikIsExecuteAllResetShoulderTransform)
    for (const Ref<CharacterUnit>& unit : characters.characterUnits)
      if (unit->ikController) unit->ikController->InitializeShoulderTransform();
  if (!origin) return;

  // Taken from each key, so the next one without the flag enables the controller again.
  origin->disable = event.isDisableIk;
  const float weight = event.ikFadeState ? 0 : 1;
  // An own place needs no target; with neither, the former goal and weight stay.
  if (!event.enable.empty() && event.enable[0]) origin->SetGoalToOwnBodyParts(hands, weight, event.ikFadeTime);
  else if (target)
    origin->SetGoalToYourBodyParts(hands, *target, part, weight, event.ikFadeTime, event.leftGoalIkLocalPosition,
                                   event.rightGoalIkLocalPosition);
  if (event.ikIsExecuteChangeModifierType)
    origin->ChangeBendGoalTarget(IKController::BendModifier(Clamp(event.ikModifierType, 0, IKController::ToBendGoal)),
                                 hands);
  if (event.ikIsExecuteChangeModifierEndWeight)
    origin->ChangeModifierWeight(event.ikModifierEndWeight, event.ikFadeTime, hands, event.ikEasingType);
  if (event.ikIsExecuteChangeBendGoalLocalPosition)
    origin->ChangeBendGoalLocalPosition(event.ikBendGoalEndLocalPosition, event.modifierTweenDuration, hands,
                                        event.ikEasingType);
}

void ExecuteNeckIK(const CharacterSlots& characters, const IKEvent& event) {
  const Ref<IKController> origin = Of(characters, event.ikOriginCharacter),
                          target = Of(characters, event.ikTargetCharacter);
  // Here ikTargetType counts differently: 0 is the head, 1 the left and 2 the right shoulder.
  if (origin && target)
    origin->SetLookAtTarget(*target,
                            IKController::LookAtTargetType(Clamp(event.ikTargetType, 0, IKController::AtRightShoulder)),
                            event.ikFadeState ? 0 : 1, event.ikFadeTime);
}
}  // namespace Live
