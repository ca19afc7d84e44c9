#pragma once

#include "assets/operations/OwnedHandle.h"
#include "data/masterdata/Missions.h"
#include "data/sound/SoundManager.h"
#include "features/quest/QuestCharacterFeedPlayer.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/touch/PointerEvent.h"
#include "ui/widgets/AssetImage.h"

namespace Tovanel::UI {

// The navigator's balloon. It types a mention word by word; each waits for a tap, for a while, or for either.
class MentionView final : public Component, public TakesPointerClick {
  public:
    using Mention = Data::MentionTable::Mention;
    using MentionWord = Data::MentionTable::MentionWord;

    Routine<> DoShow(Mention mention);
    // Cuts the mention short.
    void Hide();
    // Ends it with the word that is being said, soon.
    void End();
    // Keeps the word for as long as it takes to read.
    void Hold();
    // As a tap does. False where it would change nothing.
    bool Hurry();
    // Leaves nothing to be seen, and takes touches as before.
    void Vanish();
    bool IsSeen() const { return _isSeen; }

    // Before it is typed.
    Event<const MentionWord&> OnShowWord;
    // With the mention's id, also for one that was cut short.
    Event<int32_t> OnShowFinished;

    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerClick(PointerEvent&) override;

    struct TextBalloonInfo {
        Types::MentionBalloonKind Kind{};
        Ref<SceneObject> Shape;
        FIELDS(Kind, Shape);
    };
    FIELDS(_characterIconImage, _nextMark, _commentText, _textBalloon, _textBalloonInfos, _tapMark, _autoMark,
           _fadeGroup);

  private:
    enum class TextState { Ready, Playing, Wait, Done };

    Routine<> Say(MentionWord word, bool hasNewIcon);
    Routine<> LoadIcon(int32_t iconId);
    void PlayBalloonAnimation(Types::MentionBalloonKind kind);
    void StopSound();

    Ref<AssetImage> _characterIconImage;
    Ref<Rectangle> _nextMark;
    Ref<UITextReference> _commentText;
    Ref<SceneObject> _textBalloon;
    std::vector<TextBalloonInfo> _textBalloonInfos;
    Ref<SceneObject> _tapMark, _autoMark;
    Ref<CanvasGroup> _fadeGroup;

    QuestCharacterFeedPlayer _textFeedPlayer;
    Types::MentionStepKind _stepKind{};
    TextState _textState = TextState::Ready;
    bool _requestHide = false, _isEnding = false;
    bool _isSeen = false;     // also while a new mention loads in an old one's place
    double _arrival = 0;      // when it came into view
    double _deadline = 0;     // of the word that has been said
    double _lastSeconds = 0;  // for which it can be read when the mention ends with it
    Sound::SoundSourceHandle _beforeSource;
    Animation _bounce;
};

}
