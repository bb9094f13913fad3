#include "game/framework/utility/reflection_utility.h"

#include "engine/log.h"

namespace VX::Common::ReflectionUtility {
const Field* GetMemberInfoByVariableName(const Table& classType, std::string_view variableName) {
  if (variableName.empty()) {
    LogError("a member without a name was asked for");
    return nullptr;
  }
  const Field* field = classType.Find(variableName);
  if (!field) LogError("{0} has no member {1}", classType.name, variableName);
  return field;
}
std::vector<const Field*> GetMemberInfoByVariableNames(const Table& classType, const std::vector<std::string>& names) {
  std::vector<const Field*> fields;
  for (const std::string& name : names) {
    Assert(!name.empty(), "a member without a name was asked for");
    fields.push_back(classType.Find(name));
  }
  return fields;
}

Value GetValueFromInstance(const void* instance, const Table& classType, std::string_view variableName) {
  if (!instance) {
    LogError("there is no object with this member");
    return {};
  }
  const Field* field = GetMemberInfoByVariableName(classType, variableName);
  return field ? Value::Of(field->In(instance), *field->type) : Value();
}
std::vector<Value> GetValuesFromInstance(const void* instance, const Table& classType,
                                         const std::vector<std::string>& variableNames) {
  std::vector<Value> values(variableNames.size());
  if (!instance) {
    LogError("there is no object with this member");
    return values;
  }
  const std::vector<const Field*> fields = GetMemberInfoByVariableNames(classType, variableNames);
  for (size_t i = 0; i < fields.size(); ++i)
    if (fields[i]) values[i] = Value::Of(fields[i]->In(instance), *fields[i]->type);
  return values;
}
bool SetValueToInstance(void* instance, const Table& classType, std::string_view variableName, const Value& value) {
  if (!instance) {
    LogError("there is no object with this member");
    return false;
  }
  const Field* field = GetMemberInfoByVariableName(classType, variableName);
  if (!field) return false;
  if (field->type == value.GetType() && value.ConvertTo(field->In(instance), *field->type)) return true;
  LogError("the member {1} of {0} has another type", classType.name, variableName);
  return false;
}

static std::string ToString(const void* data, const Type& type) {
  if (type.kind == Type::Text) return *static_cast<const std::string*>(data);
  if (type.kind == Type::Maybe) return type.Count(data) ? ToString(type.At(data, 0), *type.of) : "Null";
  if (type.kind == Type::Any) return ToString(*static_cast<const Value*>(data));
  return WriteJson(data, type);
}
std::string ToString(const Value& value) { return value.IsNone() ? "Null" : ToString(value.Data(), *value.GetType()); }

std::string ToStringFields(const void* instance, const Table& classType) {
  std::string text = "<" + std::string(classType.name) + " Log>\n";
  for (const Field& field : classType.fields)
    text += "[" + field.name + "] = " + ToString(field.In(instance), *field.type) + "\n";
  return text;
}
}  // namespace VX::Common::ReflectionUtility
