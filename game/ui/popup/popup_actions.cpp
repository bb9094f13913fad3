// Popups, and blocking of touches.
#include "engine/machine.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/popup/popup_manager.h"

namespace VX {
static Ref<VX_UI_PopupBase> PopupOn(const Ref<GameObject>& object) {
  const Ref<VX_UI_PopupBase> popup = object ? object->Get<VX_UI_PopupBase>() : nullptr;
  Assert(popup, object ? "VX_UI_PopupBase is not found!" : "vxPopupObject is null or empty!");
  return popup;
}
ACTION(VXE_Popup_Open, Ref<GameObject> vxPopupObject) {
  if (const auto popup = PopupOn(vxPopupObject)) popup->Open();
}
ACTION(VXE_Popup_Close, Ref<GameObject> vxPopupObject) {
  if (const auto popup = PopupOn(vxPopupObject)) popup->Close();
}
STAYING_ACTION(VXE_Popup_CloseEvent, Ref<GameObject> vxPopupObject, EventName _closeEvent) {
  const auto popup = PopupOn(vxPopupObject);
  if (!popup) return Finish();
  popup->ClosedEvent.Add(this, [=, this] { Send(_closeEvent); });
}

// ---- creating popups

namespace {
// Finishes when the popup exists, or when it is initialized if there is an event for that, or when loading has failed.
// The second event also comes when the first one has led to another state.
class CreatePopup : public Action {
  FIELDS_OF(CreatePopup, Action, createPopupObject, createCompleteEvent, initializedPopupEvent, isOpenManually)
  Out<Ref<GameObject>> createPopupObject;
  EventName createCompleteEvent, initializedPopupEvent;
  In<bool> isOpenManually;

 protected:
  using Popup = Ref<VX_UI_PopupBase>;
  void Take(const Popup& popup, bool opens) {
    if (!popup) return Finish();
    createPopupObject = popup->Object();
    if (initializedPopupEvent)
      popup->InitializedEvent.Add(&GetMachine(), [this, me = Ref<Thing>(this)] {
        Send(initializedPopupEvent);
        if (me) Finish();
      });
    if (opens && !*isOpenManually) popup->Open();
    if (createCompleteEvent) Send(createCompleteEvent);
    if (!initializedPopupEvent) Finish();
  }
  // isOnce: the popup opens at once, and is destroyed when it has closed.
  After Create(const VX_PopupObject& handle, bool isOnce) {
    const auto take = [this, isOnce](const Popup& popup) { Take(popup, isOnce); };
    if (isOnce) VX_UI_PopupManager::CreateOncePopup<VX_UI_PopupBase>(handle, this, take);
    else VX_UI_PopupManager::InstantiatePopup<VX_UI_PopupBase>(handle, this, take);
    return Stays;
  }
};

template <bool isOnce> class CreateBuiltInPopup : public CreatePopup {
  FIELDS_OF(CreateBuiltInPopup, CreatePopup, popupPathName)
  In<std::string> popupPathName;

  After OnEnter() override {
    Take(isOnce ? VX_UI_PopupManager::CreateOncePopup<VX_UI_PopupBase>(*popupPathName)
                : VX_UI_PopupManager::InstantiatePopup<VX_UI_PopupBase>(*popupPathName),
         isOnce);
    return Stays;
  }
};
template <bool isOnce> class CreateNamedPopup : public CreatePopup {
  FIELDS_OF(CreateNamedPopup, CreatePopup, popupResourceLoader)
  OwnerObject popupResourceLoader;

  After OnEnter() override { return Create(popupResourceLoader.Get<VX_PopupResourceLoader>()->PopupObject(), isOnce); }
};
template <bool isOnce> class CreateLoadedPopup : public CreatePopup {
  FIELDS_OF(CreateLoadedPopup, CreatePopup, AssetKey, AssetName)
  In<std::string> AssetKey, AssetName;

  After OnEnter() override { return Create(VX_PopupObject(*AssetKey, *AssetName), isOnce); }
};
using VXE_Popup_CreateWithOpen = CreateBuiltInPopup<true>;
using VXE_Popup_CreateWithOpen_LoadAsset = CreateNamedPopup<true>;
using VXE_Popup_CreateWithOpen_ManualLoadAsset = CreateLoadedPopup<true>;
using VXE_Popup_Instantiate = CreateBuiltInPopup<false>;
using VXE_Popup_Instantiate_LoadAsset = CreateNamedPopup<false>;
using VXE_Popup_Instantiate_ManualLoadAsset = CreateLoadedPopup<false>;
REGISTER(VXE_Popup_CreateWithOpen)
REGISTER(VXE_Popup_CreateWithOpen_LoadAsset)
REGISTER(VXE_Popup_CreateWithOpen_ManualLoadAsset)
REGISTER(VXE_Popup_Instantiate)
REGISTER(VXE_Popup_Instantiate_LoadAsset)
REGISTER(VXE_Popup_Instantiate_ManualLoadAsset)
}  // namespace

// ---- touches

ACTION(VXE_ModalManager_SetActive, ModalType modalType, bool setActiveBool) {
  VX_UI_ModalManager::Instance()->SetActiveModal(modalType, setActiveBool);
}
ACTION(LIVE_ModalManager_SetActive, Live::LIVEModalType liveModalType, bool setActiveBool) {
  VX_UI_ModalManager::Instance()->SetActiveModal(liveModalType, setActiveBool);
}
ACTION(VXE_ModalManager_GetActive, bool& getActiveBool) {
  getActiveBool = VX_UI_ModalManager::Instance()->IsActiveModal();
}
ACTION(VXE_ModalLayer_SetActive, OwnerObject vxModalLayerObject, bool setActiveBool) {
  vxModalLayerObject.Get<VX_UI_ModalLayer>()->SetActiveModal(setActiveBool);
}
ACTION(VXE_ModalLayer_GetActive, OwnerObject vxModalLayerObject, bool& getActiveBool) {
  getActiveBool = vxModalLayerObject.Get<VX_UI_ModalLayer>()->IsActiveModal();
}
}  // namespace VX
