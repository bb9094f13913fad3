/*
 * Coroutines that fade the light of the stage, show a title picture and hold the dancers in a
 * pose. They work on objects that outlast them: the light stays at a tenth after darkening until a
 * call with `isReset` brings it back to 1.
 */
#include "game/actions/live/flow_tasks.h"

#include "engine/format.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "game/sound/sound_system.h"
#include "game/stage/render/render_parameters.h"
#include "game/stage/render_system.h"

namespace Live::InGame {
Task FlowTasks::FadeLight(bool isReset) {
  const Ref<RenderColorParameter> light = RenderColorParameter::Instance();
  if (isReset) {
    light->FadeRate = 1;
    co_return;
  }
  constexpr float darkest = 0.1f;
  SoundSystem::Manager()->PlaySe(FixedSoundConst::CALL_SECRET_22);
  co_await Animate(light, light->FadeRate, darkest, 1, Ease::Linear);
}

Task FlowTasks::StartTitle(Ref<GameObject> titles, int titleIndex) {
  // Fading in takes 1/6 of a second and the wait after it 11/6, which makes 2. Fading out takes
  // another 1/6, and the last wait of 5/6 fills up the 3 seconds.
  constexpr float fade = 10 / 60.0f, shown = 2, whole = 3;
  const Ref<GameObject> title = titles->Child(Format("Title{0}", titleIndex + 1));
  // Without a picture for this number the task ends at once and does not take its three seconds.
  if (!title) co_return;
  const Ref<Image> picture = title->Get<Image>();
  title->SetActive(true);
  SoundSystem::Manager()->PlaySe(FixedSoundConst::CALL_SECRET_01);
  picture->color.a = 0;
  co_await Animate(picture, picture->color.a, 1, fade, Ease::Linear);
  co_await Seconds(shown - fade);
  // The picture can be destroyed during the waits, so it and its object are checked again before
  // they are touched.
  if (picture) co_await Animate(picture, picture->color.a, 0, fade, Ease::Linear);
  if (title) title->SetActive(false);
  co_await Seconds(whole - shown - fade);
}

Task FlowTasks::PausingFirst(std::string motionName) {
  const Ref<CharacterManager> dancers = RenderSystem::Instance()->GetCharacterManager();
  dancers->StartDanceMotion(motionName, 0.01f, 1);
  // Has to follow the start, so that it is this dance which is held.
  dancers->PauseDanceMotion();
  co_return;
}

Task FlowTasks::Trace() {
  LogInfo("Test");
  co_return;
}
}  // namespace Live::InGame
