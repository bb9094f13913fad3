// The words of the film: a take says them by calling Say, or tells them to whoever listens.
#include "engine/files.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "game/timeline/timeline_data.h"

namespace Gallery {
using namespace engine;

class Words : public Component {
  FIELDS_OF(Words, Component, timeline_)

 public:
  void Awake() override {
    CueSheets::Add("effects", Files::BuiltIn("sound/effects.cue"), Files::BuiltIn("sound/effects.bank"));
  }
  void Start() override {
    timeline_->TakeTrigger.Add(this, [this](Pavorine::PVTakeData&, const Pavorine::PVKey&,
                                            const Pavorine::PVTriggerData& told) { Say(told.valueString); });
  }
  void Say(std::string words) { Object()->Get<Text>()->text = words; }

 private:
  Ref<Pavorine::TimelineData> timeline_;
};
REGISTER(Words, &Words::Say)
}  // namespace Gallery
