// The stories of the idols. Each of them has a line, on which hers hang as photos: those about herself, about her cards
// and about her and somebody else.
#pragma once

#include "game/app/flow/widgets/choice_row.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/data/master/tables/characters.h"
#include "game/data/session/screen_data.h"
#include "game/screens/story/story_card.h"
#include "game/ui/effects/tint.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class StoryPerson : public Component {
  FIELDS_OF(StoryPerson, Component, toggle, line_, face_, name_, new_)

 public:
  int characterId = 0;
  Ref<Toggle> toggle;
  void Show(const MasterCharacter& character, bool hasNews);

 private:
  Ref<Plate> line_;
  Ref<VX::VX_ImageCustom> face_;
  Ref<Text> name_;  // on a plate while she is chosen
  Ref<GameObject> new_;
};

struct StoryTeam : SavedChoice<&LocalData::characterStoryLocalSave, &CharacterStoryLocalSave::iniTeamId> {};

class CharacterStorySelect : public Component, public VX::IOnActiveBegin, public VX::IOnActivated {
  FIELDS_OF(CharacterStorySelect, Component, teamSelecter_, people_, person_, tabs_, unreadBadges_, released_, all_,
            storyScroll_, noStoryText_, lead_, tint_)

 public:
  using Category = StoryData::Category;
  void Awake() override;
  Task OnActiveBegin() override;
  void OnActivated() override;
  void LateUpdate() override;

  void Init();                  // with the saved team
  void UpdateTeam(int teamId);  // 0: everybody
  void UpdateCharacter(int characterId);
  void UpdateCategory(Category category);
  void TweenSliderBoard();  // draws the line, and the photos drop on it
  // Her stories that are out.
  static CommonStoryDataList StoriesOf(int characterId, Category category);

 private:
  void UpdateBoard();

  Ref<TeamSelecter> teamSelecter_;
  Ref<GameObject> people_;
  Ref<StoryPerson> person_;  // the model
  std::vector<Ref<Toggle>> tabs_;
  std::vector<Ref<CountBadge>> unreadBadges_;
  Ref<Text> released_, all_;
  Ref<StoryRowList> storyScroll_;
  Ref<GameObject> noStoryText_;
  std::vector<Ref<Stroke>> lead_;  // from her portrait to the photos, with its rim
  Ref<Ui::Tint> tint_;

  std::vector<Ref<StoryPerson>> persons_;
  Tween drawing_;
};
}  // namespace Live
