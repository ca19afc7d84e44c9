/*
 * Plays a film into a texture, in step with its sound. Prepare fetches the file and has a worker
 * open it into a Reel; Play shows the reel's first picture and begins a round, a stretch of
 * playing from one start point. OnUpdate then shows the picture that is due by the mixer's clock
 * and keeps a few decoded ahead, one job at a time. Results come back later, so _attempt and
 * _round are counted up to tell those of a former opening or round, which are dropped.
 */
#include "platform/sound/FilmPlayer.h"

#include <cmath>

#include "platform/core/Log.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/frame/Workers.h"
#include "platform/scene/ComponentFields.h"
#include "platform/sound/Mixer.h"
#include "platform/sound/Sound.h"
#include "platform/system/Files.h"
#include "platform/system/Web.h"

namespace Platform {

namespace {

constexpr size_t PicturesAhead = 3;
constexpr double StallSeconds = 0.5;

Result<AssetType::Maker> TakeFilm(const std::string& address, std::string bytes) {
    auto film = std::make_shared<Film>();
    film->Name = address;
    film->Bytes = std::make_shared<const std::string>(std::move(bytes));
    // The bytes are kept as they are; whether there are pictures in them shows when Open decodes
    // the first.
    return AssetType::Maker([film](AssetFinder&) { return film; });
}

const RegisterAsset<Film> s_film("Film", &TakeFilm);

}

COMPONENT(FilmPlayer);

// A prepared film. Its decoder is used by one job at a time.
struct FilmPlayer::Reel {
    Reel(const std::string& name, const MediaBytes& bytes) : Name(name), Pictures(name, bytes) {}

    std::string Name;
    FilmDecoder Pictures;
    // Declared after Pictures, from which it's initialised. Kept here so that OnUpdate needn't
    // touch the decoder while a job uses it.
    double ShotLength = Pictures.ShotLength();
    Shot First;
    std::shared_ptr<SoundClip> Sound;
};

struct FilmPlayer::Decoded {
    std::optional<Shot> Picture;
    bool WasDamaged = false;
};

void FilmPlayer::Prepare() {
    Stop();
    _reel = nullptr;
    _isPreparing = true;
    const int attempt = ++_attempt;
    if (Clip) return Open(Clip->Name, Clip->Bytes);
    if (Path.find("://") == std::string::npos) return Open(Path, nullptr);
    Web::Send({.Url = Path}, WhileAlive(Ref(this), [this, attempt](const WebCall& call) {
                  if (attempt != _attempt) return;
                  if (!call.Error().empty()) return CannotOpen("Can't read " + Path + ": " + call.Error());
                  Open(Path, std::make_shared<const std::string>(call.Text()));
              }));
}

void FilmPlayer::Open(const std::string& name, MediaBytes bytes) {
    const int width = Target ? Target->Width() : 1, height = Target ? Target->Height() : 1;
    // The job runs on a worker, so it holds values of its own and touches nothing of the player.
    const auto open = [name, bytes, width, height]() {
        MediaBytes file = bytes;
        if (!file) {
            auto read = Files::ReadAll(name);
            if (!read) throw Error(read.Error());
            file = std::make_shared<const std::string>(std::move(*read));
        }
        auto reel = std::make_shared<Reel>(name, file);
        auto first = reel->Pictures.Next(width, height, 0);
        if (!first) throw Error("Can't read " + name + ": there are no pictures in it");
        reel->First = std::move(*first);
        if (auto sound = SoundClip::Read(name, file)) reel->Sound = *sound;  // a film may be silent
        return reel;
    };
    Workers::Run(open,
                 WhileAlive(Ref(this), [this, attempt = _attempt](WorkResult<std::shared_ptr<Reel>> result) {
                     if (attempt != _attempt) return;
                     if (result) {
                         Opened(result.Value());
                     } else {
                         CannotOpen(Describe(result.Error()));
                     }
                 }));
}

void FilmPlayer::Opened(std::shared_ptr<Reel> reel) {
    _reel = std::move(reel);
    _isPreparing = false;
    Prepared.RaiseSafely();
    // A handler of Prepared may have called Play, which clears the wish, or Prepare, which clears
    // the reel, so both are looked at again.
    if (_playWhenPrepared && _reel) Play();
}

void FilmPlayer::CannotOpen(const std::string& why) {
    _isPreparing = _playWhenPrepared = false;
    Failed.RaiseSafely(why);
}

void FilmPlayer::Play() {
    if (!IsActiveAndEnabled()) return;
    if (!_reel) {
        if (!_isPreparing) Prepare();
        // Set after Prepare, because Prepare calls Stop, which clears it.
        _playWhenPrepared = true;
        return;
    }
    _playWhenPrepared = false;
    _isPlaying = true;
    Show(_reel->First);
    BeginRound();
    Started.RaiseSafely();
}

void FilmPlayer::Stop() {
    _playWhenPrepared = false;
    if (!std::exchange(_isPlaying, false)) return;
    // A decoding job that is still running now belongs to a former round, so its picture is
    // dropped.
    ++_round;
    _ahead.clear();
    if (Speaker) Speaker->Stop();
}

void FilmPlayer::Seek(double seconds) {
    if (!_isPlaying) return;
    BeginRound(std::max(seconds, 0.0));
    // Set after BeginRound, which clears it.
    _isSeeking = true;
}

void FilmPlayer::BeginRound(double from) {
    ++_round;
    _ahead.clear();
    _lastTime = 0;
    _shownFrame = 0;
    _seekTo = from;
    _isSeeking = false;
    _allDecoded = false;
    // With the mixer at 100 and a start from 30 this is 70, so one second later OnUpdate finds the
    // film at 31.
    _startedAt = Sound::GameMixer().Now() - from;
    if (!Speaker) return;
    Speaker->Clip = _reel->Sound;
    Speaker->Play(from);
}

void FilmPlayer::EndRound() {
    if (Loop) {
        BeginRound();
    } else {
        _isPlaying = false;
    }
    Ended.RaiseSafely();
}

void FilmPlayer::OnUpdate() {
    if (!_isPlaying) return;
    const double now = Sound::GameMixer().Now() - _startedAt;
    size_t due = 0;
    while (due < _ahead.size() && _ahead[due].Time <= now) ++due;
    // With pictures at 0.04, 0.08 and 0.12 and now at 0.09, two are due: the one at 0.08 is shown
    // and the one before it is dropped.
    if (due > 0) {
        const Shot shot = std::move(_ahead[due - 1]);
        _ahead.erase(_ahead.begin(), _ahead.begin() + due);
        Show(shot);
        TellOfFrame(shot);
        // A handler called by TellOfFrame may have stopped the film.
        if (!_isPlaying) return;
    }
    // The last picture stays for its full length before the round ends.
    if (_allDecoded && _ahead.empty() && now >= _lastTime + _reel->ShotLength) return EndRound();
    DecodeAhead(now);
}

int64_t FilmPlayer::FrameOf(const Shot& shot) const { return std::llround(shot.Time / _reel->ShotLength); }

void FilmPlayer::TellOfFrame(const Shot& shot) {
    // From frame 10 to 13 two were dropped. At 0.04 seconds a picture, 13 dropped ones make 0.52
    // seconds and count as a stall.
    const int64_t frame = FrameOf(shot), dropped = frame - std::exchange(_shownFrame, frame) - 1;
    const bool hasStalled = double(dropped) * _reel->ShotLength >= StallSeconds;
    if (dropped > 0) FrameDropped.RaiseSafely();
    if (hasStalled) ClockResynced.RaiseSafely(shot.Time);
    FrameReady.RaiseSafely(frame);
}

void FilmPlayer::DecodeAhead(double now) {
    if (_isDecoding || _allDecoded || _ahead.size() >= PicturesAhead) return;
    _isDecoding = true;
    const int width = Target ? Target->Width() : 1, height = Target ? Target->Height() : 1;
    // The job shares the reel, so Prepare may replace _reel meanwhile. A seek is handed over once,
    // and waits in _seekTo while an older job still runs.
    const auto decode = [reel = _reel, width, height, now, seekTo = std::exchange(_seekTo, {})] {
        if (seekTo) reel->Pictures.Seek(*seekTo);
        const int damaged = reel->Pictures.DamagedPackets();
        Decoded decoded{.Picture = reel->Pictures.Next(width, height, now)};
        decoded.WasDamaged = reel->Pictures.DamagedPackets() > damaged;
        return decoded;
    };
    Workers::Run(decode, WhileAlive(Ref(this), [this, round = _round](WorkResult<Decoded> result) {
                     // Cleared before the round is compared; otherwise a job of a former round
                     // would block decoding for good.
                     _isDecoding = false;
                     if (round != _round) return;
                     if (result) {
                         TakeDecoded(std::move(result.Value()));
                     } else {
                         _allDecoded = true;
                         Failed.RaiseSafely(Describe(result.Error()));
                     }
                 }));
}

void FilmPlayer::TakeDecoded(Decoded decoded) {
    const bool wasSought = std::exchange(_isSeeking, false);
    if (decoded.Picture) {
        if (wasSought) {
            Show(*decoded.Picture);
            // Keeps the jump to the sought picture from being counted as dropped frames when it
            // falls due in OnUpdate.
            _shownFrame = FrameOf(*decoded.Picture);
        }
        _lastTime = decoded.Picture->Time;
        _ahead.push_back(std::move(*decoded.Picture));
    } else {
        _allDecoded = true;
    }
    if (decoded.WasDamaged) Failed.RaiseSafely("A part of " + _reel->Name + " is damaged");
    if (wasSought) SeekCompleted.RaiseSafely();
}

void FilmPlayer::Show(const Shot& shot) {
    // A picture may still have the size of a former target.
    if (!Target || shot.Pixels.size() != size_t(Target->Width()) * Target->Height() * 4) return;
    Target->Update(0, 0, Target->Width(), Target->Height(), shot.Pixels);
}

}
