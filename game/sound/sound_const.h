// The sounds that are addressed by a number in code.
#pragma once

#include <array>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
enum class SoundType { NONE, Bgm, Se, Voice };
NAMES(SoundType, NONE, Bgm, Se, Voice)

// Sounds of buttons and windows.
enum class SEConst { NONE, Decision, Cancel, Drawer, Pop, Slide, Scroll, Cursor, Toggle, ErrorPop, MissionClear };
NAMES(SEConst, NONE, Decision, Cancel, Drawer, Pop, Slide, Scroll, Cursor, Toggle, ErrorPop, MissionClear)

namespace FixedSoundConst {
// Sounds of a live.
enum class FixedSoundType {
  SE_NOTES_BAD_A,
  SE_NOTES_GOOD_A,
  SE_NOTES_GREAT_A,
  SE_NOTES_PERFECT_A,
  SE_BEEP,
  SE_NOTES_SLIDE_LOOP,
  SE_NOTES_LONG_LOOP,
  SE_NOTES_LONG_END,
  SE_TRACE_00,
  SE_TRACE_01,
  SE_TRACE_02,
  SE_TRACE_03,
  SE_TRACE_04,
  SE_TRACE_05,
  SE_TRACE_06,
  SE_TRACE_07,
  SE_GAMECLEAR,
  SE_FULLCOMBO,
  SE_TRACE_OTHER_01_00,
  SE_TRACE_OTHER_01_01,
  SE_TRACE_OTHER_01_02,
  SE_TRACE_OTHER_01_03,
  SE_COMBO,
  SE_SKILL,
  SE_FEVER_START,
  SE_FEVER_END,
  SE_LIFE_LOW,
  SE_GAMEOVER,
  SE_CHEER,
  Count,
};
// The cues of FixedSoundType, in the same order.
inline constexpr std::array<const char*, size_t(FixedSoundType::Count)> SeNames{
    "se_009_066",  "se_009_067", "se_009_068",  "se_009_069",  "se_beep2",    "se_009_031",  "se_009_037", "se_009_072",
    "se_009_073",  "se_009_074", "se_009_075",  "se_009_076",  "se_009_077",  "se_009_078",  "se_009_079", "se_009_080",
    "se_009_046",  "se_009_048", "se_009_073d", "se_009_074d", "se_009_075d", "se_009_076d", "combo",      "skill",
    "fever_start", "fever_end",  "life_low",    "fail",        "crowd_cheer"};

// Cues of the audience's calls.
inline constexpr const char *CALL_42 = "call_42", *CALL_43 = "call_43", *CALL_SECRET_01 = "call_secret_01",
                            *CALL_SECRET_22 = "call_secret_22", *CALL_SECRET_FULL = "call_secret_full";
}  // namespace FixedSoundConst
}  // namespace Live
