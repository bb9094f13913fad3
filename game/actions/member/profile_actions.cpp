// Actions of state machines for the model of an idol, and for her profile.
#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/member.h"
#include "game/data/master/queries/characters.h"
#include "game/data/player/player_data_utility.h"
#include "game/framework/device/permission_manager.h"
#include "game/screens/member/model/member_profile_scene.h"
#include "game/screens/member/model/profile_scene_utility.h"
#include "game/ui/then.h"

namespace Live {
static ProfileSceneUtility& Shared() { return Session<ProfileSceneUtility>(); }

// ---- the model

// Without a variable for the costume she wears her own.
STAYING_ACTION(ModelViewerAction_Load, OwnerObject obj, ModelViewer::PivotType pivotType, int characterId,
               In<int> costumeId, EventName finishEvent) {
  const auto* const her = PlayerDataUtility::GetCharacterData(characterId);
  const auto viewer = obj.Get<ModelViewer>();
  viewer->SetPivotType(pivotType);
  viewer->Load(characterId, costumeId.IsBound() || !her ? *costumeId : her->WearCostumeId,
               While(this, [=, this] { Send(finishEvent); }));
}
STAYING_ACTION(ModelViewerAction_WaitLoaded, OwnerObject obj, EventName finishEvent) {
  StartTask([](Ref<ModelViewer> viewer, std::function<void()> end) -> Task {
    co_await Until([=] { return viewer->IsLoadCompleted(); });
    end();
  }(obj.Get<ModelViewer>(), [=, this] { Send(finishEvent); }));
}
ACTION(ModelViewerAction_ChangeFixedLook, OwnerObject obj, bool enableFixedLook) {
  obj.Get<ModelViewer>()->ChangeFixedLook(enableFixedLook);
}
ACTION(ModelViewerAction_GetEnableFixedLook, OwnerObject obj, bool& enableFixedLook) {
  enableFixedLook = obj.Get<ModelViewer>()->EnableFixedLook();
}
STAYING_ACTION(ModelViewerAction_FixedLookOnChangedEvent, OwnerObject obj, EventName onChangedEvent,
               Out<bool> enableFixedLook) {
  const auto viewer = obj.Get<ModelViewer>();
  if (!Assert(viewer, "Not exists cechedModelViewer!")) return Finish();
  viewer->onChangedFixedLook.Add(this, [=, this](bool isFixed) {
    enableFixedLook = isFixed;
    Send(onChangedEvent);
  });
}

// ---- the profile

using View = MemberProfileScene::View;

ACTION(MemberProfileAction_MemberProfileSceneInitAction, OwnerObject obj) { obj.Get<MemberProfileScene>()->Init(); }
ACTION(MemberProfileAction_ChangeFirstViewAction, View view) { Session<FirstProfileView>().firstView = view; }
ACTION(MemberProfileAction_ChangeViewAction, OwnerObject obj, View view) {
  obj.Get<MemberProfileScene>()->ChangeView(view);
}
ACTION(MemberProfileAction_ChangeOrientationAction, OwnerObject obj, PreviewView::Orientation orieantation) {
  obj.Get<PreviewView>()->ChangeOrientation(orieantation);
}
ACTION(MemberProfileAction_ScreenShotAction, OwnerObject obj) { obj.Get<PreviewView>()->TakeScreenShot(); }
ACTION(MemberProfileAction_CheckPermissionAction, const std::string& PermissionName, bool& HasPermit) {
  HasPermit = PermissionManager::Instance()->HasPermission(PermissionName);
}
ACTION(MemberProfileAction_SetIsPreviewFromOtherScene, bool isPreviewFromOtherScene) {
  Session<FirstProfileView>().IsPreviewFromOtherScene = isPreviewFromOtherScene;
}
ACTION(MemberProfileAction_GetIsPreviewFromOtherScene, bool& isPreviewFromOtherScene) {
  isPreviewFromOtherScene = Session<FirstProfileView>().IsPreviewFromOtherScene;
}
ACTION(MemberProfileAction_GetZoomPermissionPopupState, OwnerObject DataHolder,
       ZoomPermissionPopupState& ZoomPermissionPopupState) {
  if (const auto holder = DataHolder.Get<ProfileZoomPermissionDataHolder>()) ZoomPermissionPopupState = holder->State;
}
ACTION(MemberProfileAction_SetZoomPermissionPopupState, OwnerObject DataHolder,
       ZoomPermissionPopupState ZoomPermissionPopupState) {
  if (const auto holder = DataHolder.Get<ProfileZoomPermissionDataHolder>()) holder->State = ZoomPermissionPopupState;
}

// ---- the idol

ACTION(LIVE_MemberProfileSceneSetCellParam, int characterId, bool isTap) {
  Shared().isCellTap = true;
  if (isTap) Shared().catchCharacterId = characterId;
}
ACTION(LIVE_MemberProfileSceneGetPlayerPossessionCharacterList, int& dataCount) {
  Shared().SetPlayerPossessionCharacter();
  dataCount = int(Shared().playerPossessionCharacter.size());
}
// These two wait until another idol was chosen in a list.
static Task Wanted(bool ProfileSceneUtility::*flag, std::function<void()> end) {
  co_await Until([=] { return std::exchange(Shared().*flag, false); });
  end();
}
STAYING_ACTION(LIVE_MemberProfileSceneUpdateProflie) {
  StartTask(Wanted(&ProfileSceneUtility::isUpdateProfile, [this] { Finish(); }));
}
STAYING_ACTION(LIVE_MemberProfileSceneUpdateCell) {
  StartTask(Wanted(&ProfileSceneUtility::isUpdateCell, [this] { Finish(); }));
}
ACTION(LIVE_MemberProfileSceneCallApiMemberFun) {
  const auto api = ApiCallManager::Instance();
  api->StartApiCall(api->MemberFun(ProfileSceneUtility::selectCharacterId()));
}
ACTION(LIVE_MemberProfileSceneSetMasterData, int& characterId, std::string& characterName, std::string& birthday,
       std::string& constellation, std::string& bloodGroup, std::string& height, std::string& threeSiza,
       std::string& voice) {
  characterId = ProfileSceneUtility::selectCharacterId();
  const MasterCharacter* const her = MasterCharacterUtility::FetchMasterCharacter(characterId);
  if (!her) return;
  characterName = her->Name() + "のプロフィール";
  birthday = her->Birthday();
  constellation = her->Constellation();
  bloodGroup = her->BloodType();
  height = her->Height();
  threeSiza = her->Bwh();
  voice = her->Cv();
}
}  // namespace Live
