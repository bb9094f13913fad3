/*
 * Plays the stage events of a song on a copy of the stage. Awake finds the lamps, running pictures
 * and screens by the names in the marks, and loads the keys and films; Start finds the dancers.
 * Each LateUpdate first takes the keys that are due, which only change state, and then shows that
 * state for the concert's moment. After a jump all keys are taken again from the first.
 */
#include "game/gallery/stage_show.h"

#include <algorithm>

#include "engine/frame.h"
#include "game/gallery/concert.h"
#include "game/gallery/dancer.h"

namespace Gallery {
REGISTER(StageShow)

namespace {
struct LampMark {
  std::string object;
  float fov = 15;
  bool spare = false;
  FIELDS(LampMark, object, fov, spare)
};
struct RunningMark {
  std::string object;
  std::vector<float> move;
  FIELDS(RunningMark, object, move)
};
struct Marks {
  std::vector<LampMark> lights;
  std::vector<RunningMark> gimmicks;
  FIELDS(Marks, lights, gimmicks)
};
}  // namespace

void StageShow::Awake() {
  const Ref<GameObject> stage = Copy(stage_, Object());
  Marks marks;
  if (!FromJson(BuiltIn<TextFile>(marks_)->text, marks, marks_)) return;
  for (const LampMark& mark : marks.lights) {
    const Ref<GameObject> lamp = stage->GetBelow(mark.object);
    if (mark.spare) lamp->SetActive(false);
    else lamps_.emplace_back(lamp, mark.fov);
  }
  // Each mark needs two numbers in move, since at() throws when one is missing.
  for (const RunningMark& mark : marks.gimmicks)
    running_.push_back({stage->GetBelow(mark.object)->Get<MeshRenderer>(), {mark.move.at(0), mark.move.at(1)}});
  // The order matters: backScreenIndex of a key counts in this list.
  for (const char* name : {"BackScreen0", "BackScreen1", "BackScreen2"})
    screens_.push_back({.renderer = stage->GetBelow(name)->Get<MeshRenderer>()});
  stage->GetBelow("AudienceAreas")->SetActive(false);  // only marks, never drawn
  audience_ = GameObject::Make("Audience", stage)->Add<Audience>();
  audience_->Fill(*stage);

  all_ = ReadSongKeys(keys_);
  // Every key left has an event, so the code below and LateUpdate may read eventKey without
  // asking.
  std::erase_if(all_, [](const SongKey& key) { return !key.eventKey || key.eventKey->conditionIndex; });
  // Each film is loaded once and ahead, so TakeScreen only has to look up its name.
  for (const SongKey& key : all_)
    if (const std::string& film = key.eventKey->backscreenTextureName; !film.empty())
      if (std::ranges::find(films_, film, &std::pair<std::string, Ref<Texture>>::first) == films_.end())
        films_.emplace_back(film, BuiltIn<Texture>("concerts/backscreen/" + film));
}

void StageShow::Start() {
  dancers_.resize(6);
  // Places outside 0 to 5 are clamped; places without a dancer stay empty.
  for (const Ref<Dancer>& dancer : World::FindAll<Dancer>())
    dancers_[size_t(Clamp(dancer->Place(), 0, 5))] = dancer->Hips();
}

// isNow is false while keys are caught up after a jump. Cannons then stay still, but whatever
// lasts, such as tint and screens, is still set.
void StageShow::Take(const StageKey& key, double time, bool isNow) {
  switch (key.EventType) {
    case StageKey::Light:
      // Name and index together make the lamp's name: "Spot" and 3 mean "Spot3". The cheap look at
      // the beginning saves building the text for other lamps.
      for (Lamp& lamp : lamps_)
        if (lamp.Name().starts_with(key.lightName) && lamp.Name() == Format("{0}{1}", key.lightName, key.lightIndex))
          lamp.Take(key);
      break;
    case StageKey::Tint:
      // The fade starts from the tint last shown, so a key that comes in the middle of another
      // fade makes no leap.
      from_ = tint_;
      to_ = {key.nearAmbientColor, key.farAmbientColor};
      tintSince_ = time;
      tintSeconds_ = key.lightFadeTime;
      break;
    case StageKey::Run:
      // As size_t a negative index becomes huge and fails the comparison, too.
      if (size_t(key.uvIndex) < running_.size()) running_[size_t(key.uvIndex)].speed = key.uvAnimationTime;
      break;
    case StageKey::Screen: TakeScreen(key, time); break;
    case StageKey::Sticks: audience_->Take(key.areaFlag - 1, key.psylliumColor); break;
    case StageKey::Cannon:
      for (const Ref<Particles>& tape : tapes_)
        if (isNow) tape->Play();
      break;
    case StageKey::Confetti:
      if (!confetti_) break;
      key.endFlag ? confetti_->Stop() : confetti_->Play();
      break;
    default: break;
  }
}

void StageShow::TakeScreen(const StageKey& key, double time) {
  if (size_t(key.backScreenIndex) >= screens_.size()) return;
  Screen& screen = screens_[size_t(key.backScreenIndex)];
  // A name that is empty or unknown leaves the film that is already there.
  for (const auto& [name, film] : films_)
    if (name == key.backscreenTextureName) screen.film = film;
  screen.since = time;
  // At least 1, because ShowFilm divides by both.
  screen.framesEach = std::max(1, key.waitFrame);
  screen.cells = std::max(1, key.totalPattern);
  screen.renderer->OwnMaterial().Set("_MainTex", screen.film);
}

void StageShow::ShowTint(double moment) {
  // Half a second into a fade of 2 seconds gives 0.25. A fade of no length is over at once.
  const float share = tintSeconds_ > 0 ? Clamp01(float(moment - tintSince_) / tintSeconds_) : 1;
  tint_ = {Lerp(from_.near, to_.near, share), Lerp(from_.far, to_.far, share)};
  Material::Globals().Set("_TintNear", tint_.near);
  Material::Globals().Set("_TintFar", tint_.far);
}

// A film has 4 columns of cells and is read like a page. One cell fades into the next, so that it runs smoothly.
void StageShow::ShowFilm(Screen& screen, double moment) {
  if (!screen.film) return;
  // Half a second in, with 6 frames for each cell, at is 5: cell 5 fades into 6, and its corner is
  // (0.25, 0.75). After the last cell comes cell 0.
  const double at = (moment - screen.since) * 60 / screen.framesEach;
  const int cell = int(at) % screen.cells, next = (cell + 1) % screen.cells;
  const auto corner = [](int i) { return vec2(float(i % 4) / 4, 1 - float(i / 4 + 1) / 8); };
  Material& material = screen.renderer->OwnMaterial();
  material.Set("_Cells", vec4(corner(cell), corner(next)));
  material.Set("_Share", float(at - double(int64_t(at))));
}

void StageShow::LateUpdate() {
  const double moment = Concert::Moment();
  const bool isNew = Concert::HasJumped();
  if (isNew) {
    next_ = 0;
    if (confetti_) confetti_->Stop(true);
  }
  // The small allowance takes a key whose time equals the moment but for rounding.
  while (next_ < all_.size() && all_[next_].Time() <= moment + 1e-6) {
    const SongKey& key = all_[next_++];
    Take(*key.eventKey, key.Time(), !isNew);
  }
  ShowTint(moment);
  // In beats since the first one: at 148 a minute, a second after it is about 2.47.
  audience_->Swing(float(moment - firstBeat_) * beatsPerMinute_ / 60);
  for (Lamp& lamp : lamps_) lamp.Step(dancers_, isNew);
  for (Screen& screen : screens_) ShowFilm(screen, moment);
  for (Running& running : running_) {
    // Only the fraction is kept, so the offset does not grow and lose precision in a long song.
    running.at = glm::fract(running.at + running.way * running.speed * Now.delta);
    running.renderer->OwnMaterial().SetTiling("_MainTex", vec2(1), running.at);
  }
}
}  // namespace Gallery
