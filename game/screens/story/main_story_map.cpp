#include "game/screens/story/main_story_map.h"

#include <algorithm>
#include <charconv>

#include "engine/animator.h"
#include "game/framework/utility/csv_utility.h"
#include "game/resources/loading/whole_files.h"
#include "game/screens/story/story_select_manager.h"
#include "game/ui/core_logic.h"

namespace Live {
REGISTER(MainStoryStop)
REGISTER(MainStoryCharacterAnimation)
REGISTER(MainStoryButtonGenerator)

void MainStoryStop::Choose(bool isChosen) {
  sheets_->SetActive(isChosen);
  Animate(Object(), Object()->localScale, vec3(isChosen ? 1.17f : 1), 0.24f, isChosen ? Ease::OutBack : Ease::OutCubic);
  if (isChosen) Object()->MoveToLast();
}
void MainStoryStop::Open(float after) {
  open_->SetActive(true);
  Animate(open_, open_->localPosition.y, open_->localPosition.y - 16, 0.3f, Ease::InCubic).After(after).Then([this] {
    open_->SetActive(false);
  });
}

void MainStoryCharacterAnimation::Awake() {
  Object()->Get<Animator>()->Entered.Add(this, &MainStoryCharacterAnimation::OnStateEnter);
}
void MainStoryCharacterAnimation::OnStateEnter(Id state) {
  const int idol = StorySelectManager::Instance()->CurrentFavoriteCharacter;
  const int picture = state == "Jump" ? 2 : state == "Flip" ? 1 : 0;
  picture_->sprite = BuiltIn<Sprite>(Format("pictures/small/sd_l_{0:00000000}_{1:00}", idol, picture));
  if (state != "Stand") return;
  constexpr const char* motions[] = {"isIdle", "isFlip", "isJump", "isBow"};
  const int next = RandomInt(0, 4);
  for (int i = 0; i < 4; ++i) Object()->Get<Animator>()->Set(Id(motions[i]), i == next);
}

// Ten bands of 31 cells, in two rows. The upper row of a band is half a cell further to the right.
vec2 MainStoryButtonGenerator::ConvertGridToPosition(int grid) {
  constexpr int band = 31, lower = 16;
  if (!Assert(grid >= 0 && grid < 10 * band, "Not Set gridPosition!! Set grid : {0}", grid)) return vec2(-999);
  const int cell = grid % band;
  const float height = float(40 * (grid / band));
  return cell < lower ? vec2(72 * cell, height) : vec2(36 + 72 * (cell - lower), height + 20);
}

static int Number(const std::vector<std::string>& row, size_t column) {
  int number = -1;
  if (column < row.size()) std::from_chars(row[column].data(), row[column].data() + row[column].size(), number);
  return number;
}

Task MainStoryButtonGenerator::CreateMainStoryLayout(int chapterNum, int opening) {
  Answer<std::optional<std::string>> text;
  VX::WholeFiles::LoadBytesAsset(
      VX::VX_ResObject(Format("common/csv/mainstorylayout/mainstorylayout_{0:00}.csv", chapterNum)), this, text,
      VX::VX_ResourceManager::lightest);  // it waits for no picture
  const std::optional<std::string> layout = co_await text;
  const std::vector<int> chapters = StorySelectManager::ChapterNums();
  Draw(layout.value_or(""), StorySelectManager::EpisodesOf(chapterNum), opening,
       chapters.empty() || chapterNum == chapters.back());
  VX::CoreLogic::BroadcastEvent("LIVE/StorySelect/SetChapterBg");
}
void MainStoryButtonGenerator::Draw(const std::string& layout, const CommonStoryDataList& episodes, int opening,
                                    bool isLast) {
  for (const Ref<GameObject>& parent : {buttonParent_, lineParent_})
    for (const Ref<GameObject>& child : parent->Children()) child->Destroy();
  stops_.clear();
  openingStop_ = nullptr;
  openingLine_ = nullptr;
  character_->SetActive(false);
  end_->SetActive(false);

  struct Stop {
    const CommonStoryData* episode;
    vec2 place;
    int grid;
  };
  std::vector<Stop> stops;
  CsvUtility::Rows rows = CsvUtility::CsvToList(layout);
  if (!rows.empty()) rows.erase(rows.begin());
  for (const auto& row : rows) {
    const auto episode = std::ranges::find(episodes, Number(row, 0), &CommonStoryData::storyId);
    if (episode != episodes.end()) stops.push_back({&*episode, ConvertGridToPosition(Number(row, 1)), Number(row, 1)});
  }
  if (!Assert(!stops.empty(), "the chapter has no map")) return;

  constexpr float beyond = 1200;  // the edge of the widest window
  CreateLine(stops.front().place - vec2(beyond, 0), stops.front().place, stops.front().episode->IsOpen());
  for (const auto& row : rows) {
    if (Number(row, 2) != 1) continue;
    const auto target = std::ranges::find(stops, Number(row, 3), &Stop::grid);
    const bool isOpen = target != stops.end() && target->episode->IsOpen();
    const Ref<Ui::Band> line =
        CreateLine(ConvertGridToPosition(Number(row, 1)), ConvertGridToPosition(Number(row, 3)), isOpen);
    if (isOpen && target->episode->storyId == opening) openingLine_ = line;
  }
  const vec2 last = stops.back().place;
  const bool isRead = std::ranges::all_of(episodes, [](auto& episode) { return episode.state == StoryUtility::Read; });
  CreateLine(last, last + vec2(isLast ? 190 : beyond, 0), isRead);
  end_->SetActive(isLast);
  end_->localPosition = vec3(last + vec2(190, 0), 0);
  for (const Stop& stop : stops) {
    const bool isOpening = stop.episode->storyId == opening;
    const Ref<MainStoryStop> made = CreateMainStoryButton(*stop.episode, stop.place, isOpening);
    if (isOpening) openingStop_ = made;
    stops_.push_back(made);
  }
  if (openingLine_) openingLine_->Object()->SetActive(false);
}

Ref<MainStoryStop> MainStoryButtonGenerator::CreateMainStoryButton(CommonStoryData episode, vec2 position,
                                                                   bool isOpening) {
  const Ref<MainStoryStop> stop = Copy(mainStoryButton_, buttonParent_);
  stop->Object()->SetActive(true);
  stop->Object()->name = Format("Episode{0}", episode.storyId);
  stop->Object()->localPosition = vec3(position, 0);
  stop->storyId = episode.storyId;
  if (isOpening) {
    openingEpisode_ = episode;
    episode.state = StoryUtility::Locked;
  }
  stop->Show(episode);
  stop->Object()->Get<Button>()->Clicked.Add(this, [this, id = episode.storyId] { Tapped(id); });
  return stop;
}

Ref<Ui::Band> MainStoryButtonGenerator::CreateLine(vec2 start, vec2 end, bool isColored) {
  const Ref<GameObject> line = Copy(miniScreenLine_, lineParent_);
  const vec2 way = end - start;
  line->SetActive(true);
  line->localPosition = vec3(start, 0);
  line->SetLocalAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  line->size.x = glm::length(way);
  const Ref<Ui::Band> colors = line->GetBelow<Ui::Band>(Search::All);
  colors->points = {vec2(0), vec2(glm::length(way), 0)};
  colors->Object()->SetActive(isColored);
  return colors;
}

// The color runs to the next stop, and its lock falls.
void MainStoryButtonGenerator::OpenNext() {
  constexpr float run = 0.6f;
  if (openingLine_) {
    openingLine_->begin = 0;
    openingLine_->seconds = run;
    openingLine_->Object()->SetActive(true);
  }
  if (!openingStop_) return;
  openingStop_->Show(openingEpisode_);
  openingStop_->Open(openingLine_ ? run : 0);
}

void MainStoryButtonGenerator::Select(int mainStoryId) {
  constexpr vec2 beside(-128, -26);
  for (const Ref<MainStoryStop>& stop : stops_) {
    const bool isChosen = stop->storyId == mainStoryId;
    stop->Choose(isChosen);
    if (!isChosen) continue;
    const vec3 place = stop->Object()->localPosition + vec3(beside, 0);
    if (character_->IsActive()) Animate(character_, character_->localPosition, place, 0.42f, Ease::InOutCubic);
    else character_->localPosition = place;
    character_->SetActive(true);
  }
}
}  // namespace Live
