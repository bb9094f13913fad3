#include "game/screens/story/character_story_select.h"

#include <algorithm>

#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/stories.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"
#include "game/screens/idols.h"
#include "game/screens/story/story_popups.h"
#include "game/screens/story/story_rewards.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(StoryPerson)
REGISTER(CharacterStorySelect)

using enum StoryData::Category;
static constexpr StoryData::Category kCategories[] = {One, Card, Pair};
static StoryData::CharacterStory& Focus() { return Session<StoryData>().character; }

void StoryPerson::Show(const MasterCharacter& character, bool hasNews) {
  characterId = character.CharacterId;
  ImageUtility::LoadAsset(face_, ImageUtility::ImageType::chr_sqm, {characterId, 1});
  line_->color = Idols::LineOf(characterId);
  name_->text = character.Name();
  name_->color = Look::NameOn(characterId);
  name_->Object()->Parent()->Get<Plate>()->color = Idols::LineOf(characterId);
  new_->SetActive(hasNews);
}

CommonStoryDataList CharacterStorySelect::StoriesOf(int characterId, Category category) {
  CommonStoryDataList stories;
  const int64_t now = ServerClock::CurrentTimeNum();
  for (const MasterCharacterStory* story : MasterCharacterStoryUtility::FetchDisplayableAll(now))
    if (story->Category == int(category) && MasterCharacterStoryUtility::ExistsCharacterId(*story, characterId))
      stories.push_back(CommonStoryData::Of(*story));
  return stories;
}

void CharacterStorySelect::Awake() {
  for (size_t i = 0; i < tabs_.size(); ++i) tabs_[i]->Clicked.Add(this, [this, i] { UpdateCategory(kCategories[i]); });
  storyScroll_->Chosen.Add(this, [this](const CommonStoryData& story) {
    storyScroll_->Swing(false);
    OpenStory(story);
  });
}

static std::vector<const MasterCharacter*> PeopleOf(int teamId) {
  std::vector<const MasterCharacter*> people =
      MasterCharacterUtility::FetchDisplayableAll(ServerClock::CurrentTimeNum());
  std::erase_if(people, [=](const MasterCharacter* person) {
    return (teamId && person->TeamId != teamId) || std::ranges::all_of(kCategories, [&](auto category) {
             return CharacterStorySelect::StoriesOf(person->CharacterId, category).empty();
           });
  });
  return people;
}

Task CharacterStorySelect::OnActiveBegin() {
  Init();
  co_return;
}
void CharacterStorySelect::Init() {
  teamSelecter_->FilterTeams([](const MasterTeam& team) { return !PeopleOf(team.TeamId).empty(); });
  const auto update = [this] { UpdateTeam(teamSelecter_->currentData()); };
  ListenTo<StoryTeam>(*teamSelecter_, this, update);
  update();
}
void CharacterStorySelect::OnActivated() { StartTask(ShowFirstReadBonus(StoryCategory::Character)); }

void CharacterStorySelect::UpdateTeam(int teamId) {
  for (const Ref<StoryPerson>& person : persons_) person->Object()->Destroy();
  persons_.clear();
  for (const MasterCharacter* character : PeopleOf(teamId)) {
    const Ref<StoryPerson> person = Copy(person_, people_);
    const int id = character->CharacterId;
    person->Object()->SetActive(true);
    person->Show(*character, std::ranges::any_of(kCategories, [=](Category category) {
      return std::ranges::any_of(StoriesOf(id, category), &CommonStoryData::IsNew);
    }));
    persons_.push_back(person);
  }
  int& focus = Focus().focusCharacterId;
  if (std::ranges::find(persons_, focus, &StoryPerson::characterId) == persons_.end())
    focus = persons_.empty() ? 0 : persons_.front()->characterId;
  for (const Ref<StoryPerson>& person : persons_) {
    person->toggle->SetOn(person->characterId == focus);
    person->toggle->Clicked.Add(this, [this, id = person->characterId] { UpdateCharacter(id); });
  }
  UpdateBoard();
}
void CharacterStorySelect::UpdateCharacter(int characterId) {
  Focus().focusCharacterId = characterId;
  UpdateBoard();
}
void CharacterStorySelect::UpdateCategory(Category category) {
  Focus().focusCategory = category;
  UpdateBoard();
}

void CharacterStorySelect::UpdateBoard() {
  const int id = Focus().focusCharacterId;
  if (Focus().focusCategory == Pair && StoriesOf(id, Pair).empty()) Focus().focusCategory = One;
  for (size_t i = 0; i < tabs_.size(); ++i) {
    const CommonStoryDataList stories = StoriesOf(id, kCategories[i]);
    tabs_[i]->Object()->SetActive(kCategories[i] != Pair || !stories.empty());
    tabs_[i]->SetOn(kCategories[i] == Focus().focusCategory);
    unreadBadges_[i]->SetCount(int(std::ranges::count_if(stories, &CommonStoryData::IsNew)));
  }
  const CommonStoryDataList stories = StoriesOf(id, Focus().focusCategory);
  ShowReleased(released_, all_, stories);
  noStoryText_->SetActive(stories.empty());

  storyScroll_->lineColor = lead_.back()->color = Idols::LineOf(id);
  tint_->ChangeTo(Idols::TintOf(id, "top"), Idols::TintOf(id, "bottom"));
  storyScroll_->Show(stories);
  TweenSliderBoard();
}
void CharacterStorySelect::TweenSliderBoard() {
  storyScroll_->Swing(true);
  for (const Ref<Stroke>& stroke : lead_) stroke->end = 0;
  drawing_.Stop();
  drawing_ = Animate(
      this, 0, 1, 0.42f,
      [this](float share) {
        for (const Ref<Stroke>& stroke : lead_) stroke->end = share;
      },
      Ease::OutCubic);
}

// The line follows her portrait and the photos, which both can be scrolled.
void CharacterStorySelect::LateUpdate() {
  const auto person = std::ranges::find(persons_, Focus().focusCharacterId, &StoryPerson::characterId);
  if (person == persons_.end()) return;
  constexpr float turnsAt = 216, ends = 354;
  const Ref<GameObject> place = lead_.front()->Object();
  const float from = place->PointToLocal((*person)->Object()->PointToWorld(vec3(0))).y;
  const float scrolled = storyScroll_->GetScrollPosition().y;
  const bool isBare = storyScroll_->DataSortList().empty();
  const std::vector<vec2> way{{0, from}, {turnsAt, from}, {turnsAt, scrolled}, {isBare ? 1900 : ends, scrolled}};
  for (const Ref<Stroke>& stroke : lead_) {
    if (stroke->points == way) continue;
    stroke->points = way;
    stroke->Rebuild();
  }
}
}  // namespace Live
