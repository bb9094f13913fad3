#include "game/stage/stage_show.h"

#include <algorithm>
#include <cmath>

#include "engine/camera.h"
#include "game/stage/render_system.h"

namespace Live {
REGISTER(StageShow)

namespace {
struct LampMark {
  std::string object;
  float fov = 15;
  bool spare = false;
  FIELDS(LampMark, object, fov, spare)
};
struct Marks {
  std::vector<LampMark> lights;
  FIELDS(Marks, lights)
};

struct ColorEvent {
  Color nearAmbientColor{1}, farAmbientColor{1};
  float lightFadeTime = 0;
  FIELDS(ColorEvent, nearAmbientColor, farAmbientColor, lightFadeTime)
};
struct SpeedEvent {
  int uvIndex = 0;  // which timeline of the stage
  float uvAnimationTime = 1;
  FIELDS(SpeedEvent, uvIndex, uvAnimationTime)
};
struct SticksEvent {
  int areaFlag = 0;  // 0: the whole audience
  Color psylliumColor{1};
  FIELDS(SticksEvent, areaFlag, psylliumColor)
};
}  // namespace

void StageShow::Awake() {
  appeal_ = Copy(BuiltIn<GameObject>("stages/appeal/appeal"), Object());
  appeal_->SetActive(false);
}

void StageShow::FollowSong(Ref<InGame::StageMoment> song) {
  song_ = song;
  dancers_ = RenderSystem::Instance()->GetCharacterManager()->AllHips();
  InGame::ScoreEngine& director = *song->Director();
  director.Opened.Add(this, &StageShow::Open);
  director.EventDue.Add(this, &StageShow::Apply);
  director.PerformanceChanged.Add(this, &StageShow::ShowPerformance);
  // All shaders read the same tint, so each stage sets its own before it is drawn.
  song->Object()->GetBelow<Camera>()->Drawing.Add(this, [this](Camera&) {
    SetTint({tint_.near * bright, tint_.far * bright});
  });
}

void StageShow::Open(const Complex& opened) {
  const StageOfSong& next = songs_.at(size_t(opened.danceId - 1) % songs_.size());
  const bool isOther = !stageOfSong_ || stageOfSong_->stage != next.stage;
  stageOfSong_ = &next;
  if (isOther) Build();
  if (confetti_) confetti_->Stop(true);
  for (const auto& timeline : timelines_) timeline->SetAnimScale(1);
  for (const StageEvent& event : opened.song.events)
    if (const auto film = event.As<ScreenEvent>().backscreenTextureName; !film.empty())
      if (std::ranges::find(films_, film, &std::pair<std::string, Ref<Texture>>::first) == films_.end())
        films_.emplace_back(film, BuiltIn<Texture>("concerts/backscreen/" + film));
}

void StageShow::Build() {
  const std::string& name = stageOfSong_->stage;
  if (stage_) stage_->DestroyNow();
  stage_ = Copy(BuiltIn<GameObject>(name), Object());
  timelines_ = Copy(BuiltIn<GameObject>(name + "-moves"), stage_)->GetAllBelow<Pavorine::TimelineData>(Search::All);
  lamps_.clear();
  screens_.clear();
  Marks marks;
  if (!FromJson(BuiltIn<TextFile>(name)->text, marks, name)) return;
  for (const LampMark& mark : marks.lights) {
    const Ref<GameObject> lamp = stage_->GetBelow(mark.object);
    if (mark.spare) lamp->SetActive(false);
    else lamps_.emplace_back(lamp, mark.fov);
  }
  for (const char* screen : {"BackScreen0", "BackScreen1", "BackScreen2"})
    screens_.push_back({.renderer = stage_->GetBelow(screen)->Get<MeshRenderer>()});
  stage_->GetBelow("AudienceAreas")->SetActive(false);  // only marks, never drawn
  audience_ = GameObject::Make("Audience", stage_)->Add<Audience>();
  audience_->Fill(*stage_);
}

// An appeal has a scenery of its own, without the lamps, screens and audience of the concert.
void StageShow::ShowPerformance(const InGame::Performance& now) {
  appeal_->SetActive(now.kind == now.Appeal);
  if (stage_) stage_->SetActive(now.kind != now.Appeal);
}

void StageShow::Apply(const StageEvent& event) {
  using enum EventType;
  switch (event.EventType) {
    case StageLight: {
      const auto light = event.As<LightEvent>();
      // A note that switches a lamp on has its full name: "SpotLight_2".
      const std::string name =
          event.conditionIndex ? light.lightName : Format("{0}_{1}", light.lightName, light.lightIndex);
      for (Lamp& lamp : lamps_)
        if (lamp.Name() == std::string(name).erase(name.find('_'), 1)) lamp.Apply(light, event.ElapsedTime);
      break;
    }
    case StageColor: {
      const auto color = event.As<ColorEvent>();
      from_ = tint_;
      to_ = {color.nearAmbientColor, color.farAmbientColor};
      tintStart_ = event.ElapsedTime;
      tintDuration_ = color.lightFadeTime;
      break;
    }
    case UvAnimation: {
      const auto [index, speed] = event.As<SpeedEvent>();
      if (size_t(index) < timelines_.size()) timelines_[size_t(index)]->SetAnimScale(speed);
      break;
    }
    case BackScreen: ApplyToScreen(event.As<ScreenEvent>(), event.ElapsedTime); break;
    case Psyllium: {
      const auto [area, color] = event.As<SticksEvent>();
      audience_->SetColor(area - 1, color);
      break;
    }
    case Cannon:
      if (song_->Director()->IsCatchingUp()) break;  // it fired long ago
      for (const Ref<Particles>& tape : tapes_) tape->Play();
      break;
    case Confetti:
      if (!confetti_) break;
      if (event.endFlag) confetti_->Stop();
      else confetti_->Play();
      break;
    default: break;
  }
}

void StageShow::ApplyToScreen(const ScreenEvent& event, double seconds) {
  if (size_t(event.backScreenIndex) >= screens_.size()) return;
  Screen& screen = screens_[size_t(event.backScreenIndex)];
  for (const auto& [name, film] : films_)
    if (name == event.backscreenTextureName) screen.film = film;
  screen.start = seconds;
  screen.framesPerCell = std::max(1, event.waitFrame);
  screen.cells = std::max(1, event.totalPattern);
  screen.renderer->OwnMaterial().Set("_MainTex", screen.film);
}

void StageShow::FadeTint(double seconds) {
  const float share = tintDuration_ > 0 ? Clamp01(float(seconds - tintStart_) / tintDuration_) : 1;
  tint_ = {Lerp(from_.near, to_.near, share), Lerp(from_.far, to_.far, share)};
}
void StageShow::SetTint(const Tint& tint) {
  Material::Globals().Set("_TintNear", tint.near);
  Material::Globals().Set("_TintFar", tint.far);
}

// The texture of a film has 4 columns of cells, which follow each other like words on a page. One cell fades into the
// next.
void StageShow::ShowFilm(Screen& screen, double seconds) {
  if (!screen.film) return;
  const double position = (seconds - screen.start) * 60 / screen.framesPerCell;
  const int cell = int(position) % screen.cells, next = (cell + 1) % screen.cells;
  const auto corner = [](int i) { return vec2(float(i % 4) / 4, 1 - float(i / 4 + 1) / 8); };
  Material& material = screen.renderer->OwnMaterial();
  material.Set("_Cells", vec4(corner(cell), corner(next)));
  material.Set("_Share", float(position - double(int64_t(position))));
}

// Before the first sound and after the last one, films and audience go on moving. When the music plays again, the
// audience slowly returns to its beat; one swing takes two beats.
void StageShow::MoveWithoutMusic() {
  if (!song_->IsResting()) {
    extraBeats_ += (2 * std::round(extraBeats_ / 2) - extraBeats_) * 0.04f;
    return;
  }
  extraBeats_ += Now.delta * stageOfSong_->beatsPerMinute / 60;
  for (Screen& screen : screens_) screen.start -= Now.delta;
}

void StageShow::LateUpdate() {
  if (!stageOfSong_) return;
  const double seconds = song_->Seconds();
  constexpr double firstBeat = 0.5;
  MoveWithoutMusic();
  FadeTint(seconds);
  audience_->Swing(float(seconds - firstBeat) * stageOfSong_->beatsPerMinute / 60 + extraBeats_);
  for (Lamp& lamp : lamps_) lamp.Update(dancers_, seconds, song_->HasJumped());
  for (Screen& screen : screens_) ShowFilm(screen, seconds);
}
}  // namespace Live
