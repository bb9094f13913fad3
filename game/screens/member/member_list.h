// All idols as a list: each walks on a line of her own towards the player, as far as she likes the others.
// MemberListScene has the page.
#pragma once

#include "engine/stroke.h"
#include "engine/text.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/data/master/tables/characters.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CharacterSelectScrollCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(CharacterSelectScrollCell, VX_ScrollViewCellBase, line_, walker_, figure_, name_, instrument_, hearts_,
            cards_, costumes_)

 public:
  void Show(const MasterCharacter& idol, bool walks);

 private:
  Ref<Widget> line_;        // as long as her way
  Ref<GameObject> walker_;  // the idol, and the texts beside her
  Ref<VX::VX_ImageCustom> figure_;
  Ref<Text> name_, instrument_, hearts_, cards_, costumes_;
  Tween walk_, growth_;
};

class CharacterSelectScrollView : public VX::VX_ScrollViewBase<CharacterSelectScrollCell, const MasterCharacter*> {
  FIELDS_OF(CharacterSelectScrollView, VX_ScrollViewBase)

 public:
  bool walks = true;  // from the left edge; false: they are where they were

 protected:
  void SetTheContents(CharacterSelectScrollCell& cell, int, const MasterCharacter* const& idol) override {
    cell.Show(*idol, walks);
  }
};

class CharacterSelectScreen : public Component {
  FIELDS_OF(CharacterSelectScreen, Component, idols_, team_, sort_, count_, empty_)

 public:
  void Start() override;

 private:
  void Show();
  Ref<CharacterSelectScrollView> idols_;
  Ref<TeamSelecter> team_;
  Ref<Toggle> sort_;  // on: the closest ones come first
  Ref<Text> count_;
  Ref<GameObject> empty_;
};
}  // namespace Live
