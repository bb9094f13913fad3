// A film whose pictures and sound tell the time: each picture has the gray of its number, and the sound is as loud as
// the second says.
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <functional>
#include <memory>
#include <string>

#include "engine/log.h"

namespace engine {
struct SmallFilm {
  static constexpr int rate = 30, width = 64, height = 36;
  double seconds = 1;
  bool hasSound = true;
  // The brightness of a picture, from 16 to 235. They differ by more than the encoder changes.
  static int GrayOf(int picture) { return 16 + picture * 37 % 220; }

  void Write(const std::string& path) const {
    av_log_set_level(AV_LOG_QUIET);
    AVFormatContext* made = nullptr;
    Check(avformat_alloc_output_context2(&made, nullptr, "webm", path.c_str()));
    const std::shared_ptr<AVFormatContext> file(made, avformat_free_context);
    Check(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE));
    const Encoder pictures(*file, "libvpx-vp9", [](AVCodecContext& encoder) {
      encoder.width = width;
      encoder.height = height;
      encoder.pix_fmt = AV_PIX_FMT_YUV420P;
      encoder.time_base = {1, rate};
      encoder.gop_size = 15;
      encoder.bit_rate = 400000;
    });
    std::unique_ptr<Encoder> sound;
    if (hasSound)
      sound = std::make_unique<Encoder>(*file, "libopus", [](AVCodecContext& encoder) {
        encoder.sample_fmt = AV_SAMPLE_FMT_FLT;
        encoder.sample_rate = 48000;
        encoder.ch_layout = AV_CHANNEL_LAYOUT_MONO;
        encoder.time_base = {1, 48000};
      });
    Check(avformat_write_header(file.get(), nullptr));
    for (int i = 0; i < int(seconds * rate); ++i) {
      AVFrame& frame = pictures.Begin(i);
      for (int plane = 0; plane < 3; ++plane)
        std::fill_n(frame.data[plane], frame.linesize[plane] * (plane ? height / 2 : height),
                    uint8_t(plane ? 128 : GrayOf(i)));
      pictures.Send(&frame);
    }
    pictures.Send(nullptr);
    for (int i = 0; sound && i < int(seconds * 48000); i += 960) {
      AVFrame& frame = sound->Begin(i);
      for (int k = 0; k < 960; ++k)
        reinterpret_cast<float*>(frame.data[0])[k] = std::sin(float(i + k) * 0.05f) * (i % 24000 < 12000 ? 0.5f : 0);
      sound->Send(&frame);
    }
    if (sound) sound->Send(nullptr);
    Check(av_write_trailer(file.get()));
    avio_closep(&file->pb);
  }

 private:
  static void Check(int result) {
    if (result < 0) Fail("the film for a test cannot be written");
  }
  struct Encoder {
    Encoder(AVFormatContext& file, const char* name, const std::function<void(AVCodecContext&)>& set) : file(file) {
      const AVCodec* codec = avcodec_find_encoder_by_name(name);
      if (!codec) Fail(Format("there is no encoder {0}", name));
      encoder.reset(avcodec_alloc_context3(codec), [](AVCodecContext* e) { avcodec_free_context(&e); });
      set(*encoder);
      Check(avcodec_open2(encoder.get(), codec, nullptr));
      stream = avformat_new_stream(&file, nullptr);
      Check(avcodec_parameters_from_context(stream->codecpar, encoder.get()));
      frame->format = encoder->width ? int(encoder->pix_fmt) : int(encoder->sample_fmt);
      frame->width = encoder->width;
      frame->height = encoder->height;
      frame->nb_samples = encoder->frame_size;
      frame->ch_layout = encoder->ch_layout;
      frame->sample_rate = encoder->sample_rate;
      Check(av_frame_get_buffer(frame.get(), 0));
    }
    AVFrame& Begin(int64_t time) const {
      Check(av_frame_make_writable(frame.get()));
      frame->pts = time;
      return *frame;
    }
    void Send(const AVFrame* next) const {
      Check(avcodec_send_frame(encoder.get(), next));
      while (avcodec_receive_packet(encoder.get(), packet.get()) >= 0) {
        av_packet_rescale_ts(packet.get(), encoder->time_base, stream->time_base);
        packet->stream_index = stream->index;
        Check(av_interleaved_write_frame(&file, packet.get()));
      }
    }
    AVFormatContext& file;
    std::shared_ptr<AVCodecContext> encoder;
    AVStream* stream;
    const std::shared_ptr<AVFrame> frame{av_frame_alloc(), [](AVFrame* f) { av_frame_free(&f); }};
    const std::shared_ptr<AVPacket> packet{av_packet_alloc(), [](AVPacket* p) { av_packet_free(&p); }};
  };
};
}  // namespace engine
