#include "game/live/screens/dialogs/dialog_pause.h"

#include <algorithm>

#include "game/data/master/queries/songs.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(DialogPause)

void DialogPause::Open(const InGameCore& core) {
  const InGameLiveParameter& live = core.parameter;
  jacket_->sprite = BuiltIn<Sprite>(Format("places/covers/jacket_{0:00000000}", live.MusicId));
  const bool hasTables = MasterDataDatabase::ExistTable<MasterMusic>();  // else it was opened for this song alone
  const MasterMusic* const music = hasTables ? MasterMusicUtility::FetchMasterMusic(live.MusicId) : nullptr;
  title_->text = music ? music->Name() : live.MusicResource;
  const bool hasAttribute =
      live.MusicAttribute >= AttributeType::Active && live.MusicAttribute <= AttributeType::Pretty;
  attribute_->Object()->SetActive(hasAttribute);
  if (hasAttribute) {
    constexpr std::string_view signs[] = {"sharp", "flat", "natural"};
    attribute_->sprite = BuiltIn<Sprite>(Format("look/parts/attr-{0}", signs[size_t(live.MusicAttribute) - 1]));
  }
  SetDifficulty(live.Difficulty, live.MusicDifficulty);
  const float length = SoundSystem::Manager()->GetLength();
  position_->share = length > 0 ? std::clamp(float(core.scoreTime.ElapsedTime()) / length, 0.0f, 1.0f) : 0;

  lines_->gap = 2;
  Animate(lines_, lines_->gap, 1, 0.24f, Ease::OutQuart);
}

void DialogPause::SetDifficulty(DifficultyType difficulty, int level) {
  struct Look {
    const char *name, *sign;
    Color color;
  };
  constexpr Look looks[] = {{"EASY", "easy", {0.133f, 0.722f, 0.576f, 1}},
                            {"NORMAL", "normal", {0.961f, 0.643f, 0, 1}},
                            {"HARD", "hard", {1, 0.302f, 0.369f, 1}},
                            {"EXPERT", "expert", {0.639f, 0.098f, 0.357f, 1}}};
  const size_t index = size_t(difficulty) - 1;
  const bool isKnown = index < std::size(looks);  // a tutorial has none
  difficulty_->Object()->SetActive(isKnown);
  if (!isKnown) return;
  const Look& look = looks[index];
  difficulty_->color = look.color;
  sign_->sprite = BuiltIn<Sprite>(Format("look/parts/diff-{0}-white", look.sign));
  level_->text = level ? Format("{0} {1}", look.name, level) : look.name;
  difficulty_->Object()->size.x = 62 + level_->WantedSize().x;
}

// The lines meet, and fade when the music is back.
Task DialogPause::Close() {
  constexpr float seconds = 0.24f;
  window_->Object()->Get<Ui::Sheets>()->GoBack();
  window_->Leave();
  Animate(curtain_, curtain_->color.a, 0, seconds, Ease::Linear);
  co_await Animate(lines_, lines_->gap, 0, seconds, Ease::InOutCubic);
  curtain_->isTouchable = false;
  Animate(lines_, lines_->color.a, 0, 0.16f, Ease::Linear).Then([object = Object()] { object->Destroy(); });
}
}  // namespace Live::InGame
