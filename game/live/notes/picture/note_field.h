// The notes of a live on its canvas: all that comes, is held, hit and missed, as one widget of 1280 x 720 units. It has
// a canvas of its own, for it changes in every frame.
#pragma once

#include <array>

#include "game/data/settings/setting_data.h"
#include "game/live/notes/music_game_manager.h"
#include "game/live/notes/picture/note_pictures.h"

namespace Live::InGame {
// Until then nothing is to be hit: seconds until the first note comes up, or 200 frames.
double OpeningTime(const MusicGameManager& game);

class NoteField : public Widget {
  FIELDS_OF(NoteField, Widget, iconSize, hasRings, hasReady)

 public:
  SettingConst::RhythmIconSize iconSize = SettingConst::RhythmIconSize::Medium;
  bool hasRings = true;   // false: only the music tells when
  bool hasReady = false;  // a sign lies where the first notes will be, until they come

  void Follow(MusicGameManager& game);  // shows it from now on

  void Awake() override;
  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }  // the rules look at all fingers by themselves
  void Build(Shape& shape) override;

 private:
  void OnJudged(const Judgement& judgement);
  void OnActionEnded(const NoteBase& note, TimingResultType result);
  void Add(Hit hit);
  vec2 PlaceOfWord(const Hit& hit) const;
  double Moment() const;
  double LastHitOf(const NoteBase& note) const;
  void DrawReady(Pen& pen, double now) const;

  Ref<MusicGameManager> game_;
  NotePictures pictures_;
  std::array<Hit, 16> hits_;
  size_t nextHit_ = 0;                 // takes the place of the oldest
  std::vector<const NoteBase*> seen_;  // only while it draws
  static constexpr double nothing = -1e9;
  double shown_ = nothing;  // the moment of the last picture
};
}  // namespace Live::InGame
