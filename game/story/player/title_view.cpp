// The title of an episode, over its first picture.
#include "engine/canvas.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"

namespace Live {
// The story is held in the Title phase from the moment the command arrives until Show calls GoOn
// as its last step. The texts travel through AdventureManager: the listener stores them there, and
// Show reads the number and the title back once the screen has faded.
class AdventureTitleManager : public Component {
  FIELDS_OF(AdventureTitleManager, Component, card_, number_, title_, lines_)

 public:
  void Awake() override {
    card_->Object()->SetActive(false);
    SetChapterCommand::OnExecute.Add(
        this, [this](const std::string& number, const std::string&, const std::string& title, const std::string& plot) {
          AdventureManager::Hold(AdventureManager::Phase::Title);
          const Ref<AdventureManager> manager = AdventureManager::Instance();
          manager->number = ColorWords(StoryText(number), "#12343F");
          manager->title = ColorWords(StoryText(title), "#12343F");
          manager->plot = ColorWords(StoryText(plot), "#0E7596");
          if (const auto window = MessageView::Instance()) window->CloseMessageView();
          StartTask(Show());
        });
  }

 private:
  Task Show() {
    const Ref<AdventureManager> manager = AdventureManager::Instance();
    const Ref<AdventureFadeView> fade = AdventureFadeView::Instance();
    constexpr float fading = 0.7f, held = 3;
    co_await fade->Fade(kBlack, 1, 0.7f, 0.15f);
    number_->text = manager->number;
    title_->text = manager->title;
    Ref<GameObject> plate = number_->Object()->Parent();
    // The plate follows the width of the number, so the text has to be set first: a number 200
    // wide gives a plate of 250.
    plate->size.x = number_->WantedSize().x + 50;
    card_->Object()->SetActive(true);
    card_->alpha = 0;
    for (size_t i = 0; i < lines_.size(); ++i) {  // they enter from the left, one after the other
      // The place is noted before the shift, because the line has to come back exactly there.
      const vec3 place = lines_[i]->localPosition;
      lines_[i]->localPosition.x -= 1000;
      // Nobody waits for these. The third line starts 0.06 seconds late and arrives at 0.76, just
      // after the card is opaque and well within the time it is held.
      Animate(lines_[i], lines_[i]->localPosition, place, fading, Ease::OutCubic).After(0.03f * float(i));
    }
    co_await Animate(card_, card_->alpha, 1, fading, Ease::Linear);
    co_await Seconds(held);
    co_await Animate(card_, card_->alpha, 0, fading, Ease::Linear);
    card_->Object()->SetActive(false);
    co_await fade->Undim();
    AdventureManager::GoOn();
  }

  Ref<Group> card_;
  Ref<Text> number_, title_;
  std::vector<Ref<GameObject>> lines_;
};
REGISTER(AdventureTitleManager)
}  // namespace Live
