// The expressions of a character, and the names of mouth shapes.
#pragma once

#include <array>
#include <string_view>

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live {
using namespace engine;

struct FacialPreset {
  int LeftEyelid = 0, RightEyelid = 0, LeftEyebrow = 0, RightEyebrow = 0, LeftPupil = 0, RightPupil = 0;
  float LeftEyebrowPositionX = 0, RightEyebrowPositionX = 0, LeftEyebrowPositionY = 0, RightEyebrowPositionY = 0;
  float LeftEyePositionX = 0, RightEyePositionX = 0, LeftEyePositionY = 0, RightEyePositionY = 0;
  float LeftEyeScale = 1, RightEyeScale = 1, LeftEyeRotation = 0, RightEyeRotation = 0;
  float CheekRate = 0;
  bool HighlightAnimationFlag = false;  // her eyes are full of tears
  int lipIndex = 0;                     // of kLipNames
  FIELDS(FacialPreset, LeftEyelid, RightEyelid, LeftEyebrow, RightEyebrow, LeftPupil, RightPupil, LeftEyebrowPositionX,
         RightEyebrowPositionX, LeftEyebrowPositionY, RightEyebrowPositionY, LeftEyePositionX, RightEyePositionX,
         LeftEyePositionY, RightEyePositionY, LeftEyeScale, RightEyeScale, LeftEyeRotation, RightEyeRotation, CheekRate,
         HighlightAnimationFlag, lipIndex)
};

struct FacialPresetFile {
  static constexpr size_t count = 30;
  std::vector<Live::FacialPreset> FacialPreset;
  FIELDS(FacialPresetFile, FacialPreset)

  static FacialPresetFile Load(int characterId);  // has all presets; missing ones are a calm face
};

// The motions of the mouth: five vowels by mood and size, then other shapes.
inline constexpr std::array<std::string_view, 40> kLipNames = {
    "000_Large_Smile_a",  "100_Large_Smile_i",  "200_Large_Smile_u",  "300_Large_Smile_e",  "400_Large_Smile_o",
    "001_Large_Normal_a", "101_Large_Normal_i", "201_Large_Normal_u", "301_Large_Normal_e", "401_Large_Normal_o",
    "002_Large_Sad_a",    "102_Large_Sad_i",    "202_Large_Sad_u",    "302_Large_Sad_e",    "402_Large_Sad_o",
    "011_Small_Normal_a", "111_Small_Normal_i", "211_Small_Normal_u", "311_Small_Normal_e", "411_Small_Normal_o",
    "010_Small_Smile_a",  "110_Small_Smile_i",  "210_Small_Smile_u",  "310_Small_Smile_e",  "410_Small_Smile_o",
    "012_Small_Sad_a",    "112_Small_Sad_i",    "212_Small_Sad_u",    "312_Small_Sad_e",    "412_Small_Sad_o",
    "900_Small_Smile",    "901_Middle_Smile",   "902_Henoji",         "903_Henoji_Strong",  "904_Cat_Mouse",
    "905_Kissing_Mouse",  "906_Natural_Mouse6", "907_Surprised",      "908_Open_Mouse",     "909_Laugh_Mouse"};
}  // namespace Live
