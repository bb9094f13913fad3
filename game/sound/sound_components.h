// Let things on a screen be heard. Documents put them on the object of a button, a toggle, a slider or an animation.
#pragma once

#include "engine/canvas.h"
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

// One of whole numbers sounds with each, another one whenever it has gone far enough.
class Live_SoundSlider : public Live_Sound {
  FIELDS_OF(Live_SoundSlider, Live_Sound, allowAutoThreshold, playSeThreshold, needSkipDynamicInit)

 public:
  bool allowAutoThreshold = true;  // a tenth of its range, once that has changed
  float playSeThreshold = 1;
  bool needSkipDynamicInit = false;  // its first change comes from code, also of a new range
  void Awake() override;

 private:
  void InitValues();
  void OnChanged(float value);
  Ref<Slider> slider_;
  float min_ = 0, max_ = 0, last_ = 0;
  bool isSkipDue_ = false;
};

// For events in clips.
class Live_SoundAnimation : public Live_Sound {
 public:
  void SetSoundType(int type) { soundType = SoundType(type); }
  void SetSECategory(int category) { SE_category = category; }
  void SetSEIndex(int index) { SE_index = index; }
  void SetBGMID(int id) { BGM_ID = id; }
  void PlaySE(int index) { Live_Sound::PlaySE(SE_category, SE_index = index); }
};

// By name.
class LIVE_SeByConstButton : public Component {
  FIELDS_OF(LIVE_SeByConstButton, Component, seConst, isInGame)

 public:
  SEConst seConst = SEConst::Decision;
  bool isInGame = false;  // as loud as a live
  void Awake() override;  // toggles are buttons too
};

// All buttons below it, also those that come later, but for those that have one of the components above.
class ClickSounds : public Component {
  FIELDS_OF(ClickSounds, Component)

 public:
  void Awake() override;
};
}  // namespace Live
