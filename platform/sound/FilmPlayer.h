#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/core/Identified.h"
#include "platform/core/Ref.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "platform/scene/OptionalRef.h"
#include "platform/sound/FilmDecoder.h"
#include "platform/sound/SoundSource.h"

namespace Platform {

class Texture;

// A film file as the content holds it.
struct Film : Identified {
    std::string Name;
    MediaBytes Bytes;
};

// Shows a film in a texture, the whole picture scaled to it, with its sound from a source. Pictures are
// decoded ahead on a worker. It keeps to the clock of the sounds.
class FilmPlayer final : public Component {
  public:
    // What to play: a film, or else a file or an address.
    Asset<Film> Clip;
    std::string Path;
    bool Loop = false;
    OptionalRef<SoundSource> Speaker;
    FIELDS(Clip, Path, Loop, Speaker);

    std::shared_ptr<Texture> Target;

    // Every Prepare is followed, in a later frame, by one of the first two, also when there is no such film.
    // A new call takes the place of one that is still under way.
    Event<> Prepared;
    Event<const std::string&> Failed;  // also on the way, when a part is damaged: the film goes on
    Event<> Ended;                     // also at the end of every round of a loop
    Event<> Started;
    Event<int64_t> FrameReady;  // by its number, when it is in the texture
    Event<> FrameDropped;       // pictures came too late to be shown
    // After a stall the film has leapt to this time, where its sound is by now.
    Event<double> ClockResynced;
    // The picture that was sought is in the texture.
    Event<> SeekCompleted;

    void Prepare();
    bool IsPrepared() const { return _reel != nullptr; }

    // From the start; a film that is not prepared plays as soon as it is.
    void Play();
    // Back to the start, still prepared. What the texture shows stays.
    void Stop();
    // Goes on from that time, with its sound. Only while it plays.
    void Seek(double seconds);
    bool IsPlaying() const { return _isPlaying; }

    void OnUpdate() override;
    void OnDisabled() override { Stop(); }

  private:
    struct Reel;
    struct Decoded;
    using Shot = FilmDecoder::Shot;

    void Open(const std::string& name, MediaBytes bytes);
    void Opened(std::shared_ptr<Reel> reel);
    void CannotOpen(const std::string& why);

    void BeginRound(double from = 0);
    void EndRound();
    void DecodeAhead(double now);
    void TakeDecoded(Decoded decoded);
    void Show(const Shot& shot);
    int64_t FrameOf(const Shot& shot) const;
    void TellOfFrame(const Shot& shot);

    std::shared_ptr<Reel> _reel;
    int _attempt = 0;
    bool _isPreparing = false;
    bool _playWhenPrepared = false;

    bool _isPlaying = false;
    double _startedAt = 0;
    int _round = 0;  // of the film, from its start
    std::vector<Shot> _ahead;
    double _lastTime = 0;  // of the last picture decoded
    int64_t _shownFrame = 0;
    bool _isDecoding = false;
    std::optional<double> _seekTo;  // before the next picture is decoded
    bool _isSeeking = false;
    bool _allDecoded = false;
};

}
