// The words and numbers of playing notes.
#pragma once

#include "game/data/session/in_game_data.h"
#include "game/framework/words.h"

namespace Live::InGame {
namespace NoteConst {
inline constexpr int frameRate = 60;               // judging counts frames of this length
inline constexpr double ScoreLoadOffsetSec = 1.5;  // notes come into play so long before their time
inline constexpr float JudgeCircleSize = 100;      // a finger hits within 1.25 of this
inline constexpr float HitScaleAdjust = 1.25f;
inline constexpr double LongNotePerfectMergin = 0.1;   // seconds at the end of a hold that need not be held
inline constexpr double continueInvincibleTime = 1.5;  // seconds without damage after a continue
inline constexpr TimingResultType ComboTimingResult = TimingResultType::Great;  // the lowest that keeps a combo
}  // namespace NoteConst
}  // namespace Live::InGame
