// What new takes begin with, and the sizes and folders that the timeline shares with the tools of its authors.
#pragma once

namespace Pavorine::PavorineConst {
inline constexpr int DefaultFrameRate = 60;
inline constexpr int DefaultBeatPerSeconds = 160;  // beats a minute
inline constexpr int DefaultBeat1 = 4, DefaultBeat2 = 4, DefaultMeasure = 100;
inline constexpr float DefaultStartFrame = 1, DefaultEndFrame = 100;
inline constexpr int DefaultLoopNumbers = 1;

inline constexpr float measureSeconds = DefaultBeat1 * (60.0f / DefaultBeatPerSeconds);
inline constexpr int DefaultNumberOfFrames = int(DefaultMeasure * measureSeconds * 60);
inline constexpr int DefaultOnionSkinFrame = int(DefaultFrameRate * measureSeconds);

inline constexpr int DefaultScreenWidth = 1344, DefaultScreenHeight = 750;  // of the canvas on which charts are drawn

inline constexpr const char* DefaultMusicFileExtension = ".cue";
inline constexpr const char* DefaultMusicFilePath = "sound/";  // these three are below the built-in files
inline constexpr const char* DefaultTemporarySavePath = "Complex/tmp/";
inline constexpr const char* DefaultTemporaryFileName = "complex.json";

// The names of tracks that hold data of a live, with a number behind them.
inline constexpr const char *PVScore = "譜面", *PVLiveEvent = "イベント", *PVFacial = "表情",
                            *PVLipSync = "リップシンク", *PVDance = "ダンス連動";

inline constexpr int BlinkPatternIndex[] = {3, 8, 2};  // the texture of half-closed eyes, by blinkPatternId
}  // namespace Pavorine::PavorineConst
