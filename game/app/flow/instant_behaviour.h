// A component of a screen that others find by its class, as long as it is there:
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
  // The newest one of exactly this class; of those made in one frame the first.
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

// Redraws itself from the data as they are now.
struct IUIRefresh {
  virtual void Refresh() = 0;
};
template <class T> class UIInstantBehaviour : public InstantBehaviour<T>, public IUIRefresh {};
}  // namespace Live
