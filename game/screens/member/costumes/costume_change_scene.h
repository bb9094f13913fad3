// Her closet, and the costumes that the player can give her. What is pulled onto her is put on behind the curtain: one
// of her own for good, any other only to try it, until the player gives it to her.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/screens/member/costumes/costume_list.h"
#include "game/screens/member/costumes/curtain_animation.h"
#include "game/screens/member/model/model_touch_area.h"
#include "game/screens/member/model/model_viewer.h"

namespace Live {
class CostumeChangeScene : public Component, public VX::IOnActiveBegin {
  FIELDS_OF(CostumeChangeScene, Component, viewer_, touch_, choices_, shot_, curtainShot_, curtain_, floor_, room_,
            front_, title_, closet_, gifts_, closetTab_, giftsTab_, badge_, about_, aboutName_, aboutText_, aboutLine_,
            give_, giveText_, empty_, speech_, words_, speaker_)

 public:
  enum class View { MemberCloset, CostumeList };
  struct ChosenView : Choice<View> {};

  void Start() override;
  Task OnActiveBegin() override;  // the page appears with her
  void ChangeView(View view);
  void UpdateLists();
  void ChangeModel(int costumeId);  // behind the curtain

  bool IsTrialDressing() const { return shown_ != WornCostume(); }
  void AskToGive(std::function<void(bool isGiven)> answered);  // the costume that she tries
  Task GiveTask(std::function<void()> given);                  // `given`: the server has agreed
  void TellGiven();

 private:
  void ChooseIdol(int person);
  void ShowView();
  Task Say(int costumeId);
  void ShowAbout(const MasterCostume* costume);
  void Wear(int costumeId);
  Task WearTask(int costumeId);
  void ShowRoom(bool isShown);
  Task ChangeTask(int costumeId);
  int WornCostume() const;
  bool Has(int costumeId) const;

  Ref<ModelViewer> viewer_;
  Ref<ModelTouchArea> touch_;
  std::vector<Ref<Toggle>> choices_;  // the idols
  ModelShot shot_, curtainShot_;      // behind the curtain only her shoes are seen
  Ref<CurtainAnimation> curtain_;
  Ref<GameObject> floor_;
  std::vector<Ref<GameObject>> room_;  // everything behind the closed curtain, but for the floor
  Ref<Group> front_;                   // everything that leaves while she changes
  Ref<Text> title_;
  Ref<CostumeList> closet_, gifts_;
  Ref<Toggle> closetTab_, giftsTab_;
  Ref<CountBadge> badge_;
  Ref<GameObject> about_;
  Ref<Text> aboutName_, aboutText_;
  Ref<Plate> aboutLine_;
  Ref<Button> give_;
  Ref<Text> giveText_;
  Ref<GameObject> empty_;
  Ref<GameObject> speech_;  // her words about the new costume
  Ref<Text> words_, speaker_;
  TaskHandle speaking_;

  int person_ = 1;
  int shown_ = 0;  // the costume of the model, which is not hers while she tries it
  ChoiceRow<ChosenView> views_;
  bool isReady_ = false, isChanging_ = false;
  bool isWayTold_ = false;  // how a costume is put on
};

// Asks whether to give her a costume.
class PresentConfirmPopup : public Dialog {
  FIELDS_OF(PresentConfirmPopup, Dialog, message_, costume_, member_, ring_, has_, next_)

 public:
  using Dialog::Open;
  void Open(int characterId, const MasterCostume& costume);

 private:
  Ref<Text> message_;
  Ref<VX::VX_ImageCustom> costume_, member_;
  Ref<Plate> ring_;
  Ref<Text> has_, next_;  // how many the player has, and will have
};
}  // namespace Live
