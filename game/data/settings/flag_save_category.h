// The categories of LocalDataManager::FlagSaveManager that several folders share.
#pragma once

namespace Live {
namespace FlagSaveCategoryConst {
inline constexpr const char* ReleasedCostume = "released_costume";
inline constexpr const char* ReleasedMember = "released_member";
inline constexpr const char* ReleasedMainStory = "released_mainstory";
inline constexpr const char* ReleasedCharacterStory = "released_characterstory";
inline constexpr const char* ReleasedEventStory = "released_eventstory";
inline constexpr const char* BrowsedGachaInfoView = "browsed_gachainfoview";
}  // namespace FlagSaveCategoryConst
}  // namespace Live
