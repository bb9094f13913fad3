#include "game/app/flow/film/slides.h"

#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(Slides)

void Slides::Play() {
  Stop();
  if (!music.empty()) SoundSystem::Manager()->PlayBgm(music, true);
  playing_ = StartTask(Show());
}
void Slides::Stop() {
  if (!playing_) return;
  playing_.Stop();
  SoundSystem::Manager()->StopBgm(0.5f);
}

float Slides::Length() const {
  float seconds = 0;
  for (const Picture& picture : pictures) seconds += picture.seconds;
  return seconds;
}
float Slides::Position() const { return before_ + (since_ ? float(Now.time - since_) : 0); }

void Slides::Load(size_t index, VX::VX_ImageCustom::EndAction loaded) {
  ImageUtility::LoadAsset(ImageOf(index), ImageUtility::ImageType::card_h, {pictures[index].cardId}, std::move(loaded));
}
Task Slides::Show() {
  constexpr float fade = 0.8f, nearer = 1.12f;
  before_ = 0;
  for (size_t i = 0; i < pictures.size(); before_ += pictures[i++].seconds) {
    since_ = 0;
    Answer<bool> loaded;
    Load(i, loaded);
    if (!co_await loaded) continue;
    since_ = Now.time;
    const Ref<Image> image = ImageOf(i);
    const Ref<GameObject> object = image->Object();
    object->MoveToLast();
    object->localScale = vec3(i % 2 ? nearer : 1);
    Animate(object, object->localScale, vec3(i % 2 ? 1 : nearer), pictures[i].seconds + fade, Ease::Linear);
    image->color.a = 0;
    co_await Animate(image, image->color.a, 1, fade, Ease::Linear);
    if (i + 1 < pictures.size()) Load(i + 1);  // in time, behind this one
    co_await Until([end = since_ + pictures[i].seconds] { return Now.time >= end; });
  }
  since_ = 0;
  SoundSystem::Manager()->StopBgm(0.5f);
  Ended();
}
}  // namespace Live
