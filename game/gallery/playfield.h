// The notes of a song over its stage. They play themselves, and any finger may join in: what it leaves out is played
// for it a little late. With --hands it has to hit them all.
#pragma once

#include "engine/sound.h"
#include "game/gallery/note_pictures.h"

namespace Gallery {
struct Tally {
  int counts[5] = {};  // of each judgement
  int combo = 0, bestCombo = 0, life = 1000;
  float share = 0;  // of all that could be had in the song, from 0 to 1
  void Add(Judgement how, float worth);
};

class Playfield : public Widget {
  FIELDS_OF(Playfield, Widget, chart_, song_, pause_, paused_)

 public:
  const Tally& Result() const { return tally_; }

  void Awake() override;
  void Update() override;
  void OnApplicationPause(bool isPaused) override;
  void OnApplicationQuit() override;
  void OnDestroy() override;
  bool Accepts(const Touch&) override { return false; }  // it looks at all fingers by itself
  void Build(Shape& shape) override;

 private:
  void Begin();
  void Pause(bool isPaused);
  void TakeTouch(const Touch& touch);
  bool IsWaiting() const;  // somebody plays, and gets a little time for each note
  void Follow(Note& note);
  void Take(Note& note, int finger);
  void TakeRapid(Note& note);
  void End(Note& note, Judgement how);
  void Judge(vec2 place, Judgement how);
  bool IsHolding(const Note& note) const;
  void Sound(Id cue, float pitch = 1);

  std::string chart_;
  Ref<SoundSource> song_;
  Ref<Button> pause_;
  Ref<GameObject> paused_;  // lies over all while the song rests, and ends that when it is touched

  Chart score_;
  NotePictures pictures_;
  bool needsHands_ = false, isHeard_ = false;
  double now_ = 1e9, lastTouch_ = -1e9;
  size_t first_ = 0, next_ = 0;  // of the notes that can be seen, and behind them
  float worth_ = 0;              // of one judgement
  Tally tally_;
  std::array<Hit, 12> hits_;
  size_t nextHit_ = 0;
  std::array<Ref<SoundSource>, 10> effects_;
  size_t nextEffect_ = 0;
  Ref<SoundSource> held_[2];  // sounds as long as a hand holds a note
};
}  // namespace Gallery
