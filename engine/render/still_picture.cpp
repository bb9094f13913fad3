#include "engine/render/still_picture.h"

#include <span>
#include <utility>

#include "engine/platform/screen.h"

namespace engine {
namespace {
Gl driver;             // the real functions
const Gl& Recorder();  // functions that take their place
HeldCalls calls, before;
bool isHolding = false, isDue = true, isNew = true;
int wholeOnes = 0;  // how many pictures in a row had to be drawn as a whole

// Whether the calls would lead to the last picture again. What was sent for that one is still there.
bool IsLast() {
  const auto drawing = calls.Drawing();
  for (auto call = calls.begin(); call != drawing; ++call)
    if (call->function == GlFunction::BufferData || call->function == GlFunction::BufferSubData) return calls == before;
  return calls.HasSameDrawing(before);
}

void CarryOutAll() {
  for (const HeldCall& call : calls) call.CarryOut();
}

// From here on, calls go straight to the driver until the next frame.
void LetGo() {
  if (std::exchange(isHolding, false)) CarryOutAll();
  calls.bytes.clear();
  isDue = true;
#define F(name) \
  if (gl.name == Recorder().name) gl.name = driver.name;
  GL_FUNCTIONS(F)
#undef F
}

// True: the call is held back.
template <class... Args> bool Hold(GlFunction function, std::span<const std::byte> data, const Args&... args) {
  if (!isHolding) LetGo();
  if (!isHolding) return false;
  constexpr size_t unit = alignof(std::max_align_t);
  const size_t at = calls.bytes.size(), used = (sizeof(HeldCall) + ... + sizeof args) + data.size();
  calls.bytes.resize(at + (used + unit - 1) / unit * unit);
  std::byte* to = &calls.bytes[at];
  const auto add = [&](const void* from, size_t size) {
    if (size) std::memcpy(to, from, size);
    to += size;
  };
  const HeldCall head{function, uint32_t(calls.bytes.size() - at)};
  add(&head, sizeof head);
  (add(&args, sizeof args), ...);
  add(data.data(), data.size());
  return true;
}

template <auto name> struct Call;
template <class Result, class... Args, Result (GL_APIENTRY* Gl::*name)(Args...)> struct Call<name> {
  static Result GL_APIENTRY AtOnce(Args... args) {
    LetGo();
    return (driver.*name)(args...);
  }
  // What is deleted between two frames is in none of them.
  static Result GL_APIENTRY Delete(Args... args) {
    if (isHolding) LetGo();
    return (driver.*name)(args...);
  }
  template <GlFunction function> static void GL_APIENTRY Later(Args... args) {
    if (!Hold(function, {}, args...)) (driver.*name)(args...);
  }
  static void CarryOut(const HeldCall& held) { std::apply(driver.*name, held.Read<Args...>()); }
};

// Calls with data

void GL_APIENTRY Uniform4fv(GLint place, GLsizei count, const GLfloat* values) {
  if (!Hold(GlFunction::Uniform4fv, std::as_bytes(std::span(values, size_t(count) * 4)), place, count))
    driver.Uniform4fv(place, count, values);
}
void GL_APIENTRY BufferSubData(GLenum target, GLintptr offset, GLsizeiptr size, const void* data) {
  if (!Hold(GlFunction::BufferSubData, {static_cast<const std::byte*>(data), size_t(size)}, offset, size, target))
    driver.BufferSubData(target, offset, size, data);
}
void GL_APIENTRY BufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
  if (!Hold(GlFunction::BufferData, {static_cast<const std::byte*>(data), data ? size_t(size) : 0}, size, target, usage,
            GLuint(data != nullptr)))
    driver.BufferData(target, size, data, usage);
}

// clang-format off
#define HELD_FUNCTIONS(F)                                                                                              \
  F(ActiveTexture) F(BindBuffer) F(BindBufferRange) F(BindFramebuffer) F(BindTexture) F(BindVertexArray)               \
  F(BlendFuncSeparate) F(BlitFramebuffer) F(Clear) F(ClearColor) F(ColorMask) F(CullFace) F(DepthFunc) F(DepthMask)    \
  F(Disable) F(DrawArrays) F(DrawElements) F(Enable) F(FrontFace) F(Scissor) F(UseProgram) F(VertexAttrib4f)           \
  F(Viewport)
#define DELETING_FUNCTIONS(F)                                                                                          \
  F(DeleteBuffers) F(DeleteFramebuffers) F(DeleteProgram) F(DeleteRenderbuffers) F(DeleteTextures)                     \
  F(DeleteVertexArrays)
// clang-format on

const Gl& Recorder() {
  static const Gl recorder = [] {
    Gl made;
#define F(name) made.name = Call<&Gl::name>::AtOnce;
    GL_FUNCTIONS(F)
#undef F
#define F(name) made.name = Call<&Gl::name>::Delete;
    DELETING_FUNCTIONS(F)
#undef F
    made.Uniform4fv = Uniform4fv;
    made.BufferSubData = BufferSubData;
    made.BufferData = BufferData;
#define F(name) made.name = Call<&Gl::name>::Later<GlFunction::name>;
    HELD_FUNCTIONS(F)
#undef F
    return made;
  }();
  return recorder;
}

// Functions that are not the recorder's were put there by LetGo, or by somebody else.
void TakeOthers() {
#define F(name) \
  if (gl.name != Recorder().name) driver.name = gl.name, isDue = true;
  GL_FUNCTIONS(F)
#undef F
  gl = Recorder();
}
}  // namespace

void HeldCall::CarryOut() const {
  const std::byte* data = nullptr;
  switch (function) {
#define F(name) \
  case GlFunction::name: return Call<&Gl::name>::CarryOut(*this);
    HELD_FUNCTIONS(F)
#undef F
    case GlFunction::Uniform4fv: {
      const auto [place, count] = Read<GLint, GLsizei>(&data);
      return driver.Uniform4fv(place, count, reinterpret_cast<const GLfloat*>(data));
    }
    case GlFunction::BufferSubData: {
      const auto [offset, size, target] = Read<GLintptr, GLsizeiptr, GLenum>(&data);
      return driver.BufferSubData(target, offset, size, data);
    }
    case GlFunction::BufferData: {
      const auto [size, target, usage, hasData] = Read<GLsizeiptr, GLenum, GLenum, GLuint>(&data);
      return driver.BufferData(target, size, hasData ? data : nullptr, usage);
    }
    default: return;  // it is never held back
  }
}

namespace StillPicture {
bool (*drawChanges)(const HeldCalls& before, const HeldCalls& calls) = nullptr;

// Where everything moves, as in a song, holding calls back would be for nobody. Two pictures in a row from time to time
// are enough to notice the end of that.
static bool MayBeStill() {
  constexpr int many = 60, pause = 30;
  return drawChanges || wholeOnes < many || wholeOnes % pause < 2;
}
void Begin() {
  static std::pair<vec2, int> screen;
  TakeOthers();
  const std::pair now(Screen::Size(), Screen::losses);
  isDue |= std::exchange(screen, now) != now;
  isHolding = true;
  calls.bytes.clear();
  if (!MayBeStill()) LetGo();
}
bool End() {
  isNew = isDue || !IsLast();
  if (isDue) before.bytes.clear();
  const bool isWhole = isNew && !(drawChanges && drawChanges(before, calls));
  if (isWhole) CarryOutAll();
  wholeOnes = isWhole ? wholeOnes + 1 : 0;
  isDue = !std::exchange(isHolding, false);
  std::swap(calls, before);
  return isNew;
}
bool IsNew() { return isNew; }
void Renew() {
  if (gl.Clear) LetGo();
}
}  // namespace StillPicture
}  // namespace engine
