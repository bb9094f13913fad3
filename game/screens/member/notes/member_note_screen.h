// The comics and secrets about the idols that the player has met on loading screens. They hang from the five lines, and
// those that are still to be met are blank. MemberNoteScene has the page.
#pragma once

#include "engine/text.h"
#include "game/app/flow/dialog.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/data/player/member_note_utility.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/scene/scene_base.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
struct MemberNoteEntry {
  const MasterCharacter* character = nullptr;
  std::optional<MemberNotePlayerData> note;  // none: she has no note of this kind
  int number = 0;                            // among her notes of this kind, from 1 on
};

class MemberNoteScrollCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(MemberNoteScrollCell, VX_ScrollViewCellBase, ring_, face_, plate_, name_, page_, clips_, comic_, blank_,
            sign_, title_)

 public:
  void ChangeView(int index, const MemberNoteEntry& entry);
  void Swing(int index);  // as if it had just been hung up

 private:
  Ref<Plate> ring_;
  Ref<VX::VX_ImageCustom> face_;
  Ref<Plate> plate_;
  Ref<Text> name_;
  Ref<GameObject> page_;
  std::vector<Ref<Plate>> clips_;
  Ref<VX::VX_ImageCustom> comic_;
  Ref<GameObject> blank_;
  Ref<Text> sign_;  // of entries without a picture: a question mark, or the number of a secret
  Ref<Text> title_;
  std::optional<float> top_;  // where the first pages hang
  Tween swing_;
};

class MemberNoteScrollView : public VX::VX_ScrollViewBase<MemberNoteScrollCell, MemberNoteEntry> {
  FIELDS_OF(MemberNoteScrollView, VX_ScrollViewBase)

 protected:
  void SetTheContents(MemberNoteScrollCell& cell, int index, const MemberNoteEntry& entry) override {
    cell.ChangeView(index, entry);
  }
};

struct NoteKind : Choice<MemberNoteType> {};
struct NoteTeam : Choice<int> {};  // 0: all

class MemberNoteScreen : public Component, public VX::IOnActiveBegin, public IUIRefreshWaitComplete {
  FIELDS_OF(MemberNoteScreen, Component, scrollView_, teamSelecter_, memberNoteTypeTab_, numText_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveBegin() override;
  void Refresh(std::function<void()> complete) override;

 private:
  void Show();
  void OnPushThumbnail(const Ref<MemberNoteScrollCell>& cell);

  Ref<MemberNoteScrollView> scrollView_;
  Ref<TeamSelecter> teamSelecter_;
  std::vector<Ref<Toggle>> memberNoteTypeTab_;  // comics, secrets
  Ref<Text> numText_;                           // how many of them the player has met
  ChoiceRow<NoteKind> kinds_;
  std::vector<MemberNoteSelectData> all_;
};

// A note in full size.
class MemberNotePopup : public Dialog {
  FIELDS_OF(MemberNotePopup, Dialog, ring_, face_, title_, comic_, covers_, number_, portrait_, words_)

 public:
  using Dialog::Open;
  void Open(const MasterMemberNote& note);
  void Open(int memberNoteId);

 private:
  Ref<Plate> ring_;  // the next two belong to comics
  Ref<VX::VX_ImageCustom> face_;
  Ref<Text> title_;
  Ref<VX::VX_ImageCustom> comic_;
  std::vector<Ref<Image>> covers_;  // of its panels, which appear one after the other
  Ref<Text> number_;                // the rest belongs to secrets
  Ref<Image> portrait_;
  Ref<Text> words_;
};
}  // namespace Live
