#include "game/live/screens/song_label.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/songs.h"

namespace Live::InGame {
REGISTER(SongLabel)

void SongLabel::Show(const InGameLiveParameter& live) {
  const bool hasTables = MasterDataDatabase::ExistTable<MasterMusic>();  // there are none without a server
  // Festivals take up songs under numbers of their own; the cover is that of the first.
  const MasterMusic* const first =
      hasTables ? MasterDataDatabase::FetchOne<&MasterMusic::MusicResource>(live.MusicResource) : nullptr;
  ImageUtility::LoadAsset(jacket_, ImageUtility::ImageType::Jacket, {first ? first->MusicId : live.MusicId});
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
}

void SongLabel::SetDifficulty(DifficultyType difficulty, int level) {
  struct Look {
    const char *name, *sign;
    Color color;
  };
  constexpr Look looks[] = {{"EASY", "easy", {0.133f, 0.722f, 0.576f, 1}},
                            {"NORMAL", "normal", {0.961f, 0.643f, 0, 1}},
                            {"HARD", "hard", {1, 0.302f, 0.369f, 1}},
                            {"EXPERT", "expert", {0.639f, 0.098f, 0.357f, 1}}};
  const size_t index = size_t(difficulty) - 1;
  const bool isKnown = index < std::size(looks);  // tutorials and music videos have no difficulty
  difficulty_->Object()->SetActive(isKnown);
  if (!isKnown) return;
  const Look& look = looks[index];
  difficulty_->color = look.color;
  sign_->sprite = BuiltIn<Sprite>(Format("look/parts/diff-{0}-white", look.sign));
  level_->text = level ? Format("{0} {1}", look.name, level) : look.name;
  difficulty_->Object()->size.x = 62 + level_->WantedSize().x;
}
}  // namespace Live::InGame
