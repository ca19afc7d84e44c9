#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <utility>

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;

namespace Platform {

using MediaBytes = std::shared_ptr<const std::string>;

// A sound's or a film's file: in memory, or read from the disk as it plays.
struct MediaFile {
    int64_t Size = 0;
    // From a place on. Answers how many bytes there were: fewer than asked for only at the end.
    std::function<size_t(int64_t from, std::span<char> to)> Read;

    MediaFile() = default;
    MediaFile(int64_t size, decltype(Read) read) : Size(size), Read(std::move(read)) {}
    MediaFile(MediaBytes bytes);
};

// The sound track or the pictures of a file, decoded from front to back. Downloaded files are read here: only
// the formats that the game's content uses are opened.
class MediaStream {
  public:
    enum class Kind { Sound, Pictures };

    // Throws an Error that names the file when it can't be read or has no such stream.
    MediaStream(const std::string& name, MediaFile file, Kind kind);
    ~MediaStream();
    MediaStream(const MediaStream&) = delete;
    MediaStream& operator=(const MediaStream&) = delete;

    // The next frame, good until the next call; null at the end. What can't be decoded is passed over.
    const AVFrame* Next();

    // Goes on from the last place at or before this time where decoding can start.
    void Seek(double seconds);

    // Seconds from the start of the file; 0 for a frame that doesn't say.
    double TimeOf(const AVFrame& frame) const;

    // How long a picture stands, as the file says on average.
    double FrameLength() const;

    // The length as its packets add up, which is right where the file's header is not. Reads to the end.
    double MeasureLength();

    int DamagedPackets() const { return _damaged; }
    const AVCodecContext& Codec() const { return *_codec; }

  private:
    void Open(const std::string& name, Kind kind);
    void Close();

    MediaFile _source;
    int64_t _place = 0;
    AVIOContext* _io = nullptr;
    AVFormatContext* _file = nullptr;
    AVCodecContext* _codec = nullptr;
    AVPacket* _packet = nullptr;
    AVFrame* _frame = nullptr;
    int _stream = -1;
    int _damaged = 0;
    bool _drained = false;
};

}
