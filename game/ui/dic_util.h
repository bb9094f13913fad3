// A few named values, and one answer for every name that is not among them.
#pragma once

#include <utility>
#include <vector>

#include "engine/id.h"
#include "engine/log.h"
#include "game/framework/words.h"

namespace VX {
template <class TValue> class DicUtil {
 public:
  explicit DicUtil(TValue defaultValue = {}) : defaultValue_(std::move(defaultValue)) {}

  const TValue& defaultValue() const { return defaultValue_; }
  const TValue& GetValue(Id key) const {
    for (const auto& [name, value] : values_)
      if (name == key) return value;
    return defaultValue_;
  }
  // Throws when there is one of that name already.
  void Add(Id key, TValue value) {
    if (Find(key)) Fail(Format("there is a value {0} already", key.Text()));
    values_.emplace_back(key, std::move(value));
  }
  // Of those that were added; any other name is passed over.
  void SetValue(Id key, TValue value) {
    if (TValue* held = Find(key)) *held = std::move(value);
  }

 private:
  TValue* Find(Id key) {
    for (auto& [name, value] : values_)
      if (name == key) return &value;
    return nullptr;
  }
  std::vector<std::pair<Id, TValue>> values_;  // so few that a search in a row is the fastest
  TValue defaultValue_;
};
}  // namespace VX
