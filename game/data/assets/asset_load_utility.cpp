#include "game/data/assets/asset_load_utility.h"

#include "engine/format.h"
#include "game/data/settings/region_const.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
using engine::Format;
using namespace HXBase::Utility;

AssetLoadUtility::LoadAssetInfo::LoadAssetInfo(const std::string& rootPathName, std::string fileName)
    : assetKey(rootPathName + (rootPathName.empty() || rootPathName.ends_with('/') ? "" : "/") +
               StringUtility::ToLower(fileName)),
      assetName(std::move(fileName)) {}

std::string AssetLoadUtility::InPlayersLanguage(std::string name) {
  if (RegionConst::Language() != GameConst::Language::Taiwan) return name;
  return StringUtility::Replace(std::move(name), "_jp", "_tw");
}

std::string ResourcePath::GetMotionFilePath(MotionType type) {
  switch (type) {
    case MotionType::Dance: return "resource3d/motions/dance/";
    case MotionType::Result: return "resource3d/motions/result/";
    case MotionType::Home: return "resource3d/motions/home/";
    case MotionType::Appeal: return "resource3d/motions/appeal/";
    case MotionType::Miss: return "resource3d/motions/miss/";
    default: return "";
  }
}
std::string ResourcePath::GetDanceMotionFile(MotionType type, int motionIndex, int formationIndex) {
  switch (type) {
    case MotionType::Dance: return Format("dance{0:000}_{1}", motionIndex, formationIndex);
    case MotionType::DanceCommon: return "dance";
    case MotionType::Result: return "ResultController";
    case MotionType::GameOver: return "FailureController";
    case MotionType::Home: return "home";
    default: return "";
  }
}
std::string ResourcePath::GetFacialMotion(MotionType type, int characterIndex) {
  switch (type) {
    case MotionType::Dance:
    case MotionType::DanceCommon:
    case MotionType::Result:
    case MotionType::Home: return Format("chr{0:000}", characterIndex);
    case MotionType::GameOver: return "FailureController";
    default: return "";
  }
}
}  // namespace Live
