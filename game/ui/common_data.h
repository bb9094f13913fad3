// One row of a list that state machines fill and draw. It travels through their variables as a
// std::shared_ptr<CommonData>, so that the list, its cells and the machines all see the same row.
#pragma once

#include "engine/value.h"
#include "game/ui/dic_util.h"

namespace VX {
class CommonData {
 public:
  CommonData() = default;
  explicit CommonData(int dataIndex) : dataIndex(dataIndex) {}

  int dataIndex = -1;       // its place in the list
  bool waitUpdate = false;  // a cell shows it that has not been drawn anew yet
  DicUtil<Value> dic;       // by the names of the machines' variables
};
}  // namespace VX
