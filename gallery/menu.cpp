// The first scene: a list of all others in content/gallery. The back key leads here from each of them, and so does a
// small button.
#include <algorithm>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/program.h"
#include "game/app/flow/flow.h"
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
    for (const char* folder : {"gallery", "screens"})
      for (const std::string& path : Files::List(Files::BuiltIn(folder), ".bundle")) Offer(folder, path);
  }
  void Update() override {
    using VX::VX_UI_PopupManager;
    if (Live::Flow::Exist()) {  // it leads through its scenes and back by itself
      isLed_ = true;
      way->SetActive(false);
      return view->SetActive(Live::Flow::Instance()->IsMenuSeen());
    }
    if (std::exchange(isLed_, false) || (!scene_ && !view->IsActive())) GoBack();  // a live ends by itself, too
    way->SetActive(scene_ && !VX_UI_PopupManager::FindForegroundPopup());
    if (!IsBackPressed() || VX_UI_PopupManager::OnBackKey()) return;
    if (!scene_) return Program::End();
    // A live pauses.
    if (!Live::InGame::InGameCore::Exist()) back->Clicked();
  }

 private:
  // The game's own screens only where the menu has a picture of them.
  void Offer(const std::string& folder, const std::string& path) {
    const size_t slash = path.rfind('/') + 1;
    const std::string name = path.substr(slash, path.rfind('.') - slash);
    if (name == "menu") return;
    Ref<GameObject> its = entry->Parent()->Child(name);
    if (!its && folder != "gallery") return;
    if (!its) {
      its = Copy(entry, entry->Parent());
      its->name = name;
      its->GetBelow<Text>(Search::All)->text = name;
    }
    its->Get<Button>()->Clicked.Add(this, [this, scene = folder + "/" + name] { Show(scene); });
    its->SetActive(true);
  }
  void Show(const std::string& name) {
    if (scene_) return;
    scene_ = Scene::Load(name);
    StartTask([this, scene = scene_]() -> Task {
      co_await Until([&] { return !scene || scene->IsLoaded(); });
      if (!scene) co_return;
      scene->MakeActive();  // its popups end with it
      if (!Live::Flow::Exist()) view->SetActive(false);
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
