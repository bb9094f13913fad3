// What the lists of idols and the profile tell each other.
#pragma once

#include "engine/object.h"
#include "game/data/master/tables/characters.h"
#include "game/data/session/session.h"
#include "game/screens/idols.h"

namespace Live {
using namespace engine;

// Session<ProfileSceneUtility>() is the one that all share. The chosen idol is that of all other pages.
struct ProfileSceneUtility {
  static int& selectCharacterId() { return Session<ShownIdol>().id; }
  bool isCellTap = false;    // a finger is on a row of a list
  int catchCharacterId = 0;  // the idol in that row
  bool isUpdateProfile = false, isUpdateCell = false;
  std::vector<const MasterCharacter*> playerPossessionCharacter;  // of whom the player has a card
  void SetPlayerPossessionCharacter();
};

// What the player has answered when the profile asked for a permission.
enum class ZoomPermissionPopupState { Warning, Accepted, Confirm, Canceled };
NAMES(ZoomPermissionPopupState, Warning, Accepted, Confirm, Canceled)
class ProfileZoomPermissionDataHolder : public Component {
  FIELDS_OF(ProfileZoomPermissionDataHolder, Component, State)

 public:
  ZoomPermissionPopupState State = ZoomPermissionPopupState::Warning;
};
}  // namespace Live
