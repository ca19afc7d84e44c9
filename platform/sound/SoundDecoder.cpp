/*
 * Turns the frames of a media stream into 16-bit samples of one rate and at most two channels.
 * Read hands out what lies in _ready from _taken on, and has Convert refill it from the next frame
 * when it is used up. Seek empties this store and notes the wanted time, from which the next
 * converted frame works out how much to drop.
 */
#include "platform/sound/SoundDecoder.h"

#include <algorithm>

#include "platform/core/Error.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libswresample/swresample.h>
}

namespace Platform {

SoundDecoder::SoundDecoder(const std::string& name, MediaFile file)
    : _stream(name, std::move(file), MediaStream::Kind::Sound) {
    const AVCodecContext& codec = _stream.Codec();
    _rate = codec.sample_rate;
    _channels = std::min(codec.ch_layout.nb_channels, 2);
    // Read divides by _channels, so a count of zero must not get past here.
    if (_rate < 4000 || _rate > 192000 || _channels < 1)
        throw Error("Can't read " + name + ": no playable sound");
}

SoundDecoder::~SoundDecoder() { swr_free(&_converter); }

size_t SoundDecoder::Read(int16_t* to, size_t count) {
    const size_t wanted = count * _channels;
    size_t given = 0;
    while (given < wanted) {
        if (_taken == _ready.size()) {
            const AVFrame* frame = _stream.Next();
            if (!frame) break;
            // False means that the frame gave nothing to hand out, being broken or wholly skipped.
            // _taken still equals the size of _ready then, so the loop goes on to the next frame.
            if (!Convert(*frame)) continue;
        }
        const size_t part = std::min(wanted - given, _ready.size() - _taken);
        std::copy_n(_ready.data() + _taken, part, to + given);
        _taken += part;
        given += part;
    }
    return given / _channels;
}

void SoundDecoder::Seek(double seconds) {
    _stream.Seek(seconds);
    _ready.clear();
    _taken = _skip = 0;
    _soughtTime = seconds;
}

bool SoundDecoder::Convert(const AVFrame& frame) {
    // A damaged or joined file may change its form on the way.
    if (!_converter || frame.sample_rate != _converterRate || frame.format != _converterFormat ||
        frame.ch_layout.nb_channels != _converterChannels) {
        AVChannelLayout from = {}, to = {};
        av_channel_layout_default(&from, frame.ch_layout.nb_channels);
        av_channel_layout_default(&to, _channels);
        const int made =
            swr_alloc_set_opts2(&_converter, &to, AV_SAMPLE_FMT_S16, _rate, &from,
                                static_cast<AVSampleFormat>(frame.format), frame.sample_rate, 0, nullptr);
        if (made < 0 || swr_init(_converter) < 0) {
            swr_free(&_converter);
            return false;
        }
        _converterRate = frame.sample_rate;
        _converterFormat = frame.format;
        _converterChannels = frame.ch_layout.nb_channels;
    }

    // An upper bound, since the converter may hold samples back; the store is cut to the real
    // count below.
    const int room = swr_get_out_samples(_converter, frame.nb_samples);
    if (room <= 0) return false;
    _ready.resize(static_cast<size_t>(room) * _channels);
    auto* out = reinterpret_cast<uint8_t*>(_ready.data());
    const int count = swr_convert(_converter, &out, room, const_cast<const uint8_t**>(frame.extended_data),
                                  frame.nb_samples);
    _ready.resize(static_cast<size_t>(std::max(count, 0)) * _channels);

    // After a seek, decoding starts somewhat before the place.
    if (_soughtTime > 0)
        _skip = static_cast<size_t>(std::max(_soughtTime - _stream.TimeOf(frame), 0.0) * _rate);
    _soughtTime = 0;
    // A skip may span frames. Take stereo at 48000 Hz, a seek to 2 s and a first frame at 1.9375
    // s: 3000 samples are to go. A frame that gives 1024 is dropped whole, the next leaves 952,
    // and the third is handed out from value 1904 of its 2048.
    _taken = std::min(_ready.size(), _skip * _channels);
    _skip -= _taken / _channels;
    return _taken < _ready.size();
}

}
