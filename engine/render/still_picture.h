// What has not changed is not drawn again.
//
// The OpenGL calls of a picture are held back until it is complete. If they are the same as those of the last picture,
// that one stays on the screen, and the driver has no work. A call that cannot wait, like an upload, also one between
// two frames, leads to a new picture. So no code has to report its changes.
#pragma once

#include <cstddef>
#include <cstring>
#include <span>
#include <tuple>
#include <vector>

#include "engine/render/gl.h"

namespace engine {
enum class GlFunction : uint32_t {
#define F(name) name,
  GL_FUNCTIONS(F)
#undef F
};
struct HeldCall {
  GlFunction function;
  uint32_t size;  // in bytes, with the arguments, which follow this, and the data that they point to
  void CarryOut() const;
  bool operator==(const HeldCall& other) const { return size == other.size && !std::memcmp(this, &other, size); }
  // The arguments. The data that they point to follows them.
  template <class... Args> std::tuple<Args...> Read(const std::byte** data = nullptr) const {
    const auto* from = reinterpret_cast<const std::byte*>(this + 1);
    const auto read = [&]<class T>(T value) {
      std::memcpy(&value, from, sizeof value);
      from += sizeof value;
      return value;
    };
    const std::tuple<Args...> arguments{read(Args{})...};
    if (data) *data = from;
    return arguments;
  }
};
class HeldCalls {
 public:
  class Iterator {
   public:
    explicit Iterator(const std::byte* at) : at_(at) {}
    const HeldCall& operator*() const { return *reinterpret_cast<const HeldCall*>(at_); }
    const HeldCall* operator->() const { return &**this; }
    Iterator& operator++() { return at_ += (*this)->size, *this; }
    bool operator==(const Iterator&) const = default;

   private:
    friend HeldCalls;
    const std::byte* at_;
  };
  Iterator begin() const { return Iterator(bytes.data()); }
  Iterator end() const { return Iterator(bytes.data() + bytes.size()); }
  Iterator Drawing() const {  // the first call that is not there to send something
    Iterator call = begin();
    while (call != end() && call->function != GlFunction::BindFramebuffer) ++call;
    return call;
  }
  size_t BytesBefore(const HeldCall& call) const {  // from the first call that draws
    return size_t(reinterpret_cast<const std::byte*>(&call) - Drawing().at_);
  }
  bool HasSameDrawing(const HeldCalls& other) const { return AreSame(From(Drawing()), other.From(other.Drawing())); }
  bool operator==(const HeldCalls& other) const { return AreSame(bytes, other.bytes); }

  std::vector<std::byte> bytes;

 private:
  std::span<const std::byte> From(Iterator call) const { return {call.at_, end().at_}; }
  static bool AreSame(std::span<const std::byte> a, std::span<const std::byte> b) {
    return a.size() == b.size() && (a.empty() || !std::memcmp(a.data(), b.data(), a.size()));
  }
};

namespace StillPicture {
void Begin();
bool End();    // false: the picture is the last one
bool IsNew();  // the result of the last End
void Renew();  // draws the current frame, or the next one, in any case

// Where it is set, it may carry out the calls of a new picture in a cheaper way. `before`: those of the last one.
// Either is empty if some calls could not be held back. False: all have to be carried out.
extern bool (*drawChanges)(const HeldCalls& before, const HeldCalls& calls);
}  // namespace StillPicture
}  // namespace engine
