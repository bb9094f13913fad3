// One row of a list that state machines fill and draw. Their variables hold it as a std::shared_ptr<CommonData>, so
// that the list, its cells and the machines share the same row.
#pragma once

#include "engine/value.h"
#include "game/ui/dic_util.h"

namespace VX {
class CommonData {
 public:
  CommonData() = default;
  explicit CommonData(int dataIndex) : dataIndex(dataIndex) {}

  int dataIndex = -1;       // index in the list
  bool waitUpdate = false;  // a cell shows the row, but has not redrawn it yet
  DicUtil<Value> dic;       // values by the names of the machines' variables
};
}  // namespace VX
