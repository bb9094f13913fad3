#include "game/live/screens/gameover.h"

#include <algorithm>

#include "engine/tween.h"
#include "game/data/texts/message_manager.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(FallingCurtain)
REGISTER(Gameover)

static constexpr float kFallen = 0, kRisen = 900;

void FallingCurtain::Build(Shape& shape) {
  constexpr Color light{0.945f, 0.275f, 0.345f, 1}, dark{0.886f, 0.231f, 0.306f, 1}, fold{0.788f, 0.173f, 0.271f, 0.5f};
  constexpr float stripe = 80, shade = 26, hem = -220, top = 800, pitch = 15;
  constexpr int half = 14;  // half the number of stripes, enough for the widest screen
  shape.Use(nullptr);
  for (int i = -half; i < half; ++i) {
    const float left = stripe * float(i);
    shape.AddRect({{left, hem}, {stripe, top - hem}}, {}, i % 2 ? dark : light);
    shape.AddRect({{left + stripe - shade, hem}, {shade, top - hem}}, {}, fold);
  }
  for (const bool isEdge : {true, false})
    for (int line = 0; line < 5; ++line) {
      const float y = hem + 12 - pitch * float(line);
      const vec2 way[] = {{-stripe * half, y}, {stripe * half, y}};
      shape.AddStroke(way, isEdge ? 18 : 10, isEdge ? kWhite : Look::lines[line]);
    }
}

void Gameover::ShowContents(bool isShown) {
  for (const Ref<GameObject>& part : contents_) part->SetActive(isShown);
}

void Gameover::StartAnime(const InGameCore& core) {
  SoundSystem::Manager()->PlayInGameFixedSE(LiveSoundManager::FixedSoundType::SE_GAMEOVER, false);
  const InGameLiveParameter& live = Session<InGameLiveParameter>();
  const auto& unit = live.characterUnitData;
  const int member = RandomInt(0, std::max(1, int(unit.size())));
  const int person = unit.empty() ? 1 : unit[size_t(member)].characterId;
  speaker_->Say(person, TextOf(Format("WRD410{0}3401", person)));
  score_->value = core.musicGame.data.Score;
  curtain_->localPosition.y = kRisen;
  ShowContents(false);
  stage_->Hide();
  Animate(curtain_, curtain_->localPosition.y, kFallen, 0.7f, Ease::InCubic).Then([=, this] {
    ShowContents(true);
    stage_->Open(*Object()->Parent(), live, false);
    stage_->Film(member, ResultStage::Consoling);
    constexpr int gameOverVoice = 34;
    SoundSystem::Manager()->PlayInGameSystemCharacterVoice(person, gameOverVoice, 0);
  });
}

void Gameover::HideAllObject() {
  ShowContents(false);
  stage_->Close();
  Animate(curtain_, curtain_->localPosition.y, kRisen, 0.42f, Ease::InCubic).Then([object = Object()] {
    object->Destroy();
  });
}
}  // namespace Live::InGame
