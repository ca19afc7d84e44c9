/*
 * Builds small sound and film files in memory with FFmpeg's libraries, so that tests need no media
 * on disk. A Writer holds the container and its growing buffer, while the functions below set up
 * encoders and feed them computed frames. The order is fixed: add the streams, Begin, write
 * frames, write a null frame for each stream to empty its encoder, then Finish.
 */
#include "tests/platform/sound/MadeMedia.h"

#include <cmath>
#include <cstring>
#include <functional>
#include <numbers>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace Platform::Tests {

namespace {

// FFmpeg reports errors as negative numbers, while zero and above may be useful results and are
// passed on.
int Check(int result) {
    if (result < 0) throw std::runtime_error("making a media file: " + std::to_string(result));
    return result;
}

class Writer {
  public:
    explicit Writer(const char* format) {
        av_log_set_level(AV_LOG_QUIET);
        Check(avformat_alloc_output_context2(&_file, nullptr, format, nullptr));
        Check(avio_open_dyn_buf(&_file->pb));
    }

    // Streams are numbered in the order they are added, and Write takes that number. The settings
    // and the global header flag must be in place before the encoder is opened, and the stream's
    // parameters are copied afterwards, when the encoder has filled in its own. The caller frees
    // the returned context.
    AVCodecContext* Add(const char* encoder, const std::function<void(AVCodecContext&)>& setUp) {
        const AVCodec* codec = avcodec_find_encoder_by_name(encoder);
        AVCodecContext* context = avcodec_alloc_context3(codec);
        setUp(*context);
        if (_file->oformat->flags & AVFMT_GLOBALHEADER) context->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
        Check(avcodec_open2(context, codec, nullptr));
        AVStream* stream = avformat_new_stream(_file, nullptr);
        // Only a wish: writing the header may choose another time base, which is why Write
        // converts to the stream's own.
        stream->time_base = context->time_base;
        Check(avcodec_parameters_from_context(stream->codecpar, context));
        return context;
    }

    void Begin() { Check(avformat_write_header(_file, nullptr)); }

    // Without a frame: what the encoder still holds.
    void Write(int stream, AVCodecContext* context, AVFrame* frame) {
        AVPacket* packet = av_packet_alloc();
        Check(avcodec_send_frame(context, frame));
        // One frame may yield no packet or several. A negative result ends the loop, whether the
        // encoder wants more input or is empty.
        while (avcodec_receive_packet(context, packet) >= 0) {
            // One tick of the encoder's time base, 1/25 second for a film, so it must be set
            // before the times are rescaled.
            if (packet->duration == 0) packet->duration = 1;  // a picture
            av_packet_rescale_ts(packet, context->time_base, _file->streams[stream]->time_base);
            packet->stream_index = stream;
            // Takes over the packet's data and leaves it blank, so the same packet can be used for
            // the next round.
            Check(av_interleaved_write_frame(_file, packet));
        }
        av_packet_free(&packet);
    }

    // To be called once, as the last step. The trailer still goes into the buffer, so it comes
    // before the closing; the closed buffer then belongs to this function, which copies and frees
    // it.
    std::shared_ptr<const std::string> Finish() {
        Check(av_write_trailer(_file));
        uint8_t* data = nullptr;
        const int size = avio_close_dyn_buf(_file->pb, &data);
        auto bytes = std::make_shared<const std::string>(reinterpret_cast<char*>(data), size);
        av_free(data);
        avformat_free_context(_file);
        return bytes;
    }

  private:
    AVFormatContext* _file = nullptr;
};

AVCodecContext* AddSound(Writer& writer, const char* encoder, AVSampleFormat format, const Tone& tone) {
    return writer.Add(encoder, [&](AVCodecContext& context) {
        context.sample_rate = tone.Rate;
        context.sample_fmt = format;
        // One tick is one sample, so a frame's pts is simply the number of its first sample.
        context.time_base = {1, tone.Rate};
        context.bit_rate = 128000;
        av_channel_layout_default(&context.ch_layout, tone.Channels);
    });
}

void WriteTone(Writer& writer, int stream, AVCodecContext* context, const Tone& tone) {
    const int count = static_cast<int>(std::lround(tone.Seconds * tone.Rate));
    // Encoders with a fixed frame size state it. PCM gives 0 and takes any amount, so 1024 is used
    // there.
    const int step = context->frame_size > 0 ? context->frame_size : 1024;
    for (int start = 0; start < count; start += step) {
        AVFrame* frame = av_frame_alloc();
        frame->nb_samples = std::min(step, count - start);
        frame->format = context->sample_fmt;
        frame->sample_rate = tone.Rate;
        frame->pts = start;
        av_channel_layout_copy(&frame->ch_layout, &context->ch_layout);
        Check(av_frame_get_buffer(frame, 0));
        for (int i = 0; i < frame->nb_samples; ++i) {
            // Counts from the start of the whole tone, not of the frame, so the wave runs on
            // without a jump between frames.
            const double turns = tone.Hertz * (start + i) / tone.Rate;
            const double value = tone.Amplitude * std::sin(2 * std::numbers::pi * turns);
            for (int c = 0; c < tone.Channels; ++c) {
                // 16-bit samples lie interleaved in one plane: with two channels, sample 3 of the
                // second is at 3 * 2 + 1 = 7. The float format has a plane for each channel.
                if (context->sample_fmt == AV_SAMPLE_FMT_S16) {
                    auto* samples = reinterpret_cast<int16_t*>(frame->data[0]);
                    samples[i * tone.Channels + c] = static_cast<int16_t>(std::lround(value * 32767));
                } else {
                    reinterpret_cast<float*>(frame->data[c])[i] = static_cast<float>(value);
                }
            }
        }
        writer.Write(stream, context, frame);
        av_frame_free(&frame);
    }
    writer.Write(stream, context, nullptr);
}

}

std::shared_ptr<const std::string> MakeSound(const std::string& format, const Tone& tone) {
    Writer writer(format.c_str());
    // Whatever is neither "wav" nor "ogg" is encoded as MP3, so the container named must accept
    // that.
    AVCodecContext* context = format == "wav"   ? AddSound(writer, "pcm_s16le", AV_SAMPLE_FMT_S16, tone)
                              : format == "ogg" ? AddSound(writer, "libvorbis", AV_SAMPLE_FMT_FLTP, tone)
                                                : AddSound(writer, "libmp3lame", AV_SAMPLE_FMT_FLTP, tone);
    writer.Begin();
    WriteTone(writer, 0, context, tone);
    avcodec_free_context(&context);
    return writer.Finish();
}

std::shared_ptr<const std::string> MakeFilm(int width, int height, const Tone& tone) {
    Writer writer("mp4");
    AVCodecContext* pictures = writer.Add("mpeg4", [&](AVCodecContext& context) {
        context.width = width;
        context.height = height;
        context.pix_fmt = AV_PIX_FMT_YUV420P;
        context.time_base = {1, 25};
        context.bit_rate = 1000000;
    });
    AVCodecContext* sound = AddSound(writer, "aac", AV_SAMPLE_FMT_FLTP, tone);
    writer.Begin();
    const int count = static_cast<int>(std::lround(tone.Seconds * 25));
    for (int i = 0; i < count; ++i) {
        AVFrame* frame = av_frame_alloc();
        frame->width = width;
        frame->height = height;
        frame->format = AV_PIX_FMT_YUV420P;
        frame->pts = i;
        Check(av_frame_get_buffer(frame, 0));
        const auto paint = [&](int plane, int value, int rows) {
            // Fills whole lines including their padding, as linesize may be larger than the width.
            std::memset(frame->data[plane], value, static_cast<size_t>(frame->linesize[plane]) * rows);
        };
        // Brightness goes from 16 to 235, the video range for black to white: with 25 pictures,
        // number 12 gets 16 + 219 * 12 / 24 = 125. The max avoids a division by zero for a single
        // picture.
        paint(0, 16 + 219 * i / std::max(count - 1, 1), height);
        // 128 means no colour. These planes have half the rows, rounded up for odd heights.
        paint(1, 128, (height + 1) / 2);
        paint(2, 128, (height + 1) / 2);
        writer.Write(0, pictures, frame);
        av_frame_free(&frame);
    }
    writer.Write(0, pictures, nullptr);
    // The sound may follow after all the pictures, because the interleaved writing puts packets in
    // order of time.
    WriteTone(writer, 1, sound, tone);
    avcodec_free_context(&pictures);
    avcodec_free_context(&sound);
    return writer.Finish();
}

}
