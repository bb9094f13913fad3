// What happens on the stage in a song: lights, faces, mouths, words. Each kind of event has members of its own, which
// only those read who act on it:
//
//   struct ConfettiEvent {
//     int confettiType = 0;
//     FIELDS(ConfettiEvent, confettiType)
//   };
//   if (event.EventType == EventType::Confetti) Throw(event.As<ConfettiEvent>().confettiType);
#pragma once

#include "engine/json.h"
#include "game/framework/words.h"

namespace Live {
enum class EventType {
  StageLight = 9,
  CharacterLight,
  StageColor,
  Dof,
  Diffusion,
  Psyllium,
  UvAnimation,
  BackScreen,
  SkirtCloth,
  IK,
  Appeal,
  Miss,
  SunShaft,
  Cannon,
  Confetti,
  SkirtCollision,
  SkirtSpecific,
  Fever,
  SongWords,
  Mic,
  Result,
  StageEffectAnimatorController,
  SpringChainBone,
  NeckIk,
  None = 200,
};

struct StageKey {
  double ElapsedTime = 0;  // seconds in the song; in an appeal, a slip or a result from its beginning
  std::string KeyframeId;  // by which notes name it
  FIELDS(StageKey, ElapsedTime, KeyframeId)
};

struct StageEvent : StageKey {
  Live::EventType EventType = EventType::None;
  bool endFlag = false;         // it ends what another one began
  std::vector<uint8_t> enable;  // which of its parts count
  int conditionIndex = 0;       // 1: a Perfect on the note that names it plays it too
  Json source;                  // all that it says
  FIELDS_OF(StageEvent, StageKey, EventType, endFlag, enable, conditionIndex, Unstored(source))

  bool Enables(size_t part) const { return part < enable.size() && enable[part]; }
  // The members that only its kind has; what is missing or broken is as the record has it.
  template <class Kind> Kind As() const {
    Kind kind;
    return FromJson(source, kind) ? kind : Kind();
  }
};

// An appeal begins, or ends.
struct AppealEvent {
  bool appealMode = false;  // it ends
  int appealBackgroundId = 0;
  FIELDS(AppealEvent, appealMode, appealBackgroundId)
};
// Somebody slips; its endFlag ends that.
struct MissEvent {
  int missMotionTargetId = 1;  // the place on the stage
  int missMotionIndex = 1;     // 1 to 6
  FIELDS(MissEvent, missMotionTargetId, missMotionIndex)
};
struct SongWordsEvent {
  std::string songWordsId;  // the message
  FIELDS(SongWordsEvent, songWordsId)
};

enum class FacialType { None = 300, Preset, EyeAutoAnimation };
struct Facial : StageKey {
  FacialType facialType = FacialType::None;
  enum Part { EyesOnly, EyeTexture, EyeTarget, AtCharacter, AtObject, EyeX, EyeY };
  std::vector<uint8_t> enable;  // which of these a preset sets
  int TargetPosition = 0;       // the place on the stage, from 1 to 5
  int FacialPresetIndex = 0;
  float presetDuration = 0;  // seconds in which the face gets there
  float leftEyebrowY = 0, rightEyebrowY = 0;
  bool isOverwriteCheekParam = false;
  float cheekRate = 0;
  int eyeLocatorAnimationId = 0;
  float eyeLocatorSpeed = 0;
  int forcusCharacter = 0, forcusParts = 0;  // whom the eyes look at
  std::string GazeObjectName;                // or what
  float eyePositionX = 0, eyePositionY = 0, eyeXMoveDuration = 0, eyeYMoveDuration = 0;
  int eyeType = 0, leftEyeIndex = 0, rightEyeIndex = 0;
  int blinkPatternId = 0, blinkEyeClose = 0;  // which eyes: 0 both, 1 the left one, else the right one
  bool isCloseEye = false, isSmileBlink = false;
  float blinkSpeedRate = 0;
  FIELDS_OF(Facial, StageKey, facialType, enable, TargetPosition, FacialPresetIndex, presetDuration, leftEyebrowY,
            rightEyebrowY, isOverwriteCheekParam, cheekRate, eyeLocatorAnimationId, eyeLocatorSpeed, forcusCharacter,
            forcusParts, GazeObjectName, eyePositionX, eyePositionY, eyeXMoveDuration, eyeYMoveDuration, eyeType,
            leftEyeIndex, rightEyeIndex, blinkPatternId, blinkEyeClose, isCloseEye, isSmileBlink, blinkSpeedRate)

  bool Enables(Part part) const { return part < enable.size() && enable[part]; }
};

struct LipSync : StageKey {
  int TargetPosition = 0;
  std::string LipSyncType;   // the shape of the mouth: "000_Large_Smile_a"
  float DifferenceTime = 0;  // seconds in which it gets there; 0: the mouth stays as it is
  std::string Word;
  FIELDS_OF(LipSync, StageKey, TargetPosition, LipSyncType, DifferenceTime, Word)
};

// What a song, an appeal, a slip or a result does with stage and dancers. Each list begins with the earliest key.
struct Staging {
  std::vector<StageEvent> events;
  std::vector<Facial> facials;
  std::vector<LipSync> lipSyncs;
};
}  // namespace Live
