// Components that add a sound to a button, a toggle, a slider or an animation. Documents put them on the same object.
#pragma once

#include "engine/button.h"
#include "engine/slider.h"
#include "game/framework/words.h"
#include "game/sound/sound_const.h"

namespace Live {
class Live_Sound : public Component {
  FIELDS_OF(Live_Sound, Component, soundType, SE_category, SE_index, BGM_ID)

 public:
  enum class SoundType { SE, BGM };
  SoundType soundType = SoundType::SE;
  int SE_category = 1, SE_index = 1;
  int BGM_ID = 2;
  virtual void Play();
  void PlaySE(int category, int index);
  void PlayBGM(int id);
};
NAMES(Live_Sound::SoundType, SE, BGM)

class Live_SoundButton : public Live_Sound {
 public:
  void Awake() override;
};

class Live_SoundToggle : public Live_Sound {
  FIELDS_OF(Live_SoundToggle, Live_Sound, isOnOnly)

 public:
  bool isOnOnly = false;
  void Awake() override;
};

// A slider of whole numbers plays its sound at each number, any other slider whenever it has moved far enough.
class Live_SoundSlider : public Live_Sound {
  FIELDS_OF(Live_SoundSlider, Live_Sound, allowAutoThreshold, playSeThreshold, needSkipDynamicInit)

 public:
  bool allowAutoThreshold = true;  // the threshold becomes a tenth of the range when the range changes
  float playSeThreshold = 1;
  bool needSkipDynamicInit = false;  // values that code sets are silent
  void Awake() override;

 private:
  void InitValues();
  void OnChanged(float value);
  Ref<Slider> slider_;
  float min_ = 0, max_ = 0, last_ = 0;
};

// Methods that animation clips call.
class Live_SoundAnimation : public Live_Sound {
 public:
  void SetSoundType(int type) { soundType = SoundType(type); }
  void SetSECategory(int category) { SE_category = category; }
  void SetSEIndex(int index) { SE_index = index; }
  void SetBGMID(int id) { BGM_ID = id; }
  void PlaySE(int index) { Live_Sound::PlaySE(SE_category, SE_index = index); }
};

// Plays a sound of SEConst when its button is clicked.
class LIVE_SeByConstButton : public Component {
  FIELDS_OF(LIVE_SeByConstButton, Component, seConst, isInGame)

 public:
  SEConst seConst = SEConst::Decision;
  bool isInGame = false;  // uses the volume of lives
  void Awake() override;  // works for toggles too
};

// Adds the usual sounds to all buttons below its object, also to later ones, unless they have a component from above.
class ClickSounds : public Component {
  FIELDS_OF(ClickSounds, Component)

 public:
  void Awake() override;
};
}  // namespace Live
