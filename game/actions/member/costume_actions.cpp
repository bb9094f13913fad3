// Actions of state machines for the page on which an idol changes her costume.
#include "engine/machine.h"
#include "engine/world.h"
#include "game/screens/member/costumes/costume_change_scene.h"
#include "game/ui/then.h"

namespace Live {
using View = CostumeChangeScene::View;
static Ref<CostumeChangeScene> Page() { return World::Find<CostumeChangeScene>(); }

STAYING_ACTION(CostumeChangeAction_SceneInitAction, OwnerObject obj, EventName loadCompleteEvent) {
  StartTask(Then(obj.Get<CostumeChangeScene>()->OnActiveBegin(), [=, this] { Send(loadCompleteEvent); }));
}
ACTION(CostumeChangeAction_ChangeViewAction, OwnerObject obj, View view) {
  obj.Get<CostumeChangeScene>()->ChangeView(view);
}
ACTION(CostumeChangeAction_InitViewAction, OwnerObject obj, View view) {
  obj.Get<CostumeChangeScene>()->ChangeView(view);
}
ACTION(CostumeChangeAction_InitViewFindSceneAction, View view) {
  if (const auto page = Page()) page->ChangeView(view);
}
// The page fills both lists.
ACTION(CostumeChangeAction_UpdateCostumeListView) {
  if (const auto page = Page()) page->UpdateLists();
}
ACTION(CostumeChangeAction_UpdateMemberClosetView) {
  if (const auto page = Page()) page->UpdateLists();
}
ACTION(CostumeChangeAction_IsTrialDressing, bool& isTrial) { isTrial = Page() && Page()->IsTrialDressing(); }

// ---- giving her a costume

STAYING_ACTION(CostumeChangeAction_OpenPresentConfirmPopupAction, EventName successEvent, EventName failedEvent) {
  const auto page = Page();
  if (!page || !page->IsTrialDressing()) return Send(failedEvent);
  page->AskToGive(While(this, [=, this](bool isGiven) { Send(isGiven ? successEvent : failedEvent); }));
}
STAYING_ACTION(CostumeChangeAction_HttpMemberPresentAction, EventName finishEvent) {
  const auto page = Page();
  if (!page || !page->IsTrialDressing()) return Send(finishEvent);
  StartTask(Then(page->GiveTask(nullptr), [=, this] { Send(finishEvent); }));
}
ACTION(CostumeChangeAction_OpenPresentCompletePopupAction, EventName finishEvent) {
  const auto page = Page();
  if (page) page->TellGiven();
  else Send(finishEvent);
}
}  // namespace Live
