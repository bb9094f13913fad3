// Reads one track of a film.
#pragma once

#include <memory>
#include <string>

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;

namespace engine {
// Pictures and sound are read by a FilmTrack each, so that neither ever waits for the other.
class FilmTrack {
 public:
  enum Kind { Video, Sound };
  // Throws if the file is no film or has no such track.
  FilmTrack(const std::string& path, Kind kind);
  FilmTrack(const FilmTrack&) = delete;

  void Seek(double seconds);  // to a frame from which this moment can be decoded
  // The next picture, or some samples; null at the end. It is valid until the next call. Damaged parts are left out.
  const AVFrame* Next();
  double Time() const;  // of that frame, in seconds

  int width = 0, height = 0;  // of pictures
  double length = 0;          // of the film, in seconds
  bool hasSound = false;

 private:
  bool Read();
  std::shared_ptr<AVFormatContext> file_;
  std::shared_ptr<AVCodecContext> decoder_;
  std::shared_ptr<AVPacket> packet_;
  std::shared_ptr<AVFrame> frame_;
  int number_ = -1;
};
}  // namespace engine
