// Makes the popups, above all that are there:
//
//   VX_UI_PopupManager::CreateOncePopup<PresentPopup>(popups_->PopupObject(), this, [this](Ref<PresentPopup> popup) {
//     popup->Show(present_);
//     popup->Open();
//   });
//
// From the request on until the popup is open nothing can be touched, and again while it closes. It stands in the scene
// that is active when it comes, and ends with that; while that scene still gets ready, unseen, it stands beside all
// scenes.
#pragma once

#include "game/framework/singleton.h"
#include "game/ui/popup/popup_base.h"
#include "game/ui/popup/popup_object.h"

namespace VX {
class VX_UI_PopupManager final : public SingletonBehaviour<VX_UI_PopupManager> {
 public:
  // One that ends when it has closed, and one that stays and can be opened again. `created` is called once, if `asking`
  // still lives; with none when there is no such popup.
  template <class T>
  static void CreateOncePopup(const VX_PopupObject& handle, Ref<Thing> asking, std::function<void(Ref<T>)> created) {
    Instance()->Load(handle, asking, As<T>(Mode::Temporary), [=](auto popup) { created(popup.template As<T>()); });
  }
  template <class T>
  static void InstantiatePopup(const VX_PopupObject& handle, Ref<Thing> asking, std::function<void(Ref<T>)> created) {
    Instance()->Load(handle, asking, As<T>(Mode::Persistently), [=](auto popup) { created(popup.template As<T>()); });
  }
  // The same with what comes with the program, at once.
  template <class T> static Ref<T> CreateOncePopup(const std::string& path) {
    return Instance()->Make(BuiltIn<GameObject>(path), path, As<T>(Mode::Temporary)).template As<T>();
  }
  template <class T> static Ref<T> InstantiatePopup(const std::string& path) {
    return Instance()->Make(BuiltIn<GameObject>(path), path, As<T>(Mode::Persistently)).template As<T>();
  }

  // A popup could not be had, or has broken off, and its name. Whoever asked for it knows, and the screen is free: who
  // listens tells the player.
  static Event<std::string> Failed;

  static Ref<VX_UI_PopupBase> FindForegroundPopup(bool isDeactivePopup = false);  // true: closed ones count too
  static bool IsBusy();     // a popup is on its way, or the one in front opens or closes
  static bool OnBackKey();  // for the popup in front; false: there is none, and the key is for the screen

 protected:
  void OnInitialize() override;
  void OnFinalize() override;

 private:
  using Mode = VX_UI_PopupBase::PopupInstanceExistanceMode;
  struct Kind {
    Ref<VX_UI_PopupBase> (*find)(const GameObject& original);
    Mode mode;
  };
  template <class T> static Kind As(Mode mode) {
    return {[](const GameObject& original) -> Ref<VX_UI_PopupBase> { return original.Get<T>(); }, mode};
  }
  void Load(const VX_PopupObject& handle, Ref<Thing> asking, Kind kind,
            std::function<void(Ref<VX_UI_PopupBase>)> created);
  Ref<VX_UI_PopupBase> Make(Ref<GameObject> original, const std::string& name, Kind kind);
  Ref<Camera> CurrentCamera();

  std::vector<Ref<Camera>> cameras_;  // one for each scene that has shown a popup; its popups hang below it
};
}  // namespace VX
