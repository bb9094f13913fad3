// The first scene: a list of all others in content/gallery. The back key leads here from each of them, and so does a
// small button.
#include <algorithm>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/program.h"
#include "game/gallery/flow/flow.h"
#include "game/live/in_game_core.h"
#include "game/sound/sound_system.h"
#include "game/ui/popup/popup_manager.h"

using namespace engine;

namespace {
class GalleryMenu : public Component {
  FIELDS_OF(GalleryMenu, Component, view, entry, way, back)

 public:
  Ref<GameObject> view, entry;  // all that is seen; what stands for a scene of which the document tells nothing
  Ref<GameObject> way;          // seen in the other scenes
  Ref<Button> back;             // there

  void Start() override {
    Object()->KeepBeyondScenes();
    PlayMusic();
    back->Clicked.Add(this, &GalleryMenu::GoBack);
    for (const std::string& path : Files::List(Files::BuiltIn("gallery"), ".bundle")) {
      const size_t slash = path.rfind('/') + 1;
      const std::string name = path.substr(slash, path.rfind('.') - slash);
      if (name == "menu") continue;
      Ref<GameObject> its = entry->Parent()->Child(name);
      if (!its) {
        its = Copy(entry, entry->Parent());
        its->name = name;
        its->GetBelow<Text>(Search::All)->text = name;
      }
      its->Get<Button>()->Clicked.Add(this, [this, name] { Show("gallery/" + name); });
      its->SetActive(true);
    }
  }
  void Update() override {
    using VX::VX_UI_PopupManager;
    if (Gallery::Flow::Exist()) {  // it leads through its scenes and back by itself
      isLed_ = true;
      way->SetActive(false);
      return view->SetActive(Gallery::Flow::Instance()->IsMenuSeen());
    }
    if (std::exchange(isLed_, false) || (!scene_ && !view->IsActive())) GoBack();  // a live ends by itself, too
    way->SetActive(scene_ && !VX_UI_PopupManager::FindForegroundPopup());
    if (!IsBackPressed() || VX_UI_PopupManager::OnBackKey()) return;
    if (!scene_) return Program::End();
    // A live pauses.
    if (!Live::InGame::InGameCore::Exist()) back->Clicked();
  }

 private:
  void Show(const std::string& name) {
    if (scene_) return;
    scene_ = Scene::Load(name);
    StartTask([this, scene = scene_]() -> Task {
      co_await Until([&] { return !scene || scene->IsLoaded(); });
      if (!scene) co_return;
      scene->MakeActive();  // its popups end with it
      if (!Gallery::Flow::Exist()) view->SetActive(false);
    });
  }
  static void PlayMusic() { Live::SoundSystem::Manager()->PlayAdventureBgm(2); }
  void GoBack() {
    for (const Ref<Scene>& scene : Others()) scene->Unload();
    if (scene_) scene_->Unload();  // one that is empty
    view->SetActive(true);
    PlayMusic();
    Program::MarkTouches("menu");
  }
  std::vector<Ref<Scene>> Others() const {
    std::vector<Ref<Scene>> others;
    for (const Ref<GameObject>& root : World::Roots())
      if (const Ref<Scene> its = root->GetScene();
          its != Object()->GetScene() && std::ranges::find(others, its) == others.end())
        others.push_back(its);
    return others;
  }
  Ref<Scene> scene_;
  bool isLed_ = false;
};
REGISTER(GalleryMenu)
}  // namespace
