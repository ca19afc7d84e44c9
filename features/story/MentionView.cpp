/*
 * Queues the mentions that the mediator announces and plays them in a balloon, word by word.
 * MentionViewModel keeps the queue and the one balloon; the view's DoShow goes through the words,
 * and Say loads icon and sound, feeds the text and waits for a tap or a deadline. Hide, End, Hurry
 * and Hold steer these routines through flags, the text state and the deadline, which Say and
 * DoShow check between their waits.
 */
#include "features/story/MentionView.h"

#include <deque>

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/Races.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/BackKey.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/HandsRest.h"
#include "world/mediators/menus/MentionViewMediator.h"

namespace Tovanel::UI {

COMPONENT(MentionView);

using Types::MentionStepKind;

namespace {

// A tap that meets the balloon as it comes was meant for what it has covered.
constexpr double ArrivalSeconds = 0.6;
// So long a word stands when nothing follows it, and so long for each of its characters.
constexpr double LastWordSeconds = 1, SecondsPerCharacter = 0.1;
// A hand may be on its way to a word that has just gone by itself.
constexpr double RestSeconds = 1;

// Shows the world's mentions one at a time: a new one cuts the running one short.
class MentionViewModel final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    Ref<SceneObject> mentionViewParent;
    Asset<MentionView> mentionViewPrefab;
    Ref<CanvasGroup> group;
    FIELDS_AFTER(UIBehaviour, mentionViewParent, mentionViewPrefab, group);

    void OnStart() override {
        _mentionViewInstance = Instantiate(mentionViewPrefab, mentionViewParent.Get());
        _mentionViewInstance->Object().SetActive(false);
        _listening.Start(*this, Listen());
        Foundation::EventBus::Subscribe<BackKeyEvent>(Bind<&MentionViewModel::OnBackKey>(this));
    }

    void OnEnd() override {
        Foundation::EventBus::Unsubscribe<BackKeyEvent>(Bind<&MentionViewModel::OnBackKey>(this));
        _listening.Stop();
        _currentTask.Stop();
        // The stopped DoShow can no longer lower this itself. Left true, a later mention would
        // only be queued and never started.
        _isShowing = false;
        _showQueue.clear();
        _mentions.Unregister();
        if (_mentionViewInstance) Destroy(&_mentionViewInstance->Object());
    }

    // The balloon would lie over a menu: he goes on when that has closed.
    void OnUpdate() override {
        const bool isInView = IsInView();
        group->SetAlpha(isInView ? 1 : 0);
        group->SetTakesHits(isInView);
        if (!isInView) _mentionViewInstance->Hold();
    }

  private:
    static bool IsInView() { return Need(UIManager::Get()).IsFieldInView(); }

    Routine<> Listen() {
        co_await _mentions.Registered();
        _mentions.Hear(&World::MentionViewMediator::NotifyShowMention,
                       Bind<&MentionViewModel::OnReceiveShowMentionNotify>(this));
        _mentions.Hear(&World::MentionViewMediator::NotifyHideMention,
                       Bind<&MentionViewModel::OnReceiveHideMentionNotify>(this));
        _mentions.Hear(&World::MentionViewMediator::NotifyEndMention,
                       Bind<&MentionViewModel::OnReceiveEndMentionNotify>(this));
    }

    bool OnBackKey(BackKeyEvent& key) {
        // Hurry is not even called when somebody else has taken the key, and the key is taken here
        // only if Hurry had a use for it.
        key.IsTaken = key.IsTaken || _mentionViewInstance->Hurry();
        return true;
    }

    void OnReceiveShowMentionNotify(const MentionView::Mention& mention) {
        _showQueue.push_back(mention);
        // Hide ends the running mention, and the loop in DoShow then fetches the new one from the
        // queue.
        if (_isShowing) return _mentionViewInstance->Hide();
        _currentTask.Start(*this, DoShow());
    }

    void OnReceiveHideMentionNotify() {
        // Emptied before hiding, so that the loop in DoShow finds nothing to go on with.
        _showQueue.clear();
        _mentionViewInstance->Hide();
    }

    void OnReceiveEndMentionNotify() {
        // Nobody is reading below a menu.
        if (IsInView()) {
            _mentionViewInstance->End();
        } else {
            _mentionViewInstance->Hide();
        }
    }

    Routine<> DoShow() {
        _isShowing = true;
        _mentionViewInstance->Object().SetActive(true);
        while (!_showQueue.empty()) {
            MentionView::Mention next = std::move(_showQueue.front());
            _showQueue.pop_front();
            co_await _mentionViewInstance->DoShow(std::move(next));
        }
        // Lowered before the rest below: a mention that arrives meanwhile must start the task
        // anew, as the loop that reads the queue has ended.
        _isShowing = false;
        _mentions->NotifyMentionHidden();
        // Who wants to hurry the last word would touch the panel's tabs below it.
        _mentionViewInstance->Vanish();
        co_await HandsRest(RestSeconds);
        _mentionViewInstance->Object().SetActive(false);
    }

    World::Receiver<World::MentionViewMediator> _mentions;
    Ref<MentionView> _mentionViewInstance;
    std::deque<MentionView::Mention> _showQueue;
    bool _isShowing = false;
    RoutineSlot _listening, _currentTask;
};
COMPONENT(MentionViewModel);

}

void MentionView::OnCreated() {
    const glm::vec2 start = _nextMark->AnchoredPosition(), swing(5, 0);
    const auto move = [this](glm::vec2 to, double seconds) {
        return Animate([this] { return _nextMark->AnchoredPosition(); },
                       [this](glm::vec2 place) { _nextMark->SetAnchoredPosition(place); }, to, seconds);
    };
    // From 5 left of its place to 5 right in 0.2 seconds and back in 0.5, without end.
    MakeSequence()
        .Append(move(start + swing, 0.2).From(start - swing))
        .Append(move(start - swing, 0.5))
        .Loops(-1)
        .Target(this);
}

void MentionView::OnDisabled() {
    if (_fadeGroup) Vanish();
}

void MentionView::Vanish() {
    _fadeGroup->SetAlpha(0);
    // Hurry refuses from here on, and the next word to show counts as a new arrival.
    _isSeen = false;
}

Routine<> MentionView::DoShow(Mention mention) {
    // Cleared for each mention, so a Hide or End meant for the former one does not cut this one.
    _requestHide = _isEnding = false;
    _stepKind = mention.StepKind;
    const bool takesTaps = _stepKind != MentionStepKind::Wait;
    _autoMark->SetActive(!takesTaps);
    _tapMark->SetActive(takesTaps);
    _nextMark->Object().SetActive(takesTaps);
    _commentText->SetText({});
    _fadeGroup->SetAlpha(0);
    co_await EndOfFrame();

    int32_t iconId = -1;
    for (const MentionWord& word : mention.Words) {
        // The exchange stores the new id and returns the old one, so only a change loads an icon:
        // ids 7, 7, 9 load, keep, load.
        co_await Say(word, std::exchange(iconId, word.IconId) != word.IconId);
        if (_requestHide || _isEnding) break;
    }
    // Reached after a break as well, so a mention cut short also gives up its icon and sound and
    // reports that it has finished.
    _characterIconImage->Release();
    StopSound();
    OnShowFinished.RaiseSafely(mention.ID);
}

Routine<> MentionView::Say(MentionWord word, bool hasNewIcon) {
    // While the state is Ready, Hurry has nothing to skip.
    _textState = TextState::Ready;
    if (hasNewIcon) co_await LoadIcon(word.IconId);
    Foundation::OwnedHandle<Asset<Sound::SoundEntry>> sound;
    if (const auto* row = Data::Master().SoundEffectTable->Find(word.SoundEffectId); row && !_requestHide) {
        // Awaited before the balloon shows, so that sound and word begin together. A word without
        // a row in the table goes on silently.
        sound = Foundation::AssetSystem::LoadAssetAsync<Sound::SoundEntry>(row->SoundEntryPath);
        co_await *sound;
    }
    if (_requestHide || _isEnding) co_return;

    _fadeGroup->SetAlpha(1);
    // Only the first word after Vanish sets the arrival, so later words of a mention can be tapped
    // at once.
    if (!std::exchange(_isSeen, true)) _arrival = Clock::GameTime();
    OnShowWord.RaiseSafely(word);
    PlayBalloonAnimation(word.BalloonKind);
    if (sound.HasSucceeded() && Sound::SoundManager::Exists()) {
        // Only a new sound stops the former one; a word without its own lets it play on.
        StopSound();
        _beforeSource = Sound::SoundManager::Get(false)->PlaySoundEntry(*sound->Result(), glm::vec3(0));
    }
    if (_requestHide || _isEnding) co_return;

    const auto& parameters = *Data::Master().CommonParametersTable;
    const float waitDuration = parameters.MentionTextWaitDuration();
    _textState = TextState::Playing;
    _textFeedPlayer.Initialize();
    co_await _textFeedPlayer.CharacterFeedAnime(word.Text, parameters.MentionTextFeedSpeed(), _commentText);
    // An ending mention goes on from here, unlike a hidden one: its word still stands for
    // _lastSeconds.
    if (_requestHide) co_return;

    _textState = TextState::Wait;
    // 6 characters would give 0.6 seconds and are raised to 1; 25 give 2.5.
    _lastSeconds = std::max(LastWordSeconds, SecondsPerCharacter * Utf16Length(word.Text));
    _deadline = Clock::GameTime() + (_isEnding ? _lastSeconds : waitDuration);
    // Tap waits for Hurry alone until End is called, Wait goes by the deadline since Hurry refuses
    // it, and other kinds take whichever comes first. Hide sets Done and so releases them all.
    co_await Until([&] {
        return _textState == TextState::Done ||
               ((_stepKind != MentionStepKind::Tap || _isEnding) && Clock::GameTime() >= _deadline);
    });
}

Routine<> MentionView::LoadIcon(int32_t iconId) {
    const auto* const row = Data::Master().CharacterIconTable->Find(iconId);
    if (!row)
        Log::Error("キャラクターアイコンデータ<" + Data::MasterIdUtility::MasterIdToString(iconId) +
                   ">が見つかりません。");
    _characterIconImage->Setup(row ? row->IconPath : "");
    const AssetImage::Load load = _characterIconImage->Handle();
    // An invalid handle ends the wait too, or a load that never began would hold the word for
    // good.
    co_await Until([&] { return !load.IsValid() || load.IsCompleted(); });
}

void MentionView::PlayBalloonAnimation(Types::MentionBalloonKind kind) {
    bool isFound = false;
    for (const TextBalloonInfo& info : _textBalloonInfos) {
        info.Shape->SetActive(info.Kind == kind);
        isFound |= info.Kind == kind;
    }
    if (!isFound)
        Log::Error("吹き出し<" + NameOf(kind) +
                   ">がありません。吹き出しのテンプレートの設定を確認してください。");
    // Two bounces at once would both set the scale. The new one starts from 1, not from the
    // present size, and goes to 1.1 and back.
    _bounce.Kill();
    const auto scale = [this](float size) { _textBalloon->SetLocalScale(glm::vec3(size)); };
    _bounce = Animate([] { return 1.0f; }, scale, 1.1f, 0.1).Loops(2, LoopMode::BackAndForth).Target(this);
}

void MentionView::StopSound() {
    if (_beforeSource.IsValid()) _beforeSource.Stop(0);
}

void MentionView::OnPointerClick(PointerEvent&) {
    // With an arrival at 10.0, a tap at 10.4 is ignored and one at 10.7 counts. The back key calls
    // Hurry directly and has no such delay.
    if (Clock::GameTime() >= _arrival + ArrivalSeconds) Hurry();
}

bool MentionView::Hurry() {
    // False tells OnBackKey to leave the key to others.
    if (!_isSeen || _stepKind == MentionStepKind::Wait) return false;
    if (_textState == TextState::Playing) _textFeedPlayer.Skip();
    if (_textState == TextState::Wait) _textState = TextState::Done;
    return true;
}

void MentionView::End() {
    _isEnding = true;
    _textFeedPlayer.Skip();
    // Only ever brings the deadline nearer: at 20 with _lastSeconds 2, a deadline of 25 becomes
    // 22, and one of 21 stays.
    _deadline = std::min(_deadline, Clock::GameTime() + _lastSeconds);
}

// The reverse of End, only ever later: at 20 with _lastSeconds 2, a deadline of 21 becomes 22.
// Called on each update below a menu, it leaves the word that long after the menu closes.
void MentionView::Hold() { _deadline = std::max(_deadline, Clock::GameTime() + _lastSeconds); }

void MentionView::Hide() {
    // Raised before the feed is skipped, so that Say finds it when the feed returns.
    _requestHide = true;
    _textFeedPlayer.Skip();
    _textState = TextState::Done;
}

}
