// Keeps a number or a text scrambled in memory, where other programs could look for it. Reading a number as another
// type gives 0.
#pragma once

#include <cstdlib>

#include "game/framework/utility/string_utility.h"
#include "game/resources/crypted_value.h"

namespace Live::CryptedValue {
class Holder {
 public:
  void Save(int value) { Save(Format("{0:0000000000}", value), Type::Int); }
  void Save(float value) { Save(Format("{0}", value), Type::Float); }
  void Save(std::string_view value) { Save(value, Type::String); }

  int GetIntValue() const {
    return type_ == Type::Int ? HXBase::Utility::StringUtility::ParseInt(GetString()).value_or(0) : 0;
  }
  float GetFloatValue() const { return type_ == Type::Float ? std::strtof(GetString().c_str(), nullptr) : 0; }
  std::string GetString() const { return decryptString(text_); }

 private:
  enum class Type { Int = 1, Float = 2, String = 9 };
  void Save(std::string_view text, Type type) {
    text_ = cryptString(text);  // another one each time
    type_ = type;
  }
  std::string text_;
  Type type_ = Type::String;
};
}  // namespace Live::CryptedValue
