// The first scene: a list of all others in content/gallery. The back key leads here from each of them, and so does a
// small button.
#include <algorithm>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/program.h"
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
    way->SetActive(scene_ && !VX_UI_PopupManager::FindForegroundPopup());
    if (!IsBackPressed() || VX_UI_PopupManager::OnBackKey()) return;
    if (!scene_) return Program::End();
    // One that has opened another itself comes back from there itself.
    if (Others().size() < 2) GoBack();
  }

 private:
  void Show(const std::string& name) {
    scene_ = Scene::Load(name);
    if (!scene_) return;
    view->SetActive(false);
    StartTask([scene = scene_]() -> Task {
      co_await Until([&] { return !scene || scene->IsLoaded(); });
      if (scene) scene->MakeActive();  // its popups end with it
    });
  }
  void GoBack() {
    for (const Ref<Scene>& scene : Others()) scene->Unload();
    view->SetActive(true);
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
};
REGISTER(GalleryMenu)
}  // namespace
