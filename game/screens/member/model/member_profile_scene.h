// The profile of an idol: a board with all about her beside her live model, and the preview, where there is nothing but
// her. ProfileScene has the page.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/screens/member/model/model_touch_area.h"
#include "game/screens/member/model/preview_view.h"
#include "game/screens/member/model/profile_board.h"
#include "game/ui/effects/tint.h"

namespace Live {
class MemberProfileScene : public InstantBehaviour<MemberProfileScene>, public VX::IOnActiveBegin {
  FIELDS_OF(MemberProfileScene, InstantBehaviour<MemberProfileScene>, viewer_, shot_, board_, preview_, parts_,
            choices_, field_, circles_, view_, voice_, favourite_, touch_)

 public:
  enum class View { Profile, Preview };
  void Init();  // shows the first view at once
  void ChangeView(View view);
  View CurrentView() const { return current_; }

  void Awake() override;
  void Start() override;
  Task OnActiveBegin() override;  // the page appears with her

 private:
  void Choose(int person);
  void ShowFavourite();

  Ref<ModelViewer> viewer_;
  ModelShot shot_;
  Ref<ProfileBoard> board_;
  Ref<PreviewView> preview_;
  ViewBase parts_;  // of the page with the board
  std::vector<Ref<Toggle>> choices_;
  Ref<Ui::Tint> field_;
  std::vector<Ref<Plate>> circles_;  // behind her; they have her color while she is on her way
  Ref<Button> view_, voice_;
  Ref<Toggle> favourite_;
  Ref<ModelTouchArea> touch_;
  View current_ = View::Profile;
  bool isReady_ = false;
};
NAMES(MemberProfileScene::View, Profile, Preview)

// How the profile opens. It stays so until somebody changes it.
struct FirstProfileView {
  MemberProfileScene::View firstView = MemberProfileScene::View::Profile;
  bool IsPreviewFromOtherScene = false;
};
}  // namespace Live
