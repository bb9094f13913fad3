#include "game/app/flow/popups/songs/release_music_popup.h"

#include <algorithm>

#include "engine/assets.h"
#include "game/data/assets/image_utility.h"
#include "game/data/texts/message_manager.h"

namespace Live {
REGISTER(ReleaseMusicCell)
REGISTER(ReleaseMusicScroll)
REGISTER(ReleaseMusicPopup)

void ReleaseMusicCell::UpdateData(const MusicSelectData& song) {
  const MasterMusic* const music = song.MasterMusic();
  if (!music) return;
  ImageUtility::LoadAsset(jacket_, ImageUtility::ImageType::Jacket, {song.MusicId});
  musicTitle_->text = music->Name();
  constexpr std::string_view signs[] = {"sharp", "flat", "natural"};
  const size_t attribute = size_t(music->Attribute) - 1;
  attributeIcon_->Object()->SetActive(attribute < std::size(signs));
  if (attribute < std::size(signs))
    attributeIcon_->sprite = BuiltIn<Sprite>(Format("look/parts/attr-{0}", signs[attribute]));
  using enum DifficultyType;
  constexpr std::pair<DifficultyType, std::string_view> names[] = {
      {Easy, "EASY"}, {Normal, "NORMAL"}, {Hard, "HARD"}, {Expert, "EXPERT"}, {MusicVideo, "MV"}};
  for (size_t i = 0; i < difficulties_.size(); ++i) {
    const std::shared_ptr<MusicPlayerData> live = song.GetPlayerData(names[i].first);
    difficulties_[i]->SetActive(bool(live));
    if (!live) continue;
    const int level = live->MasterLivePlay() ? live->MasterLivePlay()->ViewDifficulty : 0;
    const Ref<Text> text = difficulties_[i]->GetBelow<Text>();
    text->text = level && names[i].first != MusicVideo ? Format("{0} {1}", names[i].second, level) : names[i].second;
    difficulties_[i]->size.x = text->WantedSize().x + 56;
  }
}

// A new song comes with its easy difficulty.
ReleaseMusicPopup::ReleaseType ReleaseMusicPopup::TypeOf(const std::vector<MusicSelectData>& releasedList) {
  if (releasedList.size() != 1) return ReleaseType::Music;
  const std::vector<DifficultyType> difficulties = releasedList.front().GetDifficultyList();
  if (std::ranges::count(difficulties, DifficultyType::Easy)) return ReleaseType::Music;
  const bool isVideo = difficulties.size() == 1 && difficulties.front() == DifficultyType::MusicVideo;
  return isVideo ? ReleaseType::Mv : ReleaseType::Difficulty;
}
void ReleaseMusicPopup::Open(std::vector<MusicSelectData> releasedList) {
  constexpr const char* headings[] = {"WRD70030028", "Release.Difficulty", "Release.Video"};
  // A song of an event may still be locked among the others, so they are not announced alike.
  const bool isEvent = !releasedList.empty() && std::ranges::all_of(releasedList, [](const MusicSelectData& song) {
    return song.MasterMusic() && song.MasterMusic()->EventId;
  });
  const ReleaseType type = TypeOf(releasedList);
  heading_->text = TextOf(isEvent && type == ReleaseType::Music ? "Release.EventSongs" : headings[size_t(type)]);
  const bool isSingle = releasedList.size() == 1;
  // The cover of a single song rises above the window; a list needs a higher one, with room for up to three rows.
  constexpr float rowHeight = 92, coverHeight = 124, headingBelowCover = 126, heading = 32;
  const float listHeight = 244 + rowHeight * float(std::min<size_t>(releasedList.size(), 3));
  if (!singleHeight_) singleHeight_ = Contents()->size.y;
  Contents()->size.y = isSingle ? singleHeight_ : listHeight;
  ShowTransformData.positionY = isSingle ? 0 : coverHeight / 2;
  HideTransformData.positionY = ShowTransformData.positionY - 24;
  heading_->Object()->localPosition.y -=
      (isSingle ? headingBelowCover : heading) - std::exchange(headingY_, isSingle ? headingBelowCover : heading);
  singleCell_->Object()->SetActive(isSingle);
  multipleCells_->Object()->SetActive(releasedList.size() > 1);
  if (isSingle) singleCell_->UpdateData(releasedList.front());
  else if (!releasedList.empty()) multipleCells_->Activate(std::move(releasedList));
  Open();
}
}  // namespace Live
