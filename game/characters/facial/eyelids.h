// The eyelids that a blink goes through.
#pragma once

#include <iterator>
#include <optional>

namespace Live::Eyelids {
inline constexpr int kNormal[] = {0, 3, 8, 2, 1}, kSmile[] = {0, 3, 10, 11, 6};  // from open to closed
inline constexpr int kClosed = int(std::size(kNormal)) - 1;
inline constexpr int kWideOpen = 4, kStaring = 5, kTroubled = 7;

constexpr int At(int step, bool isSmile) { return (isSmile ? kSmile : kNormal)[step]; }

struct Step {
  int step;
  bool isSmile;
};
// None for eyelids of other expressions.
constexpr std::optional<Step> StepOf(int eyelid) {
  for (const bool isSmile : {false, true})
    for (int step = 0; step <= kClosed; ++step)
      if (At(step, isSmile) == eyelid) return Step{step, isSmile};
  if (eyelid == kWideOpen || eyelid == kStaring) return Step{0, false};
  if (eyelid == kTroubled) return Step{3, false};
  return {};
}
}  // namespace Live::Eyelids
