/*
 * Decodes a film's pictures one by one into RGBA rows of the asked size. Next draws frames from
 * the media stream, passes over late ones while holding the newest of them in _late, and gives the
 * chosen frame to Convert, which scales it into _rows and copies it out with the bottom row first.
 * The scaler and buffers are kept from call to call, so calls mustn't overlap.
 */
#include "platform/sound/FilmDecoder.h"

#include <algorithm>

#include "platform/core/Error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libswscale/swscale.h>
}

namespace Platform {

namespace {

constexpr double LongGone = 0.1;

// The scaler writes whole groups of pixels, past the end of a row where its width leaves a rest.
constexpr int Group = 16;

}

FilmDecoder::FilmDecoder(const std::string& name, MediaBytes bytes)
    : _stream(name, std::move(bytes), MediaStream::Kind::Pictures), _late(av_frame_alloc()) {}

FilmDecoder::~FilmDecoder() {
    av_frame_free(&_late);
    sws_freeContext(_scaler);
}

std::optional<FilmDecoder::Shot> FilmDecoder::Next(int width, int height, double now) {
    const AVFrame* frame = _stream.Next();
    // With now at 2.0, pictures at 1.8 and 1.85 are passed over and one at 1.95 is given. If the
    // stream ends after 1.85, that one is given, so a late end still shows its last picture.
    while (frame && _stream.TimeOf(*frame) < now - LongGone) {
        av_frame_unref(_late);
        av_frame_ref(_late, frame);
        frame = _stream.Next();
    }
    std::optional<Shot> shot;
    if (frame) {
        shot = Convert(*frame, width, height);
    } else if (_late->buf[0]) {
        shot = Convert(*_late, width, height);
    }
    av_frame_unref(_late);
    return shot;
}

FilmDecoder::Shot FilmDecoder::Convert(const AVFrame& frame, int width, int height) {
    SetUpScaler(frame, width, height);
    // Rows are rounded up to 16 pixels: a width of 100 gives 112 pixels, or 448 bytes, of which
    // the copy below keeps 400.
    const size_t stride = static_cast<size_t>((width + Group - 1) / Group * Group) * 4;
    _rows.resize(stride * height);
    uint8_t* const to[] = {_rows.data()};
    const int strides[] = {static_cast<int>(stride)};
    sws_scale(_scaler, frame.data, frame.linesize, 0, frame.height, to, strides);

    Shot shot{.Time = _stream.TimeOf(frame), .Pixels = {}};
    const size_t row = static_cast<size_t>(width) * 4;
    shot.Pixels.resize(row * height);
    for (int y = 0; y < height; ++y) {
        std::copy_n(_rows.data() + stride * y, row, shot.Pixels.data() + row * (height - 1 - y));
    }
    return shot;
}

void FilmDecoder::SetUpScaler(const AVFrame& frame, int width, int height) {
    // The scaler is rebuilt when one of these six changes, as when the target gets another size.
    const std::array<int, 6> form = {frame.width,      frame.height, frame.format,
                                     frame.colorspace, width,        height};
    if (_scaler && form == _scalerForm) return;
    sws_freeContext(_scaler);
    _scaler = sws_getContext(frame.width, frame.height, static_cast<AVPixelFormat>(frame.format), width,
                             height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!_scaler) throw Error("The film has pictures of an unknown form");
    _scalerForm = form;

    // Large pictures that don't say how their colours are meant follow the rule for high definition.
    const bool highDefinition =
        frame.colorspace == AVCOL_SPC_UNSPECIFIED && std::max(frame.width, frame.height) >= 1280;
    const int* colours =
        sws_getCoefficients(highDefinition ? SWS_CS_ITU709 : static_cast<int>(frame.colorspace));
    sws_setColorspaceDetails(_scaler, colours, frame.color_range == AVCOL_RANGE_JPEG,
                             sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, 1 << 16, 1 << 16);
}

}
