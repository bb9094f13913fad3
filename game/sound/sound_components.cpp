#include "game/sound/sound_components.h"

#include <cmath>

#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(Live_Sound, &Live_Sound::Play)
REGISTER(Live_SoundButton)
REGISTER(Live_SoundToggle)
REGISTER(Live_SoundSlider)
REGISTER(Live_SoundAnimation, &Live_SoundAnimation::Play, &Live_SoundAnimation::SetSoundType,
         &Live_SoundAnimation::SetSECategory, &Live_SoundAnimation::SetSEIndex, &Live_SoundAnimation::SetBGMID,
         &Live_SoundAnimation::PlaySE)
REGISTER(LIVE_SeByConstButton)
REGISTER(ClickSounds)

// The volume of everything, for trials.
class SoundSystemDebug : public Component {
  FIELDS_OF(SoundSystemDebug, Component, masterVolume)

 public:
  float masterVolume = 1;
  void Update() override { SoundSystem::Manager()->MasterVolume = masterVolume; }
};
REGISTER(SoundSystemDebug)

void Live_Sound::Play() {
  if (soundType == SoundType::BGM) PlayBGM(BGM_ID);
  else PlaySE(SE_category, SE_index);
}
void Live_Sound::PlaySE(int category, int index) { SoundUtility::PlaySe(category, index); }
void Live_Sound::PlayBGM(int id) {
  if (const auto manager = SoundSystem::Manager()) manager->PlayAdventureBgm(id);
}

void Live_SoundButton::Awake() { Object()->Get<Button>()->Clicked.Add(this, &Live_SoundButton::Play); }
void Live_SoundToggle::Awake() {
  Object()->Get<Toggle>()->Changed.Add(this, [this](bool isOn) {
    if (isOn || !isOnOnly) Play();
  });
}
void LIVE_SeByConstButton::Awake() {
  Object()->Get<Button>()->Clicked.Add(this, [this] {
    if (isInGame) SoundSystem::Manager()->PlayInGameCommonSe(seConst, true);
    else SoundUtility::PlaySe(seConst);
  });
}
void ClickSounds::Awake() {
  Button::AnyClicked.Add(this, [this](Button& button) {
    const Ref<GameObject> object = button.Object();
    if (object->GetAbove<ClickSounds>() != this || object->Get<Live_Sound>() || object->Get<LIVE_SeByConstButton>())
      return;
    const auto* const toggle = dynamic_cast<Toggle*>(&button);
    if (!toggle) SoundUtility::PlaySe(SEConst::Decision);
    else if (toggle->IsOn()) SoundUtility::PlaySe(SEConst::Toggle);
    else SoundSystem::Manager()->PlaySe("ui_toggle_off");
  });
}

void Live_SoundSlider::Awake() {
  slider_ = Object()->Get<Slider>();
  InitValues();
  slider_->Changed.Add(this, &Live_SoundSlider::OnChanged);
}
void Live_SoundSlider::InitValues() {
  min_ = slider_->min;
  max_ = slider_->max;
}
void Live_SoundSlider::OnChanged(float value) {
  if (needSkipDynamicInit && !slider_->isMoved) return void(last_ = value);
  if (!allowAutoThreshold || !slider_->isWhole) {
    if (allowAutoThreshold && (slider_->min != min_ || slider_->max != max_)) {
      InitValues();
      playSeThreshold = (std::abs(min_) + std::abs(max_)) * 0.1f;
      last_ = value;
    }
    if (std::abs(last_ - value) < playSeThreshold) return;
    last_ = value;
  }
  Play();
}
}  // namespace Live
