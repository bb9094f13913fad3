#include "game/stage/stage_show.h"

#include <algorithm>
#include <cmath>

#include "game/live/score_engine.h"
#include "game/live/stage_moment.h"

namespace Live {
using InGame::ScoreEngine;
using InGame::StageMoment;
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

struct ColorEvent {
  Color nearAmbientColor{1}, farAmbientColor{1};
  float lightFadeTime = 0;
  FIELDS(ColorEvent, nearAmbientColor, farAmbientColor, lightFadeTime)
};
struct RunningEvent {
  int uvIndex = 0;
  float uvAnimationTime = 1;
  FIELDS(RunningEvent, uvIndex, uvAnimationTime)
};
struct SticksEvent {
  int areaFlag = 0;  // 0: the whole audience
  Color psylliumColor{1};
  FIELDS(SticksEvent, areaFlag, psylliumColor)
};
}  // namespace

void StageShow::Awake() {
  ScoreEngine& director = *ScoreEngine::OfStage();
  director.Opened.Add(this, &StageShow::Open);
  director.EventDue.Add(this, &StageShow::Take);
  director.PerformanceChanged.Add(this, &StageShow::ShowFor);
  appeal_ = Copy(BuiltIn<GameObject>("stages/appeal/appeal"), Object());
  appeal_->SetActive(false);
}

void StageShow::Open(const Live::Complex& song) {
  const Song& next = songs_.at(size_t(song.danceId - 1) % songs_.size());
  const bool isOther = !song_ || song_->stage != next.stage;
  song_ = &next;
  if (isOther) Build();
  if (confetti_) confetti_->Stop(true);
  for (Running& running : running_) running.Change(1, 0);
  for (const Live::StageEvent& event : song.song.events)
    if (const auto film = event.As<ScreenEvent>().backscreenTextureName; !film.empty())
      if (std::ranges::find(films_, film, &std::pair<std::string, Ref<Texture>>::first) == films_.end())
        films_.emplace_back(film, BuiltIn<Texture>("concerts/backscreen/" + film));
}

void StageShow::Build() {
  if (stage_) stage_->DestroyNow();
  stage_ = Copy(BuiltIn<GameObject>(song_->stage), Object());
  lamps_.clear();
  running_.clear();
  screens_.clear();
  Marks marks;
  if (!FromJson(BuiltIn<TextFile>(song_->stage)->text, marks, song_->stage)) return;
  for (const LampMark& mark : marks.lights) {
    const Ref<GameObject> lamp = stage_->GetBelow(mark.object);
    if (mark.spare) lamp->SetActive(false);
    else lamps_.emplace_back(lamp, mark.fov);
  }
  for (const RunningMark& mark : marks.gimmicks)
    running_.push_back({stage_->GetBelow(mark.object)->Get<MeshRenderer>(), {mark.move.at(0), mark.move.at(1)}});
  for (const char* name : {"BackScreen0", "BackScreen1", "BackScreen2"})
    screens_.push_back({.renderer = stage_->GetBelow(name)->Get<MeshRenderer>()});
  stage_->GetBelow("AudienceAreas")->SetActive(false);  // only marks, never drawn
  audience_ = GameObject::Make("Audience", stage_)->Add<Audience>();
  audience_->Fill(*stage_);
}

// An appeal has a place of its own, which the lamps, screens and people of the concert do not reach.
void StageShow::ShowFor(const Live::InGame::Performance& now) {
  appeal_->SetActive(now.kind == now.Appeal);
  if (stage_) stage_->SetActive(now.kind != now.Appeal);
}

void StageShow::Take(const Live::StageEvent& event) {
  using enum Live::EventType;
  const bool isNow = !ScoreEngine::OfStage()->IsCatchingUp();
  switch (event.EventType) {
    case StageLight: {
      const auto light = event.As<LightEvent>();
      // A note that lights a lamp names it whole: "SpotLight_2".
      const std::string name =
          event.conditionIndex ? light.lightName : Format("{0}_{1}", light.lightName, light.lightIndex);
      for (Lamp& lamp : lamps_)
        if (lamp.Name() == std::string(name).erase(name.find('_'), 1)) lamp.Take(light, event.ElapsedTime);
      break;
    }
    case StageColor: {
      const auto color = event.As<ColorEvent>();
      from_ = tint_;
      to_ = {color.nearAmbientColor, color.farAmbientColor};
      tintSince_ = event.ElapsedTime;
      tintSeconds_ = color.lightFadeTime;
      break;
    }
    case UvAnimation: {
      const auto [index, speed] = event.As<RunningEvent>();
      if (size_t(index) < running_.size()) running_[size_t(index)].Change(speed, event.ElapsedTime);
      break;
    }
    case BackScreen: TakeScreen(event.As<ScreenEvent>(), event.ElapsedTime); break;
    case Psyllium: {
      const auto [area, color] = event.As<SticksEvent>();
      audience_->Take(area - 1, color);
      break;
    }
    case Cannon:
      for (const Ref<Particles>& tape : tapes_)
        if (isNow) tape->Play();
      break;
    case Confetti:
      if (!confetti_) break;
      event.endFlag ? confetti_->Stop() : confetti_->Play();
      break;
    default: break;
  }
}

void StageShow::TakeScreen(const ScreenEvent& event, double time) {
  if (size_t(event.backScreenIndex) >= screens_.size()) return;
  Screen& screen = screens_[size_t(event.backScreenIndex)];
  for (const auto& [name, film] : films_)
    if (name == event.backscreenTextureName) screen.film = film;
  screen.since = time;
  screen.framesEach = std::max(1, event.waitFrame);
  screen.cells = std::max(1, event.totalPattern);
  screen.renderer->OwnMaterial().Set("_MainTex", screen.film);
}

void StageShow::ShowTint(double moment) {
  const float share = tintSeconds_ > 0 ? Clamp01(float(moment - tintSince_) / tintSeconds_) : 1;
  tint_ = {Lerp(from_.near, to_.near, share), Lerp(from_.far, to_.far, share)};
  Material::Globals().Set("_TintNear", tint_.near * bright_);
  Material::Globals().Set("_TintFar", tint_.far * bright_);
}

// A film has 4 columns of cells and is read like a page. One cell fades into the next, so that it runs smoothly.
void StageShow::ShowFilm(Screen& screen, double moment) {
  if (!screen.film) return;
  const double at = (moment - screen.since) * 60 / screen.framesEach;
  const int cell = int(at) % screen.cells, next = (cell + 1) % screen.cells;
  const auto corner = [](int i) { return vec2(float(i % 4) / 4, 1 - float(i / 4 + 1) / 8); };
  Material& material = screen.renderer->OwnMaterial();
  material.Set("_Cells", vec4(corner(cell), corner(next)));
  material.Set("_Share", float(at - double(int64_t(at))));
}

// Before the first sound and behind the last one, lights, films and people do not stand still. With the music the
// people fall into its beat again; they swing once in two.
void StageShow::GoOn() {
  if (!StageMoment::isResting) {
    swung_ += (2 * std::round(swung_ / 2) - swung_) * 0.04f;
    return;
  }
  swung_ += Now.delta * song_->beatsPerMinute / 60;
  for (Screen& screen : screens_) screen.since -= Now.delta;
  for (Running& running : running_) running.before += Now.delta * running.speed;
}

void StageShow::LateUpdate() {
  if (!song_) return;
  const double moment = StageMoment::moment;
  constexpr double firstBeat = 0.5;
  GoOn();
  ShowTint(moment);
  audience_->Swing(float(moment - firstBeat) * song_->beatsPerMinute / 60 + swung_);
  for (Lamp& lamp : lamps_) lamp.Step(dancers_, moment, StageMoment::hasJumped);
  for (Screen& screen : screens_) ShowFilm(screen, moment);
  for (Running& running : running_)
    running.renderer->OwnMaterial().SetTiling("_MainTex", vec2(1), running.way * float(running.At(moment)));
}
}  // namespace Live
