#include "game/screens/member/model/profile_scene_utility.h"

#include <algorithm>

#include "game/data/master/queries/characters.h"
#include "game/data/player/player_data_utility.h"
#include "game/screens/member/model/tween_ui.h"

namespace Live {
REGISTER(ProfileZoomPermissionDataHolder)

void ProfileSceneUtility::SetPlayerPossessionCharacter() {
  for (const Api::PlayerCard& card : Player().CardList) {
    const MasterCharacter* const her =
        MasterCharacterUtility::FetchMasterCharacter(PlayerDataUtility::FindPlayerCharacterId(card.CardNo));
    if (her && !std::ranges::count(playerPossessionCharacter, her)) playerPossessionCharacter.push_back(her);
  }
}

// For two buttons: one clears the page away, so that only she is seen, and the other one brings it back.
class ProfileSceneModeChange : public Component {
  FIELDS_OF(ProfileSceneModeChange, Component, page_, Zoommode_)

 public:
  void OnLupeButton() { Change(true); }
  void OnZoomBackBackButton() { Change(false); }

 private:
  void Change(bool isZoom) {
    page_.Move(!isZoom, 0.2f);
    Zoommode_->SetActive(isZoom);
  }
  ViewBase page_;
  Ref<GameObject> Zoommode_;
};
REGISTER(ProfileSceneModeChange, &ProfileSceneModeChange::OnLupeButton, &ProfileSceneModeChange::OnZoomBackBackButton)
}  // namespace Live
