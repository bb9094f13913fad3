#include "engine/software/changes.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <map>
#include <optional>

#include <glm/common.hpp>

#include "engine/core/extent.h"
#include "engine/platform/screen.h"
#include "engine/software/moves.h"

namespace engine::Software {
namespace {
using Screen::changes;
// Rectangles in whole pixels that do not overlap, because nothing may be blended twice.
using Places = std::vector<Rect>;

float AreaOf(const Rect& r) { return r.size.x * r.size.y; }
float AreaOf(const Places& places) {
  float sum = 0;
  for (const Rect& place : places) sum += AreaOf(place);
  return sum;
}
// Those that are close together become one, for each has draw calls of its own.
void Add(Places& places, const Rect& place) {
  constexpr size_t most = 8;
  constexpr float close = 100 * 100;  // pixels that would be drawn for nobody
  if (AreaOf(place) <= 0) return;
  const auto growth = [&](const Rect& other) {
    return other.Overlaps(place) ? 0 : AreaOf(other.Around(place)) - AreaOf(other) - AreaOf(place);
  };
  const auto nearest = std::ranges::min_element(places, {}, growth);
  if (nearest == places.end() || (growth(*nearest) > close && places.size() < most)) return places.push_back(place);
  const Rect both = nearest->Around(place);
  places.erase(nearest);
  Add(places, both);
}

// Draws only the triangles that touch the place: the driver calculates each corner, also where it draws nothing. Their
// indices are those from `from` up to `to`.
void DrawPartOf(const HeldCall& call, const FlatDraw& flat, const Rect& place, size_t from, size_t to) {
  constexpr size_t gap = 300;  // indices between two parts that are not worth a call of their own
  const auto [kind, count, type, offset] = call.Read<GLenum, GLsizei, GLenum, const void*>();
  const size_t begins = reinterpret_cast<uintptr_t>(offset) / sizeof(uint32_t);
  const size_t first = std::max(begins, from), last = std::max(first, std::min(begins + size_t(count), to));
  size_t begin = last, end = last;
  const auto draw = [&] {
    if (begin < end)
      glDrawElements(kind, GLsizei(end - begin), type, reinterpret_cast<const void*>(begin * sizeof(uint32_t)));
  };
  for (size_t i = first; i + 2 < last; i += 3) {
    Extent<vec2> box;
    bool hasDepth = false;
    for (size_t k = i; k < i + 3; ++k) {
      const vec4 corner(flat.canvas->corners[flat.canvas->indices[k]].position, 1);
      box.Add({glm::dot(flat.x, corner), glm::dot(flat.y, corner)});
      hasDepth |= corner.z != 0;
    }
    constexpr float slack = 1;
    if (!hasDepth && (box.low.x > place.Max().x + slack || box.low.y > place.Max().y + slack ||
                      box.high.x < place.min.x - slack || box.high.y < place.min.y - slack))
      continue;
    if (begin == last || i > end + gap) draw(), begin = i;
    end = i + 3;
  }
  draw();
}

// ---- what lies below a movement

// A place in which something moves again and again. What is drawn there before the first triangle that moves is kept
// from picture to picture. The places do not overlap.
struct Movement {
  Rect place;  // around all that has moved
  Moment moment;
  int pictures = 0;  // in a row that have fit in
  bool isKept = false;
};
std::vector<Movement> movements;

bool Holds(const Rect& all, const Rect& part) { return all.Around(part) == all; }

void Watch(const Rect& place, const Moves& moves) {
  constexpr float most = 400 * 400;  // pixels
  const auto first = std::ranges::find_if(moves.all, [&](const Move& move) { return move.place.Overlaps(place); });
  Movement movement{place, first == moves.all.end() ? Moment{} : first->moment};
  for (;;) {
    const auto other =
        std::ranges::find_if(movements, [&](const Movement& s) { return s.place.Overlaps(movement.place); });
    if (other == movements.end()) return movements.push_back(movement);
    if (Holds(other->place, movement.place) && other->moment <= movement.moment) return void(++other->pictures);
    const Rect both = movement.place.Around(other->place);
    if (AreaOf(both) < most) movement = {both, std::min(movement.moment, other->moment)};
    movements.erase(other);
  }
}

// The place of everything that is kept, on a picture of the size of the screen.
GLuint KeptPicture() {
  static GLuint framebuffer = 0, color = 0;
  static vec2 size{0};
  if (std::exchange(size, Screen::Size()) == Screen::Size()) return framebuffer;
  if (!framebuffer) glGenFramebuffers(1, &framebuffer), glGenRenderbuffers(1, &color);
  glBindRenderbuffer(GL_RENDERBUFFER, color);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, GLsizei(size.x), GLsizei(size.y));
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  return framebuffer;
}
void Copy(const Rect& place, GLuint from, GLuint to) {
  const GLint left = GLint(place.min.x), low = GLint(place.min.y), right = GLint(place.Max().x),
              high = GLint(place.Max().y);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  glBlitFramebuffer(left, low, right, high, left, low, right, high, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
}

struct Part {  // of the screen that is drawn again
  Rect place;
  Movement* movement = nullptr;  // null: everything is drawn
  bool isKept = false;           // false: what lies below is to be kept
};
std::vector<Part> PartsOf(const Places& places, const Moves& moves) {
  constexpr int patience = 2, many = 16;
  for (const Rect& place : places) Watch(place, moves);
  const auto isInside = [](const Rect& place) {
    return std::ranges::any_of(movements, [&](const Movement& movement) { return Holds(movement.place, place); });
  };
  if (movements.size() > many || !std::ranges::all_of(places, isInside)) movements.clear();
  std::vector<Part> parts;
  for (const Rect& place : places) {
    const auto found =
        std::ranges::find_if(movements, [&](const Movement& movement) { return Holds(movement.place, place); });
    if (found == movements.end()) parts.push_back({place});
    else if (found->isKept) parts.push_back({place, &*found, true});
    else if (found->pictures <= patience || found->moment <= moves.deep) parts.push_back({place});
    else if (std::ranges::find(parts, &*found, &Part::movement) == parts.end())
      parts.push_back({found->place, &*found});
  }
  return parts;
}

// Carries out all calls, but those that draw on the screen only in these parts.
void DrawInside(const HeldCalls& calls, const std::vector<Part>& parts, const FlatDraws& flat) {
  // Nothing changes in textures, so those that are drawn once still hold their picture.
  std::map<GLuint, int> timesDrawn;
  for (const HeldCall& call : calls) {
    if (call.function != GlFunction::BindFramebuffer) continue;
    if (const auto [kind, name] = call.Read<GLenum, GLuint>(); kind != GL_READ_FRAMEBUFFER) ++timesDrawn[name];
  }
  for (const Part& part : parts)
    if (part.isKept) Copy(part.place, KeptPicture(), Screen::Framebuffer());

  GLuint target = 0;
  std::optional<Rect> cut;  // by the picture itself
  Rect own;
  constexpr size_t all = ~size_t(0);
  const auto draw = [&](const HeldCall& call, Rect place, size_t from, size_t to) {
    if (cut) place = place.Common(*cut);
    if (place.size.x <= 0 || place.size.y <= 0 || from >= to) return;
    glEnable(GL_SCISSOR_TEST);
    glScissor(GLint(place.min.x), GLint(place.min.y), GLsizei(place.size.x), GLsizei(place.size.y));
    const auto found = target == Screen::Framebuffer() ? flat.find(&call) : flat.end();
    if (found == flat.end()) call.CarryOut();
    else DrawPartOf(call, found->second, place, from, to);
    glDisable(GL_SCISSOR_TEST);
  };
  for (const HeldCall& call : calls) {
    const auto isScissor = [&] { return std::get<0>(call.Read<GLenum>()) == GL_SCISSOR_TEST; };
    switch (call.function) {
      case GlFunction::Enable:
      case GlFunction::Disable:
        if (!isScissor()) call.CarryOut();
        else if (call.function == GlFunction::Enable) cut = own;
        else cut.reset();
        break;
      case GlFunction::Scissor: {
        const auto [x, y, width, height] = call.Read<GLint, GLint, GLsizei, GLsizei>();
        own = {{x, y}, {width, height}};
        if (cut) cut = own;
        break;
      }
      case GlFunction::BindFramebuffer:
        if (const auto [kind, name] = call.Read<GLenum, GLuint>(); kind != GL_READ_FRAMEBUFFER) target = name;
        call.CarryOut();
        break;
      case GlFunction::Clear:
      case GlFunction::BlitFramebuffer:
      case GlFunction::DrawArrays:
      case GlFunction::DrawElements: {
        if (target != Screen::Framebuffer()) {
          if (timesDrawn[target] == 1) break;
          if (cut) draw(call, *cut, 0, all);
          else call.CarryOut();
          break;
        }
        const size_t before = calls.BytesBefore(call);
        for (const Part& part : parts) {
          if (!part.movement || before > part.movement->moment.call) {
            draw(call, part.place, 0, all);
          } else if (before < part.movement->moment.call) {
            if (!part.isKept) draw(call, part.place, 0, all);
          } else {
            const size_t index = part.movement->moment.index;
            if (!part.isKept) {
              draw(call, part.place, 0, index);
              Copy(part.place, Screen::Framebuffer(), KeptPicture());
              part.movement->isKept = true;
            }
            draw(call, part.place, index, all);
          }
        }
        break;
      }
      default: call.CarryOut();
    }
  }
}

bool DrawChanges(const HeldCalls& before, const HeldCalls& calls) {
  std::optional<Moves> moves;
  FlatDraws flat;
  if (!before.bytes.empty()) moves = FindMoves(calls, before, flat);
  Places places;
  if (moves)
    for (const Move& move : moves->all) Add(places, move.place);
  constexpr float most = 0.5f;  // of the picture
  if (calls.bytes.empty() || !moves || AreaOf(places) > most * AreaOf({{}, Screen::Size()})) {
    changes = {};
    movements.clear();
    return false;
  }
  DrawInside(calls, PartsOf(places, *moves), flat);
  if (changes)
    for (const Rect& place : places) Add(*changes, place);
  return true;
}
}  // namespace

void DrawOnlyChanges() { StillPicture::drawChanges = DrawChanges; }
}  // namespace engine::Software
