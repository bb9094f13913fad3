/*
 * Turns the text of a song's chart into notes in order of time, and tells where a trace is at a
 * given moment. ReadChart parses tracks of keys and cuts them into runs of one type, Join makes a
 * note of each run of a known type, and Bend draws the curve of a trace with four keys or more.
 */
#include "game/gallery/chart.h"

#include <algorithm>
#include <span>

#include "engine/assets.h"

namespace Gallery {
namespace {
struct Spot {
  float x = 0, y = 0;
  FIELDS(Spot, x, y)
};
struct ScoreKey {
  int NotesType = 0;
  bool EndFlag = false;
  Spot Position;
  // Position counts from 0 to 1 across a field of 1280 by 720, so {0.75, 0.5} becomes {320, 0}.
  vec2 Place() const { return {(Position.x - 0.5f) * 1280, (Position.y - 0.5f) * 720}; }
  FIELDS(ScoreKey, NotesType, EndFlag, Position)
};
struct Key {
  int frame = 0;
  ScoreKey scoreKey;
  double Time() const { return frame / 60.0; }
  FIELDS(Key, frame, scoreKey)
};
struct Track {
  std::string type;
  std::vector<Key> keys;
  FIELDS(Track, type, keys)
};
struct Score {
  float bpm = 120;
  std::vector<Track> tracks;
  FIELDS(Score, bpm, tracks)
};

constexpr int kPieces = 30;             // between two points of a path
constexpr double kLongestFlick = 0.16;  // seconds; charts write flicks as short traces

// A soft curve through all points but the outer two, which only shape its ends.
std::vector<vec2> Bend(const std::vector<vec2>& points) {
  // Needs at least four points, which Join sees to. Each stretch starts where the last one ended,
  // so only pieces 1 to 30 are added: four points give 1 + 30 = 31.
  std::vector<vec2> path{points[1]};
  for (size_t i = 1; i + 2 < points.size(); ++i) {
    const vec2 from = points[i], to = points[i + 1];
    const vec2 out = (to - points[i - 1]) * 0.5f, in = (points[i + 2] - from) * 0.5f;
    for (int piece = 1; piece <= kPieces; ++piece) {
      const float t = float(piece) / kPieces, t2 = t * t, t3 = t2 * t;
      path.push_back((2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * out + (3 * t2 - 2 * t3) * to + (t3 - t2) * in);
    }
  }
  return path;
}

// One note of all its keys.
Note Join(std::span<const Key> keys, bool isLeft) {
  Note note{.isLeft = isLeft, .time = keys.front().Time(), .end = keys.back().Time()};
  note.place = keys.front().scoreKey.Place();
  switch (keys.front().scoreKey.NotesType) {
    case 103: note.kind = Note::Hold; break;
    case 105:
      note.kind = Note::Rapid;
      note.taps = int(keys.size());
      break;
    case 104: {
      note.kind = Note::Trace;
      std::vector<vec2> points;
      for (const Key& key : keys) points.push_back(key.scoreKey.Place());
      if (keys.size() >= 4) {
        note.time = keys[1].Time();
        note.path = Bend(points);
        note.place = note.path.front();
      } else {
        note.path = {points.front(), points.back()};
        // Nine frames, 0.15 s, make a flick, ten a trace; a lone key becomes a flick, too.
        if (note.end - note.time < kLongestFlick) note.kind = Note::Flick;
      }
      break;
    }
    default: break;
  }
  return note;
}
}  // namespace

vec2 Note::PlaceAt(double now) const {
  if (kind != Trace) return place;
  const float at = ShareAt(now) * float(path.size() - 1);
  // At the end of a path of 31 points, at is 30; i is held at 29 and the blend reaches 1, instead
  // of reading past the last point.
  const size_t i = std::min(size_t(at), path.size() - 2);
  return Lerp(path[i], path[i + 1], at - float(i));
}

Chart ReadChart(const std::string& path) {
  Chart chart;
  Score score;
  const Ref<TextFile> file = BuiltIn<TextFile>(path);
  if (!file || !FromJson(file->text, score, path)) return chart;
  chart.beat = 60 / std::max(score.bpm, 1.0f);
  bool isLeft = true;  // each hand has a track
  for (const Track& track : score.tracks) {
    if (track.type != "Score") continue;
    for (auto key = track.keys.begin(); key != track.keys.end();) {
      const int type = key->scoreKey.NotesType;
      auto last = key;
      // A key of type 101 stands alone. Others run on until a key with EndFlag, which still
      // belongs to them, a change of type or the end of the track.
      if (type != 101)
        while (!last->scoreKey.EndFlag && last + 1 != track.keys.end() && last[1].scoreKey.NotesType == type) ++last;
      if (type >= 101 && type <= 105) chart.notes.push_back(Join({key, last + 1}, isLeft));
      key = last + 1;
    }
    isLeft = false;
  }
  // Stable, so that of notes at the same time those of the left hand stay first.
  std::ranges::stable_sort(chart.notes, {}, &Note::time);
  return chart;
}
}  // namespace Gallery
