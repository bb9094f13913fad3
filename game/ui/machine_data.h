// Hands records to state machines, which read the members by their names: from variables, or from the rows of a list,
// as the views in game/ui/lists show them.
//
//   CoreLogic::BroadcastFsmArrayHashtableData(places, machine, "places", "LIVE/Ranking/Show");
#pragma once

#include "game/ui/common_data.h"
#include "game/ui/core_logic.h"

namespace VX::CoreLogic {
// False, with a log line, when the machine has no such variable, or one of another type.
bool SetFsmVariableByName(const Ref<Machine>& machine, Id variable, Value value);
// Writes each member into the variable of its name.
void SetHashtableDatasToFsmVariable(const Ref<Machine>& machine, const Table& type, const void* record);
template <class T> void SetHashtableDatasToFsmVariable(const Ref<Machine>& machine, const T& record) {
  SetHashtableDatasToFsmVariable(machine, TableOf<T>(), &record);
}

// A row with the members as its values.
std::shared_ptr<CommonData> CreateHashtableFieldProperty(const Table& type, const void* record, int index = -1);
template <class T> std::shared_ptr<CommonData> CreateHashtableFieldProperty(const T& record, int index = -1) {
  return CreateHashtableFieldProperty(TableOf<T>(), &record, index);
}
// Writes a row for each record into a variable, and then sends the event.
template <class T> void BroadcastFsmArrayHashtableData(const std::vector<T>& records, const Ref<Machine>& machine,
                                                       Id variable, Id startEvent) {
  std::vector<std::shared_ptr<CommonData>> rows;
  for (const T& record : records) rows.push_back(CreateHashtableFieldProperty(record, int(rows.size())));
  SetFsmVariableByName(machine, variable, std::move(rows));
  BroadcastEventToTarget(machine, startEvent);
}
// The objects or rows in a machine's array that are of this type: Ref<Button>, std::shared_ptr<CommonData>.
template <class T> std::vector<T> ConvertFsmArrayToList(const Value& array) {
  auto all = array.As<std::vector<T>>();
  std::erase_if(all, [](const T& one) { return !one; });
  return all;
}
}  // namespace VX::CoreLogic
