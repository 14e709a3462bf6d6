#pragma once
// FFmpeg, loaded when something of it is first called: it brings 76 other libraries, which take 0.1 s and 18 MB, and a
// child may play for weeks without a film. Whoever includes this calls its functions as usual.
//
// All functions that are called stand below; the linker tells which one is missing.
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/avstring.h>
#include <libavutil/crc.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

namespace detail {
void* FindInFfmpeg(const char* function);  // throws a NotSupportedError; any thread
}

#define FROM_FFMPEG(function)                                                                            \
  (*[] {                                                                                                 \
    static auto* const s_found = reinterpret_cast<decltype(&function)>(detail::FindInFfmpeg(#function)); \
    return s_found;                                                                                      \
  }())

#define av_channel_layout_copy FROM_FFMPEG(av_channel_layout_copy)
#define av_channel_layout_default FROM_FFMPEG(av_channel_layout_default)
#define av_crc FROM_FFMPEG(av_crc)
#define av_crc_get_table FROM_FFMPEG(av_crc_get_table)
#define av_dict_free FROM_FFMPEG(av_dict_free)
#define av_dict_get FROM_FFMPEG(av_dict_get)
#define av_dict_set FROM_FFMPEG(av_dict_set)
#define av_frame_alloc FROM_FFMPEG(av_frame_alloc)
#define av_frame_free FROM_FFMPEG(av_frame_free)
#define av_frame_get_buffer FROM_FFMPEG(av_frame_get_buffer)
#define av_frame_ref FROM_FFMPEG(av_frame_ref)
#define av_frame_unref FROM_FFMPEG(av_frame_unref)
#define av_free FROM_FFMPEG(av_free)
#define av_freep FROM_FFMPEG(av_freep)
#define av_interleaved_write_frame FROM_FFMPEG(av_interleaved_write_frame)
#define av_log_format_line2 FROM_FFMPEG(av_log_format_line2)
#define av_log_set_callback FROM_FFMPEG(av_log_set_callback)
#define av_malloc FROM_FFMPEG(av_malloc)
#define av_match_name FROM_FFMPEG(av_match_name)
#define av_opt_set FROM_FFMPEG(av_opt_set)
#define av_packet_alloc FROM_FFMPEG(av_packet_alloc)
#define av_packet_free FROM_FFMPEG(av_packet_free)
#define av_packet_rescale_ts FROM_FFMPEG(av_packet_rescale_ts)
#define av_packet_unref FROM_FFMPEG(av_packet_unref)
#define av_read_frame FROM_FFMPEG(av_read_frame)
#define av_rescale FROM_FFMPEG(av_rescale)
#define av_seek_frame FROM_FFMPEG(av_seek_frame)
#define av_set_options_string FROM_FFMPEG(av_set_options_string)
#define av_write_frame FROM_FFMPEG(av_write_frame)
#define av_write_trailer FROM_FFMPEG(av_write_trailer)
#define avcodec_alloc_context3 FROM_FFMPEG(avcodec_alloc_context3)
#define avcodec_find_decoder FROM_FFMPEG(avcodec_find_decoder)
#define avcodec_find_encoder FROM_FFMPEG(avcodec_find_encoder)
#define avcodec_find_encoder_by_name FROM_FFMPEG(avcodec_find_encoder_by_name)
#define avcodec_flush_buffers FROM_FFMPEG(avcodec_flush_buffers)
#define avcodec_free_context FROM_FFMPEG(avcodec_free_context)
#define avcodec_get_name FROM_FFMPEG(avcodec_get_name)
#define avcodec_open2 FROM_FFMPEG(avcodec_open2)
#define avcodec_parameters_from_context FROM_FFMPEG(avcodec_parameters_from_context)
#define avcodec_parameters_to_context FROM_FFMPEG(avcodec_parameters_to_context)
#define avcodec_receive_frame FROM_FFMPEG(avcodec_receive_frame)
#define avcodec_receive_packet FROM_FFMPEG(avcodec_receive_packet)
#define avcodec_send_frame FROM_FFMPEG(avcodec_send_frame)
#define avcodec_send_packet FROM_FFMPEG(avcodec_send_packet)
#define avformat_alloc_context FROM_FFMPEG(avformat_alloc_context)
#define avformat_alloc_output_context2 FROM_FFMPEG(avformat_alloc_output_context2)
#define avformat_close_input FROM_FFMPEG(avformat_close_input)
#define avformat_free_context FROM_FFMPEG(avformat_free_context)
#define avformat_new_stream FROM_FFMPEG(avformat_new_stream)
#define avformat_open_input FROM_FFMPEG(avformat_open_input)
#define avformat_write_header FROM_FFMPEG(avformat_write_header)
#define avio_alloc_context FROM_FFMPEG(avio_alloc_context)
#define avio_close_dyn_buf FROM_FFMPEG(avio_close_dyn_buf)
#define avio_closep FROM_FFMPEG(avio_closep)
#define avio_context_free FROM_FFMPEG(avio_context_free)
#define avio_open FROM_FFMPEG(avio_open)
#define avio_open_dyn_buf FROM_FFMPEG(avio_open_dyn_buf)
#define sws_freeContext FROM_FFMPEG(sws_freeContext)
#define sws_getCachedContext FROM_FFMPEG(sws_getCachedContext)
#define sws_getCoefficients FROM_FFMPEG(sws_getCoefficients)
#define sws_getContext FROM_FFMPEG(sws_getContext)
#define sws_scale FROM_FFMPEG(sws_scale)
#define sws_setColorspaceDetails FROM_FFMPEG(sws_setColorspaceDetails)
