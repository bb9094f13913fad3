/*
 * Looks up a pair of glyphs in the raw bytes of the table, without copying or preparing anything.
 * FindKerning goes from the "kern" feature to its lookups and their subtables, and FindPair
 * searches one subtable, either by single pairs or by classes of glyphs. Offsets in the table are
 * relative to the structure that holds them, so each step makes a new Bytes with From. Damaged
 * offsets lead to zeros instead of reads beyond the end.
 */
#include "engine/text/kerning.h"

#include <bit>

namespace engine {
namespace {
// Reads big-endian numbers. Beyond the end, all of them are 0.
struct Bytes {
  std::span<const uint8_t> all;
  size_t begin = 0;
  uint32_t Two(size_t at) const {
    at += begin;
    return at + 2 <= all.size() ? uint32_t(all[at] << 8 | all[at + 1]) : 0;
  }
  uint32_t Four(size_t at) const { return Two(at) << 16 | Two(at + 2); }
  Bytes From(size_t offset) const { return {all, begin + offset}; }
};

// Searches a sorted list of ranges for a glyph. Each row consists of the first glyph, the last glyph and a value. -1:
// not found.
int FindRow(const Bytes& list, uint32_t glyph) {
  // The row is searched in the half-open range from `from` to `below`, so an empty list ends at
  // once with -1.
  uint32_t from = 0, below = list.Two(0);
  while (from < below) {
    const uint32_t middle = (from + below) / 2;
    if (glyph < list.Two(2 + middle * 6)) below = middle;
    else if (glyph > list.Two(4 + middle * 6)) from = middle + 1;
    else return int(middle);
  }
  return -1;
}

int CoverageOf(const Bytes& coverage, uint32_t glyph) {
  if (coverage.Two(0) == 2) {
    const int row = FindRow(coverage.From(2), glyph);
    // The value of a row is the index of its first glyph. For a row from 10 to 14 with the value
    // 3, glyph 12 has the index 3 + 12 - 10 = 5.
    return row < 0 ? -1 : int(coverage.Two(8 + size_t(row) * 6) + glyph - coverage.Two(4 + size_t(row) * 6));
  }
  for (uint32_t i = 0, count = coverage.Two(2); i < count; ++i)
    if (coverage.Two(4 + i * 2) == glyph) return int(i);
  return -1;
}

uint32_t ClassOf(const Bytes& classes, uint32_t glyph) {
  if (classes.Two(0) == 2) {
    const int row = FindRow(classes.From(2), glyph);
    return row < 0 ? 0 : classes.Two(8 + size_t(row) * 6);
  }
  const uint32_t first = classes.Two(2);
  // The first comparison must come before the subtraction, which would wrap around for smaller
  // glyphs.
  return glyph >= first && glyph - first < classes.Two(4) ? classes.Two(6 + (glyph - first) * 2) : 0;
}

// The bit for the horizontal advance in the format of a value record.
constexpr uint32_t kAdvance = 4;
// Each bit set in the format stands for a field of two bytes, in the order of the bits. With
// format 5, one field comes before the advance, so it is read at byte 2. The cast makes 0xffce a
// -50.
int Advance(const Bytes& values, uint32_t format) {
  return int16_t(values.Two(size_t(std::popcount(format & (kAdvance - 1))) * 2));
}

// True: this subtable contains the pair.
bool FindPair(const Bytes& pairs, uint32_t left, uint32_t right, int& kerning) {
  const int covered = CoverageOf(pairs.From(pairs.Two(2)), left);
  const uint32_t format = pairs.Two(4);
  if (covered < 0 || !(format & kAdvance)) return false;
  // The bytes of both value records of a pair, needed to step from one pair to the next.
  const size_t size = size_t(std::popcount(format) + std::popcount(pairs.Two(6))) * 2;
  if (pairs.Two(0) == 1) {
    const Bytes set = pairs.From(pairs.Two(10 + size_t(covered) * 2));
    for (size_t i = 0, count = set.Two(0); i < count; ++i) {
      const Bytes pair = set.From(2 + i * (size + 2));
      if (pair.Two(0) != right) continue;
      kerning = Advance(pair.From(2), format);
      return true;
    }
    return false;
  }
  const uint32_t row = ClassOf(pairs.From(pairs.Two(8)), left), column = ClassOf(pairs.From(pairs.Two(10)), right);
  if (row >= pairs.Two(12) || column >= pairs.Two(14)) return false;
  // The values form a matrix with a row for each left class. With 3 columns and a size of 2, row 2
  // and column 1 are at 16 + (2 * 3 + 1) * 2 = 30.
  kerning = Advance(pairs.From(16 + (row * pairs.Two(14) + column) * size), format);
  return true;
}
}  // namespace

int FindKerning(std::span<const uint8_t> table, uint32_t left, uint32_t right) {
  constexpr uint32_t kern = 'k' << 24 | 'e' << 16 | 'r' << 8 | 'n', pair = 2, farAway = 9;
  const Bytes all{table};
  const Bytes features = all.From(all.Two(6)), lookups = all.From(all.Two(8));
  size_t at = 0;
  const size_t count = features.Two(0);
  while (at < count && features.Four(2 + at * 6) != kern) ++at;
  if (at == count) return 0;
  const Bytes feature = features.From(features.Two(6 + at * 6));
  int kerning = 0;
  for (size_t i = 0, end = feature.Two(2); i < end; ++i) {
    const Bytes lookup = lookups.From(lookups.Two(2 + feature.Two(4 + i * 2) * 2));
    for (size_t k = 0, parts = lookup.Two(4); k < parts; ++k) {
      Bytes part = lookup.From(lookup.Two(6 + k * 2));
      uint32_t kind = lookup.Two(0);
      // This kind only wraps another one: it names the real kind and has an offset of four bytes
      // to the real subtable.
      if (kind == farAway) {
        kind = part.Two(2);
        part = part.From(part.Four(4));
      }
      if (kind == pair && FindPair(part, left, right, kerning)) break;
    }
  }
  return kerning;
}
}  // namespace engine
