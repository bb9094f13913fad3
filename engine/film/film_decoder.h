// Decodes the pictures of a film on a thread of its own, a few frames ahead.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/film/film_track.h"

struct SwsContext;

namespace engine {
class FilmDecoder {
 public:
  FilmDecoder(const std::string& path, double from);  // throws if the file has no pictures
  ~FilmDecoder();
  // Takes the picture of this moment. False: there is no newer one. It may still be decoded, unless `waits` is set.
  bool Take(double time, bool waits);
  // The picture that was taken, for a texture. Software converts the colors: one millisecond, where a shader without a
  // graphics processor takes thirty, and only for those that are drawn.
  const std::vector<std::byte>& Rgba8();
  bool AreOver(double time);

  const int width, height;
  const double length;  // of the film, in seconds
  const bool hasSound;

 private:
  struct DecodedPicture {
    double time = 0;
    std::shared_ptr<const AVFrame> frame;
  };
  FilmDecoder(const std::string& path, std::unique_ptr<FilmTrack> track, double from);
  void Work(const std::string& path, double from);

  const std::unique_ptr<FilmTrack> track_;  // used by the thread only
  DecodedPicture taken_;
  std::shared_ptr<SwsContext> colors_;
  std::vector<std::byte> pixels_;

  std::mutex mutex_;  // protects the members below
  std::condition_variable taking_, making_;
  std::deque<DecodedPicture> ahead_;
  double now_;
  double end_ = -1;  // of the last picture, once it is decoded
  bool isStopped_ = false;
  std::thread worker_;
};
}  // namespace engine
