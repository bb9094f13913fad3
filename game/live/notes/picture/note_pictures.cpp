#include "game/live/notes/picture/note_pictures.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/format.h"
#include "game/ui/look.h"

namespace Live::InGame {
namespace {
constexpr float headScale = 0.9f;   // scale of the head's picture
constexpr float kRim = 46.8f;       // radius of the head at this scale
constexpr float kFirstRing = 2.4f;  // radius of a new ring, in rims
constexpr float kRingLine = 0.78f, kHeldLine = 1.2f, kHeldRing = 68;
constexpr double kGrowTime = 10.0 / 60;  // seconds in which a note grows
constexpr double kNoticeTime = 0.15;     // seconds between the end of growing and the start of the ring
constexpr double kLateTime = 5.0 / 60;   // seconds in which the ring of a late note fades
constexpr double kHitTime = 0.24;
constexpr float kWordScale = 0.74f;

using Look::ink;
using Look::lines;
constexpr size_t kLineOf[] = {0, 0, 2, 3, 4, 1};  // the color of each kind of note

Color White(float alpha) { return {1, 1, 1, alpha}; }
Color Faded(Color color, float alpha) {
  color.a *= alpha;
  return color;
}
float Share(double from, double seconds, double now) { return Clamp01(float((now - from) / seconds)); }
vec2 Way(float degrees) { return {std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees))}; }

bool HasBegun(const NoteBase& note) { return note.IsPressed() || note.TapsLeft() < note.Entry().taps; }
float Grown(const NoteBase& note, double now) {
  if (HasBegun(note)) return 1;
  const double from = note.StartTime() - kNoticeTime - kGrowTime;
  return Share(std::max(from, note.JustTime() - NoteConst::ScoreLoadOffsetSec), kGrowTime, now);
}

auto KindOf(const ChartNote& note) {
  switch (note.type) {
    case NotesType::Long: return Hit::Hold;
    case NotesType::Trace: return note.isFlick ? Hit::Flick : Hit::Trace;
    case NotesType::Rush: return Hit::Rapid;
    default: return note.isStar ? Hit::Star : Hit::Tap;
  }
}
// The position on a trace's path. It follows the music and not the finger, but it stands still without a finger.
float FollowedBy(const NoteBase& note, double now) {
  return std::min(note.Progress(), Share(note.JustTime(), note.Entry().duration, now)) *
         float(note.Entry().path.size() - 1);
}
vec2 PlaceAt(const NoteBase& note, double now) {
  const ChartNote& entry = note.Entry();
  return entry.path.empty() ? entry.position : Pen::PlaceOn(entry.path, FollowedBy(note, now));
}
vec2 FlickWay(const ChartNote& note) { return vec2(Normal(vec3(note.path.back() - note.path.front(), 0))); }
float DegreesOf(const ChartNote& note) {  // 0 points up; counted counter-clockwise
  return note.isFlick ? glm::degrees(std::atan2(FlickWay(note).y, FlickWay(note).x)) - 90 : 0;
}
}  // namespace

void NotePictures::Find() {
  const auto picture = [](std::string_view name) { return BuiltIn<Sprite>(Format("look/notes/{0}", name)); };
  constexpr const char* heads[] = {"note-tap", "note-star", "note-flick", "note-hold", "note-trace", "note-rapid"};
  constexpr const char* missed[] = {"missed-tap",  "missed-tap", "missed-flick",
                                    "missed-hold", "missed-tap", "missed-rapid"};
  constexpr const char* rings[] = {"ring-tap", "ring-tap", "ring-flick", "ring-hold", "ring-trace", "ring-rapid"};
  constexpr const char* words[] = {"judge-miss", "judge-miss",  "judge-bad",
                                   "judge-good", "judge-great", "judge-perfect"};
  for (size_t i = 0; i < 6; ++i) {
    heads_[i] = picture(heads[i]);
    missed_[i] = picture(missed[i]);
    rings_[i] = picture(rings[i]);
    words_[i] = picture(words[i]);
  }
  for (size_t i = 1; i < 10; ++i) digits_[i] = picture(Format("num-{0}-white", i));
  trail_ = picture("flick-trail");
  pathEnd_ = picture("note-end");
  strip_ = picture("trace-strip");
  together_ = picture("sync-line");
  disc_ = picture("bead");
  ready_ = picture("word-ready");
}

Hit NotePictures::HitOf(const NoteBase& note, TimingResultType result, double time) {
  const ChartNote& entry = note.Entry();
  return {.kind = KindOf(entry),
          .note = note.Number(),
          .result = result,
          .since = time,
          .place = PlaceAt(note, time),
          .degrees = DegreesOf(entry)};
}

void NotePictures::DrawTogether(Pen& pen, const NoteBase& a, const NoteBase& b, double now, float alpha) const {
  const double since = std::max(a.StartTime(), b.StartTime()) - kNoticeTime;
  if (now < since) return;
  const float width = 1.8f - 0.9f * Share(since, 0.2, now);  // starts wide and settles
  pen.Ribbon({together_, {0, 12}, {0, -12}, width}, std::array{PlaceAt(a, now), PlaceAt(b, now)},
             White(alpha * Share(since, 0.1, now)));
}

void NotePictures::DrawPath(Pen& pen, const NoteBase& note, double now) const {
  const ChartNote& entry = note.Entry();
  if (entry.path.empty() || entry.isFlick) return;
  // The ribbon grows from the head to the end of the path, and the finger takes it in again.
  const float last = float(entry.path.size() - 1);
  const float end = HasBegun(note) ? 1 : Share(note.StartTime() - 0.25, 0.33, now);
  if (end <= 0) return;
  const float up = entry.path.back().x < entry.path.front().x ? -1 : 1;  // keeps the red line on top
  pen.Ribbon({strip_, {0, 32 * up}, {0, -32 * up}, 0.86f}, entry.path, kWhite, FollowedBy(note, now), end * last);
  pen.Draw(pathEnd_, Pen::PlaceOn(entry.path, end * last), 0.8f);
}

void NotePictures::DrawRings(Pen& pen, const NoteBase& note, double now) const {
  const ChartNote& entry = note.Entry();
  const auto kind = KindOf(entry);
  Pen::Line line{rings_[kind], {0, 106}, {0, 126}, kRingLine};
  if (!note.IsPressed()) {
    const double approach = note.JustTime() - note.StartTime();
    for (int tap = std::min(note.TapsLeft(), 3); tap--;) {  // a rush also shows the rings of the next taps
      const double left = note.JustTime() + tap * entry.tapInterval - now;
      if (left >= approach) continue;
      const float alpha =
          std::min({Share(left, 0.15 * approach, approach), Grown(note, now), 1 - Share(0, kLateTime, -left)});
      const float radius = kRim * (1 + (kFirstRing - 1) * Clamp01(float(left / approach)));
      pen.Ring(line, PlaceAt(note, now), radius * size, White(tap ? 0.4f * alpha : alpha));
    }
    return;
  }
  if (kind == Hit::Flick) return;
  // A hold shows its remaining time as a ring on white. A trace shows a full ring at the music's position.
  const vec2 place = note.PositionAt(now);
  const float left = kind == Hit::Hold ? 1 - note.Progress() : 1, radius = kHeldRing * size;
  line.scale = kHeldLine;
  pen.Ring(line, place, radius, White(0.35f));
  pen.Ring(line, place, radius, kWhite, left);
  pen.Ring({line.sprite, {0, 113}, {0, 119}, 1.6f}, place, radius, kWhite, left);
}

void NotePictures::DrawHead(Pen& pen, const NoteBase& note, double now, double lastHit) const {
  const ChartNote& entry = note.Entry();
  const auto kind = KindOf(entry);
  const float grown = Grown(note, now);
  if (grown <= 0) return;
  const float whole = HasBegun(note) ? 1 : Share(note.StartTime() - kNoticeTime, 0.08, now);
  const vec2 place = PlaceAt(note, now);
  const float degrees = DegreesOf(entry);
  float scale = headScale * size * (0.2f + 0.5f * grown + 0.3f * whole), alpha = grown;
  if (kind == Hit::Flick) {
    if (note.IsPressed()) alpha = 1 - Share(note.JustTime(), entry.duration, now);  // the head has flown away
    const float slide = 12 * (1 - float(std::fmod(std::max(note.JustTime() - now, 0.0), beat / 2) / (beat / 2)));
    pen.Draw(trail_, place + FlickWay(entry) * (88 * size + slide), 0.8f * size, White(alpha * whole), degrees);
  }
  if (kind == Hit::Rapid) scale *= 1.08f - 0.08f * Share(lastHit, 0.1, now);
  pen.Draw(heads_[kind], place, scale, White(alpha), degrees);
  if (kind == Hit::Rapid)
    pen.Draw(digits_[size_t(Clamp(note.TapsLeft(), 1, 9))], place, scale * 0.67f, {0.85f, 0.23f, 0.4f, alpha});
}

void NotePictures::DrawHit(Pen& pen, const Hit& hit, double now) const {
  if (hit.result == TimingResultType::Miss) {
    const float gone = Share(hit.since, 0.3, now);
    if (gone < 1)
      pen.Draw(missed_[hit.kind], hit.place - vec2(0, 16 * gone), headScale * size, White(1 - gone), hit.degrees);
    return;
  }
  const float age = Share(hit.since, kHitTime, now);
  if (age >= 1 || hit.result < TimingResultType::Great) return;
  const float open = 1 - (1 - age) * (1 - age), scale = headScale * size, alpha = std::min(1.0f, 3 * (1 - age));
  const vec2 place = hit.place + hit.way * open;
  const float width = 17 - 15 * open;
  pen.Ring({disc_, {0, -12}, {0, 12}, width * scale / 24}, place, (52 + 30 * open) * scale,
           Faded(hit.isHealing ? lines[3] : kWhite, alpha * (1 - 0.5f * open)));
  if (hit.result < TimingResultType::Perfect) return;
  constexpr float inner[] = {0, 10, 4, 14, 7}, outer[] = {0, 2, 6, 8, 5};  // the rays have different lengths
  for (int i = 0; i < 15; ++i) {
    const vec2 way = Way(float(i) * 24) * scale;
    pen.Dash(disc_, place + way * (55 + 41 * open + inner[i % 5]), place + way * (92 + 19 * open + outer[i % 5]),
             (9.5f - 4 * open) * scale, Faded(lines[i % 5], alpha));
  }
}

// Five beads jump out of the note and fly to the fever gauge.
void NotePictures::DrawStars(Pen& pen, const Hit& hit, double now) const {
  constexpr double leapTime = 0.25, flyTime = 0.5;
  constexpr vec2 goal(0, 360);
  if (!hit.hasStars || now >= hit.since + leapTime + flyTime) return;
  for (int i = 0; i < 5; ++i) {
    const vec2 way = Way(float(i * 72 + (hit.note * 37 + i * 23) % 40)) * 215.0f;
    for (int trail = 4; trail--;) {
      const double age = now - hit.since - trail * 0.016;
      if (age < 0) continue;
      const float leap = 1 - Clamp01(float(age / leapTime)), fly = Clamp01(float((age - leapTime) / flyTime));
      const vec2 from = hit.place + way * std::sqrt(1 - leap * leap);
      const vec2 place = Lerp(from, goal, fly * fly * fly * fly * fly);
      if (!trail) pen.Draw(disc_, place, 0.5f);
      pen.Draw(disc_, place, 0.36f - 0.06f * float(trail), Faded(lines[i], trail ? 0.6f : 1));
    }
  }
}

void NotePictures::DrawWord(Pen& pen, const Hit& hit, double now) const {
  if (!hit.hasWord || now >= hit.since + 0.43) return;
  const Ref<Sprite>& word = words_[size_t(hit.result)];
  const float scale = kWordScale * (1.1f - 0.1f * Share(hit.since, 0.08, now));
  pen.Draw(word, hit.wordPlace, scale, White(1 - Share(hit.since + 0.33, 0.1, now)));
}

vec2 NotePictures::SizeOfWord(TimingResultType result) const {
  const Ref<Sprite>& word = words_[size_t(result)];
  return word->pixels.size / word->scale * kWordScale;
}

void NotePictures::DrawReady(Pen& pen, const ChartNote& note, double now, float alpha) const {
  constexpr int dots = 20;
  pen.Draw(disc_, note.position, 104 / 24.0f, Faded(ink, 0.5f * alpha));
  for (int i = 0; i < dots; ++i) {
    const vec2 place = note.position + Way(float(i) * 360 / dots + float(now * 45)) * 46.0f;
    pen.Draw(disc_, place, 9 / 24.0f, White(alpha));
    pen.Draw(disc_, place, 5 / 24.0f, Faded(lines[kLineOf[KindOf(note)]], alpha));
  }
  pen.Draw(ready_, note.position, 1, White(alpha));
}
}  // namespace Live::InGame
