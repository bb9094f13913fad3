// The sequencer of a live's stage. In every frame it sends the keys that are due to their listeners: lights, screens,
// faces and mouths.
//
//   engine.EventDue.Add(this, [this](const StageEvent& event) {
//     if (event.EventType == EventType::Cannon) Fire();
//   });
//
// Two performances can interrupt the dance: an appeal after a nearly perfect play, and a slip when life is low. They
// have keys of their own. Behind them the stage catches up with the song.
#pragma once

#include <functional>
#include <memory>

#include "engine/event.h"
#include "game/live/data/complex.h"

namespace Live::InGame {
// The present performance of the dancers.
struct Performance {
  enum Kind { Dance, Appeal, Miss, Result, GameOver };  // the last two follow a song
  Kind kind = Dance;
  int motion = 0;    // the slip's number from 1 to 6, or the version of a good result; 0 after a poor one
  int position = 0;  // formation position of a dancer who is alone: the others are hidden
  double since = 0;  // start in seconds of the song
  int front = 0;     // the motion of the dancer in front of a result, from 1 to 7
};

class ScoreEngine : public Thing {
 public:
  bool isFlat = false;     // 2D mode: only lyrics are sent
  bool isWatched = false;  // a music video: events that need a Perfect note always play
  bool isGivenUp = false;  // the dancers do not celebrate the end
  // Decide whether an appeal or a slip may start. Without them the dance goes on.
  std::function<bool()> IsAppealMotionExecute, IsFailMotionExecute;

  void Open(std::shared_ptr<const Complex> complex);  // the next song; until it plays, all stays as it is
  // Adds the keys for what the dancers wear. They do this whenever the song begins.
  void Wear(std::shared_ptr<const Complex> worn);
  // Begins the song at this time, also again. All earlier keys are sent at once, so that the stage looks right.
  void Play(double from = 0);
  void Play(std::shared_ptr<const Complex> complex, double from = 0) {
    Open(std::move(complex));
    Play(from);
  }
  bool IsCatchingUp() const { return isCatchingUp_; }  // true while earlier keys are sent; short effects skip them
  void Update(double time);                            // once a frame, with the time of the song
  void PlayEvent(const std::string& keyframeId);       // plays a linked event, which a Perfect note triggers
  // After the song the dancers show how it went, with these keys. Update goes on with later times.
  void PlayEnding(std::shared_ptr<const Staging> staging, Performance ending);
  void RepeatEnding(double from);  // plays its keys again from this second on
  bool IsEnding() const { return performance_.kind >= Performance::Result; }
  void Clear();                                 // no more keys come; the stage stays as it is
  double ElapsedTime() const { return time_; }  // keeps its value after the song

  Event<const StageEvent&> EventDue;
  Event<const Facial&> FacialDue;
  Event<const LipSync&> LipSyncDue;
  Event<const std::string&> LyricDue;  // the id of the message

  // Each performance begins with this, also the song when it goes on after another one: whoever obeys keys puts back
  // what they have changed, and then all keys of the song up to this moment come again. Nobody sees it, as the screen
  // is covered.
  Event<const Performance&> PerformanceChanged;
  const Performance& Present() const { return performance_; }
  float Fade() const { return fade_; }  // -1 is black, 0 clear, 1 white

 private:
  struct Cursor {  // position in a staging
    std::shared_ptr<const Staging> staging;
    double start = 0;
    size_t events = 0, facials = 0, lipSyncs = 0;
  };
  void SendDue(Cursor& cursor, double until);
  void Direct(const StageEvent& event);
  void ChangeTo(const Performance& next);
  void Change();
  void Begin(const Performance& now);

  std::shared_ptr<const Complex> complex_, worn_;
  Cursor song_, wornSong_;
  Cursor other_, wornOther_;  // of an appeal, a slip or an ending
  size_t lyrics_ = 0;
  Facial facial_;  // the key that is sent at present, where it differs from that of the staging
  LipSync lipSync_;
  std::vector<std::string> earned_;  // events that notes have triggered
  double time_ = 0;
  Performance performance_, next_;
  bool isCatchingUp_ = false;
  int changing_ = 0;  // frames since the change began; 0 without a change
  float fade_ = 0;
};
}  // namespace Live::InGame
