/*
 * Copies the start of an audio file into an Ogg file held in memory, packet by packet, without
 * decoding it. Files owns both FFmpeg contexts and the packet, so that a throw at any step frees
 * them. The order is fixed: header, packets, trailer, and only then Written, which takes the
 * finished bytes.
 */
#include "tools/media/Music.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <memory>

#include "platform/core/Error.h"

extern "C" {
#include <libavcodec/packet.h>
#include <libavformat/avformat.h>
}

namespace Media {

namespace {

struct Files {
    AVFormatContext *From = nullptr, *To = nullptr;
    AVPacket* Packet = av_packet_alloc();

    Files() = default;
    Files(const Files&) = delete;
    Files& operator=(const Files&) = delete;
    ~Files() {
        av_packet_free(&Packet);
        avformat_close_input(&From);
        // A buffer is still open here only after a throw; avformat_free_context would not free it.
        if (To && To->pb) Written();
        avformat_free_context(To);
    }

    std::string Written() {
        uint8_t* data = nullptr;
        const int size = avio_close_dyn_buf(To->pb, &data);
        // Keeps the destructor from closing the same buffer again.
        To->pb = nullptr;
        std::string bytes(reinterpret_cast<const char*>(data), size_t(size));
        av_free(data);
        return bytes;
    }
};

}

std::string ShortenMusic(const std::string& path, double seconds) {
    const auto check = [&path](int result) {
        if (result < 0) throw Platform::Error("Can't shorten " + path);
    };
    Files files;
    check(avformat_open_input(&files.From, path.c_str(), nullptr, nullptr));
    check(avformat_find_stream_info(files.From, nullptr));
    check(avformat_alloc_output_context2(&files.To, nullptr, "ogg", nullptr));
    check(avio_open_dyn_buf(&files.To->pb));
    // Else each build would give the file another number, and players would fetch it again.
    files.To->flags |= AVFMT_FLAG_BITEXACT;
    const AVStream& from = *files.From->streams[0];
    AVStream* const to = avformat_new_stream(files.To, nullptr);
    check(to ? avcodec_parameters_copy(to->codecpar, from.codecpar) : -1);
    to->time_base = from.time_base;
    check(avformat_write_header(files.To, nullptr));

    // Counted in ticks of the source: 10 seconds at 1/48000 are 480000.
    const auto end = int64_t(std::llround(seconds / av_q2d(from.time_base)));
    for (int64_t place = 0; place < end;) {
        // Also fails at the end of the file, so one that runs out before the end asked for throws.
        check(av_read_frame(files.From, files.Packet));
        if (files.Packet->stream_index == 0) {
            // The last one may end within what it holds.
            files.Packet->duration = std::min(files.Packet->duration, end - files.Packet->pts);
            // With an end of 441000, a packet at 440500 that lasts 1024 is cut to 500, and the
            // loop stops at exactly 441000.
            place = files.Packet->pts + files.Packet->duration;
            // Only after the cut, which counts in the source's ticks; writing the header may have
            // changed those of the target.
            av_packet_rescale_ts(files.Packet, from.time_base, to->time_base);
            check(av_write_frame(files.To, files.Packet));
        }
        av_packet_unref(files.Packet);
    }
    check(av_write_trailer(files.To));
    return files.Written();
}

}
