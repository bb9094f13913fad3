#include "engine/render/still_picture.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <tuple>
#include <utility>
#include <vector>

#include <glm/common.hpp>

#include "engine/platform/screen.h"
#include "engine/render/gl.h"
#include "engine/render/kept_screen.h"

namespace engine::StillPicture {
bool isWatched = false;
bool isAllowed = true;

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

void AddChange(const Rect& place) {
  constexpr size_t most = 20;
  constexpr float small = 100 * 100;  // drawing that many pixels costs less than another round of draw calls
  if (AreaOf(place) <= 0) return;
  for (const Rect other : changed) {
    if (!Touch(place, other)) continue;
    // Only what the other one does not cover: below, above, and beside it.
    const vec2 low = place.min, high = place.Max();
    const float bottom = std::max(low.y, other.min.y), top = std::min(high.y, other.Max().y);
    AddChange({low, {place.size.x, bottom - low.y}});
    AddChange({{low.x, top}, {place.size.x, high.y - top}});
    AddChange({{low.x, bottom}, {other.min.x - low.x, top - bottom}});
    AddChange({{other.Max().x, bottom}, {high.x - other.Max().x, top - bottom}});
    return;
  }
  for (const Rect other : changed) {
    const Rect both = Around(place, other);
    const auto touches = [&](const Rect& one) { return Touch(one, both); };
    if (AreaOf(both) > AreaOf(place) + AreaOf(other) + small || std::ranges::count_if(changed, touches) > 1) continue;
    std::erase(changed, other);
    return AddChange(both);
  }
  changed.push_back(place);
  if (changed.size() <= most) return;
  Rect all = place;
  for (const Rect& other : changed) all = Around(all, other);
  changed = {all};
}
void AddPart(const Rect& place) {
  const vec2 low = glm::floor(place.min), high = glm::ceil(place.Max());
  AddChange(Common({low, high - low}, {vec2(0), size}));
}

// Finds the parts that are not in both pictures, in the same order.
void FindChanges() {
  constexpr size_t near = 30;
  changed.clear();
  const auto add = [](const Part* from, const Part* to) {
    for (; from < to; ++from) AddPart(from->place);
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
    add(a, a + skippedA);
    add(b, b + skippedB);
    a += skippedA, b += skippedB;
  }
  add(a, endA);
  add(b, endB);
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

void DrawChanged(const DrawCall& call, const auto& draw) {
  Rect around = changed.empty() ? Rect() : changed[0];
  for (const Rect& place : changed) around = Around(around, place);
  around = Wider(around, kEdge);
  const auto places = call.isOnLayer && !changed.empty() ? std::span(&around, 1) : std::span(std::as_const(changed));
  for (const Rect& place : places) {
    const Rect open = Common(place, call.inside);
    if (AreaOf(open) <= 0 || std::none_of(parts.data() + call.firstPart, parts.data() + call.endPart,
                                          [&](const Part& part) { return Touch(part.place, open); }))
      continue;
    driver.Scissor(GLint(open.min.x), GLint(open.min.y), GLsizei(open.size.x), GLsizei(open.size.y));
    driver.Enable(GL_SCISSOR_TEST);
    draw();
    driver.Disable(GL_SCISSOR_TEST);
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
  parts.insert(parts.end(), its.begin(), its.end());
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
  if (!isPartly) changed = {{vec2(0), size}};
  mode = Mode::Between;
  tape.swap(tapeBefore);
  parts.swap(partsBefore);
  return isNew;
}
bool IsNew() { return isNew; }
bool IsBusy() { return isBusy; }
std::span<const Rect> Changes() { return changed; }
void Renew() {
  if (gl.Clear) LetGo();
}
}  // namespace engine::StillPicture
