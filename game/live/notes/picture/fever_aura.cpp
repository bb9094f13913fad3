#include "game/live/notes/picture/fever_aura.h"

#include <cmath>

#include <glm/ext/scalar_constants.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/tween.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/settings/local_data_manager.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(FeverAura)

void FeverAura::Awake() {
  for (size_t i = 0; i < 10; ++i) {
    const Ref<Stroke> line = GameObject::Make("Line", Object())->Add<Stroke>();
    line->width = i < 5 ? 9 : 5;
    line->color = i < 5 ? kWhite : Look::lines[i - 5];
    lines_.push_back(line);
  }
  for (int i = 0; i < 5; ++i) signs_.push_back(GameObject::Make("Sign", Object())->Add<Image>());
  SetStrength(0);
}

// A group would fade as one picture, which is as large as the screen and costs as much as the dancers.
void FeverAura::SetStrength(float strength) {
  strength_ = strength;
  for (size_t i = 0; i < lines_.size(); ++i) lines_[i]->color.a = strength * (i < 5 ? 0.35f : 1);
  for (const Ref<Image>& sign : signs_) sign->color.a = strength;
}

void FeverAura::Follow(MusicGameManager& game) {
  game_ = &game;
  game.feverManager.FeverChanged.Add(this, &FeverAura::OnFeverChanged);
}

void FeverAura::OnFeverChanged(bool isFever) {
  const SettingData& settings = LocalDataManager::Settings();
  const bool isVideo = game_->Parameter().inGameType == InGameType::MV;
  isOn_ = isFever && (isVideo ? settings.isMvFeverPerformance : settings.isLiveFeverPerformance);
  if (!isOn_) return;
  since_ = game_->notes.ElapsedTime();
  SetupAttribute(Session<InGameLiveParameter>().MusicAttribute);
}

// Devices that only manage the simplest stage show no signs.
void FeverAura::SetupAttribute(AttributeType attribute) {
  const auto session = DataManager::Instance();
  const bool isVideo = game_->Parameter().inGameType == InGameType::MV;
  const auto spec = isVideo ? session->DanceModeSpecMV() : session->DanceModeSpec();
  constexpr const char* names[] = {"look/parts/attr-sharp", "look/parts/attr-flat", "look/parts/attr-natural"};
  const bool isOne = attribute >= AttributeType::Active && attribute <= AttributeType::Pretty;
  for (size_t i = 0; i < signs_.size(); ++i) {
    attributes_[i] = isOne ? size_t(attribute) - 1 : i % 3;
    signs_[i]->sprite = BuiltIn<Sprite>(names[attributes_[i]]);
    signs_[i]->Object()->size = vec2(52);
    signs_[i]->Object()->SetActive(spec != GameConst::DanceModeSpec::Low3D);
  }
}

void FeverAura::LateUpdate() {
  if (!isOn_) {
    if (strength_ > 0) SetStrength(std::max(0.0f, strength_ - 0.1f));
    return;
  }
  if (size_ != Object()->Area().size) Lay();
  const double time = game_->notes.ElapsedTime() - since_;
  Run(time);
  const double beats = time * game_->Parameter().complex->chart.bpm / 60;
  MoveSigns(beats);
  // Brightest on every second one; the first two belong to the run.
  SetStrength(beats < 2 ? 1 : 0.2f + 0.8f * float(std::abs(std::cos(beats * 3.1415927 / 2))));
}

// Each line starts a little after the one outside it. Its tail follows until the line has left the gauge.
void FeverAura::Run(double seconds) {
  for (size_t i = 0; i < lines_.size(); ++i) {
    const float time = float(seconds) - 0.03f * float(i % 5);
    lines_[i]->end = EaseAt(Ease::OutCubic, Clamp01(time / 0.42f));
    lines_[i]->begin = frame_[i % 5] * EaseAt(Ease::InOutSine, Clamp01((time - 0.1f) / 0.42f));
  }
}

// They pop up one after the other where the lines have come to, from the left side to the right one. Active ones hop on
// the beat, cool ones sway, pretty ones turn, and songs of all attributes have all of them.
void FeverAura::MoveSigns(double beats) {
  const float x = size_.x / 2 - 34, low = 34 - size_.y / 2;
  const vec2 places[] = {{-x, -20}, {-x, low}, {0, low}, {x, low}, {x, -20}};
  for (size_t i = 0; i < signs_.size(); ++i) {
    const Ref<GameObject> sign = signs_[i]->Object();
    const float come = EaseAt(Ease::OutBack, Clamp01(2 * float(beats) - 0.4f - 0.3f * float(i)));
    const auto wave = float(std::sin((beats + double(i) / 2) * glm::pi<double>()));
    const size_t way = attributes_[i];
    sign->localPosition = vec3(places[i] + vec2(0, way == 0 ? 18 * std::abs(wave) : 0), 0);
    sign->localScale = vec3(vec2(std::max(come, 0.01f)), 1);
    sign->SetLocalAngles({0, 0, way == 1 ? 16 * wave : way == 2 ? -45 * float(beats) : 0});
  }
}

// The path leads from the left end of the gauge to the left edge, along the lower edge and up the right one, where the
// lines end at different heights.
void FeverAura::Lay() {
  constexpr float ends[] = {196, 236, 210, 250, 224};
  constexpr float arch = 216, radius = 200;  // distance of the arch's centre from the upper edge, and its outer radius
  size_ = Object()->Area().size;
  const vec2 out(std::cos(glm::radians(147.6f)), std::sin(glm::radians(147.6f))), down(-out.y, out.x);
  for (size_t i = 0; i < lines_.size(); ++i) {
    const float aside = 7 * float(i % 5), inset = 8 + aside, turn = 60 - inset;
    const float x = size_.x / 2 - inset, low = inset - size_.y / 2, high = size_.y / 2 - ends[i % 5];
    const vec2 from = vec2(0, size_.y / 2 - arch) + out * (radius - aside);
    const float level = size_.y / 2 - 150 - aside;
    const vec2 bend = from + down * ((level - from.y) / down.y);
    lines_[i]->points = {from, bend, {-x, level}, {-x, low}, {x, low}, {x, high}};
    lines_[i]->turn = turn;

    // The length that a round corner saves.
    const auto saved = [&](float angle) { return turn * (2 * std::tan(angle / 2) - angle); };
    const float corner = saved(glm::radians(90.0f));
    const float before = glm::distance(from, bend) + bend.x + x + level - high - saved(glm::radians(57.6f)) - corner;
    frame_[i % 5] = before / (before + high - low + 2 * x + high - low - 2 * corner);
  }
}
}  // namespace Live::InGame
