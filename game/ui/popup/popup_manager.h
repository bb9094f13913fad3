// Creates popups. A new popup lies in front of all others:
//
//   VX_UI_PopupManager::CreateOncePopup<PresentPopup>(popups_->PopupObject(), this, [this](Ref<PresentPopup> popup) {
//     popup->Show(present_);
//     popup->Open();
//   });
//
// Touches are blocked from the request until the popup is open, and again while it closes. A popup belongs to the scene
// that is active when it is created, and is destroyed with it. It is visible even while that scene is not yet.
#pragma once

#include "game/framework/singleton.h"
#include "game/ui/popup/popup_base.h"
#include "game/ui/popup/popup_object.h"

namespace VX {
class VX_UI_PopupManager final : public SingletonBehaviour<VX_UI_PopupManager> {
 public:
  // CreateOncePopup makes a popup that is destroyed when it has closed, InstantiatePopup one that can be opened again.
  // `created` is called once if `owner` still exists, with an empty Ref when the popup could not be loaded.
  template <class T>
  static void CreateOncePopup(const VX_PopupObject& handle, Ref<Thing> owner, std::function<void(Ref<T>)> created) {
    Instance()->Load(handle, owner, As<T>(Mode::Temporary), [=](auto popup) { created(popup.template As<T>()); });
  }
  template <class T>
  static void InstantiatePopup(const VX_PopupObject& handle, Ref<Thing> owner, std::function<void(Ref<T>)> created) {
    Instance()->Load(handle, owner, As<T>(Mode::Persistently), [=](auto popup) { created(popup.template As<T>()); });
  }
  // The same for templates that are built into the program, without waiting.
  template <class T> static Ref<T> CreateOncePopup(const std::string& path) {
    return Instance()->Make(BuiltIn<GameObject>(path), path, As<T>(Mode::Temporary)).template As<T>();
  }
  template <class T> static Ref<T> InstantiatePopup(const std::string& path) {
    return Instance()->Make(BuiltIn<GameObject>(path), path, As<T>(Mode::Persistently)).template As<T>();
  }

  // Tells the name of a popup that could not be loaded or has failed. The screen is not blocked by then, and the caller
  // knows; a listener informs the player.
  static Event<std::string> Failed;

  // Closed popups count only with `isDeactivePopup`.
  static Ref<VX_UI_PopupBase> FindForegroundPopup(bool isDeactivePopup = false);
  static bool IsAnyShown();  // popups that were made without the manager count too
  static bool IsBusy();      // a popup loads, or the popup in front opens or closes
  static bool OnBackKey();   // passes the key to the popup in front; false when there is none

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  using Mode = VX_UI_PopupBase::PopupInstanceExistenceMode;
  struct Kind {
    Ref<VX_UI_PopupBase> (*find)(const GameObject& original);
    Mode mode;
  };
  template <class T> static Kind As(Mode mode) {
    return {[](const GameObject& original) -> Ref<VX_UI_PopupBase> { return original.Get<T>(); }, mode};
  }
  void Load(const VX_PopupObject& handle, Ref<Thing> owner, Kind kind,
            std::function<void(Ref<VX_UI_PopupBase>)> created);
  Ref<VX_UI_PopupBase> Make(Ref<GameObject> original, const std::string& name, Kind kind);
  Ref<Camera> CurrentCamera();

  struct Container {  // holds all popups of one scene
    Ref<Camera> camera;
    Ref<Scene> scene;
  };
  std::vector<Container> containers_;
};
}  // namespace VX
