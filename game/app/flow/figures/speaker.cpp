#include "game/app/flow/figures/speaker.h"

#include "game/data/master/master_text.h"
#include "game/data/texts/message_manager.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(Speaker)

static std::string FigureOf(int person) { return Format("chr_{0:00000000}_1", person); }

void Speaker::Say(int person, const std::string& words) {
  if (figure_) {
    figure_->Object()->SetActive(figure_->sprite != nullptr);
    next_ = Bundle::Open(PathOfBuiltIn("pictures/figures/" + FigureOf(person)), this, [=, this](Ref<Bundle> picture) {
      figure_->sprite = picture ? picture->Get<Sprite>(FigureOf(person)) : nullptr;
      figure_->Object()->SetActive(figure_->sprite != nullptr);
      picture_ = std::move(next_);
    });
  }
  speech_->Object()->SetActive(!words.empty());
  words_->text = words;
  const vec2 wanted = words_->WantedSize(words_->Object()->size.x);
  if (words_->wraps) {
    words_->Object()->size.y = wanted.y;
    speech_->Object()->size.y = wanted.y + 46;
  } else {
    speech_->Object()->size.x = wanted.x + 60;
  }
  name_->text = TextOf(Format("WRD81{0:000000}", person));
  plate_->Object()->size.x = name_->WantedSize().x + 44;
  plate_->color = Look::lines[person - 1];
  name_->color = Look::NameOn(person);
}
}  // namespace Live
