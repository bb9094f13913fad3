/*
 * Reads a song's text and merges the keys of all its tracks into one list in order of frames; a
 * missing or unreadable file gives an empty list.
 */
#include "game/gallery/song_keys.h"

#include <algorithm>

#include "engine/assets.h"

namespace Gallery {
namespace {
struct Track {
  std::vector<SongKey> keys;
  FIELDS(Track, keys)
};
struct Song {
  std::vector<Track> tracks;
  FIELDS(Song, tracks)
};
}  // namespace

std::vector<SongKey> ReadSongKeys(const std::string& path) {
  std::vector<SongKey> all;
  Song song;
  const Ref<TextFile> file = BuiltIn<TextFile>(path);
  if (!file || !FromJson(file->text, song, path)) return all;
  for (const Track& track : song.tracks) all.insert(all.end(), track.keys.begin(), track.keys.end());
  // Stable, so keys of the same frame keep the order of their tracks.
  std::stable_sort(all.begin(), all.end(), [](const SongKey& a, const SongKey& b) { return a.frame < b.frame; });
  return all;
}
}  // namespace Gallery
