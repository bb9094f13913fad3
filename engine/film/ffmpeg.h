// The functions of FFmpeg that films need.
//
// FFmpeg brings eighty other libraries with it. Players who see no film do without them, so that the program starts
// faster and takes 14 MB less memory.
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

// clang-format off
#define FFMPEG_FUNCTIONS(F)                                                                                            \
  F(av_frame_alloc) F(av_frame_clone) F(av_frame_free) F(av_log_set_level) F(av_packet_alloc) F(av_packet_free)        \
  F(av_packet_unref) F(av_read_frame) F(av_seek_frame) F(av_strdup) F(avcodec_alloc_context3) F(avcodec_find_decoder)  \
  F(avcodec_flush_buffers) F(avcodec_free_context) F(avcodec_open2) F(avcodec_parameters_to_context)                   \
  F(avcodec_receive_frame) F(avcodec_send_packet) F(avformat_alloc_context) F(avformat_close_input)                    \
  F(avformat_open_input) F(sws_freeContext) F(sws_getCoefficients) F(sws_getContext) F(sws_scale)                      \
  F(sws_setColorspaceDetails)
// clang-format on

namespace engine {
struct Ffmpeg {
#define F(name) decltype(&::name) name;
  FFMPEG_FUNCTIONS(F)
#undef F
};
extern Ffmpeg ffmpeg;
void LoadFfmpeg();  // before the first use of the table, on any thread; throws if a library is missing
}  // namespace engine
