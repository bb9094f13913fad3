#include "engine/render/still_picture.h"

#include <cstddef>
#include <cstring>
#include <span>
#include <tuple>
#include <vector>

#include "engine/render/gl.h"

namespace engine::StillPicture {
bool isAllowed = true;

namespace {
enum class Mode {
  Between,  // no frame is being drawn
  Holding,  // all calls were those of the last frame, up to `at`
  Writing,  // calls are carried out, and added to the tape
} mode = Mode::Between;

// The calls of the last frame. After an interrupted recording they are only its beginning.
std::vector<std::byte> tape;
bool isWhole = false;
size_t at = 0;
bool isNew = true;

Gl driver;             // the real functions
const Gl& Recorder();  // functions that take their place

// Functions that are not the recorder's were put there by a call since the last frame, or by somebody else.
bool TakeOthers() {
  const Gl& recorder = Recorder();
  bool isUsed = false;
#define F(name) \
  if (gl.name != recorder.name) driver.name = gl.name, isUsed = true;
  GL_FUNCTIONS(F)
#undef F
  return isUsed;
}

// An entry of the tape: this, the arguments, and data that they point to. It is filled up to whole units.
struct Entry {
  void (*call)(const std::byte* arguments);
  size_t size;
};

void CarryOut(size_t end) {
  for (size_t i = 0; i < end;) {
    Entry entry;
    std::memcpy(&entry, &tape[i], sizeof entry);
    entry.call(&tape[i] + sizeof entry);
    i += entry.size;
  }
}

// From here on, calls go straight to the driver until the next frame.
void LetGo() {
  if (mode == Mode::Holding) {
    CarryOut(at);
    tape.resize(at);
  }
  if (mode != Mode::Between) isWhole = false;
  mode = Mode::Between;
  TakeOthers();
  gl = driver;
}

// True: the call is held back.
template <class... Args>
bool Hold(void (*call)(const std::byte*), std::span<const std::byte> data, const Args&... args) {
  if (mode == Mode::Between) {
    LetGo();
    return false;
  }
  static std::vector<std::byte> entry;
  constexpr size_t unit = alignof(Entry);
  entry.assign((sizeof(Entry) + (sizeof args + ... + data.size()) + unit - 1) / unit * unit, std::byte{0});
  std::byte* to = entry.data();
  const auto add = [&](const void* from, size_t size) {
    if (size) std::memcpy(to, from, size);
    to += size;
  };
  const Entry head{call, entry.size()};
  add(&head, sizeof head);
  (add(&args, sizeof args), ...);
  add(data.data(), data.size());

  if (mode == Mode::Holding) {
    if (at + entry.size() <= tape.size() && !std::memcmp(&tape[at], entry.data(), entry.size())) {
      at += entry.size();
      return true;
    }
    // A moving picture differs early, and often at the same call. It costs no more than that.
    const bool isOther = isWhole || at < tape.size();
    CarryOut(at);
    tape.resize(at);
    mode = Mode::Writing;
    if (isOther) {
      tape.insert(tape.end(), entry.begin(), entry.end());
      LetGo();
      return false;
    }
  }
  tape.insert(tape.end(), entry.begin(), entry.end());
  return false;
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
  static void GL_APIENTRY Later(Args... args) {
    const auto call = [](const std::byte* from) { std::apply(driver.*name, Read<Args...>(from)); };
    if (!Hold(call, {}, args...)) (driver.*name)(args...);
  }
};

// Calls with data

void GL_APIENTRY Uniform4fv(GLint place, GLsizei count, const GLfloat* values) {
  const auto call = [](const std::byte* from) {
    const auto [place, count] = Read<GLint, GLsizei>(from);
    driver.Uniform4fv(place, count, reinterpret_cast<const GLfloat*>(from));
  };
  if (!Hold(call, std::as_bytes(std::span(values, size_t(count) * 4)), place, count))
    driver.Uniform4fv(place, count, values);
}
void GL_APIENTRY BufferSubData(GLenum target, GLintptr offset, GLsizeiptr size, const void* data) {
  const auto call = [](const std::byte* from) {
    const auto [target, offset, size] = Read<GLenum, GLintptr, GLsizeiptr>(from);
    driver.BufferSubData(target, offset, size, from);
  };
  if (!Hold(call, {static_cast<const std::byte*>(data), size_t(size)}, target, offset, size))
    driver.BufferSubData(target, offset, size, data);
}
void GL_APIENTRY BufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
  const auto call = [](const std::byte* from) {
    const auto [target, size, usage, hasData] = Read<GLenum, GLsizeiptr, GLenum, bool>(from);
    driver.BufferData(target, size, hasData ? from : nullptr, usage);
  };
  if (!Hold(call, {static_cast<const std::byte*>(data), data ? size_t(size) : 0}, target, size, usage, data != nullptr))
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
#define F(name) made.name = Call<&Gl::name>::Later;
    // clang-format off
    F(ActiveTexture) F(BindBuffer) F(BindBufferRange) F(BindFramebuffer) F(BindTexture) F(BindVertexArray)
    F(BlendFuncSeparate) F(BlitFramebuffer) F(Clear) F(ClearColor) F(ColorMask) F(CullFace) F(DepthFunc) F(DepthMask)
    F(Disable) F(DrawArrays) F(DrawElements) F(Enable) F(FrontFace) F(Scissor) F(TexParameteri) F(UseProgram)
    F(VertexAttrib4f) F(Viewport);
    // clang-format on
#undef F
    return made;
  }();
  return recorder;
}
}  // namespace

void Begin() {
  isNew = true;
  if (!isAllowed) return LetGo();
  const bool isUsed = TakeOthers();
  gl = Recorder();
  at = 0;
  mode = isUsed ? Mode::Writing : Mode::Holding;
  if (isUsed) tape.clear();
}

bool End() {
  if (mode == Mode::Holding) {
    isNew = !isWhole || at < tape.size();
    if (isNew) CarryOut(at);
    tape.resize(at);
  }
  if (mode != Mode::Between) isWhole = true;
  mode = Mode::Between;
  return isNew;
}
bool IsNew() { return isNew; }
void Renew() {
  if (gl.Clear) LetGo();
}
}  // namespace engine::StillPicture
