// The dialogs of missions: an open one with its reward, and those that the player has just cleared.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/app/flow/popups/popup_sequence.h"
#include "game/screens/missions/mission_screen.h"

namespace Live {
class MissionDetailPopup : public Dialog {
  FIELDS_OF(MissionDetailPopup, Dialog, missionTitle_, text_, progress_, achieved_, rewardImage_, rewardText_)

 public:
  using Dialog::Open;
  void Open(const MissionData& mission);  // its button leads to the screen on which the player can do it
  void Open(MissionCategory category, int missionId);

 private:
  Ref<MissionTitleObject> missionTitle_;
  Ref<Text> text_;
  Ref<GameObject> progress_;  // five lines, as far as the player has come
  Ref<Text> achieved_;
  Ref<VX::VX_ImageCustom> rewardImage_;
  Ref<Text> rewardText_;
};

// A row of the dialog: first the missions, each with its line, then their rewards. Many of these stand side by side.
struct MissionClearRow {
  enum class Kind { MissionHead, Mission, RewardHead, Reward, Rewards };
  Kind kind = Kind::MissionHead;
  MissionClearData data = {};
  int number = 0;  // of the mission
  std::vector<MissionClearData> rewards = {};
};
class MissionClearCell : public VX::VX_VariableSizeScrollViewCell {
  FIELDS_OF(MissionClearCell, VX_VariableSizeScrollViewCell, kinds, title, line, check, item, itemText, items)

 public:
  std::vector<Ref<GameObject>> kinds;  // one of them is visible
  Ref<MissionTitleObject> title;
  Ref<Plate> line, check;
  Ref<VX::VX_ImageCustom> item;
  Ref<Text> itemText;
  std::vector<Ref<VX::VX_ImageCustom>> items;  // side by side, each with its number
};
class MissionClearScroll : public VX::VX_VariableSizeScrollView<MissionClearCell, MissionClearRow> {
  FIELDS_OF(MissionClearScroll, VX_VariableSizeScrollView)

 public:
  float HeightOf(const std::vector<MissionClearRow>& rows);

 private:
  float GetPrototypeCellSize(MissionClearCell& cell, int, const MissionClearRow& row) override {
    return cell.kinds[size_t(row.kind)]->size.y;
  }
  void SetTheContents(MissionClearCell& cell, int, float, const MissionClearRow& row) override;
};
class MissionClearPopup : public Dialog {
  FIELDS_OF(MissionClearPopup, Dialog, rows_)

 public:
  using Dialog::Open;
  void Open(const std::vector<Api::ClearPopupInfo>& cleared);

 private:
  Ref<MissionClearScroll> rows_;
};

namespace MissionUtility {
// Shows the missions that have been cleared since the last call. Without any it ends at once.
Task ConfirmMissionClearInfo();
}  // namespace MissionUtility

// The same among the notices of a screen.
class MissionClearNotice : public PopupProcessBase {
  FIELDS_OF(MissionClearNotice, PopupProcessBase)

 public:
  Task Execute(PopupProcessFinishDelegate callback) override;
};
}  // namespace Live
