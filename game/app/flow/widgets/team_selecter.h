// Chooses a team of idols, or all of them: with two buttons that step, or in a popup.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/app/flow/widgets/selecter_button.h"
#include "game/ui/popup/popup_object.h"

namespace Live {
struct MasterTeam;

class MemberTeamFilterPopup : public LIVE_PopupBase {
  FIELDS_OF(MemberTeamFilterPopup, LIVE_PopupBase, row_, decide_, cancel_)

 public:
  using LIVE_PopupBase::Open;
  void Open(std::vector<const MasterTeam*> teams, int selectedTeamId, std::function<void(int teamId)> decide,
            std::function<void()> cancel = nullptr);
  // The same for anything else that has a number and a name.
  void Open(const std::vector<std::pair<int, std::string>>& rows, int selected, std::function<void(int)> decide,
            std::function<void()> cancel = nullptr);
  void OnBackKey() override { Answer(onCancel_); }

 protected:
  void OnAwake() override;

 private:
  void Answer(std::function<void()> action);

  Ref<Toggle> row_;  // the model of all rows
  Ref<Button> decide_, cancel_;
  std::vector<Ref<Toggle>> rows_;
  std::vector<const MasterTeam*> teams_;  // whose members are shown, row by row
  int teamId_ = 0;
  std::function<void(int)> onDecide_;
  std::function<void()> onCancel_;
};

// The data are the ids of the teams, and 0 for all. The first one follows the last one.
class TeamSelecter : public SelecterButtonBase<int> {
  FIELDS_OF(TeamSelecter, SelecterButtonBase<int>, selectButton_, teamNameText_)

 public:
  void Awake() override;
  void Start() override;
  void FilterTeams(const std::function<bool(const MasterTeam&)>& belongs);  // "all" always stays

 protected:
  std::vector<int> CreateDataList() override;
  void OnChangedData(const int& teamId) override;

 private:
  void OnPushSelectButton();
  Ref<Button> selectButton_;
  Ref<Text> teamNameText_;
};
}  // namespace Live
