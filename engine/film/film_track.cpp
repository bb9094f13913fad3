#include "engine/film/film_track.h"

#include <algorithm>

#include "engine/film/ffmpeg.h"
#include "engine/log.h"
#include "engine/sound/cue_sheet.h"

namespace engine {
constexpr int kWidest = 1920, kHighest = 1080;
constexpr double kLongest = 3600;

static std::shared_ptr<AVFormatContext> Open(const std::string& path) {
  LoadFfmpeg();
  ffmpeg.av_log_set_level(AV_LOG_QUIET);
  AVFormatContext* file = ffmpeg.avformat_alloc_context();
  file->format_whitelist = ffmpeg.av_strdup("matroska,webm");
  file->protocol_whitelist = ffmpeg.av_strdup("file");
  if (ffmpeg.avformat_open_input(&file, ("file:" + path).c_str(), nullptr, nullptr) < 0)
    Fail(Format("{0} is no film", path));
  return {file, [](AVFormatContext* f) { ffmpeg.avformat_close_input(&f); }};
}

FilmTrack::FilmTrack(const std::string& path, Kind kind) : file_(Open(path)) {
  constexpr AVCodecID codecs[] = {AV_CODEC_ID_VP9, AV_CODEC_ID_OPUS};
  for (unsigned i = 0; i < file_->nb_streams; ++i) {
    AVStream& stream = *file_->streams[i];
    const AVCodecID codec = stream.codecpar->codec_id;
    hasSound |= codec == codecs[Sound];
    if (number_ < 0 && codec == codecs[kind]) number_ = int(i);
    else stream.discard = AVDISCARD_ALL;
  }
  if (number_ < 0) Fail(Format("{0} has no {1}", path, kind == Sound ? "sound in Opus" : "pictures in VP9"));
  const AVCodecParameters& about = *file_->streams[number_]->codecpar;
  length = double(file_->duration) / AV_TIME_BASE;
  if (!(length > 0 && length <= kLongest)) Fail(Format("{0} has no possible length", path));
  if (kind == Video) {
    width = about.width;
    height = about.height;
    const auto fits = [](int size, int most) { return size >= 2 && size <= most && size % 2 == 0; };
    if (!fits(width, kWidest) || !fits(height, kHighest))
      Fail(Format("{0} has pictures of {1} x {2} pixels", path, width, height));
  }

  decoder_ = {ffmpeg.avcodec_alloc_context3(ffmpeg.avcodec_find_decoder(codecs[kind])),
              [](AVCodecContext* d) { ffmpeg.avcodec_free_context(&d); }};
  decoder_->max_pixels = kWidest * (kHighest + 8);
  if (ffmpeg.avcodec_parameters_to_context(decoder_.get(), &about) < 0 ||
      ffmpeg.avcodec_open2(decoder_.get(), nullptr, nullptr) < 0)
    Fail(Format("{0} cannot be decoded", path));
  decoder_->pkt_timebase = file_->streams[number_]->time_base;
  packet_ = {ffmpeg.av_packet_alloc(), [](AVPacket* p) { ffmpeg.av_packet_free(&p); }};
  frame_ = {ffmpeg.av_frame_alloc(), [](AVFrame* f) { ffmpeg.av_frame_free(&f); }};
}

void FilmTrack::Seek(double seconds) {
  ffmpeg.av_seek_frame(file_.get(), -1, int64_t(seconds * AV_TIME_BASE), AVSEEK_FLAG_BACKWARD);
  ffmpeg.avcodec_flush_buffers(decoder_.get());
}

// Gives the decoder the next packet, or the end.
bool FilmTrack::Read() {
  while (ffmpeg.av_read_frame(file_.get(), packet_.get()) >= 0) {
    const bool isOurs = packet_->stream_index == number_;
    if (isOurs) ffmpeg.avcodec_send_packet(decoder_.get(), packet_.get());
    ffmpeg.av_packet_unref(packet_.get());
    if (isOurs) return true;
  }
  return ffmpeg.avcodec_send_packet(decoder_.get(), nullptr) >= 0;
}

const AVFrame* FilmTrack::Next() {
  for (;;) {
    const int result = ffmpeg.avcodec_receive_frame(decoder_.get(), frame_.get());
    if (result == AVERROR_EOF) return nullptr;
    if (result >= 0) {
      const bool isWhole =
          width ? frame_->format == AV_PIX_FMT_YUV420P && frame_->width == width && frame_->height == height
                : frame_->format == AV_SAMPLE_FMT_FLTP && frame_->sample_rate == soundRate;
      if (isWhole) return frame_.get();
    } else if (!Read()) {
      return nullptr;
    }
  }
}
double FilmTrack::Time() const {
  return std::clamp(double(frame_->best_effort_timestamp) * av_q2d(file_->streams[number_]->time_base), 0.0, kLongest);
}
}  // namespace engine
