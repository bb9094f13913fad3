// For reading the places of many objects:
//
//   const CachedPlaces cached;
//   for (const Ref<GameObject>& bone : bones) places.push_back(bone->Position());
#pragma once

#include <cstdint>

namespace engine {
// While one exists, no object may move. So each is compared with its matrix only once, however many bones hang below
// it.
class CachedPlaces {
 public:
  CachedPlaces();
  explicit CachedPlaces(uint64_t number);  // also knows what others with this number have compared; 0: takes a new one
  ~CachedPlaces();
  CachedPlaces(const CachedPlaces&) = delete;
  static uint64_t NewNumber();

 private:
  uint64_t outer_;
};
}  // namespace engine
