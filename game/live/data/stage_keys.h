// The keys of a staging: lights, faces, mouths and words. Each kind of event has members of its own, in a record beside
// the code that acts on it:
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
enum class EventType;  // event_type.h has the kinds, so that a new one concerns only those who act on events

struct StageKey {
  double ElapsedTime = 0;  // seconds in the song, or since the start of an appeal, a slip or a result
  std::string KeyframeId;  // notes refer to this id
  FIELDS(StageKey, ElapsedTime, KeyframeId)
};

struct StageEvent : StageKey {
  Live::EventType EventType{200};  // None
  bool endFlag = false;            // the event ends an earlier one
  std::vector<uint8_t> enable;     // the parts of the event that apply
  int conditionIndex = 0;          // 1: a Perfect on the linked note triggers the event
  Json source;                     // all members of the event
  FIELDS_OF(StageEvent, StageKey, EventType, endFlag, enable, conditionIndex, Unstored(source))

  bool Enables(size_t part) const { return part < enable.size() && enable[part]; }
  // Reads the members of its kind. A missing or broken one keeps the record's default.
  template <class Kind> Kind As() const {
    Kind kind;
    return FromJson(source, kind) ? kind : Kind();
  }
};

// The start or the end of an appeal.
struct AppealEvent {
  bool appealMode = false;  // true at the end
  int appealBackgroundId = 0;
  FIELDS(AppealEvent, appealMode, appealBackgroundId)
};
// The start of a slip, or with endFlag its end.
struct MissEvent {
  int missMotionTargetId = 1;  // formation position, 1 to 5
  int missMotionIndex = 1;     // 1 to 6
  FIELDS(MissEvent, missMotionTargetId, missMotionIndex)
};
struct SongWordsEvent {
  std::string songWordsId;  // id of the message
  FIELDS(SongWordsEvent, songWordsId)
};

// A microphone comes, changes hands, or goes with endFlag.
struct MicEvent {
  enum Kind { Held, Stand };  // a microphone of her own, or one that stands
  int micHoldFormationId = 0, standMicFormationId = 0;
  int micType = 0, micHandPartsId = 0;  // type: 0 for a hand, 1 a headset; hand: 0 left, 1 right
  engine::vec3 offsetPosition{0}, micAngle{0};
  FIELDS(MicEvent, micHoldFormationId, standMicFormationId, micType, micHandPartsId, offsetPosition, micAngle)
};

// The dancer in front of a result starts another motion.
struct ResultEvent {
  int resultMotionType = 0;      // 0 keeps her motion and only tells where it repeats
  std::string resultMotionName;  // "07action_13sad_normal1"
  float CrossFadeTime = 0;       // seconds
  float loopStartTime = 0;       // from here her motion repeats
  FIELDS(ResultEvent, resultMotionType, resultMotionName, CrossFadeTime, loopStartTime)
};

enum class FacialType { None = 300, Preset, EyeAutoAnimation };
struct Facial : StageKey {
  FacialType facialType = FacialType::None;
  enum Part { EyesOnly, EyeTexture, EyeTarget, AtCharacter, AtObject, EyeX, EyeY };
  std::vector<uint8_t> enable;  // the parts that a preset sets
  int TargetPosition = 0;       // formation position, 1 to 5
  int FacialPresetIndex = 0;
  float LineOfSightFixedTime = 0;  // seconds until a key that only marks its end
  float presetDuration = 0;        // duration of the change in seconds
  float leftEyebrowY = 0, rightEyebrowY = 0;
  bool isOverwriteCheekParam = false;
  float cheekRate = 0;
  int eyeLocatorAnimationId = 0;
  float eyeLocatorSpeed = 0;
  int forcusCharacter = 0, forcusParts = 0;  // the character and the part of the body that the eyes look at
  std::string GazeObjectName;                // the object that the eyes look at
  float eyePositionX = 0, eyePositionY = 0, eyeXMoveDuration = 0, eyeYMoveDuration = 0;
  int eyeType = 0, leftEyeIndex = 0, rightEyeIndex = 0;
  int blinkPatternId = 0, blinkEyeClose = 0;  // 0 closes both eyes, 1 the left one, other values the right one
  bool isCloseEye = false, isSmileBlink = false;
  float blinkSpeedRate = 0;
  FIELDS_OF(Facial, StageKey, facialType, enable, TargetPosition, FacialPresetIndex, LineOfSightFixedTime,
            presetDuration, leftEyebrowY, rightEyebrowY, isOverwriteCheekParam, cheekRate, eyeLocatorAnimationId,
            eyeLocatorSpeed, forcusCharacter, forcusParts, GazeObjectName, eyePositionX, eyePositionY, eyeXMoveDuration,
            eyeYMoveDuration, eyeType, leftEyeIndex, rightEyeIndex, blinkPatternId, blinkEyeClose, isCloseEye,
            isSmileBlink, blinkSpeedRate)

  bool Enables(Part part) const { return part < enable.size() && enable[part]; }
};

struct LipSync : StageKey {
  int TargetPosition = 0;
  std::string LipSyncType;   // name of the mouth shape: "000_Large_Smile_a"
  float DifferenceTime = 0;  // duration of the change in seconds; 0 changes nothing
  std::string Word;
  FIELDS_OF(LipSync, StageKey, TargetPosition, LipSyncType, DifferenceTime, Word)
};

// The staging of a song, an appeal, a slip or a result. Each list is sorted by time.
struct Staging {
  std::vector<StageEvent> events;
  std::vector<Facial> facials;
  std::vector<LipSync> lipSyncs;
};
}  // namespace Live
