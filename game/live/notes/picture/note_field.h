// Draws the notes, their hits and their judgements as one widget of 1280 x 720 units. The widget changes in every
// frame, so it has its own canvas.
#pragma once

#include <array>
#include <functional>

#include "game/data/settings/setting_data.h"
#include "game/live/notes/music_game_manager.h"
#include "game/live/notes/picture/note_pictures.h"
#include "game/live/notes/picture/seen_faces.h"

namespace Live::InGame {
// Seconds until the first note appears, at most 200 frames.
double OpeningTime(const MusicGameManager& game);

class NoteField : public Widget {
  FIELDS_OF(NoteField, Widget, iconSize, hasRings, hasReady)

 public:
  SettingConst::RhythmIconSize iconSize = SettingConst::RhythmIconSize::Medium;
  bool hasRings = true;              // false: the player hits the notes by ear
  bool hasReady = false;             // marks the places of the first notes until they appear
  std::function<SeenFaces()> faces;  // words avoid them

  void Follow(MusicGameManager& game);  // shows the notes of this game
  void ClearHits();                     // removes the judgements that are still on the screen

  void Awake() override;
  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }  // InGameCore reads all touches itself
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
  size_t nextHit_ = 0;                 // the ring buffer's next entry
  std::vector<const NoteBase*> seen_;  // used only while drawing
  static constexpr double nothing = -1e9;
  double shown_ = nothing;  // song time of the last picture
};
}  // namespace Live::InGame
