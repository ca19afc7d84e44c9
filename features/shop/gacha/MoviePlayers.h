#pragma once

#include "platform/scene/ComponentFields.h"
#include "platform/sound/FilmPlayer.h"
#include "platform/ui/Image.h"

namespace Tovanel::UI {

using namespace Platform;

// Plays one movie into a texture, and tells the errors before it was prepared from those after.
class MoviePlayer final : public Component {
  public:
    using ErrorEvent = Event<MoviePlayer&, const std::string&>;

    Event<MoviePlayer&> OnPrepareCompleted, OnLoopPointReached;
    ErrorEvent OnErrorReceivedInPrepareIncomplete, OnErrorReceivedInPrepareCompleted;

    // Nothing uses these yet.
    Event<MoviePlayer&> OnStarted, OnSeekCompleted, OnFrameDropped;
    Event<MoviePlayer&, double> OnClockResyncOccurred;
    Event<MoviePlayer&, int64_t> OnFrameReady;

    // Without a texture it makes its own.
    void Initialize(std::shared_ptr<Texture> attachTexture = {});
    // The downloaded file of the movie that has this name; without a name, a file or an address.
    void Preload(const std::string& filePath, const std::string& assetName);
    void Prepare() { _videoPlayer->Prepare(); }
    void Play(float rtVolume);
    void Stop() { _videoPlayer->Stop(); }

    const std::shared_ptr<Texture>& GetTexture() const { return _videoPlayer->Target; }
    // The movie's file is not there: trying again is of no use.
    bool IsErrorVideoSource() const { return _errorVideoSource; }
    const std::string& VideoSourceName() const { return _sourceName; }
    // Nothing uses it yet.
    const FilmPlayer& VideoPlayer() const { return *_videoPlayer; }

    void OnEnabled() override;
    void OnDisabled() override { _heard.clear(); }

    glm::vec2 renderTextureSize{1080, 1920};
    FIELDS(_videoPlayer, _audioSource, renderTextureSize);

  private:
    Ref<FilmPlayer> _videoPlayer;
    Ref<SoundSource> _audioSource;

    std::shared_ptr<Texture> _createdTexture;
    std::string _sourceName = "none";
    bool _isPrepareCompleted = false, _errorVideoSource = false;
    std::vector<Subscription> _heard;
};

// Plays movies back to back on one image. All are prepared before the first begins.
class SequentialMoviePlayer final : public Component {
  public:
    enum class Finish { UnCompleted, Completed };
    struct Movie {
        std::string FilePath, AssetName;
    };

    // It gives up at so many errors of all movies together.
    void Setup(const std::vector<Movie>& movieTable, int32_t prepareRetry);
    bool IsPrepared() const { return _preparedCount == _moviePlayers.size(); }
    bool IsFailedPrepare() const { return _prepareErrorCount >= _prepareRetry; }

    // There must be a movie. An error on the way is only counted.
    void Play(float rtVolume, Delegate<void(Finish)> onFinish);
    void Stop(bool requestOnFinish);
    int32_t PlayErrorCount() const { return _playErrorCount; }

    glm::vec2 renderTextureSize{1080, 1920};
    FIELDS(_imageMovieSeq, _templateMoviePlayer, renderTextureSize);

  private:
    void OnPrepareCompleted(MoviePlayer&);
    void OnPrepareError(MoviePlayer& source, const std::string& message);
    void OnPlayError(MoviePlayer& source, const std::string& message);
    void OnLoopPointReached(MoviePlayer& source);
    void PlayCurrent();

    Ref<RawImage> _imageMovieSeq;
    Asset<MoviePlayer> _templateMoviePlayer;

    std::vector<Ref<MoviePlayer>> _moviePlayers;
    size_t _sequenceCount = 0, _preparedCount = 0;
    int32_t _prepareRetry = 1, _prepareErrorCount = 0, _playErrorCount = 0;
    float _rtVolume = 1;
    Delegate<void(Finish)> _onFinish;
};

}
