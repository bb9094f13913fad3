#include "game/screens/music/select/music_select_screen.h"

#include <algorithm>
#include <map>

#include "engine/program.h"
#include "game/api/api_call_manager.h"
#include "game/api/live_session.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/songs/cost_rate_popup.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/play_targets.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/events/event_way.h"
#include "game/screens/music/music_resources.h"
#include "game/screens/music/music_utility.h"
#include "game/screens/music/prepare/in_game_data_holder.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"
#include "game/ui/core_logic.h"

namespace Live {
REGISTER(MusicConditionChanger)
REGISTER(MusicSelectScreen)

static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }
static constexpr std::string_view kLikedSong = "LikedSong";

void MusicConditionChanger::OnChangedData(const MusicCategory& category) {
  static const std::map<MusicCategory, const char*> names = {{MusicCategory::Normal, "Music.Normal"},
                                                             {MusicCategory::Limited, "Music.Limited"},
                                                             {MusicCategory::Event, "Music.Event"}};
  const auto name = names.find(category);
  conditionText_->text = name == names.end() ? "" : TextOf(name->second);
}

// ---- the player's choices

void MusicSelectScreen::Awake() {
  InstantBehaviour::Awake();
  scrollView_->Focused.Add(this, &MusicSelectScreen::OnFocused);
  for (const DifficultyToggle& one : difficultyToggles_)
    one.toggle->Changed.Add(this, [this, difficulty = one.difficulty](bool isOn) {
      if (!isOn || difficulty == difficulty_) return;
      difficulty_ = difficulty;
      scrollView_->UpdateCellsData(difficulty);
    });
  const auto open = [this](bool isOn) {
    if (isOn) ShowSongs(current_ ? current_->MusicId : 0);
  };
  for (const Ref<Toggle>& tab : tabs_) tab->Changed.Add(this, open);
  liked_->Changed.Add(this, open);
  heart_->Changed.Add(this, [this](bool isOn) {
    if (current_) Flags().FlagChange(isOn, kLikedSong, {current_->MusicId});
    ShowTabs();
  });
  rehearsal_->Changed.Add(this, [this](bool isOn) {
    mode_ = isOn ? LivePlayOptionMode::Rehearsal : LivePlayOptionMode::Normal;
    ShowTickets();
    UpdateSelectedMusicInfo();
  });
  playButton_->Clicked.Add(this, &MusicSelectScreen::ExecuteCurrentMusic);
}
void MusicSelectScreen::OnSelectMusicCategoryTab(MusicCategory category) {
  if (category == MusicCategory::NONE || category == category_) return;
  category_ = category;
  ShowTabs();
  ShowSongs(0);
  ShowNews();
}
void MusicSelectScreen::SetCurrentCostRate(CostRateType rate) {
  costRate_ = rate;
  ShowCost();
}

// ---- the songs

void MusicSelectScreen::Initialize(std::function<void()> finishCallback) {
  difficulty_ = DifficultyType::Easy;
  category_ = MusicCategory::Normal;
  const auto remembered =
      MusicUtility::FindMusicPlayerDataByLivePlayId(DataManager::Instance()->FocusMusicSelectData.livePlayId);
  if (remembered) {
    difficulty_ = remembered->Difficulty;
    category_ = remembered->MusicCondition;
  }
  // A refusal has been told by a dialog. The songs are shown as they were last known.
  const auto show = [=, this] {
    Refresh();
    ShowSongs(remembered ? remembered->MusicId : 0);
    StartTask(EventUtility::TellDailyItems());
    finishCallback();
  };
  loading_.Stop();
  if (!LiveSession::HasPlayer()) return show();
  loading_ = StartTask(ApiCallManager::Instance()->UpdatePlayerMusicList(show, [=](const std::string&) { show(); }));
}

void MusicSelectScreen::Refresh() {
  songs_ = MusicDataUtility::CreateMusicSelectDataList(MusicUtility::MusicPlayerDataList());
  std::erase_if(songs_, [](const MusicSelectData& song) {
    const MusicPlayerData& any = *song.playerData.front();
    return !MusicSelectUtility::IsInDisplayableTime(any) ||
           !MusicSelectUtility::IsSelectableConditionInMusicSelect(any);
  });
  std::ranges::stable_sort(songs_, {}, [](const MusicSelectData& song) { return song.MasterMusic()->SortNum; });
  ShowTickets();
  ShowCategories();
  ShowTabs();
  ShowNews();
  ChangeDifficultyTab(difficulty_);
  if (scrollView_->IsInitialized()) ShowSongs(current_ ? current_->MusicId : 0);
}
// A rehearsal costs a ticket.
void MusicSelectScreen::ShowTickets() {
  const int tickets = MusicUtility::GetHasRehearsalTicketCount();
  rehearsal_->Object()->SetActive(tickets > 0);
  if (tickets < 1) return rehearsal_->SetOn(false);
  rehearsal_->Object()
      ->GetBelow<Text>(Search::All)
      ->Say(rehearsal_->IsOn() ? MessageId("Music.Rehearsing") : MessageId("Music.Rehearsal"),
            {std::to_string(tickets), std::to_string(tickets - 1)});
}
void MusicSelectScreen::ShowCategories() {
  std::vector<MusicCategory> categories;
  for (const MusicSelectData& song : songs_) categories.push_back(MusicCategory(song.MasterMusic()->MusicCondition));
  std::ranges::sort(categories);
  categories.erase(std::unique(categories.begin(), categories.end()), categories.end());
  if (!std::ranges::count(categories, category_))
    category_ = categories.empty() ? MusicCategory::NONE : categories.front();
  musicConditionChanger_->Object()->SetActive(categories.size() > 1);
  musicConditionChanger_->onChanged.Remove(this);  // this choice is not the player's
  musicConditionChanger_->RefreshData(std::move(categories));
  musicConditionChanger_->ChangeByData(category_);
  musicConditionChanger_->onChanged.Add(this, &MusicSelectScreen::OnSelectMusicCategoryTab);
}
// A tab without any song of the category cannot be chosen.
void MusicSelectScreen::ShowTabs() {
  const auto has = [this](auto belongs) {
    return std::ranges::any_of(songs_, [&](const MusicSelectData& song) {
      return MusicCategory(song.MasterMusic()->MusicCondition) == category_ && belongs(song);
    });
  };
  for (size_t i = 1; i < tabs_.size(); ++i)
    tabs_[i]->isUsable = has([=](const MusicSelectData& song) { return song.MasterMusic()->Attribute == int(i); });
  liked_->isUsable = has([](const MusicSelectData& song) { return Flags().IsFlag(kLikedSong, {song.MusicId}); });
  const bool isEmpty = std::ranges::any_of(tabs_, [](const auto& tab) { return tab->IsOn() && !tab->isUsable; });
  if (isEmpty || (liked_->IsOn() && !liked_->isUsable)) tabs_.front()->SetOn(true);
}
bool MusicSelectScreen::Belongs(const MusicSelectData& song) const {
  const MasterMusic& master = *song.MasterMusic();
  if (MusicCategory(master.MusicCondition) != category_) return false;
  if (liked_->IsOn()) return Flags().IsFlag(kLikedSong, {song.MusicId});
  const auto tab = std::ranges::find_if(tabs_, [](const Ref<Toggle>& one) { return one->IsOn(); });
  const auto attribute = tab == tabs_.end() ? 0 : tab - tabs_.begin();
  return !attribute || master.Attribute == attribute;
}
void MusicSelectScreen::ShowSongs(int musicId) {
  std::vector<MusicSelectData> songs;
  std::ranges::copy_if(songs_, std::back_inserter(songs), [this](const auto& song) { return Belongs(song); });
  scrollView_->Activate(std::move(songs), difficulty_, musicId);
}
// The number of new songs at each difficulty.
void MusicSelectScreen::ShowNews() {
  for (const DifficultyToggle& one : difficultyToggles_) {
    const auto isNew = [&](const MusicSelectData& song) {
      const auto music = song.GetPlayerData(one.difficulty);
      return music && music->MusicCondition == category_ && MusicSelectUtility::IsNew(music.get());
    };
    if (const auto badge = one.toggle->Object()->GetBelow<CountBadge>(Search::All))
      badge->SetCount(int(std::ranges::count_if(songs_, isNew)));
  }
}
void MusicSelectScreen::ChangeDifficultyTab(DifficultyType difficulty) {
  auto tab = std::ranges::find(difficultyToggles_, difficulty, &DifficultyToggle::difficulty);
  if (tab == difficultyToggles_.end()) tab = difficultyToggles_.begin();
  difficulty_ = tab->difficulty;
  tab->toggle->SetOn(true);
}

// ---- the song in the middle

bool MusicSelectScreen::IsVideo() const { return MusicSelectUtility::IsMusicVideo(current_.get()); }

void MusicSelectScreen::OnFocused() {
  const MusicSelectData& song = *scrollView_->FocusedSong();
  current_ = song.GetPlayerData(difficulty_);
  if (current_) DataManager::Instance()->FocusMusicSelectData.livePlayId = current_->LivePlayId;
  for (const DifficultyToggle& one : difficultyToggles_) {
    const auto music = song.GetPlayerData(one.difficulty);
    const MasterLivePlay* const live = music ? music->MasterLivePlay() : nullptr;
    for (const Ref<Ui::Digits>& level : one.toggle->Object()->GetAllBelow<Ui::Digits>(Search::All))
      level->value = live ? live->ViewDifficulty : 0;
    if (const auto lock = one.toggle->Object()->GetBelow("Lock"))
      lock->SetActive(!MusicSelectUtility::IsUnlock(music.get()));
  }
  UpdateSelectedMusicInfo();
}

void MusicSelectScreen::UpdateSelectedMusicInfo() {
  ShowPlayButton();
  if (!current_) return;
  VX::CoreLogic::BroadcastEventToTarget(updateSelectedMusicInfoFsm, "LIVE/MusicSelect/UpdateSelectedMusicInfo");
  const MasterMusic& song = *current_->MasterMusic();
  info_.title->SetText(song.Name());
  info_.credits->text = song.Singer() + "　" + song.Composer();
  info_.tempo->value = song.Bpm;
  info_.score->value = current_->SaveData ? current_->SaveData->MaxScore : 0;
  info_.combo->value = current_->SaveData ? current_->SaveData->MaxCombo : 0;
  info_.attribute->sprite = AttributeSign(song.Attribute);
  const Colors& tint = tints_[size_t(Clamp(song.Attribute, 1, 3)) - 1];
  field_->ChangeTo(tint.top, tint.bottom);
  heart_->SetOn(Flags().IsFlag(kLikedSong, {song.MusicId}));
  ShowNextRank();
  if (IsVideo()) info_.next->text = "---";
  for (const Ref<GameObject>& score : {info_.score->Object(), info_.next->Object()})
    score->GetAbove<Button>()->isUsable = !IsVideo();  // nobody has points in a video
  rehearsal_->Object()->Parent()->SetActive(!IsVideo());
  ShowCost();
  campaigns_->UpdateInfo(current_.get());
  // The first preview begins at once. Later ones wait until the player stops browsing.
  if (untilPreview_) untilPreview_ = previewDelay;
  else PlayPreview();
  Program::Report("song", song.Name());
}
void MusicSelectScreen::ShowPlayButton() {
  using MusicResources::CheckLocation;
  playButton_->isUsable = IsPlayableCurrentMusic();
  const bool isMissing =
      playButton_->isUsable && !MusicResources::IsDownloadedResources(CheckLocation::PlaySampleBgm, *current_);
  playButton_->Object()
      ->GetBelow<Text>(Search::All)
      ->Say(isMissing ? MessageId("WRD70110081") : MessageId("WRD70030010"));
}
void MusicSelectScreen::ShowNextRank() {
  using enum LivePlayTargetRank;
  const MasterLivePlayTarget* const target = current_->MasterLivePlayTarget();
  info_.next->text = TextOf("WRD70030019");
  for (const LivePlayTargetRank rank : {C, B, A, S}) {
    const int missing = MusicPlayTargetUtility::GetPlayTargetRankValue(target, LivePlayTargetCategory::Score, rank) -
                        info_.score->value;
    if (missing <= 0) continue;
    info_.next->text = Format(TextOf("WRD70030020"), Format("{0:N0}", missing), NameOf(rank));
    break;
  }
}
void MusicSelectScreen::ShowCost() {
  const bool usesItems = current_ && current_->MusicCondition == MusicCategory::Event;
  energy_->Object()->SetActive(!usesItems);
  item_->Object()->SetActive(usesItems);
  if (usesItems) ImageUtility::LoadAsset(item_, ImageUtility::ImageType::evt_item, {current_->MasterMusic()->EventId});
  const bool isFree = mode_ == LivePlayOptionMode::Rehearsal || IsVideo();
  useStamina_->text =
      isFree || !current_
          ? "---"
          : Format("−{0}", current_->FlexibleUseStamina() * EventMusicCostRatePopup::Multiplier(costRate_));
}

void MusicSelectScreen::Update() {
  if (untilPreview_.value_or(0) <= 0) return;
  *untilPreview_ -= Now.delta;
  if (*untilPreview_ <= 0) PlayPreview();
}
void MusicSelectScreen::PlayPreview() {
  untilPreview_ = 0;
  if (current_) SoundSystem::Manager()->PlaySampleBgm(current_->MusicId, 1, 0.2f);
}

// ---- the live

bool MusicSelectScreen::IsPlayableCurrentMusic() const {
  return MusicSelectUtility::IsUnlock(current_.get()) &&
         (mode_ == LivePlayOptionMode::Normal || MusicUtility::IsPlayableRehearsal());
}
void MusicSelectScreen::ExecuteCurrentMusic() {
  if (!IsPlayableCurrentMusic() || !checking_.IsOver()) return;
  checking_ = StartTask(VX::CoreLogic::BroadcastEventAnyFinishWait(
      checkPlayable_, "LIVE/MusicSelect/CheckPlayable",
      {{"CheckPlayable_Success", [this] { ChangeNextScene(); }}, {"CheckPlayable_Failed", [] {}}}));
}
void MusicSelectScreen::PrepareSong() {
  if (!current_) return;
  BasicInGamePrepareData& live = DataManager::Instance()->InGamePrepareData;
  live.SetMusicDataByMusicPlayerData(*current_, IsVideo() ? LivePlayOptionMode::Normal : mode_, costRate_);
  live.UpdateLatestEventData();
  live.SelectedMusicData = current_;
  live.GuestData.reset();
  live.InGameType = IsVideo() ? InGameType::MV : InGameType::Live;
}
void MusicSelectScreen::ChangeNextScene() {
  PrepareSong();
  if (!IsVideo()) InGameDataHolder::Instance()->HoldData(this, [](bool) {});  // while the next scene is loaded
  GameManager::Instance()->ChangeScene(IsVideo() ? "UnitSelectMVScene" : "GuestSelectScene", SceneChangeMode::Seamless);
  PlayPreview();  // goes on in the next scene
}
}  // namespace Live
