// The first scene: a list of all others in content/gallery. "Back" leads here from each of them.
#include <algorithm>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/program.h"

using namespace engine;

namespace {
class GalleryMenu : public Component {
  FIELDS_OF(GalleryMenu, Component, view, entry)

 public:
  Ref<GameObject> view, entry;  // all that is seen; what stands for a scene

  void Start() override {
    Object()->KeepBeyondScenes();
    for (const std::string& path : Files::List(Files::BuiltIn("gallery"), ".bundle")) {
      const size_t slash = path.rfind('/') + 1;
      const std::string name = path.substr(slash, path.rfind('.') - slash);
      if (name == "menu") continue;
      const Ref<GameObject> its = Copy(entry, entry->Parent());
      its->name = name;
      its->GetBelow<Text>(Search::All)->text = name;
      its->Get<Button>()->Clicked.Add(this, [this, name] { Show("gallery/" + name); });
      its->SetActive(true);
    }
  }
  void Update() override {
    if (!IsBackPressed()) return;
    if (!scene_) return Program::End();
    // One that has opened another itself comes back from there itself.
    for (const Ref<GameObject>& root : World::Roots())
      if (const Ref<Scene> its = root->GetScene(); its != scene_ && its != Object()->GetScene()) return;
    scene_->Unload();
    view->SetActive(true);
  }

 private:
  void Show(const std::string& name) {
    scene_ = Scene::Load(name);
    if (scene_) view->SetActive(false);
  }
  Ref<Scene> scene_;
};
REGISTER(GalleryMenu)
}  // namespace
