/*
 * Checks the two things that playing by eye depends on: that the ring reaches the rim of a head at
 * the moment of its note, and that a chart is read in order with sensible notes. The first test
 * measures the corners that NotePictures really draws, at frames that fall differently around the
 * note.
 */
#include <gtest/gtest.h>

#include <cmath>

#include <glm/geometric.hpp>

#include "engine/program/screen.h"
#include "game/gallery/note_pictures.h"

using namespace Gallery;

namespace {
// In the triangles that are drawn: the ring comes first, the head last.
float GapBetweenRingAndRim(const Shape& shape, const Note& note) {
  const auto far = [&](const Shape::Corner& corner) { return glm::distance(vec2(corner.position), note.place); };
  // The first two corners are the inner and outer side of the ring, so their mean is the middle of
  // its line.
  const float ring = (far(shape.corners[0]) + far(shape.corners[1])) / 2;
  // A corner of the square head lies the root of 2 times half its side away. A half side of 57.6
  // gives 57.6 * 52 / 64 = 46.8, which is kRim.
  const float picture = far(shape.corners.back()) / std::sqrt(2.0f);
  return ring - picture * 52 / 64;  // a head is 104 wide in a picture of 128
}

TEST(Playfield, RingsMeetTheRimAtTheMomentOfTheNote) {
  Screen::Open({});
  NotePictures pictures;
  pictures.Find();
  const Note note{.time = 10, .end = 10, .place = {-300, 120}};
  constexpr double kStep = 1 / 60.0;
  for (const double phase : {0.0, 0.2, 0.5, 0.9}) {
    double met = 0;
    float before = 1e9f;
    Shape shape;
    for (int step = -91; step <= 1 && !met; ++step) {
      const double now = note.time + (step + phase) * kStep;
      shape.Clear();
      pictures.Draw(shape, std::span(&note, 1), {}, now, 0.4f);
      const float gap = GapBetweenRingAndRim(shape, note);
      // The ring may stop at the rim but must not shrink into the head.
      EXPECT_GE(gap, -0.01f);
      // The ring closes in by about 0.73 units a step, so a gap of half that is the nearest a step
      // can get. The first steps are left out because before starts out huge and would pass at
      // once.
      if (gap <= 0.5f * (before - gap) + 0.01f && step > -89) met = now;  // nearer than the next step could bring it
      before = gap;
    }
    // If no step was near enough, met is still 0 and fails here.
    EXPECT_NEAR(met, note.time, kStep / 2 + 1e-3) << "the steps lie " << phase << " behind the note";
  }
}

TEST(Playfield, ReadsEveryKindOfNote) {
  const Chart chart = ReadChart("charts/lemon_line_hard");
  int counts[5] = {};
  double last = 0;
  for (const Note& note : chart.notes) {
    ++counts[note.kind];
    // The playfield moves its window forward through the notes and needs them sorted by time;
    // equal times are fine.
    EXPECT_GE(note.time, last);
    last = note.time;
    EXPECT_EQ(note.IsLong() || note.kind == Note::Rapid || note.kind == Note::Flick, note.end > note.time);
    EXPECT_LT(std::abs(note.place.x), 640);
    EXPECT_LT(std::abs(note.place.y), 360);
    if (note.kind != Note::Trace) continue;
    EXPECT_LT(glm::distance(note.PlaceAt(note.time), note.path.front()), 0.1f);
    EXPECT_LT(glm::distance(note.PlaceAt(note.end), note.path.back()), 0.1f);
  }
  EXPECT_EQ(counts[Note::Tap], 218);
  EXPECT_EQ(counts[Note::Hold], 16);
  for (const int count : counts) EXPECT_GT(count, 0);
}
}  // namespace
