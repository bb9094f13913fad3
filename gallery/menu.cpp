// The first scene of the gallery: a list of all others. The back key and a small button lead back to it.
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/program.h"
#include "game/sound/sound_system.h"
#include "game/ui/popup/popup_manager.h"

using namespace engine;

namespace {
class GalleryMenu : public Component {
  FIELDS_OF(GalleryMenu, Component, view, scenes, back)

 public:
  Ref<GameObject> view;    // hidden while another scene is open
  Ref<GameObject> scenes;  // a button for each scene, with its name
  Ref<GameObject> back;    // visible in the other scenes

  void Start() override {
    Object()->KeepBeyondScenes();
    PlayMusic();
    back->GetBelow<Button>(Search::All)->Clicked.Add(this, &GalleryMenu::GoBack);
    for (const Ref<GameObject>& entry : scenes->Children())
      entry->Get<Button>()->Clicked.Add(this, [this, name = entry->name] { StartTask(Open(name)); });
  }
  void Update() override {
    using VX::VX_UI_PopupManager;
    back->SetActive(scene_ && !VX_UI_PopupManager::FindForegroundPopup());
    if (!IsBackPressed() || VX_UI_PopupManager::OnBackKey()) return;
    if (scene_) GoBack();
    else Program::End();
  }

 private:
  Task Open(std::string name) {
    if (scene_) co_return;
    scene_ = Scene::Load(name);
    co_await Until([this] { return !scene_ || scene_->IsLoaded(); });
    if (!scene_) co_return;
    scene_->MakeActive();  // its popups are closed with it
    view->SetActive(false);
  }
  static void PlayMusic() { Live::SoundSystem::Manager()->PlayAdventureBgm(2); }
  void GoBack() {
    if (scene_) scene_->Unload();
    view->SetActive(true);
    PlayMusic();
  }
  Ref<Scene> scene_;
};
REGISTER(GalleryMenu)
}  // namespace
