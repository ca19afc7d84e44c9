/*
 * Turns pictures into PNG or JPEG bytes and a run of pictures into a WebM film, all in memory, by
 * way of FFmpeg's libraries. Encoder wraps one codec: pictures go in through Send, Finish says
 * that no more will come, and Receive hands out packets until there are none. Encode does this for
 * a single picture, while Film repeats it for each frame and passes the packets to a muxer.
 * Failures caught by Check end in an exception, and Owned pointers then free what was made.
 */
#include <stdexcept>

#include "tools/models/kit/Film.h"
#include "tools/models/kit/Picture.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

// Pictures and films as files.
namespace Models {

namespace {

// One deleter for all four kinds; the overload is chosen by the pointer's type.
struct Free {
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(AVFormatContext* file) const { avformat_free_context(file); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

// The libraries report errors as negative numbers. Callers turn a missing pointer into -1 to use
// the same path.
void Check(int result) {
    if (result < 0) throw std::runtime_error("a picture could not be encoded");
}

// Rounds to the nearest, so .5 gives 128. Without the clamp a value out of range could not be
// converted reliably.
uint8_t ToByte(float value) { return uint8_t(glm::clamp(value, 0.f, 1.f) * 255 + .5f); }

void FillRgba(AVFrame& frame, const Picture& picture) {
    // Pictures count rows from the bottom and frames from the top. Here x counts bytes, four to a
    // pixel, and a row of the frame may be longer than its pixels, hence linesize.
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width * 4; ++x)
            frame.data[0][y * frame.linesize[0] + x] = ToByte(picture(x / 4, picture.Height - 1 - y)[x % 4]);
}

// Films keep a margin at both ends of their values; photographs use them all.
void FillYuv(AVFrame& frame, const Picture& picture, bool withMargin) {
    const auto brightness = [](vec3 color) { return dot(color, vec3(.299f, .587f, .114f)); };
    // With the margin, black becomes 16 and white 235 instead of 0 and 255.
    const float range = withMargin ? .86f : 1, lowest = withMargin ? .063f : 0;
    // Colour is stored once for each block of 2 by 2 pixels, brightness for each pixel. Width and
    // height therefore have to be even.
    for (int y = 0; y < picture.Height; y += 2)
        for (int x = 0; x < picture.Width; x += 2) {
            vec3 mean;
            for (int i = 0; i < 4; ++i) {
                // Capped before averaging, so that one very bright pixel does not outweigh the
                // other three.
                const vec3 color = min(picture(x + i % 2, picture.Height - 1 - y - i / 2), 1.f);
                frame.data[0][(y + i / 2) * frame.linesize[0] + x + i % 2] =
                    ToByte(lowest + range * brightness(color));
                mean += color / 4.f;
            }
            // The factors stretch the differences to half the range: pure blue gives .564 times
            // .886, or .5, and so reaches 255 without the margin.
            frame.data[1][y / 2 * frame.linesize[1] + x / 2] =
                ToByte(.5f + range * .564f * (mean.b - brightness(mean)));
            frame.data[2][y / 2 * frame.linesize[2] + x / 2] =
                ToByte(.5f + range * .713f * (mean.r - brightness(mean)));
        }
}

class Encoder {
  public:
    Encoder(AVCodecID kind, AVPixelFormat format, int width, int height, const char* options) {
        av_log_set_level(AV_LOG_ERROR);
        const AVCodec* const codec = avcodec_find_encoder(kind);
        Check(codec ? 0 : -1);
        _context.reset(avcodec_alloc_context3(codec));
        _context->width = width;
        _context->height = height;
        _context->pix_fmt = format;
        // One tick is one frame, so Send can simply count.
        _context->time_base = {1, FilmRate};
        AVDictionary* settings = nullptr;
        av_dict_parse_string(&settings, options, "=", " ", 0);
        const int opened = avcodec_open2(_context.get(), codec, &settings);
        // Freed before the check, since a throw would otherwise leak what the codec left in it.
        av_dict_free(&settings);
        Check(opened);
    }

    const AVCodecContext& Context() const { return *_context; }

    void Send(const Picture& picture) {
        const Owned<AVFrame> frame(av_frame_alloc());
        frame->width = picture.Width;
        frame->height = picture.Height;
        frame->format = _context->pix_fmt;
        frame->pts = _sent++;
        // Needs the size and format set above to know how much to allocate.
        Check(av_frame_get_buffer(frame.get(), 0));
        if (frame->format == AV_PIX_FMT_RGBA)
            FillRgba(*frame, picture);
        else
            FillYuv(*frame, picture, frame->format == AV_PIX_FMT_YUV420P);
        Check(avcodec_send_frame(_context.get(), frame.get()));
    }
    // An empty frame starts the flush; no picture can be sent after it.
    void Finish() { Check(avcodec_send_frame(_context.get(), nullptr)); }

    // None while it needs more.
    Owned<AVPacket> Receive() {
        Owned<AVPacket> packet(av_packet_alloc());
        return avcodec_receive_packet(_context.get(), packet.get()) < 0 ? nullptr : std::move(packet);
    }

  private:
    Owned<AVCodecContext> _context;
    int64_t _sent = 0;
};

std::string Encode(const Picture& picture, AVCodecID kind, AVPixelFormat format, const char* options) {
    Encoder encoder(kind, format, picture.Width, picture.Height, options);
    encoder.Send(picture);
    encoder.Finish();
    // Read after Finish, so a codec that holds pictures back has let go of this one. The single
    // packet is the whole file.
    const Owned<AVPacket> packet = encoder.Receive();
    Check(packet ? 0 : -1);
    return {packet->data, packet->data + packet->size};
}

}

std::string Picture::Png() const {
    return Encode(*this, AV_CODEC_ID_PNG, AV_PIX_FMT_RGBA, "compression_level=3 pred=up");
}

std::string Picture::Jpeg() const {
    return Encode(*this, AV_CODEC_ID_MJPEG, AV_PIX_FMT_YUVJ420P, "qmin=2 qmax=2 flags=+bitexact");
}

std::string Film(int width, int height, float seconds, const std::function<Picture(float)>& frame) {
    Encoder encoder(AV_CODEC_ID_VP8, AV_PIX_FMT_YUV420P, width, height,
                    "deadline=realtime cpu-used=-8 b=2500k");
    AVFormatContext* made = nullptr;
    Check(avformat_alloc_output_context2(&made, nullptr, "webm", nullptr));
    // Takes ownership at once, before anything below can throw. The stream belongs to it too.
    const Owned<AVFormatContext> file(made);
    file->flags |= AVFMT_FLAG_BITEXACT;
    AVStream* const stream = avformat_new_stream(file.get(), nullptr);
    Check(avcodec_parameters_from_context(stream->codecpar, &encoder.Context()));
    stream->avg_frame_rate = {FilmRate, 1};
    // The muxer writes into growing memory, which must be in place before the header.
    Check(avio_open_dyn_buf(&file->pb));
    Check(avformat_write_header(file.get(), nullptr));

    const int count = int(seconds * FilmRate);
    // One round more than there are frames; the last only flushes the encoder.
    for (int i = 0; i <= count; ++i) {
        if (i < count) {
            // Time runs from 0 to 1 with both ends included: five frames get 0, .25, .5, .75 and
            // 1.
            encoder.Send(frame(float(i) / float(count - 1)));
        } else {
            encoder.Finish();
        }
        while (const Owned<AVPacket> packet = encoder.Receive()) {
            // Set in frames, then converted along with the timestamps, because the muxer may have
            // chosen its own time base when it wrote the header.
            packet->duration = 1;
            av_packet_rescale_ts(packet.get(), encoder.Context().time_base, stream->time_base);
            Check(av_write_frame(file.get(), packet.get()));
        }
    }
    Check(av_write_trailer(file.get()));
    uint8_t* bytes = nullptr;
    // Hands the bytes over to us, so they are copied and then freed.
    const int size = avio_close_dyn_buf(file->pb, &bytes);
    std::string film(bytes, bytes + size);
    av_free(bytes);
    return film;
}

}
