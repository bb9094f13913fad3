// The song's events for the stage. `enable` of an event tells which members apply.
#pragma once

#include "game/live/data/event_type.h"
#include "game/live/data/stage_keys.h"

namespace Live {
using engine::Color;
using engine::vec3;

struct LightEvent {
  enum Part {
    Condition,
    Follow,
    ConeColor,
    TextureColor,
    Position,
    Angle,
    Scale,
    RevolutionRadius,
    RevolutionSpeed,
    RotationSpeed,
    TextureName,
    Fade = 12,
    Alpha
  };
  std::string lightName, textureName;  // the tag of the lamp; the name of a lamp that takes its place
  int lightIndex = 0, formationIndex = 0;
  float second = 1, lightFadeTime = 0, lightAlpha = 1;
  bool followFlag = false, lightFadeState = false;  // lightFadeState: goes dark unless there is an alpha
  Color coneColor{1}, textureColor{1}, ambientColor{1};
  vec3 lightPosition{0}, lightAngle{0}, lightScale{1};
  float revolutionRadius = 0, revolutionSpeed = 0, rotationSpeed = 0;  // degrees in 1/60 s
  FIELDS(LightEvent, lightName, textureName, lightIndex, formationIndex, second, lightFadeTime, lightAlpha, followFlag,
         lightFadeState, coneColor, textureColor, ambientColor, lightPosition, lightAngle, lightScale, revolutionRadius,
         revolutionSpeed, rotationSpeed)
};

struct CharacterLightEvent {
  enum Part { Directional, Ambient0, Ambient1, EyeHighLight, EyeDirectional, EyeAmbient, LightVector, Character, Rim };
  Color directionalLightColor{1}, ambientLightColor0{1}, ambientLightColor1{1}, eyeHightLightColor{1},
      eyeDirectionalLightColor{1}, eyeAmbientLightColor{0}, ambientColor{1}, rimLightColor{0};
  vec3 lightDirector{0, 0, 1};
  int ambientTarget = 0, easingAnimationType = 0;
  float lightFadeTime = 0, rimLightPower = 3;
  FIELDS(CharacterLightEvent, directionalLightColor, ambientLightColor0, ambientLightColor1, eyeHightLightColor,
         eyeDirectionalLightColor, eyeAmbientLightColor, ambientColor, rimLightColor, rimLightPower, lightDirector,
         ambientTarget, easingAnimationType, lightFadeTime)
};

struct ColorEvent {
  Color nearAmbientColor{1}, farAmbientColor{1};
  float lightFadeTime = 0;
  int easingAnimationType = 0;
  FIELDS(ColorEvent, nearAmbientColor, farAmbientColor, lightFadeTime, easingAnimationType)
};

struct DofEvent {
  int dofFarKind = 0;
  float dofFarStart = 5;
  bool dofFlag = false, dofCameraCut = false;  // dofCameraCut: from the next cut on
  int dofTarget = 0;                           // formation position, 1 to 5
  FIELDS(DofEvent, dofFarKind, dofFarStart, dofFlag, dofCameraCut, dofTarget)
};
struct DiffusionEvent {
  bool diffusionFlag = false;
  float diffusionRate = 3;
  FIELDS(DiffusionEvent, diffusionFlag, diffusionRate)
};

struct SticksEvent {
  int areaFlag = 0;  // 1 to 6: a block of the audience; 7 and 8: a whole floor; else everybody
  std::string psylliumAnimation;
  bool colorMode = false;
  float colorRate = 1;
  Color psylliumColor{1};
  FIELDS(SticksEvent, areaFlag, psylliumAnimation, colorMode, colorRate, psylliumColor)
};

struct ScreenEvent {
  enum Part { Texture, Movie, Camera };
  int backScreenIndex = 0, waitFrame = 4, totalPattern = 32, tilingIndex = 0;
  int cameraPositionIndex = 0, cameraRotateIndex = 0;
  float colums = 4, rows = 8, movieBlendRate = 0.5f;
  bool disableMovieBlend = false, movieCameraMode = false, movieHighQuality = false;
  bool disableFadeRate = true;  // as bright as ever
  std::string backscreenTextureName;
  FIELDS(ScreenEvent, backScreenIndex, waitFrame, totalPattern, tilingIndex, colums, rows, movieBlendRate,
         cameraPositionIndex, cameraRotateIndex, disableMovieBlend, movieCameraMode, movieHighQuality, disableFadeRate,
         backscreenTextureName)
};

struct SpeedEvent {
  int uvIndex = 0;
  float uvAnimationTime = 1;
  FIELDS(SpeedEvent, uvIndex, uvAnimationTime)
};
struct ShaftEvent {
  bool sunShaftDisableFlag = false;
  Color sunShaftColor{1};
  float intensity = 1, backColorRate = 0.2f, sunShaftScaleRate = 0.1f;
  int sunShaftIndex = 0;
  FIELDS(ShaftEvent, sunShaftDisableFlag, sunShaftColor, intensity, backColorRate, sunShaftScaleRate, sunShaftIndex)
};
struct ConfettiEvent {
  int confettiType = 0;
  FIELDS(ConfettiEvent, confettiType)
};

struct AnimatorEvent {
  std::string stageEffectResourceName, stageEffectExecuteParamName;
  vec3 stageEffectStartLocalPosition{0}, stageEffectStartLocalRotation{0}, stageEffectStartLocalScale{1};
  int stageEffectTimeLineId = 0, stageEffectExecuteType = 0, stageEffectAnimatorParameterType = 0,
      stageEffectParameterIntValue = 0;
  float stageEffectStartTime = 0, stageEffectDuration = 0, stageEffectParameterFloatValue = 0,
        stageEffectAnimatorSpeed = 1;
  bool stageEffectParameterBoolValue = false, stageEffectSetActiveValue = true;
  FIELDS(AnimatorEvent, stageEffectResourceName, stageEffectExecuteParamName, stageEffectStartLocalPosition,
         stageEffectStartLocalRotation, stageEffectStartLocalScale, stageEffectTimeLineId, stageEffectExecuteType,
         stageEffectAnimatorParameterType, stageEffectParameterIntValue, stageEffectStartTime, stageEffectDuration,
         stageEffectParameterFloatValue, stageEffectAnimatorSpeed, stageEffectParameterBoolValue,
         stageEffectSetActiveValue)
};

// The members that only events of this kind have, for the packer, which tells of all others. Null: none.
const engine::Table* MembersOf(EventType kind);
}  // namespace Live
