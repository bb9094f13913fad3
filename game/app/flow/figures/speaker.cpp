#include "game/app/flow/figures/speaker.h"

#include "game/data/texts/message_manager.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(Speaker)

void Speaker::Say(int person, const std::string& words) {
  figure_->sprite = BuiltIn<Sprite>(Format("pictures/figures/chr_{0:00000000}_1/chr_{0:00000000}_1", person));
  speech_->Object()->SetActive(!words.empty());
  words_->text = words;
  const vec2 wanted = words_->WantedSize(words_->Object()->size.x);
  if (words_->wraps) speech_->Object()->size.y = wanted.y + 46;
  else speech_->Object()->size.x = wanted.x + 60;
  name_->text = MessageManager::Instance()->GetRawMessage(Format("WRD81{0:000000}", person));
  plate_->Object()->size.x = name_->WantedSize().x + 44;
  plate_->color = Look::lines[person - 1];
  name_->color = Look::NameOn(person);
}
}  // namespace Live
