// All cards in a long list, each with buttons of its own.
#pragma once

#include "engine/canvas.h"

namespace Gallery {
using namespace engine;

struct CardEntry {
  int person = 1, rarity = 1;
  std::string tw, ja;
  FIELDS(CardEntry, person, rarity, tw, ja)
};

class CardList : public Component {
  FIELDS_OF(CardList, Component, texts_, count_, cell_, liked_)

 public:
  void Start() override;

 private:
  void Fill(const Ref<GameObject>& cell, const CardEntry& card, int level);
  std::string texts_;
  int count_ = 0;
  Ref<GameObject> cell_;  // stands for a card, among them
  Ref<Text> liked_;       // how many hearts are on
  int likes_ = 0;
};
}  // namespace Gallery
