#include "game/live/screens/effect_game_clear.h"

#include <cmath>

#include "engine/tween.h"
#include "game/data/master/queries/cards.h"
#include "game/data/player/player_data_utility.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(EffectGameClear)

namespace {
constexpr float kWholeTime = 2;                     // seconds of the whole effect
constexpr float kStayTime = 1, kLeaveTime = 0.28f;  // seconds for which lines and letters stay, and in which they leave
constexpr float kConfettiTime = 1.9f;
constexpr float kMiddle = 154;  // height of the five lines
}  // namespace

void EffectGameClear::Awake() {
  const auto letter = [](std::string_view name, vec2 place) {
    return Letter{BuiltIn<Sprite>(Format("look/clear/{0}", name)), place};
  };
  constexpr float large = 185, small = 300;
  fullCombo_ = {
      letter("full-f", {-88.7f, small}), letter("full-u", {-27.9f, small}),   letter("full-l", {32.2f, small}),
      letter("full-l", {89.3f, small}),  letter("combo-1", {-242.8f, large}), letter("combo-2", {-128.1f, large}),
      letter("combo-3", {0, large}),     letter("combo-4", {127.1f, large}),  letter("combo-5", {241.7f, large})};
  clear_ = {letter("clear-1", {-219, large}), letter("clear-2", {-110.5f, large}), letter("clear-3", {-6.2f, large}),
            letter("clear-4", {104.3f, large}), letter("clear-5", {219, large})};
  disc_ = BuiltIn<Sprite>("look/notes/bead");
}

Task EffectGameClear::Play(Ref<InGameCore> core) {
  isFullCombo_ = core->musicGame.IsFullCombo();
  since_ = Now.time;
  Cheer(*core);
  co_await Seconds(kWholeTime);
}

void EffectGameClear::Cheer(const InGameCore& core) const {
  using Sound = LiveSoundManager::FixedSoundType;
  const auto sounds = SoundSystem::Manager();
  sounds->PlayInGameFixedSE(isFullCombo_ ? Sound::SE_FULLCOMBO : Sound::SE_GAMECLEAR, false);
  if (isFullCombo_) sounds->PlayInGameSe(FixedSoundConst::CALL_SECRET_FULL);
  else sounds->PlayInGameFixedSE(Sound::SE_CHEER, false);
  // Without the dancers it is the card of the unit's first member who is glad.
  const InGameLiveParameter& live = Session<InGameLiveParameter>();
  const std::vector<int>& cards = live.UnitData.MainCardNoList;
  const int first = cards.empty() ? 0 : PlayerDataUtility::FindPlayerCardId(cards.front());
  const MasterCard* const card =
      first && core.scoreEngine.isFlat && !isFullCombo_ ? MasterCardUtility::FetchMasterCard(first) : nullptr;
  if (card) return sounds->PlayInGameCardVoice(card->VoiceId, LiveSoundManager::CardVoiceType::LiveEnd);
  constexpr int clearVoice = 27, fullComboVoice = 28;
  sounds->PlayInGameSystemCharacterVoice(live.LeaderId(), isFullCombo_ ? fullComboVoice : clearVoice, 0);
}

void EffectGameClear::LateUpdate() {
  if (Now.time < since_ + kWholeTime + 0.1) Rebuild();
}

void EffectGameClear::Build(Shape& shape) {
  const float age = float(Now.time - since_);
  if (age >= kWholeTime) return;
  Pen pen(shape);
  const float gone = Clamp01((age - kStayTime) / kLeaveTime);
  DrawLines(pen, age, gone);
  if (isFullCombo_) DrawConfetti(pen, age);
  float start = 0.1f;  // the lines have reached the letters by then
  for (const Letter& letter : isFullCombo_ ? fullCombo_ : clear_) {
    const float fallen = Clamp01((age - start) / 0.24f);
    start += 0.03f;
    if (fallen <= 0 || gone >= 1) continue;
    const float fall = EaseAt(Ease::OutBack, fallen);
    pen.Draw(letter.sprite, letter.place + vec2(0, 140 * (1 - fall) + 40 * gone * gone), 1,
             {1, 1, 1, std::min(fallen * 4, 1 - gone)});
  }
}

// The lines run from the left edge to the right one, each a little after the one above it, and leave in the same way.
void EffectGameClear::DrawLines(Pen& pen, float age, float gone) const {
  const float edge = Object()->Area().size.x / 2 + 20;
  const auto draw = [&](size_t i, float width, const Color& color) {
    const float late = 0.03f * float(i), y = kMiddle + 44 - 22 * float(i);
    const float front = EaseAt(Ease::OutCubic, Clamp01((age - late) / 0.28f));
    const float back = EaseAt(Ease::InCubic, Clamp01(gone * 1.4f - late * 3));
    if (front > back) pen.Dash(disc_, {edge * (2 * back - 1), y}, {edge * (2 * front - 1), y}, width, color);
  };
  for (size_t i = 0; i < 5; ++i) draw(i, 24, kWhite);
  for (size_t i = 0; i < 5; ++i) draw(i, 14, Look::lines[i]);
}

// Pieces of paper jump out from behind the letters and fall.
void EffectGameClear::DrawConfetti(Pen& pen, float age) const {
  constexpr int count = 60;
  constexpr float start = 0.3f;
  const float time = age - start;
  if (time <= 0) return;
  for (int i = 0; i < count; ++i) {
    const auto chance = [i](int of) {
      const float wild = std::sin(float(i) * 12.9898f + float(of) * 78.233f) * 43758.547f;
      return wild - std::floor(wild);
    };
    const float slowed = (1 - std::exp(-2.2f * time)) / 2.2f;  // air resistance
    const vec2 speed{(chance(1) - 0.5f) * 2600, 300 + 900 * chance(2)};
    const vec2 place = vec2((chance(3) - 0.5f) * 500, kMiddle) + speed * slowed - vec2(0, 260 * time * time);
    const float turn = chance(4) * 6 + time * (2 + 4 * chance(5));
    const vec2 half = vec2(std::cos(turn), std::sin(turn)) * (9 * std::abs(std::cos(turn * 1.7f)) + 1);
    Color color = Look::lines[i % 5];
    color.a = Clamp01((kConfettiTime - age) / 0.3f);
    pen.Dash(disc_, place - half, place + half, 11, color);
  }
}
}  // namespace Live::InGame
