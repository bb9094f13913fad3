// Explains long frames. With --frames, the log names each one with the work that it has spent its time on, and the
// result of the program counts them.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>

namespace engine {
class Thing;
template <class T> class Ref;
// "Live::HomeMenu on HomeScene/Canvas/Menu", for messages.
std::string Describe(const Thing& thing);
std::string Describe(const Ref<Thing>& thing);  // also if it was destroyed in this frame

// Some work of the main thread, from here to the end of the scope: `const FramePart part("compiling", name);`
// The owner, if there is one, is a Thing, a Ref, a text, or a function that returns its description. It must outlive
// the part. Parts can contain others.
class FramePart {
 public:
  explicit FramePart(std::string_view name) : name_(name) { Begin(); }
  template <class Owner> FramePart(std::string_view name, const Owner& owner)
      : name_(name), owner_(&owner), describe_(DescribeOwner<Owner>) {
    Begin();
  }
  template <class Owner> FramePart(std::string_view name, const Owner&& temporary) = delete;
  ~FramePart() {
    if (around_) End();
  }
  FramePart(const FramePart&) = delete;
  // "Start of Live::HomeMenu on HomeScene/Canvas/Menu"
  std::string Describe() const { return std::string(name_) + (owner_ ? " of " + describe_(owner_) : ""); }

 private:
  friend class LongFrames;
  // Next to the time by the clock, that for which the thread had a core. On a busy machine only the latter tells what
  // the work costs.
  struct Times {
    double all = 0, busy = 0;
    static Times Now();
    Times operator-(const Times& other) const { return {all - other.all, busy - other.busy}; }
    void operator+=(const Times& other) { all += other.all, busy += other.busy; }
  };
  void Begin() {
    if (innermost) Enter();
  }
  void Enter();
  void End();
  template <class Owner> static std::string DescribeOwner(const void* owner) {
    const Owner& its = *static_cast<const Owner*>(owner);
    if constexpr (std::is_same_v<Owner, std::string>) return its;
    else if constexpr (std::is_invocable_v<const Owner&>) return its();
    else return engine::Describe(its);
  }

  static inline constinit thread_local FramePart* innermost = nullptr;  // null: nobody measures this thread
  std::string_view name_;
  const void* owner_ = nullptr;
  std::string (*describe_)(const void* owner) = nullptr;
  FramePart* around_ = nullptr;
  Times begun_, inside_;
};

class LongFrames {
 public:
  static void Watch();
  static void Begin();
  // From here to the end of the frame, only the work of this thread counts. It also waits for a driver that draws
  // slowly, but not because of anything that is new in this frame.
  static void Draw();
  static void End();
  static void Report();  // to the result of the program

 private:
  friend class FramePart;
  static void Add(const FramePart& part, const FramePart::Times& own);
};
}  // namespace engine
