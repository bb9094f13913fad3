// A small table of named values with a default value for all other names.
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
  // Throws when the table has a value of that name already.
  void Add(Id key, TValue value) {
    if (Find(key)) Fail(Format("there is a value {0} already", key.Text()));
    values_.emplace_back(key, std::move(value));
  }
  // Changes a value that was added. A name that was not added is ignored.
  void SetValue(Id key, TValue value) {
    if (TValue* held = Find(key)) *held = std::move(value);
  }

 private:
  TValue* Find(Id key) {
    for (auto& [name, value] : values_)
      if (name == key) return &value;
    return nullptr;
  }
  std::vector<std::pair<Id, TValue>> values_;  // a linear search is the fastest for so few
  TValue defaultValue_;
};
}  // namespace VX
