// Members of a record by their names, for data that names them. What is not there reads none, with a log line.
#pragma once

#include "engine/value.h"
#include "game/framework/words.h"

namespace VX::Common::ReflectionUtility {
const Field* GetMemberInfoByValiableName(const Table& classType, std::string_view valiableName);
std::vector<const Field*> GetMemberInfoByValiableNames(const Table& classType, const std::vector<std::string>& names);

Value GetValueFromInstance(const void* instance, const Table& classType, std::string_view valiableName);
std::vector<Value> GetValuesFromInstance(const void* instance, const Table& classType,
                                         const std::vector<std::string>& valiableNames);
bool SetValueToInstance(void* instance, const Table& classType, std::string_view valiableName, const Value& value);
std::string ToStringFields(const void* instance, const Table& classType);

template <class T> Value GetValueFromInstance(const T* instance, std::string_view valiableName) {
  return GetValueFromInstance(instance, TableOf<T>(), valiableName);
}
template <class T>
std::vector<Value> GetValuesFromInstance(const T* instance, const std::vector<std::string>& valiableNames) {
  return GetValuesFromInstance(instance, TableOf<T>(), valiableNames);
}
// The value must be of the member's own type.
template <class T> bool SetValueToInstance(T* instance, std::string_view valiableName, const Value& value) {
  return SetValueToInstance(instance, TableOf<T>(), valiableName, value);
}
template <class T> std::string ToStringFields(const T& instance) { return ToStringFields(&instance, TableOf<T>()); }

std::string ToString(const Value& value);  // "Null" for none
}  // namespace VX::Common::ReflectionUtility
