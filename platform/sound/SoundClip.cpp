#include "platform/sound/SoundClip.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/scene/Asset.h"
#include "platform/sound/SoundDecoder.h"
#include "platform/system/BundleFile.h"

namespace Platform {

namespace {

constexpr int LongestHeldWhole = 10;

MediaFile FileAt(const BundlePlace& place) {
    return {place.Entry.Length, [place](int64_t from, std::span<char> to) -> size_t {
                const Result<size_t> read = place.File->Read(place.Entry, from, to);
                if (!read) Log::Warning(read.Error());
                return read ? *read : 0;
            }};
}

Result<AssetType::Maker> DecodeClip(const std::string& address, std::string bytes) {
    auto clip = SoundClip::Read(address, std::make_shared<const std::string>(std::move(bytes)));
    if (!clip) return Failure{clip.Error()};
    return AssetType::Maker([clip = std::move(*clip)](AssetFinder& assets) {
        if (const auto* const place = dynamic_cast<const BundlePlace*>(&assets))
            clip->ReadFrom(FileAt(*place));
        return clip;
    });
}

const RegisterAsset<SoundClip> s_clip("SoundClip", &DecodeClip);

}

Result<std::shared_ptr<SoundClip>> SoundClip::Read(const std::string& name, MediaBytes bytes) {
    try {
        return std::shared_ptr<SoundClip>(new SoundClip(name, std::move(bytes)));
    } catch (const Error& error) {
        return Failure{error.what()};
    }
}

SoundClip::SoundClip(const std::string& name, MediaBytes bytes) : _name(name) {
    SoundDecoder decoder(name, bytes);
    _rate = decoder.Rate();
    _channels = decoder.Channels();
    _length = decoder.MeasureLength();
    decoder.Seek(0);
    if (_length > LongestHeldWhole) {
        _file = std::move(bytes);
        int16_t sample[2];
        if (decoder.Read(sample, 1) == 0) throw Error("Can't read " + name + ": there is no sound in it");
        return;
    }

    constexpr size_t piece = 4096;
    _samples.reserve(static_cast<size_t>(_length * _rate + 2 * piece) * _channels);
    size_t read = 0;
    do {
        const size_t had = _samples.size();
        _samples.resize(had + piece * _channels);
        read = decoder.Read(_samples.data() + had, piece);
        _samples.resize(had + read * _channels);
    } while (read > 0);
    if (_samples.empty()) throw Error("Can't read " + name + ": there is no sound in it");
    _samples.shrink_to_fit();
    _length = static_cast<double>(_samples.size() / _channels) / _rate;
    if (decoder.DamagedPackets() > 0) Log::Warning("Parts of " + name + " are damaged and left out");
}

void SoundClip::ReadFrom(MediaFile file) {
    if (IsStreamed()) _file = std::move(file);
}

SoundReader::SoundReader(std::shared_ptr<const SoundClip> clip, double seconds) : _clip(std::move(clip)) {
    if (_clip->IsStreamed()) {
        _decoder = std::make_unique<SoundDecoder>(_clip->Name(), _clip->_file);
        if (seconds > 0) _decoder->Seek(seconds);
    } else {
        const size_t count = _clip->_samples.size() / _clip->_channels;
        _place = std::min(count, static_cast<size_t>(std::max(seconds, 0.0) * _clip->_rate));
    }
}

SoundReader::~SoundReader() = default;

size_t SoundReader::Read(int16_t* to, size_t count, bool loop) {
    size_t given = 0;
    bool atStart = false;
    while (given < count) {
        const size_t read = ReadOn(to + given * _clip->_channels, count - given);
        given += read;
        if (read > 0) {
            atStart = false;
            continue;
        }
        if (!loop || atStart) break;
        if (_decoder) _decoder->Seek(0);
        _place = 0;
        atStart = true;
    }
    return given;
}

size_t SoundReader::ReadOn(int16_t* to, size_t count) {
    if (_decoder) return _decoder->Read(to, count);
    const auto& samples = _clip->_samples;
    const size_t part = std::min(count, samples.size() / _clip->_channels - _place);
    std::copy_n(samples.data() + _place * _clip->_channels, part * _clip->_channels, to);
    _place += part;
    return part;
}

}
