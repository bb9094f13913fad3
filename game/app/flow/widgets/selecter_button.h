// Selects one of a few values with a button for each direction. Other code can read the value, and listen to changes:
//
//   class MusicConditionChanger : public SelecterButtonBase<MusicCategory> {
//     FIELDS_OF(MusicConditionChanger, SelecterButtonBase)
//     std::vector<MusicCategory> CreateDataList() override { return {MusicCategory::Normal, MusicCategory::Event}; }
//     void OnChangedData(const MusicCategory& category) override { ... }
//   };
#pragma once

#include <algorithm>

#include "engine/button.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
enum class MoveSelecterDir { Prev, Next };
NAMES(MoveSelecterDir, Prev, Next)

template <class DATA> class SelecterButtonBase : public Component, public IUIRefresh {
  FIELDS_OF(SelecterButtonBase, Component, prevButton, nextButton, isLoop)

 public:
  Ref<Button> prevButton, nextButton;  // hidden at the end of the list; both are optional
  bool isLoop = false;                 // the first value follows the last one
  Event<DATA> onChanged;               // fires also when the same value is selected again
  Event<DATA> Picked;                  // by the player

  // The first access selects the first value, unless one has been selected before.
  const DATA& currentData() { return Init(), currentData_; }
  int dataListIndex() { return Init(), index_; }
  const std::vector<DATA>& dataList() {
    if (!dataList_) dataList_ = CreateDataList();
    return *dataList_;
  }

  void ChangeByDataIndex(int index) {
    isInited_ = true;
    index_ = Fitting(index);
    currentData_ = dataList().empty() ? DATA() : dataList()[size_t(index_)];
    const DATA data = currentData_;  // a listener can select another value
    onChanged(data);
    for (const auto& [button, direction] :
         {std::pair(prevButton, MoveSelecterDir::Prev), std::pair(nextButton, MoveSelecterDir::Next)})
      if (button) button->Object()->SetActive(IsMovePossible(direction));
    OnChangedData(currentData_);
  }
  // Selects the first value if `data` is not in the list.
  void ChangeByData(const DATA& data) {
    const std::vector<DATA>& all = dataList();
    const auto found = std::ranges::find_if(all, [&](const DATA& one) { return IsEqualsData(one, data); });
    ChangeByDataIndex(found == all.end() ? 0 : int(found - all.begin()));
  }
  void Pick(const DATA& data) {
    ChangeByData(data);
    Picked(DATA(currentData_));
  }
  void Move(MoveSelecterDir way) {
    ChangeByDataIndex(dataListIndex() + (way == MoveSelecterDir::Next ? 1 : -1));
    Picked(DATA(currentData_));
  }
  bool IsMovePossible(MoveSelecterDir way) {
    const int next = dataListIndex() + (way == MoveSelecterDir::Next ? 1 : -1);
    return isLoop || (next >= 0 && next < int(dataList().size()));
  }
  // Removes all other values permanently.
  void FilterData(std::function<bool(const DATA&)> belongs) {
    dataList();
    std::erase_if(*dataList_, [&](const DATA& one) { return !belongs(one); });
    ChangeByData(DATA(currentData()));
  }
  void RefreshData(std::vector<DATA> list) {
    dataList_ = std::move(list);
    Refresh();
  }
  void Refresh() override { ChangeByDataIndex(0); }

  void Start() override {
    if (prevButton) prevButton->Clicked.Add(this, [this] { Move(MoveSelecterDir::Prev); });
    if (nextButton) nextButton->Clicked.Add(this, [this] { Move(MoveSelecterDir::Next); });
  }

 protected:
  virtual std::vector<DATA> CreateDataList() = 0;
  virtual void OnChangedData(const DATA& data) = 0;  // shows the value
  virtual bool IsEqualsData(const DATA& one, const DATA& other) { return one == other; }

 private:
  void Init() {
    if (!isInited_) ChangeByDataIndex(0);
  }
  int Fitting(int index) {
    const int last = std::max(int(dataList().size()) - 1, 0);
    if (index < 0) return isLoop ? last : 0;
    if (index > last) return isLoop ? 0 : last;
    return index;
  }

  std::optional<std::vector<DATA>> dataList_;
  DATA currentData_{};
  int index_ = 0;
  bool isInited_ = false;
};
}  // namespace Live
