// The names of downloaded assets.
#pragma once

#include <string>

namespace Live {
namespace AssetLoadUtility {
struct LoadAssetInfo {
  LoadAssetInfo() = default;
  LoadAssetInfo(const std::string& rootPathName, std::string fileName);
  std::string assetKey, assetName;  // the file name in the key is in lower case
};
std::string InPlayersLanguage(std::string name);  // replaces "_jp" by "_tw" for players who use Chinese
}  // namespace AssetLoadUtility

// The paths of the characters' motion files; empty for types without files.
namespace ResourcePath {
enum class MotionType { Dance, DanceCommon, Result, GameOver, Fever, Home, Appeal, Miss };
inline constexpr const char* MotionAnimatorController = "LIVE/Motions/Controller/";  // for heads, built in
inline constexpr const char* MotionAnimatorClip = "motions/dance/";

std::string GetMotionFilePath(MotionType type);
std::string GetDanceMotionFile(MotionType type, int motionIndex, int formationIndex);
std::string GetFacialMotion(MotionType type, int characterIndex);
}  // namespace ResourcePath
}  // namespace Live
