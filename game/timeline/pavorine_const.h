// What new takes begin with, the sizes and folders that the timeline shares with the tools of its authors, and the
// values and labels from which authors choose.
#pragma once

#include "engine/maths.h"

namespace Pavorine::PavorineConst {
using engine::vec3;

inline constexpr int DefaultFrameRate = 60;
inline constexpr int DefaultBeatPerSeconds = 160;  // beats a minute
inline constexpr int DefaultBeat1 = 4, DefaultBeat2 = 4, DefaultMeasure = 100;
inline constexpr float DefaultStartFrame = 1, DefaultEndFrame = 100;
inline constexpr int DefaultLoopNumbers = 1;

inline constexpr float measureSeconds = DefaultBeat1 * (60.0f / DefaultBeatPerSeconds);
inline constexpr int DefaultNumberOfFrames = int(DefaultMeasure * measureSeconds * 60);
inline constexpr int DefaultOnionSkinFrame = int(DefaultFrameRate * measureSeconds);

inline constexpr int DefaultScreenWidth = 1344, DefaultScreenHeight = 750;  // of the canvas on which charts are drawn
inline constexpr vec3 RHYTHM_ICON_SCALE{0.75f, 0.75f, 1};                   // of a note there
inline constexpr vec3 CreateNotePosition[] = {{336, 187.5f, 1}, {1008, 187.5f, 1}, {336, 562.5f, 1}, {1008, 562.5f, 1}};
inline constexpr float FlickDivisionNumber = 22.5f;  // flicks have multiples of this angle
inline constexpr float OffsetMinus = -1, OffsetPlus = 1;
inline constexpr float DefaultPixelPerUnitDefault = 100;
inline constexpr int DefaultSpriteInsertFramePerSecond = 6;

inline constexpr const char* DefaultMusicFileExtension = ".cue";
inline constexpr const char* DefaultMusicFilePath = "sound/";  // these four are below the built-in files
inline constexpr const char* DefaultSavePath = "Complex/";
inline constexpr const char* DefaultTemporarySavePath = "Complex/tmp/";
inline constexpr const char* DefaultTemporaryFileName = "complex.json";
inline constexpr const char* DefaultSaveExtension = "json";

// The names of tracks that hold data of a live, with a number behind them.
inline constexpr const char *PVScore = "譜面", *PVLiveEvent = "イベント", *PVFacial = "表情",
                            *PVLipSync = "リップシンク", *PVDance = "ダンス連動";
inline constexpr const char* PVTrackNames[] = {PVScore, PVLiveEvent, PVFacial, PVLipSync};
inline constexpr const char* PVGuide = "ノーツガイド";

// The kinds of their keys
inline constexpr const char *KeySmoke = "スモーク", *KeyCanonTape = "キャノンテープ", *KeyBalloon = "バルーン",
                            *KeyLaserBeam = "レーザービーム", *KeyScreen = "スクリーン", *KeyIKControl = "IK制御",
                            *KeySingle = "シングル", *KeyAppealMotion = "アピールモーション", *KeyLong = "ロング",
                            *KeyFeverTime = "フィーバータイム", *KeyFlick = "フリック",
                            *KeyAmbientColor = "アンビエントカラー", *KeyTrace = "なぞり",
                            *KeyStageColor = "ステージカラー", *KeyRush = "ラッシュ",
                            *KeyBackScreen = "バックスクリーン", *KeyInterlude = "合の手",
                            *KeyStageAnimation = "ステージアニメーション", *KeySpotLight = "スポットライト",
                            *KeyFacialPreset = "プリセット", *KeyEmbeddedLight = "埋め込みライト",
                            *KeyEyeAnimation = "瞬き", *KeyParticle = "パーティクル";

// The values that keys can have, in the order of their numbers
inline constexpr const char* PVPlaybackSpeed[] = {"x.25", "x.5", "x1", "x2", "x4"};
inline constexpr float PVPlaybackSpeedValue[] = {0.25f, 0.5f, 1, 2, 4};
inline constexpr const char* ScoreNotesKeyIDs[] = {"0 : 無条件用", "1", "2", "3", "4", "5"};
inline constexpr const char* EventKeyID[] = {"0 : 無条件用", "1", "2", "3", "4", "5"};
inline constexpr const char* EventCondition[] = {"無条件", "インゲーム条件判定"};
inline constexpr const char* EventSpotLightName[] = {"SpotLight1", "SpotLight2", "SpotLight3"};
inline constexpr const char* EventSpotLightModeName[] = {"回転", "キャラクター追従"};
inline constexpr const char* EventSpotLightAnimationName[] = {"None", "Dummy"};
inline constexpr const char* EventSpotLightFormationNumber[] = {"0", "1", "2", "3", "4"};
inline constexpr const char* EventBackScreens[] = {"Left", "Center", "Right"};
inline constexpr const char* EventBackScreenMode[] = {"BufferCopy", "TextureAnimation", "CameraRenderer"};
inline constexpr const char* MotionMode[] = {"Finish", "Start"};
inline constexpr const char* MissIndex[] = {"miss_01walk", "miss_02move", "miss_03turn",
                                            "miss_04jump", "miss_05step", "miss_06appeal"};
inline constexpr const char* BlinkPatternId[] = {"半開き１", "半開き２", "半開き３"};
inline constexpr const char* BlinkEyeId[] = {"両方", "左", "右"};
// clang-format off
inline constexpr const char* EyeAnimationId[] = {
  "ANIMATION_NONE", "CENTER", "UP_RIGHT", "MIDDLE_RIGHT", "BOTTOM_RIGHT", "UP_LEFT", "MIDDLE_LEFT", "BOTTOM_LEFT",
  "CENTER_TO_UP_RIGHT", "CENTER_TO_MIDDLE_RIGHT", "CENTER_TO_BOTTOM_RIGHT", "CENTER_TO_UP_LEFT",
  "CENTER_TO_MIDDLE_LEFT", "CENTER_TO_BOTTOM_LEFT", "UP_RIGHT_TO_CENTER", "MIDDLE_RIGHT_TO_CENTER",
  "BOTTOM_RIGHT_TO_CENTER", "UP_LEFT_TO_CENTER", "MIDDLE_LEFT_TO_CENTER", "BOTTOM_LEFT_TO_CENTER",
  "UP_RIGHT_TO_UP_LEFT", "UP_RIGHT_TO_MIDDLE_LEFT", "UP_RIGHT_TO_BOTTOM_LEFT", "MIDDLE_RIGHT_TO_UP_LEFT",
  "MIDDLE_RIGHT_TO_MIDDLE_LEFT", "MIDDLE_RIGHT_TO_BOTTOM_LEFT", "BOTTOM_RIGHT_TO_UP_LEFT",
  "BOTTOM_RIGHT_TO_MIDDLE_LEFT", "BOTTOM_RIGHT_TO_BOTTOM_LEFT", "UP_LEFT_TO_UP_RIGHT", "UP_LEFT_TO_MIDDLE_RIGHT",
  "UP_LEFT_TO_BOTTOM_RIGHT", "MIDDLE_LEFT_TO_UP_RIGHT", "MIDDLE_LEFT_TO_MIDDLE_RIGHT",
  "MIDDLE_LEFT_TO_BOTTOM_RIGHT", "BOTTOM_LEFT_TO_UP_RIGHT", "BOTTOM_LEFT_TO_MIDDLE_RIGHT",
  "BOTTOM_LEFT_TO_BOTTOM_RIGHT"
};
// clang-format on
inline constexpr const char* FacialPreset[] = {
    "Default",    "Facial_001", "Facial_002", "Facial_003", "Facial_004", "Facial_005", "Facial_006", "Facial_007",
    "Facial_008", "Facial_009", "Facial_010", "Facial_011", "Facial_012", "Facial_013", "Facial_014", "Facial_015",
    "Facial_016", "Facial_017", "Facial_018", "Facial_019", "Facial_020", "Facial_021", "Facial_022", "Facial_023",
    "Facial_024", "Facial_025", "Facial_026", "Facial_027", "Facial_028", "Facial_029"};

inline constexpr int BlinkPatternIndex[] = {3, 8, 2};  // the texture of half-closed eyes, by blinkPatternId
}  // namespace Pavorine::PavorineConst
