// What the screens of one area share, like the card that the player strengthens. A holder begins with the player's data
// at its first use, and ends when the player comes to another area:
//
//   const auto cards = CardDataHolder::Instance();
//   cards->SetCurrentSelectCard(cardNo);
//   cards->EvolveCard(this, [this](bool isDone) { ... });
//
// Operations that ask the server tell each caller how it ended, also when the holder ends first. A caller that is
// destroyed, or an action whose state was left, hears nothing. If the server refuses, a dialog tells the player why.
#pragma once

#include <map>

#include "game/api/api_call_manager.h"
#include "game/app/flow/category_singleton.h"

namespace Live {
// Callers receive `lost` when the holder ends before the server has answered.
template <class T, SceneMenuType area, class Result = bool, Result lost = Result{}> class DataHolder
    : public CategorySingleton<T> {
 public:
  using Callback = std::function<void(Result)>;

 protected:
  SceneMenuType sceneMenuType() const final { return area; }

  // Returns the function that ends a request of `caller`. It can be called once.
  Callback Expect(const Ref<Thing>& caller, Callback callback) {
    const int number = ++lastNumber_;
    expected_[number] = [caller, callback = std::move(callback)](Result result) {
      if (caller && callback) callback(result);
    };
    return [number, this, me = Ref<Thing>(this)](Result result) {
      if (!me) return;
      if (const auto found = expected_.extract(number)) found.mapped()(result);
    };
  }
  // A callback of ApiCallManager that ends a request in this way.
  static auto Ends(const Callback& request, Result result) {
    return [=](const auto&) { request(result); };
  }
  // The callers may want a new holder at once, which is possible when this one is gone.
  void OnFinalize() override {
    if (expected_.empty() || !GameManager::Exist()) return;
    GameManager::Instance()->StartTask([expected = std::move(expected_)]() -> Task {
      co_await NextFrame();
      for (const auto& [number, callback] : expected) callback(lost);
    });
  }

 private:
  std::map<int, Callback> expected_;
  int lastNumber_ = 0;
};
}  // namespace Live
