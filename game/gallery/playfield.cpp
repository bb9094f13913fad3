/*
 * Runs the notes of a chart against the moment of the song. Update moves a window over the sorted
 * notes, from first_ to next_, gives new touches to them and then lets Follow play, miss or finish
 * what no finger took. Take starts a note and End finishes it; judgements go through Judge into
 * the tally and the list of hits. Build draws the same window. When the moment jumps, Begin sets
 * everything up again from the notes alone.
 */
#include "game/gallery/playfield.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <glm/geometric.hpp>

#include "engine/files.h"
#include "engine/program.h"
#include "game/gallery/concert.h"

namespace Gallery {
REGISTER(Playfield)

namespace {
constexpr double kWindows[] = {0.05, 0.085, 0.12, 0.16};  // seconds early or late, from PERFECT to BAD
constexpr float kShares[] = {1, 0.8f, 0.5f, 0.2f, 0};
// Only BAD and MISS cost life: twenty misses use up the 1000 of a new tally.
constexpr int kHurts[] = {0, 0, 0, 20, 50};
constexpr float kReach = 84, kTraceReach = 140;  // how far beside a note a finger may lie
constexpr double kPatience = 4;                  // seconds after a touch in which notes wait for the next one
constexpr double kWait = 0.1;                    // so long
constexpr double kLongestSlip = 2;  // seconds that a slow machine may lose; what is more is a new beginning

// Keys touch far outside the field, and mean whatever comes next for that hand.
constexpr float kKeys = 4000;
bool IsKey(vec2 place) { return std::abs(place.x) > kKeys / 2; }
// A key only has to be on the note's side, wherever the note is. A finger has to be near the place
// where the note is now, which moves along a trace.
bool Reaches(const Note& note, vec2 place, double now) {
  return IsKey(place) ? note.isLeft == (place.x < 0) : glm::distance(place, note.PlaceAt(now)) < kReach;
}
}  // namespace

void Tally::Add(Judgement how, float worth) {
  const auto i = size_t(how);
  ++counts[i];
  share += worth * kShares[i];
  life = std::max(life - kHurts[i], 0);
  // Relies on the judgements being ordered from best to worst; BAD breaks a combo just as MISS
  // does.
  combo = how <= Judgement::Good ? combo + 1 : 0;
  bestCombo = std::max(bestCombo, combo);
}

void Playfield::Awake() {
  score_ = ReadChart(chart_);
  pictures_.Find();
  float judgements = 0;
  // A long note is judged when it is taken and again at its end. With 200 short and 10 long ones
  // each judgement is worth 1/220, and a song of nothing but PERFECT reaches a share of 1.
  for (const Note& note : score_.notes) judgements += note.IsLong() ? 2 : 1;
  // The floor of 1 keeps an empty chart from dividing by zero.
  worth_ = 1 / std::max(judgements, 1.0f);
  needsHands_ = Program::Option("hands").has_value();

  CueSheets::Add("effects", Files::BuiltIn("sound/effects.cue"), Files::BuiltIn("sound/effects.bank"));
  const auto add = [this](Ref<SoundSource>& effect) {
    effect = Object()->Add<SoundSource>();
    effect->sheet = "effects";
    effect->volume = 0.7f;
  };
  for (Ref<SoundSource>& effect : effects_) add(effect);
  for (Ref<SoundSource>& effect : held_) add(effect);
  SetKeyFingers({{"D", {-kKeys, 0}}, {"F", {-kKeys, 0}}, {"J", {kKeys, 0}}, {"K", {kKeys, 0}}});
  pause_->Clicked.Add(this, [this] { Pause(true); });
  paused_->Get<Button>()->Clicked.Add(this, [this] { Pause(false); });
}

void Playfield::OnDestroy() { SetKeyFingers({}); }

void Playfield::Begin() {
  for (const Ref<SoundSource>& sound : held_) sound->Stop();
  first_ = next_ = 0;
  tally_ = {};
  hits_ = {};
  lastTouch_ = -1e9;
  for (Note& note : score_.notes) {
    // What lies before the present moment counts as over. Its since is far back, so the window
    // passes it without waiting for a fade.
    note.state = note.time < now_ ? Note::Done : Note::Coming;
    note.since = -1e9;
    // Without --hands the skipped notes are credited as PERFECT, twice for a long one, as if they
    // had been played up to here. With it they add nothing.
    if (note.state == Note::Coming || needsHands_) continue;
    for (int i = note.IsLong() ? 2 : 1; i--;) tally_.Add(Judgement::Perfect, worth_);
  }
}

void Playfield::Pause(bool isPaused) {
  song_->SetPaused(isPaused);
  for (const Ref<SoundSource>& sound : held_) sound->SetPaused(isPaused);
  paused_->SetActive(isPaused);
  // Afterwards a note that was being held plays itself to its end, with --hands too.
  for (Note& note : score_.notes) note.finger = Note::itself;  // no finger can hold on through a pause
}
void Playfield::OnApplicationPause(bool isPaused) {
  // Coming back does not start the song again; that takes a click on what lies over the field.
  if (isPaused) Pause(true);
}

void Playfield::Update() {
  // The first value of now_ is far ahead, so the first frame looks like a jump back and calls
  // Begin.
  const double before = std::exchange(now_, Concert::Moment());
  if (now_ < before || now_ > before + kLongestSlip) Begin();
  const bool isHeard = song_->Position() > 0;
  if (isHeard && !isHeard_) Program::MarkTouches("song");
  isHeard_ = isHeard;
  std::vector<Note>& notes = score_.notes;
  while (next_ < notes.size() && notes[next_].time - NotePictures::kApproach <= now_) ++next_;
  if (song_->IsPaused()) return;
  // Touches come before Follow, so a finger gets its note even in the frame in which the note
  // would be played or missed.
  for (const Touch& touch : Touches())
    if (touch.phase == Touch::Began) TakeTouch(touch);
  for (size_t i = first_; i < next_; ++i) Follow(notes[i]);
  // Only the front of the window moves up. A note that is done behind one still held stays inside,
  // and a missed one stays 0.3 seconds longer to fade out.
  while (first_ < next_ && notes[first_].state >= Note::Done && now_ >= notes[first_].since + NotePictures::kMissed)
    ++first_;
  Rebuild();
}

void Playfield::TakeTouch(const Touch& touch) {
  const vec2 place = touch.On(*Object());
  lastTouch_ = now_;
  // The earliest note in reach gets the touch, and a touch takes one note at most. Notes that are
  // still coming count up to 0.16 seconds to either side; a rapid one takes touches for as long as
  // it is held.
  for (size_t i = first_; i < next_; ++i) {
    Note& note = score_.notes[i];
    const bool isRapid = note.kind == Note::Rapid && note.state == Note::Held;
    const bool isNear = note.state == Note::Coming && std::abs(now_ - note.time) <= kWindows[3];
    if ((!isRapid && !isNear) || !Reaches(note, place, now_)) continue;
    if (isNear) return Take(note, touch.finger);
    note.finger = touch.finger;
    return TakeRapid(note);
  }
}

bool Playfield::IsHolding(const Note& note) const {
  for (const Touch& touch : Touches()) {
    if (touch.finger != note.finger || touch.phase == Touch::Ended || touch.phase == Touch::Canceled) continue;
    const vec2 place = touch.On(*Object());
    // A finger on a hold may wander anywhere until it is lifted. On a trace it must stay within
    // 140 units of the moving place, unless it is a key.
    return note.kind != Note::Trace || IsKey(place) || glm::distance(place, note.PlaceAt(now_)) < kTraceReach;
  }
  return false;
}

bool Playfield::IsWaiting() const { return now_ < lastTouch_ + kPatience; }

void Playfield::Follow(Note& note) {
  if (note.state == Note::Coming) {
    const double late = now_ - note.time;
    if (needsHands_) {
      if (late > kWindows[3]) End(note, Judgement::Miss);
    } else if (late >= (IsWaiting() ? kWait : 0)) {
      Take(note, Note::itself);
    }
  } else if (note.state == Note::Held && note.kind == Note::Rapid) {
    // The taps are spread evenly from time to end: 5 taps from 10 to 11 are 0.25 apart, and with 4
    // left the next is due at 10.25. A note of a single tap has already ended in Take, so the
    // divisor is not zero here.
    const double gap = (note.end - note.time) / (note.taps - 1);
    const double wait = note.finger == Note::itself ? 0 : kWait;
    if (needsHands_) {
      if (now_ > note.end + 2 * kWindows[3]) End(note, Judgement::Bad);
    } else if (now_ >= note.time + gap * (note.taps - note.left) + wait) {
      TakeRapid(note);
    }
  } else if (note.state == Note::Held) {
    if (note.finger != Note::itself && !IsHolding(note)) {
      // Letting go in the last 0.16 seconds counts as held to the end. Earlier it is a miss with
      // --hands; without, the note goes on by itself.
      if (needsHands_ && now_ < note.end - kWindows[3]) return End(note, Judgement::Miss);
      note.finger = Note::itself;
    }
    if (now_ >= note.end) End(note, Judgement::Perfect);
  }
}

void Playfield::Take(Note& note, int finger) {
  // A note that plays itself is exact while nobody plays, however late the frame is. While it
  // waits for a finger its delay counts.
  const double off = finger != Note::itself || IsWaiting() ? std::abs(now_ - note.time) : 0;
  // The first window that is wide enough gives the judgement: 0.1 seconds off is the third, GOOD.
  // Beyond all four the index is 4, MISS.
  const auto how = Judgement(std::ranges::find_if(kWindows, [&](double w) { return off <= w; }) - kWindows);
  note.finger = finger;
  note.since = now_;
  if (note.kind == Note::Rapid) {
    note.state = Note::Held;
    note.left = note.taps;
    // Taking a rapid note is its first tap. It gets no judgement for its timing, only one when it
    // ends.
    return TakeRapid(note);
  }
  static const Id taps[] = {"tap_perfect", "tap_great", "tap_good", "tap_bad", "tap_bad"};
  static const Id flick = "flick", trace = "trace_start";
  Sound(note.kind == Note::Flick ? flick : note.kind == Note::Trace ? trace : taps[size_t(how)]);
  note.state = note.IsLong() ? Note::Held : Note::Done;
  if (note.IsLong()) {
    static const Id hold = "hold_loop", along = "trace_loop";
    // There is one source for each side, so a new long note takes over the sound of the last one
    // there.
    SoundSource& sound = *held_[note.isLeft];
    sound.cue = note.kind == Note::Hold ? hold : along;
    sound.Play();
  }
  Judge(note.place, how);
}

void Playfield::TakeRapid(Note& note) {
  // The pitch climbs by 0.02 with each tap, from 1 at the first to 1.08 at the fifth.
  Sound("rapid", 1 + 0.02f * float(note.taps - note.left));
  note.since = now_;
  if (--note.left == 0) End(note, Judgement::Perfect);
}

void Playfield::End(Note& note, Judgement how) {
  note.state = how == Judgement::Miss ? Note::Missed : Note::Done;
  note.since = now_;
  if (note.IsLong()) held_[note.isLeft]->Stop(0.04f);
  if (note.IsLong() && how != Judgement::Miss) Sound(note.kind == Note::Hold ? Id("hold_end") : Id("trace_end"));
  Judge(note.PlaceAt(now_), how);
}

void Playfield::Judge(vec2 place, Judgement how) {
  tally_.Add(how, worth_);
  // Words closer than 170 units to the new one vanish so that they don't cover each other; the
  // pictures of those hits go on.
  for (Hit& hit : hits_) hit.hasWord = hit.hasWord && glm::distance(hit.place, place) > 170;
  hits_[nextHit_++ % hits_.size()] = {place, how, now_};
}

void Playfield::Sound(Id cue, float pitch) {
  // The sources take turns, so ten effects can sound together before the oldest source is used
  // again.
  SoundSource& effect = *effects_[nextEffect_++ % effects_.size()];
  effect.cue = cue;
  effect.pitch = pitch;
  effect.Play();
}

void Playfield::Build(Shape& shape) {
  pictures_.Draw(shape, std::span(score_.notes).subspan(first_, next_ - first_), hits_, now_, score_.beat);
}

void Playfield::OnApplicationQuit() {
  for (size_t i = 0; i < 5; ++i) Program::Report(std::string(NameOf(Judgement(i))), tally_.counts[i]);
  Program::Report("combo", tally_.bestCombo);
}
}  // namespace Gallery
