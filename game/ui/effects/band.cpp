/*
 * Keeps a drawn share for each line, which a tween raises to 1, and cuts the line's path at that
 * share. BeforeDrawing compares the shares with those of the last Build, so the shape is made anew
 * just while something moves. When calm, the lines are complete at once.
 */
#include "game/ui/effects/band.h"

#include <algorithm>

#include "engine/stroke.h"
#include "game/ui/effects/calm.h"
#include "game/ui/look.h"

namespace Ui {
REGISTER(Band)

void Band::OnEnable() {
  for (size_t i = 0; i < count; ++i) {
    ways_[i].Stop();
    drawn_[i] = isCalm ? 1 : begin;
    ways_[i] = Animate(this, drawn_[i], 1, seconds, Ease::InOutCubic).After(after + 0.03f * float(i));
  }
}
Task Band::OnActiveEnd() {
  if (Object()->IsActiveInHierarchy()) OnEnable();
  co_return;
}
void Band::BeforeDrawing() {
  if (!std::ranges::equal(drawn_, built_)) Rebuild();
}

void Band::Build(Shape& shape) {
  std::ranges::copy(drawn_, built_);
  const std::vector<vec2> middle = RoundPath(points, turn);
  // All white rims come first, else the rim of one line would cover the color of its neighbour.
  for (const bool isRim : {true, false})
    for (size_t i = 0; i < count && (!isRim || rim > 0); ++i) {
      // The third line runs on the path itself: a pitch of 9 gives the distances 18, 9, 0, -9 and
      // -18.
      std::vector<vec2> path = PathBeside(middle, pitch * (2 - float(i)));
      // Moves the last point on in the direction of the last piece, which takes two points.
      if (path.size() > 1 && i < ends.size())
        path.back() += vec2(Normal(vec3(path.back() - path[path.size() - 2], 0))) * ends[i];
      Color its = Live::Look::lines[i];
      its.a *= color.a;
      shape.AddStroke(CutPath(path, 0, drawn_[i]), width + (isRim ? rim : 0), isRim ? kWhite : its);
    }
}
}  // namespace Ui
