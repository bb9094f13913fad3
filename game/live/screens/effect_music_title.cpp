#include "game/live/screens/effect_music_title.h"

#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/texts/message_manager.h"
#include "game/live/notes/picture/note_field.h"

namespace Live::InGame {
REGISTER(EffectMusicTitle)

void EffectMusicTitle::Follow(const MusicGameManager& game) {
  game_ = &game;
  group_ = Object()->Get<Group>();
}

Task EffectMusicTitle::Load(int musicId) {
  const auto* const music = MasterDataDatabase::FetchOne<&MasterMusic::MusicId>(musicId);  // null for a chart file
  isKnown_ = music;
  if (!music) co_return;

  const auto write = [this](size_t i, const char* label, const std::string& who) {
    credits_[i]->text = TextOf(label) + who;
  };
  write(0, "WRD80002026", music->Writer());
  write(1, "WRD80002027", music->Composer());
  write(2, "WRD80002028", music->Arrangement());
  name_->text = music->Name();

  Answer<bool> isThere;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::musictitle, {musicId}, isThere);
  const bool hasPicture = co_await isThere;
  picture_->Object()->SetActive(hasPicture);
  name_->Object()->SetActive(!hasPicture);
  isWarmingUp_ = true;
}

// The title appears from the left, then the writers one by one.
void EffectMusicTitle::LateUpdate() {
  constexpr float drawTime = 0.42f, fadeTime = 0.16f, shortest = 0.7f;  // in less time nobody could read it
  group_->alpha = 0;
  const float now = isKnown_ && game_->IsMusicGamePlaying() ? float(game_->notes.ElapsedTime()) : 0;
  if (now <= 0) {
    // Until the song begins, everything is drawn nearly transparent, so that its letters cost no long frame.
    if (isWarmingUp_) group_->alpha = 0.001f;
    picture_->fill = name_->color.a = 1;
    for (const Ref<Text>& credits : credits_) credits->color.a = 1;
    return;
  }
  isWarmingUp_ = false;
  const auto end = float(OpeningTime(*game_));
  if (end < shortest) return;
  group_->alpha = Clamp01((end - now) / fadeTime);
  picture_->fill = name_->color.a = EaseAt(Ease::OutCubic, Clamp01(now / drawTime));
  for (size_t i = 0; i < credits_.size(); ++i)
    credits_[i]->color.a = Clamp01((now - 0.2f - 0.06f * float(i)) / fadeTime);
}
}  // namespace Live::InGame
