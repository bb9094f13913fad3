#include "engine/render/still_picture.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <tuple>
#include <utility>
#include <vector>

#include <glm/common.hpp>

#include "engine/frame.h"
#include "engine/platform/screen.h"
#include "engine/render/gl.h"
#include "engine/render/kept_screen.h"

namespace engine::StillPicture {
bool isWatched = false;
bool isAllowed = true;
bool isAwaited = false;

namespace {
enum class Mode {
  Between,  // no frame is being drawn
  Holding,  // calls wait on the tape
  Passing,  // calls are carried out at once
} mode = Mode::Between;

Gl driver;             // the real functions
const Gl& Recorder();  // functions that take their place
bool isNew = true, isBusy = false;
vec2 size{0};

struct DrawCall {
  size_t firstPart, endPart;
  Rect inside;
  bool isOnLayer;
  Depth depth;
};
std::vector<std::byte> tape, tapeBefore;  // of the last frame; empty if not all of its calls were held back
std::vector<Part> parts, partsBefore;
std::vector<DrawCall> drawCalls;
int32_t nextDrawCall = -1;  // the one that Shows has described
int reported = 0;

// ---- what has changed

constexpr Rect kEverywhere{vec2(-1e9f), vec2(2e9f)};
constexpr float kEdge = 4;  // textures are read beyond the edges of a changed rectangle

Rect Common(const Rect& a, const Rect& b) {
  const vec2 low = glm::max(a.min, b.min);
  return {low, glm::max(glm::min(a.Max(), b.Max()) - low, 0.0f)};
}
Rect Around(const Rect& a, const Rect& b) {
  const vec2 low = glm::min(a.min, b.min);
  return {low, glm::max(a.Max(), b.Max()) - low};
}
Rect Wider(const Rect& rect, float by) { return {rect.min - by, rect.size + 2 * by}; }
bool Touch(const Rect& a, const Rect& b) {
  return a.min.x < b.Max().x && b.min.x < a.Max().x && a.min.y < b.Max().y && b.min.y < a.Max().y;
}
float AreaOf(const Rect& rect) { return std::max(rect.size.x, 0.0f) * std::max(rect.size.y, 0.0f); }

std::vector<Rect> changed;  // whole pixels that don't overlap

// A place that has to be drawn again, and how much work that is, in pixels of a simple shader.
struct Place {
  Rect pixels;
  float work;
};
std::vector<Place> places;                 // may overlap
std::vector<const Part*> heavy;            // parts with many triangles
constexpr uint32_t kHeavy = 600;           // indices
constexpr float kWorkOfPlace = 100 * 100;  // another round of draw calls
constexpr float kWorkOfIndex = 5;

float WorkOf(const Rect& place) {
  float work = kWorkOfPlace + AreaOf(place);
  for (const Part* part : heavy)
    if (Touch(part->place, place)) work += kWorkOfIndex * float(part->end - part->begin);
  return work;
}
void AddPart(const Rect& its) {
  const vec2 low = glm::floor(its.min), high = glm::ceil(its.Max());
  Place place{Common({low, high - low}, {vec2(0), size}), 0};
  if (AreaOf(place.pixels) <= 0) return;
  place.work = WorkOf(place.pixels);
  // Two places become one if that is less work.
  for (size_t i = 0; i < places.size();) {
    const Rect both = Around(places[i].pixels, place.pixels);
    const float work = places[i].work + place.work;
    if (AreaOf(both) >= work || WorkOf(both) > work) {
      ++i;
      continue;
    }
    place = {both, WorkOf(both)};
    places.erase(places.begin() + ptrdiff_t(i));
    i = 0;
  }
  places.push_back(place);
}

// Adds what no other place covers.
void AddChange(const Rect& place) {
  if (AreaOf(place) <= 0) return;
  const auto other = std::ranges::find_if(changed, [&](const Rect& one) { return Touch(place, one); });
  if (other == changed.end()) return changed.push_back(place);
  const vec2 low = place.min, high = place.Max(), from = other->min, to = other->Max();
  const float bottom = std::max(low.y, from.y), top = std::min(high.y, to.y);
  AddChange({low, {place.size.x, bottom - low.y}});
  AddChange({{low.x, top}, {place.size.x, high.y - top}});
  AddChange({{low.x, bottom}, {from.x - low.x, top - bottom}});
  AddChange({{to.x, bottom}, {high.x - to.x, top - bottom}});
}

// The place of a part without what later parts hide at its edges, like the legs of somebody behind a menu.
Rect SeenPlaceOf(const Part& part, const std::vector<Part>& all, const std::vector<const Part*>& solid) {
  vec2 low = part.place.min, high = part.place.Max();
  if (part.isOnLayer) return part.place;
  for (float area = 0; area != (high.x - low.x) * (high.y - low.y);) {  // until nothing more is hidden
    area = (high.x - low.x) * (high.y - low.y);
    for (const Part* cover : solid) {
      if (cover <= &part || cover >= all.data() + all.size()) continue;
      constexpr float slack = 0.5f;  // where a line turns, its end is not quite straight
      const vec2 from = glm::ceil(cover->place.min + slack), to = glm::floor(cover->place.Max() - slack);
      for (const int way : {0, 1}) {
        const int across = 1 - way;
        if (from[across] > low[across] || to[across] < high[across]) continue;
        if (from[way] <= low[way]) low[way] = std::max(low[way], to[way]);
        if (to[way] >= high[way]) high[way] = std::min(high[way], from[way]);
      }
    }
  }
  return {low, glm::max(high - low, 0.0f)};
}
void FindSolid(const std::vector<Part>& all, std::vector<const Part*>& solid) {
  constexpr float least = 500;  // pixels
  solid.clear();
  for (const Part& part : all)
    if (part.isSolid && AreaOf(part.place) > least) solid.push_back(&part);
}

// ---- slow movements

struct SlowPlace {
  Rect pixels;
  int64_t drawn, due;  // frames
};
std::vector<SlowPlace> slow;
std::vector<Rect> late;  // places that have changed and are not drawn yet

bool CanWait(const Place& place) {
  const Rect& its = place.pixels;
  return !isAwaited && std::ranges::any_of(slow, [&](const SlowPlace& one) {
    return one.due > Now.frame && Common(its, Wider(one.pixels, kEdge)) == its;
  });
}
// Leaves places to later pictures, unless something beside them is drawn now.
void LeaveSlow() {
  auto rest = std::partition(places.begin(), places.end(), [](const Place& place) { return !CanWait(place); });
  const auto isBeside = [&](const Place& place) {
    return std::any_of(places.begin(), rest, [&](const Place& one) { return Touch(one.pixels, place.pixels); });
  };
  for (auto next = rest; (next = std::find_if(rest, places.end(), isBeside)) != places.end(); ++rest)
    std::iter_swap(next, rest);
  for (auto place = rest; place != places.end(); ++place) late.push_back(place->pixels);
  places.erase(rest, places.end());
}

// Finds the parts that are not in both pictures, in the same order.
void FindChanges() {
  static std::vector<const Part*> solid, solidBefore;
  FindSolid(parts, solid);
  FindSolid(partsBefore, solidBefore);
  constexpr size_t near = 30;
  places.clear();
  heavy.clear();
  for (const Part& part : parts)
    if (part.end - part.begin >= kHeavy) heavy.push_back(&part);
  for (const Rect& place : std::exchange(late, {})) AddPart(place);
  const auto addOld = [](const Part* from, const Part* to) {
    for (; from < to; ++from) AddPart(SeenPlaceOf(*from, partsBefore, solidBefore));
  };
  const auto addNew = [](const Part* from, const Part* to) {
    for (; from < to; ++from) AddPart(SeenPlaceOf(*from, parts, solid));
  };
  const Part *a = partsBefore.data(), *b = parts.data(), *endA = a + partsBefore.size(), *endB = b + parts.size();
  while (a < endA && b < endB && endA[-1] == endB[-1]) --endA, --endB;
  while (a < endA && b < endB) {
    if (*a == *b) {
      ++a, ++b;
      continue;
    }
    // The next part that is the same. A moving figure has many parts, but usually as many as before.
    const auto find = [&] {
      const auto leftA = size_t(endA - a), leftB = size_t(endB - b);
      for (size_t both = 1; both < near; ++both)
        for (size_t i = 0; i <= both; ++i)
          if (i < leftA && both - i < leftB && a[i] == b[both - i]) return std::pair(i, both - i);
      for (size_t i = near / 2; i < std::min(leftA, leftB); ++i)
        if (a[i] == b[i]) return std::pair(i, i);
      return std::pair(leftA, leftB);
    };
    const auto [skippedA, skippedB] = find();
    addOld(a, a + skippedA);
    addNew(b, b + skippedB);
    a += skippedA, b += skippedB;
  }
  addOld(a, endA);
  addNew(b, endB);
  LeaveSlow();

  constexpr size_t most = 20;
  changed.clear();
  std::ranges::sort(places, std::greater(), [](const Place& place) { return AreaOf(place.pixels); });
  for (const Place& place : places) AddChange(place.pixels);
  if (changed.size() <= most) return;
  Rect all = changed[0];
  for (const Rect& place : changed) all = Around(all, place);
  changed = {all};
}

// ---- what lies behind the changes

struct Backdrop {
  KeptScreen picture;
  std::vector<Part> parts;  // that it shows; none: there is no picture
  size_t wanted = 0;        // how many draw calls it could replace
  int pictures = 0;         // that have wanted the same
} backdrop;

// Whether the picture can be continued from here, where nobody knows the depths of what is on the screen.
bool NeedsNoDepth(size_t drawCall) {
  while (drawCall < drawCalls.size() && drawCalls[drawCall].depth == Depth::Unused) ++drawCall;
  return drawCall == drawCalls.size() || drawCalls[drawCall].depth == Depth::Cleared;
}
size_t CountStill() {
  const auto same = size_t(std::ranges::mismatch(parts, partsBefore).in1 - parts.begin());
  size_t count = 0;
  while (count < drawCalls.size() && drawCalls[count].endPart <= same) ++count;
  while (count && !NeedsNoDepth(count)) --count;
  return count;
}
// How many draw calls its picture replaces.
size_t CountReplaced() {
  const size_t shown = backdrop.parts.size();
  const auto end = std::ranges::find(drawCalls, shown, &DrawCall::endPart);
  if (!shown || end == drawCalls.end() || !std::ranges::equal(backdrop.parts, std::span(parts).first(shown))) return 0;
  const auto count = size_t(end - drawCalls.begin()) + 1;
  return NeedsNoDepth(count) ? count : 0;
}
// A new one costs as much as some pictures.
bool IsNewBackdropDue(size_t replaced) {
  constexpr int patience = 15;
  const size_t still = CountStill();
  backdrop.pictures = still == std::exchange(backdrop.wanted, still) ? backdrop.pictures + 1 : 0;
  return still > replaced && still < drawCalls.size() && backdrop.pictures >= patience;
}

// ---- the calls

// An entry of the tape: this, the arguments, and data that they point to. It is filled up to whole units.
struct Entry {
  void (*call)(const std::byte* arguments);
  uint32_t size;
  int32_t drawCall;  // -1: it is carried out in any case
};

// Draws the parts that touch a place, and small ones between them.
void DrawInside(const Rect& place, std::span<const Part> its, const auto& draw) {
  constexpr uint32_t small = 300;  // indices that take less time than another draw call
  const auto isSeen = [&](const Part& part) { return Touch(part.place, place); };
  const auto drawRange = [](uint32_t begin, uint32_t end) {
    driver.DrawElements(GL_TRIANGLES, GLsizei(end - begin), GL_UNSIGNED_INT,
                        reinterpret_cast<const void*>(begin * sizeof(uint32_t)));
  };
  auto part = std::ranges::find_if(its, isSeen);
  if (part == its.end()) return;
  driver.Scissor(GLint(place.min.x), GLint(place.min.y), GLsizei(place.size.x), GLsizei(place.size.y));
  driver.Enable(GL_SCISSOR_TEST);
  uint32_t begin = part->begin, end = part->end;
  while (++part != its.end()) {
    if (!isSeen(*part)) continue;
    if (part->begin > end + small) drawRange(begin, end), begin = part->begin;
    end = part->end;
  }
  if (end) drawRange(begin, end);
  else draw();
  driver.Disable(GL_SCISSOR_TEST);
}
void DrawChanged(const DrawCall& call, const auto& draw) {
  if (call.firstPart == call.endPart) return draw();  // to clear all depths takes less time than some
  Rect around = changed.empty() ? Rect() : changed[0];
  for (const Rect& place : changed) around = Around(around, place);
  around = Wider(around, kEdge);
  const auto places = call.isOnLayer && !changed.empty() ? std::span(&around, 1) : std::span(std::as_const(changed));
  for (const Rect& place : places) {
    const Rect open = Common(place, call.inside);
    if (AreaOf(open) > 0) DrawInside(open, {parts.data() + call.firstPart, parts.data() + call.endPart}, draw);
  }
}
void CarryOut(bool isPartly) {
  const size_t replaced = isPartly ? CountReplaced() : 0;
  bool isTaking = isPartly && IsNewBackdropDue(replaced);
  if (isTaking) isPartly = false;
  if (isPartly && replaced) backdrop.picture.Show(driver, changed);
  for (size_t i = 0; i < tape.size();) {
    Entry entry;
    std::memcpy(&entry, &tape[i], sizeof entry);
    const auto call = [&] { entry.call(&tape[i] + sizeof entry); };
    const auto number = size_t(entry.drawCall);
    if (isTaking && entry.drawCall >= 0 && number >= backdrop.wanted) {
      isTaking = false;
      backdrop.picture.Take(driver, size);
      backdrop.parts.assign(parts.begin(), parts.begin() + ptrdiff_t(drawCalls[number].firstPart));
    }
    if (!isPartly || entry.drawCall < 0) call();
    else if (number >= replaced || drawCalls[number].isOnLayer) DrawChanged(drawCalls[number], call);
    i += entry.size;
  }
}

// From here on, calls go straight to the driver until the next frame, which is drawn as a whole.
void LetGo() {
  if (reported && mode != Mode::Holding) return;
  if (reported && drawCalls.empty()) {
    CarryOut(false);
    return tape.clear();
  }
  if (mode == Mode::Holding) CarryOut(false);
  mode = Mode::Between;
  tape.clear();
  backdrop.parts.clear();
#define F(name) \
  if (gl.name == Recorder().name) gl.name = driver.name;
  GL_FUNCTIONS(F)
#undef F
}

// True: the call is held back.
template <class... Args>
bool Hold(void (*call)(const std::byte*), bool isDrawing, std::span<const std::byte> data, const Args&... args) {
  if (mode == Mode::Between) LetGo();
  if (mode != Mode::Holding) return false;
  constexpr size_t unit = alignof(Entry);
  const size_t at = tape.size(), used = (sizeof(Entry) + ... + sizeof args) + data.size();
  tape.resize(at + (used + unit - 1) / unit * unit);
  std::byte* to = &tape[at];
  const auto add = [&](const void* from, size_t size) {
    if (size) std::memcpy(to, from, size);
    to += size;
  };
  const Entry head{call, uint32_t(tape.size() - at), isDrawing ? std::exchange(nextDrawCall, -1) : -1};
  add(&head, sizeof head);
  (add(&args, sizeof args), ...);
  add(data.data(), data.size());
  return true;
}

template <class... Args> std::tuple<Args...> Read(const std::byte*& from) {
  const auto read = [&]<class T>(T value) {
    std::memcpy(&value, from, sizeof value);
    from += sizeof value;
    return value;
  };
  return {read(Args{})...};
}

template <auto name> struct Call;
template <class Result, class... Args, Result (GL_APIENTRY* Gl::*name)(Args...)> struct Call<name> {
  static Result GL_APIENTRY AtOnce(Args... args) {
    LetGo();
    return (driver.*name)(args...);
  }
  template <bool isDrawing> static void GL_APIENTRY Later(Args... args) {
    const auto call = [](const std::byte* from) { std::apply(driver.*name, Read<Args...>(from)); };
    if (!Hold(call, isDrawing, {}, args...)) (driver.*name)(args...);
  }
};

// Calls with data

void GL_APIENTRY Uniform4fv(GLint place, GLsizei count, const GLfloat* values) {
  const auto call = [](const std::byte* from) {
    const auto [place, count] = Read<GLint, GLsizei>(from);
    driver.Uniform4fv(place, count, reinterpret_cast<const GLfloat*>(from));
  };
  if (!Hold(call, false, std::as_bytes(std::span(values, size_t(count) * 4)), place, count))
    driver.Uniform4fv(place, count, values);
}
void GL_APIENTRY BufferSubData(GLenum target, GLintptr offset, GLsizeiptr size, const void* data) {
  const auto call = [](const std::byte* from) {
    const auto [target, offset, size] = Read<GLenum, GLintptr, GLsizeiptr>(from);
    driver.BufferSubData(target, offset, size, from);
  };
  if (!Hold(call, false, {static_cast<const std::byte*>(data), size_t(size)}, target, offset, size))
    driver.BufferSubData(target, offset, size, data);
}
void GL_APIENTRY BufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
  const auto call = [](const std::byte* from) {
    const auto [target, size, usage, hasData] = Read<GLenum, GLsizeiptr, GLenum, bool>(from);
    driver.BufferData(target, size, hasData ? from : nullptr, usage);
  };
  if (!Hold(call, false, {static_cast<const std::byte*>(data), data ? size_t(size) : 0}, target, size, usage,
            data != nullptr))
    driver.BufferData(target, size, data, usage);
}

const Gl& Recorder() {
  static const Gl recorder = [] {
    Gl made;
#define F(name) made.name = Call<&Gl::name>::AtOnce;
    GL_FUNCTIONS(F)
#undef F
    made.Uniform4fv = Uniform4fv;
    made.BufferSubData = BufferSubData;
    made.BufferData = BufferData;
    // clang-format off
#define F(name) made.name = Call<&Gl::name>::Later<false>;
    F(ActiveTexture) F(BindBuffer) F(BindBufferRange) F(BindFramebuffer) F(BindTexture) F(BindVertexArray)
    F(BlendFuncSeparate) F(ClearColor) F(ColorMask) F(CullFace) F(DepthFunc) F(DepthMask) F(Disable) F(Enable)
    F(FrontFace) F(Scissor) F(UseProgram) F(VertexAttrib4f) F(Viewport)
#undef F
#define F(name) made.name = Call<&Gl::name>::Later<true>;
    F(BlitFramebuffer) F(Clear) F(DrawArrays) F(DrawElements)
#undef F
        // clang-format on
        return made;
  }();
  return recorder;
}

// Functions that are not the recorder's were put there by LetGo, or by somebody else.
bool TakeOthers() {
  bool isUsed = false;
#define F(name) \
  if (gl.name != Recorder().name) driver.name = gl.name, isUsed = true;
  GL_FUNCTIONS(F)
#undef F
  gl = Recorder();
  return isUsed;
}
}  // namespace

Reported::Reported() { ++reported; }
Reported::~Reported() { --reported; }

void Shows(std::span<const Part> its, const Rect* inside, bool isOnLayer, Depth depth) {
  nextDrawCall = int32_t(drawCalls.size());
  const Rect pixels = inside ? Rect{glm::floor(inside->min), glm::ceil(inside->size)} : kEverywhere;
  drawCalls.push_back({parts.size(), parts.size() + its.size(), pixels, isOnLayer, depth});
  for (Part part : its) {
    if (inside) part.place = Common(part.place, pixels);
    part.isOnLayer = isOnLayer;
    part.isSolid &= !isOnLayer;
    parts.push_back(part);
  }
}

void Begin() {
  const bool isUsed = TakeOthers(), isResized = std::exchange(size, Screen::Size()) != Screen::Size();
  mode = isUsed || isResized || isBusy || !isAllowed ? Mode::Passing : Mode::Holding;
  if (isUsed || isResized) backdrop.parts.clear();
  tape.clear();
  parts.clear();
  drawCalls.clear();
  nextDrawCall = -1;
}

bool End() {
  FindChanges();
  float area = 0;
  for (const Rect& place : changed) area += AreaOf(place);
  isBusy = area > 0.9f * size.x * size.y;
  constexpr int song = 60;  // frames; shorter movements leave the backdrop
  static int busyFrames = 0;
  busyFrames = isBusy ? busyFrames + 1 : 0;
  if (busyFrames == song) backdrop.picture.Free(driver), backdrop.parts.clear();
  isNew = mode != Mode::Holding || !changed.empty();
  const bool isPartly = mode == Mode::Holding && !isBusy && Screen::KeepsPicture();
  if (mode == Mode::Holding && (isNew || tape != tapeBefore)) CarryOut(isPartly);
  if (!isPartly) changed = {{vec2(0), size}}, late.clear();
  mode = Mode::Between;
  tape.swap(tapeBefore);
  parts.swap(partsBefore);
  return isNew;
}
bool IsNew() { return isNew; }
bool IsBusy() { return isBusy; }
std::span<const Rect> Changes() { return changed; }
int Rest(std::span<const float> differences, int most) {
  constexpr float aPixel = 0.7f;  // the difference that a movement by a pixel or two makes
  const int64_t now = Now.frame;
  static int64_t last = 0;
  const int64_t sinceLast = now - std::exchange(last, now);
  const std::vector<SlowPlace> before = std::exchange(slow, {});
  for (size_t i = 0; i < std::min(changed.size(), differences.size()); ++i) {
    if (AreaOf(changed[i]) > 0.5f * size.x * size.y) continue;  // a whole picture does not tell what has moved
    int64_t since = sinceLast;
    for (const SlowPlace& one : before)
      if (Touch(one.pixels, changed[i])) since = std::max(since, now - one.drawn);
    const auto frames = int64_t(float(since) * aPixel / std::max(differences[i], 0.01f));
    slow.push_back({changed[i], now, now + std::clamp<int64_t>(frames, 1, std::min<int64_t>(since + 1, most))});
  }
  for (const SlowPlace& one : before)
    if (one.due > now && std::ranges::none_of(changed, [&](const Rect& place) { return Touch(place, one.pixels); }))
      slow.push_back(one);
  const auto next = std::ranges::min_element(slow, {}, &SlowPlace::due);
  return next == slow.end() ? 1 : int(next->due - now);
}
void Renew() {
  if (gl.Clear) LetGo();
}
}  // namespace engine::StillPicture
