#include "game/story/player/adventure_character_view.h"

#include "engine/assets.h"
#include "engine/image.h"
#include "game/story/script/script_manager.h"

namespace Live {
REGISTER(AdventureCharacterView)

static constexpr int kMost = 5;
static constexpr float kPlaces[kMost][kMost] = {
    {0}, {-160, 160}, {-288, 0, 288}, {-384, -128, 128, 384}, {-432, -216, 0, 216, 432}};
static constexpr float kFloor = -464, kFading = 0.5f;
static const Color lit = kWhite, dimmed{0.66f, 0.66f, 0.66f, 1};

void AdventureCharacterView::Awake() {
  InstantBehaviour::Awake();
  original_->Object()->SetActive(false);
  images_ = Object()->Add<StoryImageManager>();
  for (int i = 0; i < kMost; ++i) {
    Character& character = characters_.emplace_back();
    character.loader = Copy(original_, Object());
    character.object = character.loader->Object();
    images_->newImageContainerList.push_back(character.loader);
  }
  SetCount(kMost);

  CharacterNumCommand::OnExecute.Add(this, &AdventureCharacterView::SetCount);
  CharacterInCommand::OnExecute.Add(this, [this](int id, int place, int face, int costume, bool isFading) {
    if (Character* const character = Enter(id, place, face, costume)) FadeIn(*character, isFading);
  });
  CharacterSlideInCommand::OnExecute.Add(
      this, [this](int id, int place, int face, int costume, SlideTime time, SlideWay way) {
        Character* const character = Enter(id, place, face, costume);
        if (!character) return;
        character->object->localPosition.x = Outside(way == SlideWay::Right);
        FadeIn(*character, false);
        MoveTo(*character, character->home, time.seconds);
      });
  CharacterPosFreeCommand::OnExecute.Add(this, [this](int id, int place, float x, int face, bool isFading) {
    Character* const character = Enter(id, place, face, 1);
    if (!character) return;
    character->object->localPosition.x = x;
    FadeIn(*character, isFading);
  });
  CharacterPosFreeReturnCommand::OnExecute.Add(this, [this](int id, bool isFading, int seconds) {
    ForEach(id, [=, this](Character& one) {
      MoveTo(one, one.home, isFading ? 0 : float(seconds));
      if (isFading) FadeIn(one, true);
    });
  });
  CharacterOutCommand::OnExecute.Add(this, [this](int id, bool isFading) {
    DropDelayedActions();
    ForEach(id, [=, this](Character& one) { FadeOut(one, isFading ? kFading : 0); });
  });
  CharacterSlideOutCommand::OnExecute.Add(this, [this](int id, SlideTime time, SlideWay way) {
    DropDelayedActions();
    ForEach(id, [=, this](Character& one) { MoveTo(one, Outside(way == SlideWay::Left), time.seconds); });
  });
  CharacterMoveCommand::OnExecute.Add(this, [this](int id, float x, float seconds, bool isAtOnce) {
    ForEach(id, [=, this](Character& one) { MoveTo(one, x, isAtOnce ? 0 : seconds); });
  });
  CharacterClearCommand::OnExecute.Add(this, [this] {
    for (Character& one : characters_) FadeOut(one, kFading);
  });
  CharacterLightCommand::OnExecute.Add(
      this, [this](int id, bool isLit) { ForEach(id, [=, this](Character& one) { Light(one, isLit); }); });
  CharacterFaceCommand::OnExecute.Add(this, [this](int id, int face) {
    ForEach(id, [=](Character& one) { one.loader->SetFaceImage(id, one.costume, face, nullptr); });
  });
  CharacterAnimationCommand::OnExecute.Add(
      this, [this](int id, int animation) { ForEach(id, [=, this](Character& one) { Animate(one, animation); }); });
  EmotionCommand::OnExecute.Add(this, [this](int id, const Emotion& emotion) {
    if (!emotion.name.empty()) ForEach(id, [&](Character& one) { Feel(one, emotion.name); });
  });
  CharacterDelayActionCommand::OnExecute.Add(
      this, [this](int id, int face, const Emotion& emotion, int animation, float delay) {
        delayed_.push_back(StartTask([=, this]() -> Task {
          co_await Seconds(delay);
          ForEach(id, [&](Character& one) {
            one.loader->SetFaceImage(id, one.costume, face, nullptr);
            if (animation) Animate(one, animation);
            if (!emotion.name.empty()) Feel(one, emotion.name);
          });
        }));
      });
  TextCommand::OnExecute.Add(this, &AdventureCharacterView::Highlight);
}

void AdventureCharacterView::ForEach(int characterId, const std::function<void(Character&)>& work) {
  for (Character& one : characters_)
    if (one.id == characterId) work(one);
}
void AdventureCharacterView::DropDelayedActions() {
  for (TaskHandle& action : std::exchange(delayed_, {})) action.Stop();
}

void AdventureCharacterView::SetCount(int count) {
  DropDelayedActions();
  count = Clamp(count, 1, kMost);
  for (int i = 0; i < kMost; ++i) {
    Character& one = characters_[size_t(i)];
    one.move.Stop();
    one.fade.Stop();
    if (one.emotion) one.emotion->Destroy();
    one.loader->Clear();
    one.id = 0;
    one.Tint() = Color(vec3(dimmed), 0);
    one.home = i < count ? kPlaces[count - 1][i] : 0;
    one.object->localPosition = {one.home, kFloor, 0};
    one.object->SetActive(i < count);
  }
}

// ---- coming and going

AdventureCharacterView::Character* AdventureCharacterView::Enter(int characterId, int place, int face, int costume) {
  if (place < 1 || place > kMost) return LogError("there is no place {0} for {1}", place, characterId), nullptr;
  Character& one = characters_[size_t(place - 1)];
  one.move.Stop();
  one.fade.Stop();
  one.id = characterId;
  one.costume = costume;
  one.object->localPosition.y = kFloor;
  one.object->MoveToLast();
  one.isFadingIn = false;
  const Ref<ScriptEngine> script = ScriptManager::Instance()->ScriptEngine;
  const std::shared_ptr<int> comingIn = script->comingIn;
  ++*comingIn;
  images_->LoadImageIndex(place - 1, characterId, costume, [=, this] {
    --*comingIn;
    Character& she = characters_[size_t(place - 1)];
    if (she.id != characterId || she.costume != costume) return;  // somebody else has taken her place since
    if (!std::exchange(she.isFadingIn, false)) return;
    if (script) script->WaitTime = std::max(script->WaitTime, kFading);  // she is seen before she is heard
    she.Tint().a = 0;
    she.fade = engine::Animate(she.loader->exImage, she.Tint().a, 1, kFading, Ease::Linear);
  });
  images_->LoadFaceIndex(place - 1, characterId, face, costume, nullptr);
  return &one;
}
void AdventureCharacterView::FadeIn(Character& one, bool isFading) {
  one.fade.Stop();
  Color& tint = one.Tint();
  if (isFading) tint = Color(vec3(dimmed), 0);
  one.isFadingIn = isFading;
  one.fade = engine::Animate(one.loader->exImage, tint.a, 1, isFading ? kFading : 0, Ease::Linear);
}
void AdventureCharacterView::FadeOut(Character& one, float seconds) {
  if (one.emotion) one.emotion->Destroy();
  one.fade.Stop();
  one.isFadingIn = false;
  one.fade = engine::Animate(one.loader->exImage, one.Tint().a, 0, seconds, Ease::Linear);
}
float AdventureCharacterView::Outside(bool isLeft) const {
  constexpr float share = 1000.0f / 1280;  // of the width, which not all windows have in common
  return Object()->Parent()->Area().size.x * (isLeft ? -share : share);
}
void AdventureCharacterView::MoveTo(Character& one, float x, float seconds) {
  one.move.Stop();
  one.object->MoveToLast();
  one.move =
      engine::Animate(one.object, one.object->localPosition, vec3(x, kFloor, 0), std::max(seconds, 0.0f), Ease::Linear);
}

// ---- light

void AdventureCharacterView::Light(Character& one, bool isLit) {
  if (isLit) one.object->MoveToLast();
  one.Tint() = Color(vec3(isLit ? lit : dimmed), one.Tint().a);
}
void AdventureCharacterView::Highlight(const TextCommand& line) {
  const bool areAll = line.isByEverybody || line.characterCount >= kMost;
  if (!areAll && line.Speakers.empty()) return;
  for (Character& one : characters_)
    Light(one, areAll || std::ranges::find(line.Speakers, one.id) != line.Speakers.end());
}

// ---- their movements

void AdventureCharacterView::Animate(Character& one, int animationId) {
  const float x = one.object->localPosition.x;
  const vec3 down(x, kFloor, 0), hop(x, kFloor + 44, 0), nod(x, kFloor - 36, 0);
  const std::vector<vec3> way = animationId == 1 ? std::vector{hop, down, hop, down} : std::vector{nod, down};
  if (animationId < 1 || animationId > 3) return;
  one.move.Stop();
  one.object->localPosition = down;
  one.move = MoveAlong(one.object, way, animationId == 2 ? 2 : 1);
}
void AdventureCharacterView::Feel(Character& one, const std::string& emotion) {
  if (one.emotion) one.emotion->Destroy();
  Ref<Sprite> sign = BuiltIn<Sprite>("stories/signs/" + emotion);
  if (!Assert(sign, "there is no sign for {0}", emotion)) sign = BuiltIn<Sprite>("stories/signs/EMO_006");  // "…"
  const Ref<Image> image = GameObject::Make("Emotion", one.object)->Add<Image>();
  image->sprite = sign;
  image->UseOwnSize();
  one.emotion = image->Object();
  one.emotion->localPosition = {158, 608, 0};  // beside her head
  constexpr float shown = 2;
  StartTask([](Ref<GameObject> mark) -> Task {
    mark->localScale = vec3(0.4f);
    co_await engine::Animate(mark, mark->localScale, vec3(1), 0.2f, Ease::OutBack);
    co_await Seconds(shown);
    if (mark) mark->Destroy();
  }(one.emotion));
}
}  // namespace Live
