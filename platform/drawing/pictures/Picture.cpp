/*
 * Turns PNG and JPEG files into pixels with libavcodec, and pixels back into PNG. Decoding picks a
 * decoder by the first bytes, takes one frame from it, has the scaler bring that to RGBA and
 * copies the rows, bottom first, into a Picture. Encoding goes the other way but keeps the format
 * the picture has. Trouble with a file gives an empty result, trouble in encoding an exception.
 * Frames, packets and contexts belong to Owned pointers, so that an early return frees them too.
 */
#include "platform/drawing/pictures/Picture.h"

#include <cstring>
#include <memory>

#include "platform/core/Error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/imgutils.h>
#include <libswscale/swscale.h>
}

namespace Platform {

namespace {

// A damaged file must not ask for more memory than any picture of the game.
constexpr int64_t MostPixels = 8192 * 8192;

// The libav functions want the address of a pointer, to set it to null. Here that is the
// parameter's copy, which is enough: the unique_ptr lets go of its own.
struct Free {
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
};
template <class T>
using Owned = std::unique_ptr<T, Free>;

AVCodecID KindOf(std::span<const uint8_t> file) {
    // Sizes are compared before memcmp reads, so an empty or very short file is simply of no kind.
    // JPEG goes to the decoder of motion JPEG, whose frames are such pictures.
    static constexpr uint8_t png[] = {0x89, 'P', 'N', 'G'}, jpeg[] = {0xff, 0xd8, 0xff};
    if (file.size() > sizeof png && std::memcmp(file.data(), png, sizeof png) == 0) return AV_CODEC_ID_PNG;
    if (file.size() > sizeof jpeg && std::memcmp(file.data(), jpeg, sizeof jpeg) == 0)
        return AV_CODEC_ID_MJPEG;
    return AV_CODEC_ID_NONE;
}

// The decoder of JPEG names its formats by the range of their values, which the scaler wants told apart.
AVPixelFormat WithoutRange(int format) {
    // The layout in memory stays the same. What gets lost is that the values fill 0 to 255, so
    // ToRgba has to tell the scaler that itself.
    switch (format) {
        case AV_PIX_FMT_YUVJ420P:
            return AV_PIX_FMT_YUV420P;
        case AV_PIX_FMT_YUVJ422P:
            return AV_PIX_FMT_YUV422P;
        case AV_PIX_FMT_YUVJ444P:
            return AV_PIX_FMT_YUV444P;
        case AV_PIX_FMT_YUVJ440P:
            return AV_PIX_FMT_YUV440P;
        case AV_PIX_FMT_YUVJ411P:
            return AV_PIX_FMT_YUV411P;
        default:
            return AVPixelFormat(format);
    }
}

Owned<AVFrame> Decode(std::span<const uint8_t> file, AVCodecID kind) {
    av_log_set_level(AV_LOG_QUIET);
    const AVCodec* codec = avcodec_find_decoder(kind);
    const Owned<AVCodecContext> decoder(codec ? avcodec_alloc_context3(codec) : nullptr);
    const Owned<AVPacket> packet(av_packet_alloc());
    // The file is copied because the decoder may read a little past the end: av_new_packet
    // reserves zeroed bytes there, which the caller's span does not promise.
    if (!decoder || !packet || av_new_packet(packet.get(), int(file.size())) < 0) return nullptr;
    std::memcpy(packet->data, file.data(), file.size());

    // The limit is on the product of the sides, not on each of them: 16384 x 4096 just passes.
    decoder->max_pixels = MostPixels;
    decoder->thread_count = 1;
    // Checksums are compared, and an error that is found ends the decoding instead of leaving a
    // half-filled picture.
    decoder->err_recognition = AV_EF_CRCCHECK | AV_EF_EXPLODE;
    Owned<AVFrame> frame(av_frame_alloc());
    // The null packet says that nothing more follows. Without it a decoder may hold its frame back
    // and ask for more input.
    if (!frame || avcodec_open2(decoder.get(), codec, nullptr) < 0 ||
        avcodec_send_packet(decoder.get(), packet.get()) < 0 ||
        avcodec_send_packet(decoder.get(), nullptr) < 0 ||
        avcodec_receive_frame(decoder.get(), frame.get()) < 0)
        return nullptr;
    return frame;
}

Owned<AVFrame> MakeFrame(int width, int height, AVPixelFormat format) {
    Owned<AVFrame> frame(av_frame_alloc());
    if (!frame) return nullptr;
    // Size and format must be set before av_frame_get_buffer, which works out the memory from
    // them.
    frame->width = width;
    frame->height = height;
    frame->format = format;
    // Rows with room behind them: the scaler writes in blocks.
    if (av_frame_get_buffer(frame.get(), 64) < 0) return nullptr;
    return frame;
}

Owned<AVFrame> ToRgba(Owned<AVFrame> from) {
    if (from->format == AV_PIX_FMT_RGBA) return from;
    Owned<AVFrame> to = MakeFrame(from->width, from->height, AV_PIX_FMT_RGBA);
    const Owned<SwsContext> scaler(sws_getContext(
        from->width, from->height, WithoutRange(from->format), from->width, from->height, AV_PIX_FMT_RGBA,
        SWS_BILINEAR | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INT, nullptr, nullptr, nullptr));
    if (!to || !scaler) return nullptr;
    const int* colors = sws_getCoefficients(SWS_CS_ITU601);
    // The two ones say that values fill 0 to 255 on both sides. Brightness 0, and contrast and
    // saturation of 1 << 16, which is 1.0 in fixed point, leave the colours as they are.
    sws_setColorspaceDetails(scaler.get(), colors, 1, colors, 1, 0, 1 << 16, 1 << 16);
    if (sws_scale(scaler.get(), from->data, from->linesize, 0, from->height, to->data, to->linesize) < 0)
        return nullptr;
    return to;
}

}

std::optional<Picture> DecodePicture(std::span<const uint8_t> file) {
    const AVCodecID kind = KindOf(file);
    // Decode passes the size on as an int, and the packet adds its padding to that, so half the
    // range of an int is the limit.
    if (kind == AV_CODEC_ID_NONE || file.size() > size_t(INT32_MAX) / 2) return std::nullopt;
    Owned<AVFrame> frame = Decode(file, kind);
    if (frame) frame = ToRgba(std::move(frame));
    if (!frame) return std::nullopt;

    Picture picture{frame->width, frame->height, PixelFormat::Rgba, {}};
    const size_t row = size_t(picture.Width) * 4;
    picture.Bytes.resize(row * size_t(picture.Height));
    // A row of the frame may be longer than its pixels, so rows are copied one by one. Their order
    // is turned round: of 3 rows, y = 0 lands in row 2.
    for (int y = 0; y < picture.Height; ++y)
        std::memcpy(&picture.Bytes[row * size_t(picture.Height - 1 - y)],
                    frame->data[0] + ptrdiff_t(y) * frame->linesize[0], row);
    return picture;
}

std::vector<uint8_t> EncodePng(const Picture& picture) {
    const size_t row = size_t(picture.Width) * size_t(picture.Format);
    // The copying below relies on this: with fewer bytes it would read past the end.
    if (picture.Width < 1 || picture.Height < 1 || picture.Bytes.size() != row * size_t(picture.Height))
        throw ArgumentError("A picture whose bytes do not fit its size");
    const AVPixelFormat format = picture.Format == PixelFormat::Rgba  ? AV_PIX_FMT_RGBA
                                 : picture.Format == PixelFormat::Rgb ? AV_PIX_FMT_RGB24
                                                                      : AV_PIX_FMT_GRAY8;
    const Owned<AVFrame> frame = MakeFrame(picture.Width, picture.Height, format);
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_PNG);
    const Owned<AVCodecContext> encoder(codec ? avcodec_alloc_context3(codec) : nullptr);
    const Owned<AVPacket> packet(av_packet_alloc());
    if (!frame || !encoder || !packet) throw Error("No PNG encoder");
    for (int y = 0; y < picture.Height; ++y)
        std::memcpy(frame->data[0] + ptrdiff_t(y) * frame->linesize[0],
                    &picture.Bytes[row * size_t(picture.Height - 1 - y)], row);

    encoder->width = picture.Width;
    encoder->height = picture.Height;
    encoder->pix_fmt = format;
    // A still picture has no time, but an encoder does not open without a time base.
    encoder->time_base = {1, 1};
    encoder->thread_count = 1;
    // With a single thread the PNG encoder gives the packet for a frame at once, so no end has to
    // be announced as in Decode.
    if (avcodec_open2(encoder.get(), codec, nullptr) < 0 ||
        avcodec_send_frame(encoder.get(), frame.get()) < 0 ||
        avcodec_receive_packet(encoder.get(), packet.get()) < 0)
        throw Error("A picture that cannot be written as PNG");
    return {packet->data, packet->data + packet->size};
}

std::vector<uint8_t> FromRgba(std::vector<uint8_t> rgba, PixelFormat format) {
    if (format == PixelFormat::Rgba) return rgba;
    // This works in place, from the front: the target is never behind the source, so nothing is
    // overwritten before it is read. In RGB, pixel 2 moves from byte 8 to byte 6. With one
    // channel, red is what remains.
    const size_t channels = size_t(format), pixels = rgba.size() / 4;
    for (size_t i = 0; i < pixels; ++i)
        for (size_t c = 0; c < channels; ++c) rgba[i * channels + c] = rgba[i * 4 + c];
    rgba.resize(pixels * channels);
    return rgba;
}

}
