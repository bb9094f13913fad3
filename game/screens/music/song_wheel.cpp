#include "game/screens/music/song_wheel.h"

#include <algorithm>

#include "engine/program.h"
#include "game/screens/visitor.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(SongCover)
REGISTER(SongWheel)

void SongCover::SetChosen(bool isChosen) {
  if (std::exchange(isChosen_, isChosen) == isChosen) return;
  const Ref<GameObject> object = frame_->Object();
  if (isChosen) frame_->ComeOut();
  else frame_->GoBack();
  Animate(object, object->localScale, vec3(vec2(isChosen ? 1 : 0.94f), 1), 0.12f, Ease::OutCubic);
}

void SongWheel::Start() {
  NormalTapAction.Add(this, [this](const Ref<SongCover>& cell) { StartEasingFitToCellIndex(cell->Index); });
  listen_->Changed.Add(this, [this](bool isOn) {
    listening_.Stop();
    if (isOn) listening_ = StartTask(Listen());
  });
  const auto showCost = [this](bool) {
    for (size_t i = 0; i < costs_.size(); ++i)
      if (difficulties_[i]->IsOn()) cost_->text = Format("−{0}", costs_[i]);
  };
  for (const Ref<Toggle>& difficulty : difficulties_) difficulty->Changed.Add(this, showCost);
  showCost(true);
  const auto isLiked = [](const Song& song) { return Visitor::Instance()->likedSongs.contains(song.jacket); };
  heart_->Changed.Add(this, [this](bool isOn) {
    std::set<std::string>& all = Visitor::Instance()->likedSongs;
    const std::string& jacket = GetDataByIndex(CurrentCellIndex())->jacket;
    if (isOn) all.insert(jacket);
    else all.erase(jacket);
    liked_->isUsable = !all.empty();
  });
  liked_->isUsable = !Visitor::Instance()->likedSongs.empty();
  liked_->Changed.Add(this, [this, isLiked](bool isOn) {
    if (isOn) Show(isLiked);
  });
  const auto isAny = [](const Song&) { return true; };
  for (const Ref<Toggle>& tab : tabs_)
    tab->Changed.Add(this, [=, this](bool isOn) {
      if (!isOn) return;
      if (tab == tabs_.front()) return Show(isAny);
      const Ref<Sprite> sign = tab->Object()->GetBelow("Sign")->Get<Image>()->sprite;
      Show([sign](const Song& song) { return song.attribute == sign; });
    });
  Show(isAny);
}
void SongWheel::Show(std::function<bool(const Song&)> belongs) {
  belongs_ = std::move(belongs);
  if (IsInitialized()) Choose(false);
  Activate(songs_);
  const std::vector<Song>& shown = DataSortList();
  const auto last = std::ranges::find(shown, Visitor::Instance()->song, &Song::jacket);
  if (last != shown.end()) SetScrollPositionByIndex(int(last - shown.begin()));
  Choose(true);
  hasTurned_ = false;
}
std::string SongWheel::ScoreName() const {
  static constexpr const char* names[] = {"easy", "normal", "hard", "expert"};
  const auto chosen = std::ranges::find_if(difficulties_, [](const Ref<Toggle>& toggle) { return toggle->IsOn(); });
  const size_t difficulty = size_t(chosen - difficulties_.begin()) % std::size(names);
  const std::string& cue = GetDataByIndex(CurrentCellIndex())->cue;  // "dance_lemon_line"
  return Format("{0}_{1}", cue.substr(cue.find('_') + 1), names[difficulty]);
}
std::vector<Song> SongWheel::SortData(std::vector<Song> all) {
  std::erase_if(all, [this](const Song& song) { return !belongs_(song); });
  return all;
}
// Heard as long as this lives.
struct Preview {
  explicit Preview(const Song& song) { SoundSystem::Manager()->PlayBgm(song.cue, false, 1, 0, song.from); }
  Preview(const Preview&) = delete;
  ~Preview() {
    if (const auto sounds = SoundSystem::Manager()) sounds->ReplayLastBgm();
  }
};
Task SongWheel::Listen() {
  const Song song = *GetDataByIndex(CurrentCellIndex());
  const Preview preview(song);
  co_await Seconds(song.to - song.from);
  listen_->SetOn(false);
}

void SongWheel::SetTheContents(SongCover& cell, int, const Song& song) {
  cell.picture->LoadAsset("jacket/" + song.jacket, song.jacket);
}
void SongWheel::OnChangeCurrentIndex(int index) {
  const Song& song = *GetDataByIndex(index);
  title_->text = song.title;
  credits_->Say(song.credits);
  attribute_->sprite = song.attribute;
  score_->value = song.score;
  combo_->value = song.combo;
  tempo_->value = song.tempo;
  next_->values = {Format("{0:N0}", 1'000'000 - song.score), "S"};
  next_->Say();
  for (size_t i = 0; i < levels_.size(); ++i) levels_[i]->value = song.levels[i / 2];
  field_->ChangeTo(song.top, song.bottom);
  listen_->SetOn(false);
  heart_->SetOn(Visitor::Instance()->likedSongs.contains(song.jacket));
  hasTurned_ = true;
}
void SongWheel::OnMovingScroll() {
  Choose(false);
  if (std::exchange(hasTurned_, false)) SoundUtility::PlaySe(SEConst::Scroll);
}
void SongWheel::OnEasingEnd() {
  Choose(true);
  Visitor::Instance()->song = GetDataByIndex(CurrentCellIndex())->jacket;
  Program::Report("song", title_->text);
}
void SongWheel::Choose(bool isChosen) {
  for (const Ref<SongCover>& cell : CellList()) cell->SetChosen(isChosen && cell->Index == CurrentCellIndex());
}
}  // namespace Live
