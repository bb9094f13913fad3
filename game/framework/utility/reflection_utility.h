// Access to members by name.
#pragma once

#include "engine/value.h"
#include "game/framework/words.h"

namespace VX::Common::ReflectionUtility {
const Field* GetMemberInfoByVariableName(const Table& classType, std::string_view variableName);
std::vector<const Field*> GetMemberInfoByVariableNames(const Table& classType, const std::vector<std::string>& names);

Value GetValueFromInstance(const void* instance, const Table& classType, std::string_view variableName);
std::vector<Value> GetValuesFromInstance(const void* instance, const Table& classType,
                                         const std::vector<std::string>& variableNames);
bool SetValueToInstance(void* instance, const Table& classType, std::string_view variableName, const Value& value);
std::string ToStringFields(const void* instance, const Table& classType);

template <class T> Value GetValueFromInstance(const T* instance, std::string_view variableName) {
  return GetValueFromInstance(instance, TableOf<T>(), variableName);
}
template <class T>
std::vector<Value> GetValuesFromInstance(const T* instance, const std::vector<std::string>& variableNames) {
  return GetValuesFromInstance(instance, TableOf<T>(), variableNames);
}
// The value must have the type of the member.
template <class T> bool SetValueToInstance(T* instance, std::string_view variableName, const Value& value) {
  return SetValueToInstance(instance, TableOf<T>(), variableName, value);
}
template <class T> std::string ToStringFields(const T& instance) { return ToStringFields(&instance, TableOf<T>()); }

std::string ToString(const Value& value);  // "Null" for an empty value
}  // namespace VX::Common::ReflectionUtility
