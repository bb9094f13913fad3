// Directs the stage of a live. In every frame it tells what the song has for lights, screens, faces and mouths, and
// each of these listens for what is its own:
//
//   engine.EventDue.Add(this, [this](const StageEvent& event) {
//     if (event.EventType == EventType::Cannon) Fire();
//   });
//
// Twice a song may stop being danced for a while: in an appeal, which is earned, and when somebody slips, as life is
// low. Then other keys are told than those of the song.
#pragma once

#include <functional>
#include <memory>

#include "engine/event.h"
#include "game/live/data/complex.h"

namespace Live::InGame {
// What the dancers do.
struct Performance {
  enum Kind { Dance, Appeal, Miss };
  Kind kind = Dance;
  int motion = 0;    // of an appeal its background; of a slip 1 to 6
  int position = 0;  // on the stage, of who slips; the others are not seen meanwhile
  double since = 0;  // seconds in the song
};

class ScoreEngine : public Thing {
 public:
  bool isFlat = false;      // there are no dancers: only the words are told
  bool isGameOver = false;  // no life is left: the dancers do not celebrate the end
  // Asked when the song has room for an appeal or a slip. None: it is danced through.
  std::function<bool()> IsAppealMotionExecute, IsFailMotionExecute;

  // Tells at once all that has happened before, so that the stage looks as it should.
  void Play(std::shared_ptr<const Complex> complex, double from = 0);
  bool IsCatchingUp() const { return isCatchingUp_; }  // what is told now is over: cannons stay silent
  void Update(double time);                            // in every frame of the song
  void PlayEvent(const std::string& keyframeId);       // somebody has earned it: a lamp that a note lights
  void Clear();
  double ElapsedTime() const { return time_; }  // in the song, also once it is over

  Event<const Complex&> Opened;  // before its first key is told: what it needs can be loaded
  Event<const StageEvent&> EventDue;
  Event<const Facial&> FacialDue;
  Event<const LipSync&> LipSyncDue;
  Event<const std::string&> LyricDue;  // the id of its message

  // The stage changes over while it is all white or all black. Back in the dance, the dancers are where the song is.
  Event<const Performance&> PerformanceChanged;
  const Performance& Present() const { return performance_; }
  float Fade() const { return fade_; }  // from -1, black, to 1, white

 private:
  struct Cursor {  // what of a staging has been told
    const Staging* staging = nullptr;
    double start = 0;
    size_t events = 0, facials = 0, lipSyncs = 0;
  };
  void Tell(Cursor& cursor, double until);
  void Direct(const StageEvent& event);
  void ChangeTo(const Performance& next);
  void Change();
  void TellFacesAgain();

  std::shared_ptr<const Complex> complex_;
  Cursor song_, other_;
  size_t lyrics_ = 0;
  std::vector<std::string> earned_;  // events whose time is still to come
  double time_ = 0;
  Performance performance_, next_;
  bool isCatchingUp_ = false;
  int changing_ = 0;  // frames since it began to change; 0: it does not
  float fade_ = 0;
};
}  // namespace Live::InGame
