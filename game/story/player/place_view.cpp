// The place of the next scene, written over the darkened picture.
#include "engine/canvas.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"

namespace Live {
class AdventurePlaceManager : public Component {
  FIELDS_OF(AdventurePlaceManager, Component, place_)

 public:
  void Awake() override {
    place_->Object()->SetActive(false);
    PlaceCommand::OnExecute.Add(this, [this](const std::string& place) {
      AdventureManager::Hold(AdventureManager::Phase::Place);
      if (const auto window = MessageView::Instance()) window->CloseMessageView();
      StartTask(Show(StoryText(place)));
    });
  }

 private:
  Task Show(std::string place) {
    constexpr float pace = 0.1f, held = 1;  // seconds for a sign, and for all of them
    co_await AdventureFadeView::Instance()->Dim();
    place_->text = place;
    place_->Object()->SetActive(true);
    for (place_->shown = 0; place_->shown < place_->Count(); co_await Seconds(pace)) ++place_->shown;
    co_await Seconds(held);
    place_->Object()->SetActive(false);
    co_await AdventureFadeView::Instance()->Undim();
    AdventureManager::GoOn();
  }

  Ref<Text> place_;
};
REGISTER(AdventurePlaceManager)
}  // namespace Live
