#include "game/ui/scene/vxe_utility.h"

#include "engine/format.h"

namespace VX {
std::string VXEUtility::FormatValues(const std::string& pattern, const std::vector<AnyValue>& values) {
  std::vector<Value> kept;  // the arguments refer to their texts
  for (const AnyValue& value : values) {
    const Value now = *value;
    const bool hasName = !now.IsNone() && now.GetType()->names;
    kept.push_back(hasName ? Value(now.GetType()->names().Of(now.As<int>())) : now);
  }
  std::vector<FormatArg> arguments;
  for (const Value& value : kept) {
    const Type::Kind kind = value.IsNone() ? Type::Any : value.GetType()->kind;
    if (kind == Type::Text) arguments.emplace_back(*static_cast<const std::string*>(value.Data()));
    else if (kind == Type::Real) arguments.emplace_back(value.As<double>());
    else if (kind == Type::Whole) arguments.emplace_back(value.As<int64_t>());
    else arguments.emplace_back(kind == Type::Bool ? value.As<bool>() ? "True" : "False" : "");
  }
  return FormatArgs(pattern, arguments.data(), arguments.size());
}
}  // namespace VX
