#include "game/screens/home/speech_balloon.h"

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/characters.h"
#include "game/screens/idols.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(SpeechBalloon)

void SpeechBalloon::Awake() {
  group_ = Object()->Get<Group>();
  group_->alpha = 0;
  group_->isTouchable = false;
  width_ = Object()->size.x;
  place_ = Object()->localPosition;
  again_->Clicked.Add(this, [this] { Repeated(); });
}

void SpeechBalloon::Show(int characterKeyId, const MessageId& words) {
  typing_.Stop();
  words_->shown = -1;
  words_->Say(words);
  Appear(characterKeyId);
}
void SpeechBalloon::Type(int characterKeyId, const std::string& words) {
  words_->Say(MessageId());
  words_->text = words;
  Appear(characterKeyId);
  typing_.Stop();
  typing_ = StartTask(TypeOut());
  if (shown_.IsOver()) StayFor(nullptr);
}
Task SpeechBalloon::TypeOut() {
  for (words_->shown = 0; words_->shown < words_->Count(); ++words_->shown) co_await Seconds(0.05f);
  words_->shown = -1;
}
void SpeechBalloon::Appear(int characterKeyId) {
  const auto* const person = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterKeyId>(characterKeyId);
  if (!person) return;
  name_->Say(MessageId(person->MbNameId));
  plate_->color = Idols::LineOf(characterKeyId);
  name_->color = Look::NameOn(characterKeyId);
  // A long line widens the balloon on the side that is away from its speaker.
  const float wider = std::max(0.0f, words_->WantedSize().x - words_->Object()->size.x);
  Object()->size.x = width_ + wider;
  Object()->localPosition.x = place_.x + wider / 2;
  group_->isTouchable = true;
  Object()->localScale = vec3(0.8f);
  Fade(1, 0.12f);
  Animate(Object(), Object()->localScale, vec3(1), 0.14f, Ease::OutBack);
}
void SpeechBalloon::StayFor(Ref<SoundSourceCue> voice) {
  shown_.Stop();
  shown_ = StartTask(Stay(voice));
}
Task SpeechBalloon::Stay(Ref<SoundSourceCue> voice) {
  co_await Until([=, this] { return typing_.IsOver() && (!voice || voice->HasEnded()); });
  co_await Seconds(4);
  Hide();
}
void SpeechBalloon::Hide() {
  shown_.Stop();
  group_->isTouchable = false;
  Fade(0, 0.16f);
}
void SpeechBalloon::Fade(float to, float seconds) {
  fading_.Stop();  // the longer one would have the last word
  fading_ = Animate(group_, group_->alpha, to, seconds);
}
}  // namespace Live
