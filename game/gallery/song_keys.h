// What happens in a song beside its dances: faces, mouths, lights, screens. The files count 60 frames a second.
#pragma once

#include "engine/engine.h"

namespace Gallery {
using namespace engine;

struct Rgba {
  float r = 1, g = 1, b = 1, a = 1;
  operator Color() const { return {r, g, b, a}; }
  FIELDS(Rgba, r, g, b, a)
};
struct Angles {
  float x = 0, y = 0, z = 0;
  FIELDS(Angles, x, y, z)
};

struct FaceKey {
  enum { Expression = 301 };  // other types open and close the eyes
  int facialType = 0, FacialPresetIndex = 0, eyeLocatorAnimationId = 1;
  std::string GazeObjectName;  // looks into the camera
  std::optional<int> forcusCharacter;
  bool isCloseEye = false, isSmileBlink = false;
  float blinkSpeedRate = 1;
  FIELDS(FaceKey, facialType, FacialPresetIndex, eyeLocatorAnimationId, GazeObjectName, forcusCharacter, isCloseEye,
         isSmileBlink, blinkSpeedRate)
};

struct MouthKey {
  std::string LipSyncType;
  FIELDS(MouthKey, LipSyncType)
};

// What a key does not say stays as it is.
struct StageKey {
  enum { Light = 9, Tint = 11, Sticks = 14, Run = 15, Screen = 16, Cannon = 22, Confetti = 23 };
  int EventType = 0;
  std::string lightName;
  int lightIndex = 0, conditionIndex = 0;
  std::optional<Rgba> coneColor;
  std::optional<float> lightAlpha;
  float lightFadeTime = 0;
  std::optional<Angles> lightAngle;
  std::optional<int> formationIndex;  // the dancer whom it follows
  Rgba nearAmbientColor, farAmbientColor;
  int areaFlag = 0;  // 0: the whole audience
  std::string psylliumAnimation;
  Rgba psylliumColor;
  int uvIndex = 0;
  float uvAnimationTime = 1;
  int backScreenIndex = 0, waitFrame = 6, totalPattern = 32;
  std::string backscreenTextureName;
  bool endFlag = false;
  FIELDS(StageKey, EventType, lightName, lightIndex, conditionIndex, coneColor, lightAlpha, lightFadeTime, lightAngle,
         formationIndex, nearAmbientColor, farAmbientColor, areaFlag, psylliumAnimation, psylliumColor, uvIndex,
         uvAnimationTime, backScreenIndex, waitFrame, totalPattern, backscreenTextureName, endFlag)
};

struct SongKey {
  int frame = 0;
  std::optional<FaceKey> facialKey;
  std::optional<MouthKey> lipSyncKey;
  std::optional<StageKey> eventKey;
  double Time() const { return frame / 60.0; }
  FIELDS(SongKey, frame, facialKey, lipSyncKey, eventKey)
};

std::vector<SongKey> ReadSongKeys(const std::string& path);  // of a text in content/, the earliest first
}  // namespace Gallery
