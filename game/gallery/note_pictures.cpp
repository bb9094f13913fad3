/*
 * Turns the notes in sight and the latest hits into pictures in one shape. Find loads the sprites
 * and has to come before Draw. Draw works in layers: the lines between pairs, then all paths, all
 * rings, all heads, and the hits and their words above them. Nothing is kept from frame to frame:
 * size, place and alpha follow from the moment that is handed in and the times in notes and hits,
 * so a song may jump or rest.
 */
#include "game/gallery/note_pictures.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace Gallery {
namespace {
constexpr float kHead = 0.9f;       // of the size of its picture
constexpr float kFirstRing = 2.4f;  // times the rim
constexpr float kFadeIn = 0.15f;    // of the approach
constexpr float kRingLine = 0.78f, kHeldLine = 1.2f, kHeldRing = 68;

// Rises from 0 to 1 in the first 0.15 * 1.5 = 0.225 seconds of the approach and stays at 1 after
// the moment of the note.
float AlphaOf(const Note& note, double now) {
  return Clamp01(float((NotePictures::kApproach - (note.time - now)) / (kFadeIn * NotePictures::kApproach)));
}
Color White(float alpha) { return {1, 1, 1, alpha}; }
}  // namespace

// Shrinks evenly from 112.32 units at 1.5 seconds over 79.56 at 0.75 to 46.8 at the moment. The
// clamp keeps the ring on the rim when the note is late.
float NotePictures::RingRadius(double left) { return kRim * (1 + (kFirstRing - 1) * Clamp01(float(left / kApproach))); }

void NotePictures::Find() {
  const auto picture = [](std::string_view name, const auto& which) {
    return BuiltIn<Sprite>(Format("look/notes/{0}-{1}", name, which));
  };
  constexpr const char* kinds[] = {"tap", "flick", "hold", "trace", "rapid"};
  constexpr const char* words[] = {"perfect", "great", "good", "bad", "miss"};
  for (size_t i = 0; i < 5; ++i) {
    heads_[i] = picture("note", kinds[i]);
    rings_[i] = picture("ring", kinds[i]);
    words_[i] = picture("judge", words[i]);
  }
  for (size_t i = 0; i < 3; ++i) hits_[i] = picture("hit", i + 1);
  for (size_t i = 0; i < 10; ++i) digits_[i] = BuiltIn<Sprite>(Format("look/parts/num-{0}-white", i));
  trail_ = picture("flick", "trail");
  pathEnd_ = picture("note", "end");
  strip_ = picture("trace", "strip");
  together_ = picture("sync", "line");
}

void NotePictures::Draw(Shape& shape, std::span<const Note> notes, std::span<const Hit> hits, double now,
                        float beat) const {
  Pen pen(shape);
  // Two that belong together stand side by side.
  for (size_t i = 1; i < notes.size(); ++i) {
    const Note &a = notes[i - 1], &b = notes[i];
    // Comparing neighbors is enough because the notes come in order of time. The times must be
    // exactly equal, so one alpha fits both ends.
    if (a.time != b.time || a.state != Note::Coming || b.state != Note::Coming) continue;
    pen.Ribbon({together_, {0, 12}, {0, -12}, 0.9f}, std::array{a.place, b.place}, White(AlphaOf(a, now)));
  }
  const auto each = [&](const auto& draw) {  // the soonest on top
    for (size_t i = notes.size(); i--;)
      if (notes[i].state != Note::Done) draw(notes[i]);
  };
  each([&](const Note& note) { DrawPath(pen, note, now); });
  each([&](const Note& note) { DrawRing(pen, note, now); });
  each([&](const Note& note) { DrawHead(pen, note, now, beat); });
  for (const Hit& hit : hits) DrawHit(pen, hit, now);
  for (const Hit& hit : hits) DrawWord(pen, hit, now);
}

void NotePictures::DrawPath(Pen& pen, const Note& note, double now) const {
  if (note.kind != Note::Trace || note.state == Note::Missed) return;
  const Color color = White(AlphaOf(note, now));
  // The part already run is cut off in whole points: of 5 points at a share of 0.6, 2.4 becomes 2,
  // and points 2 to 4 are drawn.
  const size_t done = size_t(note.ShareAt(now) * float(note.path.size() - 1));
  // At least the last two points stay, so a piece of the line is left up to the end. A path needs
  // two points or more, or the subtraction would wrap.
  const std::span<const vec2> rest = std::span(note.path).subspan(std::min(done, note.path.size() - 2));
  // The red line stays the upper one whichever way it goes.
  const float up = note.path.back().x < note.path.front().x ? -1 : 1;
  pen.Ribbon({strip_, {0, 32 * up}, {0, -32 * up}, 0.86f}, rest, color);
  pen.Draw(pathEnd_, note.path.back(), 0.8f, color);
}

void NotePictures::DrawRing(Pen& pen, const Note& note, double now) const {
  if (note.state == Note::Missed) return;
  Pen::Line line{rings_[note.kind], {0, 106}, {0, 126}, kRingLine};
  if (note.state == Note::Coming)
    return pen.Ring(line, note.place, RingRadius(note.time - now), White(AlphaOf(note, now)));
  if (!note.IsLong()) return;
  // While it is held, what is left of it runs out round it: the color of its ring, thicker, on white.
  const vec2 place = note.PlaceAt(now);
  // What is left goes to the ring as its share, so the ring is whole when the hold begins and gone
  // at its end.
  const float left = 1 - note.ShareAt(now);
  line.scale = kHeldLine;
  pen.Ring(line, place, kHeldRing, White(0.35f));
  pen.Ring(line, place, kHeldRing, kWhite, left);
  pen.Ring({line.sprite, {0, 113}, {0, 119}, 1.6f}, place, kHeldRing, kWhite, left);
}

void NotePictures::DrawHead(Pen& pen, const Note& note, double now, float beat) const {
  const Ref<Sprite>& head = heads_[note.kind];
  // A missed note stays where it was when it was missed; with the present moment a trace would
  // glide on while it fades.
  vec2 place = note.PlaceAt(note.state == Note::Missed ? note.since : now);
  if (note.state == Note::Missed) {
    const float gone = Clamp01(float((now - note.since) / kMissed));
    place.y -= 16 * gone;
    pen.Draw(head, place, kHead, White(1 - gone));
    // Its face turns grey: a disc in the white of a tap's middle, tinted.
    pen.Ring({heads_[Note::Tap], {0, 0}, {0, 12}, 3.2f}, place, 19.2f, {0.725f, 0.78f, 0.796f, 1 - gone});
    return;
  }
  const float alpha = AlphaOf(note, now);
  float degrees = 0, scale = kHead;
  if (note.kind == Note::Flick) {
    const vec2 way = glm::normalize(note.path[1] - note.path[0]);
    // A way straight up has an angle of 90 degrees and leaves the picture unturned. The first two
    // points of the path must differ, as their distance is divided by.
    degrees = glm::degrees(std::atan2(way.y, way.x)) - 90;
    // Slides out by 12 units in every half beat and jumps back, in step with the moment of the
    // note: with a beat of 0.4 and 0.05 seconds left it is at 9. After the moment it rests at 12.
    const float slide = 12 * (1 - float(std::fmod(std::max(note.time - now, 0.0), beat / 2)) / (beat / 2));
    pen.Draw(trail_, place + way * (88 + slide), 0.8f, White(alpha), degrees);
  }
  // Each tap sets since anew, so the head swells by 8 percent and is back in 0.1 seconds.
  if (note.kind == Note::Rapid && note.state == Note::Held)
    scale *= 1 + 0.08f * Clamp01(1 - float(now - note.since) / 0.1f);
  pen.Draw(head, place, scale, White(alpha), degrees);
  if (note.kind == Note::Rapid) {
    // The count of taps left is only set once the note is taken; until then the full number is
    // shown.
    const int left = note.state == Note::Coming ? note.taps : note.left;
    pen.Draw(digits_[size_t(Clamp(left, 0, 9))], place, 0.6f, {0.85f, 0.23f, 0.4f, alpha});
  }
}

void NotePictures::DrawHit(Pen& pen, const Hit& hit, double now) const {
  const double age = now - hit.since;
  // Hits that were never filled have a since far in the past and end here, as do those that lie
  // ahead after a jump back.
  if (age < 0 || age >= 0.24) return;
  if (hit.how == Judgement::Perfect) {
    const size_t picture = age < 0.05 ? 0 : age < 0.12 ? 1 : 2;
    pen.Draw(hits_[picture], hit.place, 0.9f);
  } else if (hit.how == Judgement::Great) {  // only the ring, cut out between two of the lines
    // The section is taken along a direction 0.21 radians beside the vertical, from 50 to 66 units
    // off the middle. While the ring grows from 52 to 86, its line thins to 0.4 of its scale.
    const vec2 way(std::sin(0.21f), std::cos(0.21f));
    const float open = float(age / 0.24);
    pen.Ring({hits_[0], way * 50.0f, way * 66.0f, 0.9f * (1 - 0.6f * open)}, hit.place, 52 + 34 * open,
             White(1 - open * open));
  }
}

void NotePictures::DrawWord(Pen& pen, const Hit& hit, double now) const {
  const double age = now - hit.since;
  if (!hit.hasWord || age < 0 || age >= 0.43) return;
  const Ref<Sprite>& word = words_[size_t(hit.how)];
  // The word starts a tenth too large and settles within 0.08 seconds.
  const float scale = 0.74f * (1.1f - 0.1f * Clamp01(float(age / 0.08)));
  const float half = word->pixels.size.x / word->scale * scale / 2;
  // Half the width is taken off both limits, so a word beside the edge stays whole: one with a
  // half of 60 keeps its middle within 572.
  const vec2 place(Clamp(hit.place.x, half - 632, 632 - half), hit.place.y + 92);
  pen.Draw(word, place, scale, White(1 - Clamp01(float((age - 0.33) / 0.1))));
}
}  // namespace Gallery
