#include "game/live/score_engine.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <utility>

#include "game/live/data/event_type.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
// A part of a complex, which it keeps alive.
static std::shared_ptr<const Staging> Part(const std::shared_ptr<const Complex>& whole, const Staging& part) {
  return {whole, &part};
}

void ScoreEngine::Open(std::shared_ptr<const Complex> complex) {
  Clear();
  complex_ = std::move(complex);
  song_ = {Part(complex_, complex_->song)};
  lyrics_ = 0;
  Opened(*complex_);
}

void ScoreEngine::Wear(std::shared_ptr<const Complex> worn) {
  worn_ = std::move(worn);
  wornSong_ = {Part(worn_, worn_->song)};
}

void ScoreEngine::Play(double from) {
  const Raised catchingUp(isCatchingUp_);
  Update(from);
}

void ScoreEngine::PlayEnding(std::shared_ptr<const Staging> staging, const Performance& ending) {
  if (!complex_) return;
  other_ = {std::move(staging), time_};
  wornOther_ = {};
  changing_ = 0;
  fade_ = 0;
  performance_ = ending;
  performance_.since = time_;
  next_ = performance_;
  PerformanceChanged(performance_);
}
void ScoreEngine::RepeatEnding(double from) {
  if (IsEnding()) other_ = {other_.staging, time_ - from};
}

void ScoreEngine::Clear() {
  const bool isElsewhere = performance_.kind != Performance::Dance;
  complex_ = nullptr;
  time_ = 0;
  song_ = other_ = wornSong_ = wornOther_ = {};
  worn_ = nullptr;
  earned_.clear();
  performance_ = next_ = {};
  changing_ = 0;
  fade_ = 0;
  isGameOver = false;
  if (isElsewhere) PerformanceChanged(performance_);
}

// Every listener may clear the engine.
void ScoreEngine::Update(double time) {
  if (!complex_) return;
  time_ = time;
  for (Cursor* cursor : {&song_, &wornSong_, &other_, &wornOther_}) SendDue(*cursor, time);
  while (complex_ && lyrics_ < complex_->lyrics.size() && complex_->lyrics[lyrics_].ElapsedTime <= time)
    LyricDue(complex_->lyrics[lyrics_++].As<SongWordsEvent>().songWordsId);
  if (changing_) Change();
}

// While an appeal or a slip plays, the song's events wait, and its faces and mouths are passed over.
void ScoreEngine::SendDue(Cursor& cursor, double until) {
  const std::shared_ptr<const Staging> staging = cursor.staging;
  if (!staging) return;
  const bool isOfSong = &cursor == &song_ || &cursor == &wornSong_;
  const auto now = float(until - cursor.start);  // clips have their times as floats, and a cut comes with its light
  const auto isInterrupted = [&] { return isOfSong && other_.staging; };
  const auto isDue = [&](const auto& keys, size_t next) {
    return cursor.staging == staging && next < keys.size() && float(keys[next].ElapsedTime) <= now;
  };
  const auto eachDue = [&](const auto& keys, size_t& next, auto send) {
    while (isDue(keys, next)) {
      const auto& key = keys[next++];
      if (!isFlat && !isInterrupted()) send(key);
    }
  };
  const auto sendMoved = [&](auto& event, const auto& key, auto& moved) {
    if (&cursor == &song_) return event(key);
    moved = key;
    moved.ElapsedTime += cursor.start;
    if (next_.kind == Performance::Miss) moved.TargetPosition = next_.position;  // the keys name no dancer
    event(moved);
  };
  while (!isInterrupted() && isDue(staging->events, cursor.events)) {
    const StageEvent& event = staging->events[cursor.events++];
    const bool isLinked = event.conditionIndex == 1;
    if (!isFlat && (!isLinked || isWatched || std::erase(earned_, event.KeyframeId))) Direct(event);
  }
  eachDue(staging->facials, cursor.facials, [&](const Facial& key) { sendMoved(FacialDue, key, facial_); });
  eachDue(staging->lipSyncs, cursor.lipSyncs, [&](const LipSync& key) {
    if (key.DifferenceTime > 0) sendMoved(LipSyncDue, key, lipSync_);
  });
}

void ScoreEngine::Direct(const StageEvent& event) {
  const bool isDance = next_.kind == Performance::Dance && !isCatchingUp_;
  if (event.EventType == EventType::Appeal) {
    const auto [isEnd, background] = event.As<AppealEvent>();
    if (isEnd && next_.kind == Performance::Appeal) ChangeTo({});
    if (!isEnd && isDance && IsAppealMotionExecute && IsAppealMotionExecute())
      ChangeTo({Performance::Appeal, background});
  } else if (event.EventType == EventType::Miss) {
    const auto [position, motion] = event.As<MissEvent>();
    if (event.endFlag && next_.kind == Performance::Miss) ChangeTo({});
    if (!event.endFlag && isDance && motion >= 1 && motion <= Complex::missMotionNumber && IsFailMotionExecute &&
        IsFailMotionExecute())
      ChangeTo({Performance::Miss, motion, position});
  } else {
    EventDue(event);
  }
}

// ---- appeals and slips

void ScoreEngine::ChangeTo(const Performance& next) {
  next_ = next;
  next_.since = time_;  // until the change, when it begins to come
  changing_ = 1;
  if (next.kind == Performance::Dance) return;
  const auto part = [&](const std::shared_ptr<const Complex>& whole) {
    return Part(whole, next.kind == Performance::Appeal ? whole->appeal : whole->miss[size_t(next.motion - 1)]);
  };
  other_ = {part(complex_), next.kind == Performance::Appeal ? 0 : time_};  // an appeal has times of the song
  if (worn_) wornOther_ = {part(worn_), time_};                             // here it counts from its beginning
}

void ScoreEngine::Change() {
  const bool isAppeal = next_.kind == Performance::Appeal || performance_.kind == Performance::Appeal || fade_ > 0;
  const int steps = isAppeal ? 15 : 10;  // frames until the change, for which motions are made
  // The screen is covered only as long as needed: notes go on, and an empty picture would distract from them.
  constexpr int fade = 8, hidden = 2;
  const int before = std::exchange(changing_, 1 + int(std::lround((time_ - next_.since) * NoteConst::frameRate)));
  const int frame = changing_, covered = frame - (steps - fade), back = steps + hidden + fade - frame;
  fade_ = float(Clamp(std::min(covered, back), 0, fade)) / float(isAppeal ? fade : -fade);
  if (before < steps && frame >= steps) {
    performance_ = next_;
    performance_.since = time_;
    if (next_.kind == Performance::Dance) other_ = wornOther_ = {};
    PerformanceChanged(performance_);
    if (next_.kind == Performance::Dance) {
      CatchUp();
      SendFacesAgain();
    }
  }
  if (back <= 0) changing_ = 0;
}

// Nobody sees how the stage gets the look that the song has by now. Its colours were those of an appeal.
void ScoreEngine::CatchUp() {
  const Raised catchingUp(isCatchingUp_);
  if (const std::shared_ptr<const Staging> song = song_.staging) {
    const auto before = std::span(song->events).first(song_.events);
    const auto isColor = [](const StageEvent& event) { return event.EventType == EventType::StageColor; };
    const auto last = std::find_if(before.rbegin(), before.rend(), isColor);
    if (last != before.rend()) EventDue(*last);
  }
  for (Cursor* cursor : {&song_, &wornSong_}) SendDue(*cursor, time_);
}

// Sends the latest face and mouth keys of the song again, so that all dancers return with the right expression.
void ScoreEngine::SendFacesAgain() {
  const std::shared_ptr<const Staging> song = song_.staging;
  if (!song) return;
  for (int position = 1; position <= 5; ++position) {
    const auto last = [&](const auto& keys, size_t end, auto fits) {
      while (end > 0 && !(keys[end - 1].TargetPosition == position && fits(keys[end - 1]))) --end;
      return end ? &keys[end - 1] : nullptr;
    };
    const auto face = [&](auto fits) { return last(song->facials, song_.facials, fits); };
    const auto isPreset = [](const Facial& key) { return key.facialType == FacialType::Preset; };
    const auto eyes = [&](Facial::Part part) {  // their keys set only some parts of them
      return face([&](auto& key) { return isPreset(key) && key.Enables(Facial::EyesOnly) && key.Enables(part); });
    };
    std::array faces{face([&](auto& key) { return !isPreset(key); }),  // how she blinks
                     face([&](auto& key) { return isPreset(key) && !key.Enables(Facial::EyesOnly); }),
                     eyes(Facial::EyeTexture),
                     eyes(Facial::EyeTarget),
                     eyes(Facial::EyeX),
                     eyes(Facial::EyeY)};
    std::ranges::sort(faces);  // as in the song, whose list they point to
    const Facial* before = nullptr;
    for (const Facial* key : faces)
      if (std::exchange(before, key) != key) FacialDue(*key);
    if (const LipSync* key = last(song->lipSyncs, song_.lipSyncs, [](auto&) { return true; })) LipSyncDue(*key);
  }
}

void ScoreEngine::PlayEvent(const std::string& keyframeId) {
  if (!complex_ || isFlat) return;
  for (const StageEvent& event : complex_->song.events)
    if (event.conditionIndex == 1 && event.KeyframeId == keyframeId) {
      if (event.ElapsedTime <= time_) EventDue(event);
      else earned_.push_back(keyframeId);
    }
}
}  // namespace Live::InGame
