// A component of a screen that other code finds by its class while it exists:
//
//   class MusicSelectScreen : public InstantBehaviour<MusicSelectScreen> { ... };
//   if (const auto screen = MusicSelectScreen::Instance()) screen->ShowSong(song);
#pragma once

#include <algorithm>
#include <typeinfo>
#include <vector>

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live {
template <class T> class InstantBehaviour : public Component {
 public:
  // The newest component of exactly this class. If several were created in that frame, it is the first of them.
  static Ref<T> Instance() {
    const Entry* newest = nullptr;
    for (const Entry& entry : entries_)
      if (entry.behaviour && typeid(*entry.behaviour) == typeid(T) && (!newest || entry.frame > newest->frame))
        newest = &entry;
    return newest ? newest->behaviour : nullptr;
  }
  void Awake() override {
    std::erase_if(entries_, [](const Entry& entry) { return !entry.behaviour; });
    entries_.push_back({static_cast<T*>(this), Now.frame});
  }

 private:
  struct Entry {
    Ref<T> behaviour;
    int64_t frame = 0;
  };
  static inline std::vector<Entry>& entries_ = *new std::vector<Entry>;
};

// A component that can redraw itself with the current data.
struct IUIRefresh {
  virtual void Refresh() = 0;
};
// The same for work of several frames: it calls back at its end, or is a task that the caller steps.
struct IUIRefreshWaitComplete {
  virtual void Refresh(std::function<void()> complete) = 0;
};
struct IUIRefreshAsync {
  virtual Task RefreshAsync() = 0;
};
template <class T> class UIInstantBehaviour : public InstantBehaviour<T>, public IUIRefresh {};
}  // namespace Live
