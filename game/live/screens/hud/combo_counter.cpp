#include "game/live/screens/hud/combo_counter.h"

#include "engine/tween.h"
#include "game/data/settings/local_data_manager.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(ComboCounter)

void ComboCounter::Follow(MusicGameManager& game) {
  game_ = &game;
  game.feverManager.FeverChanged.Add(this, &ComboCounter::OnFeverChanged);
  fever_->SetActive(false);
}

void ComboCounter::OnFeverChanged(bool isFever) {
  isFever_ = isFever && LocalDataManager::Settings().isLiveFeverPerformance;
  since_ = Now.time;
}

void ComboCounter::LateUpdate() {
  if (!game_) return;
  Count(game_->data.ComboCount);
  Spell();
}

void ComboCounter::Count(int combo) {
  pop_ *= 0.8f;
  if (combo > number_->value) pop_ = combo % 10 ? 0.12f : 0.3f;
  if (combo / 50 > number_->value / 50)
    SoundSystem::Manager()->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_COMBO, false);
  number_->value = combo;
  const Ref<GameObject> object = number_->Object();
  object->SetActive(combo > 1);
  object->localScale = vec3((combo < 1000 ? 1 : 0.87f) * (1 + pop_));
}

void ComboCounter::Spell() {
  const double time = Now.time - since_;  // the song may begin again meanwhile
  const bool wasSpelled = fever_->IsActive();
  bool isSpelled = false;
  for (size_t i = 0; i < letters_.size(); ++i) {
    const float size = isFever_     ? EaseAt(Ease::OutBack, Clamp01(0.3f + float(time - 0.03 * double(i)) / 0.2f))
                       : wasSpelled ? 1 - Clamp01(float(time - 0.02 * double(i)) / 0.1f)
                                    : 0;
    letters_[i]->localScale = vec3(size);
    isSpelled |= size > 0;
  }
  fever_->SetActive(isSpelled);
  combo_->SetActive(!isSpelled && number_->value > 1);
}
}  // namespace Live::InGame
