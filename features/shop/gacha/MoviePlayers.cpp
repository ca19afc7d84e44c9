/*
 * Prepares several movies ahead and plays them one after another on one image. Setup makes a
 * player for each movie, attaches its handlers and starts the preparing; errors there are retried
 * until their common count reaches the limit. Once IsPrepared holds, Play can start the first
 * movie, and each end reached starts the next until the finish callback is called. A MoviePlayer
 * passes on the events of its FilmPlayer while it is enabled, with itself as the sender.
 */
#include "features/shop/gacha/MoviePlayers.h"

#include <limits>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/Template.h"
#include "platform/system/Files.h"

namespace Tovanel::UI {

COMPONENT(MoviePlayer);
COMPONENT(SequentialMoviePlayer);

namespace {

std::shared_ptr<Texture> MakeTexture(glm::vec2 size) {
    return std::make_shared<Texture>(int(size.x), int(size.y));
}

}

void MoviePlayer::OnEnabled() {
    FilmPlayer& film = *_videoPlayer;
    const auto forward = [this](Event<>& from, Event<MoviePlayer&>& to) {
        _heard.push_back(from.Add([this, &to] { to.RaiseSafely(*this); }));
    };
    // Preload resets this flag, and the Failed handler below chooses its event by it: a failure
    // before Prepared is reported as incomplete, one after it as completed.
    _heard.push_back(film.Prepared.Add([this] { _isPrepareCompleted = true; }));
    forward(film.Prepared, OnPrepareCompleted);
    forward(film.Started, OnStarted);
    forward(film.SeekCompleted, OnSeekCompleted);
    forward(film.FrameDropped, OnFrameDropped);
    forward(film.Ended, OnLoopPointReached);
    _heard.push_back(film.ClockResynced.Add(
        [this](double seconds) { OnClockResyncOccurred.RaiseSafely(*this, seconds); }));
    _heard.push_back(film.FrameReady.Add([this](int64_t frame) { OnFrameReady.RaiseSafely(*this, frame); }));
    _heard.push_back(film.Failed.Add([this](const std::string& message) {
        (_isPrepareCompleted ? OnErrorReceivedInPrepareCompleted : OnErrorReceivedInPrepareIncomplete)
            .RaiseSafely(*this, message);
    }));
}

void MoviePlayer::Initialize(std::shared_ptr<Texture> attachTexture) {
    if (!attachTexture && !_createdTexture) _createdTexture = MakeTexture(renderTextureSize);
    _videoPlayer->Target = attachTexture ? attachTexture : _createdTexture;
    _videoPlayer->Speaker = _audioSource.Get();
}

void MoviePlayer::Preload(const std::string& filePath, const std::string& assetName) {
    _sourceName = assetName.empty() ? filePath : assetName;
    _isPrepareCompleted = false;
    // Set before the error is raised, since OnPrepareError asks for it. A path without a name is
    // not checked, as it may be an address and no file.
    _errorVideoSource = !assetName.empty() && !Files::Exists(filePath);
    _videoPlayer->Path = filePath;
    if (_errorVideoSource) return OnErrorReceivedInPrepareIncomplete.RaiseSafely(*this, "error video source");
    Prepare();
}

void MoviePlayer::Play(float rtVolume) {
    _audioSource->Volume = rtVolume;
    _videoPlayer->Play();
}

void SequentialMoviePlayer::Setup(const std::vector<Movie>& movieTable, int32_t prepareRetry) {
    using Self = SequentialMoviePlayer;
    for (const Ref<MoviePlayer>& player : std::exchange(_moviePlayers, {})) Destroy(&player->Object());
    _prepareRetry = prepareRetry;
    _prepareErrorCount = _playErrorCount = 0;
    _sequenceCount = _preparedCount = 0;

    const std::shared_ptr<Texture> texture = MakeTexture(renderTextureSize);
    for (const Movie& movie : movieTable) {
        MoviePlayer& player = *_moviePlayers.emplace_back(Instantiate(_templateMoviePlayer, &Object()));
        // The handlers go on before Preload, which can raise the error of a missing file before it
        // returns.
        player.OnErrorReceivedInPrepareIncomplete += Bind<&Self::OnPrepareError>(this);
        player.OnErrorReceivedInPrepareCompleted += Bind<&Self::OnPlayError>(this);
        player.OnLoopPointReached += Bind<&Self::OnLoopPointReached>(this);
        player.OnPrepareCompleted += Bind<&Self::OnPrepareCompleted>(this);
        player.Initialize(texture);
        player.Preload(movie.FilePath, movie.AssetName);
    }
    _imageMovieSeq->SetColor({0, 0, 0, 1});
}

void SequentialMoviePlayer::OnPrepareCompleted(MoviePlayer&) {
    if (++_preparedCount == _moviePlayers.size()) _imageMovieSeq->SetTexture(_moviePlayers[0]->GetTexture());
}

void SequentialMoviePlayer::OnPrepareError(MoviePlayer& source, const std::string& message) {
    constexpr int32_t most = std::numeric_limits<int32_t>::max();
    // With a prepareRetry of 3, the first two errors prepare again and the third gives up. A
    // missing file jumps to the maximum, which gives up at once, and the count stays there instead
    // of overflowing.
    _prepareErrorCount =
        source.IsErrorVideoSource() || _prepareErrorCount == most ? most : _prepareErrorCount + 1;
    Log::Error(Format("ErrorReceivedInPrepareIncomplete {0} : {1} :: {2}  {3}", source.VideoSourceName(),
                      message, _prepareErrorCount, _prepareRetry));
    if (!IsFailedPrepare()) source.Prepare();
}

void SequentialMoviePlayer::OnPlayError(MoviePlayer& source, const std::string& message) {
    // The count is raised inside the arguments of this call, so removing the log would also stop
    // the counting.
    Log::Error(Format("ErrorReceivedInPrepareCompleted {0} : {1} :: {2}", source.VideoSourceName(), message,
                      ++_playErrorCount));
}

void SequentialMoviePlayer::Play(float rtVolume, Delegate<void(Finish)> onFinish) {
    _rtVolume = rtVolume;
    _onFinish = std::move(onFinish);
    _sequenceCount = 0;
    _imageMovieSeq->SetColor({1, 1, 1, 1});
    PlayCurrent();
}

void SequentialMoviePlayer::PlayCurrent() {
    MoviePlayer& player = *_moviePlayers.at(_sequenceCount);
    _imageMovieSeq->SetTexture(player.GetTexture());
    player.Play(_rtVolume);
}

void SequentialMoviePlayer::OnLoopPointReached(MoviePlayer& source) {
    // Stopped first, as the next movie draws into the same texture.
    source.Stop();
    // Of two movies, the first end gives 1 and plays the second; the next gives 2 and finishes.
    if (++_sequenceCount < _moviePlayers.size()) return PlayCurrent();
    _sequenceCount = 0;
    // Emptied before the call, so the callback runs once and may itself start another Play with a
    // new one.
    std::exchange(_onFinish, {})(Finish::Completed);
}

// Without requestOnFinish the callback is kept and not called.
void SequentialMoviePlayer::Stop(bool requestOnFinish) {
    for (const Ref<MoviePlayer>& player : _moviePlayers) player->Stop();
    if (requestOnFinish) std::exchange(_onFinish, {})(Finish::UnCompleted);
}

}
