// The present box and its history as the server has told them, and the player's filter. The server
// decides what he gets: only what its answer names counts as received, and the box is read again after each attempt, so
// that it is right even when the answer was lost.
#pragma once

#include "engine/machine.h"
#include "game/data/session/session.h"
#include "game/framework/words.h"
#include "game/screens/presents/present_box.h"

namespace Live {
enum class PresentDataMode { Receive, History };
NAMES(PresentDataMode, Receive, History)
enum class PresentReceiveErrorType { None = -1, AlreadyReceived, CapacityOver, TimeOver, BothOver };

class PresentDataHolder : public Component {
  FIELDS_OF(PresentDataHolder, Component, DataMode, scrollViewFsm)

 public:
  PresentDataMode DataMode = PresentDataMode::Receive;
  Ref<Machine> scrollViewFsm;  // of a list that a machine fills
  Event<> ListFilled;          // that machine says so

  static PresentFilter& filterData() { return Session<PresentFilter>(); }  // for the box; the history is always whole
  Task RefreshPresentListData();  // asks the server, unless nothing can have changed; a refusal changes nothing
  void ClearApiCache() { isKnown_ = false; }
  void SetUpData();  // filters the list anew
  const std::vector<Api::PlayerPresent>& DataList() const { return dataList_; }
  int GetTabItemCount(const std::set<int>& itemTypes) const;

  Task ReceivePresent(std::vector<int> presentIds);
  // The first ones of the list. Those that have been refused come last, so that they do not keep others in the box.
  std::vector<int> GetCurrentPagePresentIds(int maxCount) const;
  // The outcome of the last attempt.
  const std::vector<Api::PlayerPresent>& Received() const { return received_; }
  PresentReceiveErrorType GetErrorType() const;
  bool LacksCardRoom() const { return lacksCardRoom_; }
  Task OpenReceivePopup();  // ends when the player has seen the received presents

 private:
  std::vector<Api::PlayerPresent> box_, history_, dataList_, received_;
  std::set<int> refused_;       // the presents of all attempts
  std::set<int> refusals_;      // the reasons of the server
  bool lacksCardRoom_ = false;  // for one of the refused presents
  bool isKnown_ = false;        // the box is as the server has it
};
}  // namespace Live
