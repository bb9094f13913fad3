// The names by which the editors of faces and mouths know their numbers, and the files in which they keep expressions.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live::DataSources {
inline constexpr std::array EyelidType{"0 : 通常",   "1 : 閉じ", "2 : 伏し目", "3 : 半開き",
                                       "4 : 見開き", "5 : 弱気", "6 : ニコ目", "7 : ニコ目中割り"};
inline constexpr std::array EyelidTypeNew{"0 : 通常",     "1 : 閉じ",  "2 : 半閉じ3", "3 : 半閉じ1", "4 : 見開き",
                                          "5 : （欠番）", "6 : 笑顔2", "7 : 笑顔1",   "8 : 半閉じ2", "9 : 固有"};
inline constexpr std::array EyebrowType{"0 : 通常",     "1 : 悲しい",   "2 : 困り",
                                        "3 : 怒り（弱", "4 : 怒り（強", "5 : 喜び"};
inline constexpr std::array EyebrowTypeNew{"0 : 通常",    "1 : 悲しみ2", "2 : 悲しみ1", "3 : キリッ2",
                                           "4 : キリッ1", "5 : 脱力",    "6 : 固有"};
inline constexpr std::array TargetPosition{" ", "[1]左端", "[2]左から2番目", "[3]中央", "[4]右から2番目", "[5]右端"};
const std::vector<std::string>& LipSyncType();  // 40 shapes of the mouth: the six of each vowel, then others
std::vector<std::string> TargetCharacter();     // the idols, like "1_茜"
std::vector<std::string> FacialModelName();     // the models of their heads, like "chr001_茜_head"
std::vector<std::string> MusicList();           // "none" and the names of all songs; their dances have the same names

// The position of a name in one of these lists; 0 for an unknown name.
int GetArrayPosition(std::string_view type, const auto& targetArray) {
  const auto found = std::ranges::find(targetArray, type);
  return found == targetArray.end() ? 0 : int(found - targetArray.begin());
}
int GetLipSyncType(std::string_view type);
int GetTargetCharacter(std::string_view type);
int GetFacialType(std::string_view type);  // of a file with an expression

// An expression as the editor saves it.
struct FacialPreset {
  std::string name;
  vec2 Eyes{0};
  int LeftEyelid = 0, RightEyelid = 0, LeftEyebrow = 0, RightEyebrow = 0, LeftPupil = 0, RightPupil = 0;
  vec2 LeftEyebrowPosition{0}, RightEyebrowPosition{0};
  float LeftEyeScale = 1, RightEyeScale = 1, LeftEyeRotation = 0, RightEyeRotation = 0;
  bool EyeAutoAnimationFlag = false, HighLightAnimationFlag = false;
  float Cheeks = 0;
  FIELDS(FacialPreset, name, Eyes, LeftEyelid, RightEyelid, LeftEyebrow, RightEyebrow, LeftPupil, RightPupil,
         LeftEyebrowPosition, RightEyebrowPosition, LeftEyeScale, RightEyeScale, LeftEyeRotation, RightEyeRotation,
         EyeAutoAnimationFlag, HighLightAnimationFlag, Cheeks)
};
std::vector<std::string> GetFacialTypeList();           // the files' names, without ".json"
FacialPreset GetFacialPreset(const std::string& name);  // a calm face if there is no such file
}  // namespace Live::DataSources
