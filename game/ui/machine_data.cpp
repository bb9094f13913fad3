#include "game/ui/machine_data.h"

namespace VX {
bool CoreLogic::SetFsmVariableByName(const Ref<Machine>& machine, Id variable, Value value) {
  return Assert(machine->Set(variable, std::move(value)), "{0} has no variable \"{1}\" of this type",
                machine->Object()->name, variable.Text());
}
void CoreLogic::SetHashtableDatasToFsmVariable(const Ref<Machine>& machine, const Table& type, const void* record) {
  for (const Field& field : type.fields)
    SetFsmVariableByName(machine, Id(field.name), Value::Of(field.In(record), *field.type));
}
std::shared_ptr<CommonData> CoreLogic::CreateHashtableFieldProperty(const Table& type, const void* record, int index) {
  const auto row = std::make_shared<CommonData>(index);
  for (const Field& field : type.fields) row->dic.Add(Id(field.name), Value::Of(field.In(record), *field.type));
  return row;
}
}  // namespace VX
