// The name of a scene to which a document leads. The packer reports documents with unknown ones.
#pragma once

#include "engine/fields.h"

namespace Live {
struct SceneName : std::string {
  using std::string::string;
};
}  // namespace Live
template <>
inline constexpr engine::Type engine::typeOf<Live::SceneName>{Type::Text, sizeof(std::string), alignof(std::string)};
