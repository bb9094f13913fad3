#include "game/screens/music/music_ranking_screen.h"

#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/units/player_guest_extension.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"
#include "game/screens/music/music_utility.h"
#include "game/screens/switch_objects.h"
#include "game/sound/sound_utility.h"
#include "game/ui/then.h"

namespace Live {
REGISTER(MusicRankingScrollCell)
REGISTER(MusicRankingScrollView)
REGISTER(MusicRankingScreen)

void MusicRankingScrollCell::SetUpData(const Api::PlayerLiveRanking& row) {
  inData_ = row;
  const Api::PlayerGuest& guest = row.GuestData;
  const size_t place = size_t(row.Rank) - 1;
  SwitchArrayObject{crowns_}.Switch(int(place));
  rankText_->value = row.Rank;
  rankText_->Object()->Parent()->SetActive(place >= crowns_.size());
  using enum ImageUtility::ImageType;
  ImageUtility::LoadAsset(cardImage_, card_sqm, {PlayerGuestExtension::GetCenterCardId(guest)});
  ImageUtility::LoadAsset(playerTitleImage_, title, {guest.TitleId});
  userNameText_->text = guest.Name;
  userLevelText_->text = Format("Lv.{0}", guest.Level);
  scoreText_->value = row.Score;
  own_->SetActive(guest.GuestKey == std::to_string(DataManager::Instance()->PlayerId()));
}
void MusicRankingScrollView::OnMovableScrollBottom(bool isMovable) {
  if (!isMovable && IsMovableScroll()) EndPositionAction();
}

void MusicRankingScreen::Awake() {
  scrollView_->EndPositionAction.Add(this, [this] { UpdateRankingList(); });
  scrollView_->NormalTapAction.Add(this, [](const Ref<MusicRankingScrollCell>& cell) {
    if (!GameManager::Instance()->IsThere("GuestProfileScene")) return;
    SoundUtility::PlaySe(SEConst::Decision);
    Session<OutGameData>().SelectGuestData = cell->InData()->GuestData;
    GameManager::Instance()->ChangeScene("GuestProfileScene");
  });

  music_ = MusicUtility::FindMusicPlayerDataByLivePlayId(Session<BasicInGamePrepareData>().LivePlayId);
  if (!music_) return;
  song_->Show(*music_);
  musicPlayerScoreText_->value = music_->SaveData ? music_->SaveData->MaxScore : 0;
  musicPlayerScoreText_->Object()->SetActive(musicPlayerScoreText_->value > 0);
}
void MusicRankingScreen::Refresh(std::function<void()> callback) {
  rows_.clear();
  page_ = 1;
  loading_.Stop();
  if (!music_) return callback();
  UpdateRankingList(std::move(callback));
}
// A page that the server refuses can be asked for again.
void MusicRankingScreen::UpdateRankingList(std::function<void()> callback) {
  if (page_ > MaxRankingPage || !loading_.IsOver() || !music_) return;
  waiting_->SetActive(true);
  loading_ = StartTask([=, this]() -> Task {
    const auto add = [this](const std::vector<Api::PlayerLiveRanking>& page) {
      ++page_;
      rows_.insert(rows_.end(), page.begin(), page.end());
      if (!page.empty() || rows_.empty()) scrollView_->Refill(rows_);
    };
    co_await ApiCallManager::Instance()->LivePlayRanking(music_->LivePlayId, page_, add);
    waiting_->SetActive(false);
    empty_->SetActive(rows_.empty());
    if (callback) callback();
  });
}

STAYING_ACTION(LIVE_MusicRanking_Refresh, OwnerObject _musicRankingScreen) {
  _musicRankingScreen.Get<MusicRankingScreen>()->Refresh(While(this, [this] { Finish(); }));
}
}  // namespace Live
