#pragma once

#include <cstdint>
#include <string>

namespace Live::RemainTimeBuilder {
// What the player reads of the time that is left until then: days, hours or minutes; 0 never ends.
std::string CreateRemainTime(int64_t expiredTime);
}  // namespace Live::RemainTimeBuilder
