// The implementation of the macro ACTION (machine.h). Some files have dozens of actions, so as much as possible is
// ordinary code in core/machines/machine.cpp, which is compiled only once.
#pragma once

#include "engine/machine.h"

#define ACTION_FUNCTION(Name, way, ...) \
  ACTION_CLASS(Name, way, __VA_ARGS__)  \
  ACTION_NAME(Name, Name)               \
  void Name::Do(__VA_ARGS__)
#define ACTION_CLASS(Name, way, ...)                          \
  namespace {                                                 \
  struct Name final : ::engine::FunctionAction {              \
    using FunctionAction::FunctionAction;                     \
    void Do(__VA_ARGS__);                                     \
    After OnEnter() override { return Call<way>(&Name::Do); } \
    void OnUpdate() override {                                \
      if constexpr (way == Repeated) OnEnter();               \
      else FunctionAction::OnUpdate();                        \
    }                                                         \
    static constexpr const char* parameters = #__VA_ARGS__;   \
  };                                                          \
  }
#define ACTION_NAME(Called, Name)                                                                 \
  namespace {                                                                                     \
  constinit ::engine::FunctionKind Called##Kind =                                                 \
      ::engine::KindOfFunction(&Name::Do, Name::parameters, &::engine::Make<Name, Called##Kind>); \
  const bool Called##IsRegistered = ::engine::Register(#Called, Called##Kind, "", {});            \
  }

namespace engine {
template <class T>
concept IsParameter = std::is_base_of_v<Parameter, T> || std::is_same_v<T, EventName>;

// How an action stores a parameter of type T (Kept), and how it passes it to the function (Of).
template <class T> struct Argument {
  using Kept = In<T>;
  [[gnu::noinline]] static T Of(const Kept& in) { return *in; }
};
template <IsParameter T> struct Argument<T> {
  using Kept = T;
  static const T& Of(const T& parameter) { return parameter; }
};
template <IsParameter T> struct Argument<std::vector<T>> {
  using Kept = std::vector<T>;
  static const Kept& Of(const Kept& list) { return list; }
};
template <IsParameter T> struct Argument<const T&> : Argument<T> {};
template <IsParameter T> struct Argument<const std::vector<T>&> : Argument<std::vector<T>> {};
template <class T> struct Argument<std::optional<T>> {
  using Kept = In<T>;
  static std::optional<T> Of(const Kept& in) { return in.IsNone() ? std::nullopt : std::optional<T>(*in); }
};
template <class T> struct Argument<const std::optional<T>&> : Argument<std::optional<T>> {};
// Avoids a copy, and stays valid when the variable changes during the call.
template <class T> struct Argument<const T&> {
  using Kept = In<T>;
  struct Lent {
    [[gnu::noinline]] explicit Lent(const Kept& in) : shared(in.variable ? *in.variable : Value()) {
      if (!in.variable) value = &in.fixed;
      else if (shared.GetType() == &typeOf<T>) value = static_cast<const T*>(shared.Data());
      else turned = shared.As<T>();
    }
    Lent(const Lent&) = delete;
    operator const T&() const { return *value; }
    Value shared;
    T turned{};
    const T* value = &turned;
  };
  static Lent Of(const Kept& in) { return Lent(in); }
};
template <class T> struct Argument<T&> {
  using Kept = Out<T>;
  struct Written {
    [[gnu::noinline]] explicit Written(const Kept& to)
        : to(to), value(to.variable ? to.variable->template As<T>() : T()) {}
    Written(const Written&) = delete;
    [[gnu::noinline]] ~Written() {
      if (to.variable && !to.Holds(&value, typeOf<T>)) to = std::move(value);
    }
    operator T&() { return value; }
    const Kept& to;
    T value;
  };
  static Written Of(const Kept& to) { return Written(to); }
};

// Type information about the stored parameters.
struct KeptKind {
  const Type* type;
  void (*begin)(void* at);
  void (*end)(void* at);
};
template <class T> inline constexpr KeptKind keptKind{&typeOf<T>, [](void* at) { new (at) T; },
                                                      [](void* at) { static_cast<T*>(at)->~T(); }};
template <class... P>
inline constexpr const KeptKind* keptKinds[] = {&keptKind<typename Argument<P>::Kept>..., nullptr};
struct FunctionKind : Class {
  constexpr FunctionKind(const char* parameters, const KeptKind* const* kept, Thing* (*make)())
      : Class{{}, nullptr, make, nullptr, nullptr, 0, 0}, parameters(parameters), kept(kept) {}
  const char* parameters;  // the text between the parentheses
  const KeptKind* const* kept;
  Table* known = nullptr;  // created at the first use
};
template <class Name, class... P>
constexpr FunctionKind KindOfFunction(void (Name::*)(P...), const char* parameters, Thing* (*make)()) {
  return {parameters, keptKinds<P...>, make};
}
template <class Name, FunctionKind& kind> Thing* Make() { return new Name(kind); }

// Reads the next name of a list: `A, Key("b, c", D), &E::F, std::vector<int>& g` has the names A, D, F and g.
std::string_view NextName(const char*& list);
std::string WithoutUnderscores(std::string_view name);

class FunctionAction : public Action {
 public:
  explicit FunctionAction(FunctionKind& kind);
  ~FunctionAction() override;
  std::pair<void*, const Table*> Parameters(const Class&) override { return {parameters_.get(), kind_.known}; }

 protected:
  enum Way { Once, Staying, Repeated };
  template <Way way, class Name, class... P> After Call(void (Name::*)(P...)) {
    static_assert(
        way != Staying || !((std::is_lvalue_reference_v<P> && !std::is_const_v<std::remove_reference_t<P>>) || ...),
        "an action that stays writes later: say Out<T>");
    Call<Name, P...>(std::index_sequence_for<P...>());
    if constexpr (way == Repeated) return **static_cast<const In<bool>*>(At(0)) ? Stays : Finished;
    else return way == Staying ? Stays : Finished;
  }

 private:
  template <class Name, class... P, size_t... i> void Call(std::index_sequence<i...>) {
    static_cast<Name*>(this)->Do(Argument<P>::Of(*static_cast<const typename Argument<P>::Kept*>(At(i)))...);
  }
  const void* At(size_t parameter) const;

  const FunctionKind& kind_;
  std::unique_ptr<char[]> parameters_;
};
}  // namespace engine
