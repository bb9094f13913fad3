// A button that leads to another screen: the first of `scenes` that the game has. Without any it is pale and rests.
#include "engine/button.h"
#include "engine/image.h"
#include "game/app/flow/game_manager.h"
#include "game/data/session/session.h"
#include "game/screens/idols.h"

namespace Live {
class Way : public Component {
  FIELDS_OF(Way, Component, scenes, person)

 public:
  std::vector<std::string> scenes;
  int person = 0;  // the idol whom the next screen is about; 0: nobody in particular

  void Awake() override {
    const Ref<Button> button = Object()->Get<Button>();
    const auto found =
        std::ranges::find_if(scenes, [](const std::string& scene) { return GameManager::Instance()->IsThere(scene); });
    button->isUsable = found != scenes.end();
    if (!button->isUsable) {
      for (const Ref<Image>& sign : Object()->GetAllBelow<Image>(Search::All)) sign->color.a *= 0.35f;
      return;
    }
    button->Clicked.Add(this, [this, scene = *found] {
      if (person) Session<ShownIdol>().id = person;
      GameManager::Instance()->ChangeScene(scene);
    });
  }
};
REGISTER(Way)
}  // namespace Live
