// Geometry of touches, and colors for those who choose them by their hue.
#pragma once

#include "engine/maths.h"
#include "game/framework/words.h"

namespace Live::InGame::NoteUtility {
vec2 GetNearLinePosition(vec2 current, vec2 begin, vec2 end);  // the point of the line that is nearest to `current`
bool IsIntersectLineCircle(vec2 lineStart, vec2 lineEnd, vec2 center, float radius);
bool IsLineIntersect(vec2 p1, vec2 p2, vec2 p3, vec2 p4);  // false where two lines only touch
bool IsFlickAngleValid(vec2 way, vec2 noteWay);            // a finger may deviate by 80 degrees
Color GetRGBFromHSV(float h, float s, float v);            // all from 0 to 1
}  // namespace Live::InGame::NoteUtility
