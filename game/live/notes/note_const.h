// Constants of notes and judging.
#pragma once

#include "game/data/session/in_game_data.h"
#include "game/framework/words.h"

namespace Live::InGame {
namespace NoteConst {
inline constexpr int frameRate = 60;               // judging counts frames of this length
inline constexpr double ScoreLoadOffsetSec = 1.5;  // seconds before its time at which a note comes into play
inline constexpr float JudgeCircleSize = 100;      // radius of a note for touches, before HitScaleAdjust
inline constexpr float HitScaleAdjust = 1.25f;
inline constexpr double LongNotePerfectMargin = 0.1;   // seconds at the end of a hold that need not be held
inline constexpr double continueInvincibleTime = 1.5;  // seconds without damage after a continue
inline constexpr TimingResultType ComboTimingResult = TimingResultType::Great;  // the lowest that keeps a combo
}  // namespace NoteConst
}  // namespace Live::InGame
