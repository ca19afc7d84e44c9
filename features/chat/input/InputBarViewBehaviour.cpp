/*
 * Runs the bar for the current talk: it takes text and stamps, and opens the panels for stamps,
 * emotes and channels. Notices from the talk mediator set the tint, hint, draft and wait, while
 * taps go through SetState, which moves the panels and the bar together. Text passes from
 * OnClickChatButton to OnTextInputEnd and TryTalk, and on to SendTalk, for world talks by way of a
 * confirmation window. Text that was cancelled, declined or refused returns to the drafts of its
 * talk, which are kept outside the bar and so outlast it.
 */
#include <deque>

#include "app/session/AccountAgent.h"
#include "data/events/Notices.h"
#include "data/savedata/SaveData.h"
#include "features/chat/input/ChatInput.h"
#include "features/chat/input/ConfirmTimeRestriction.h"
#include "features/chat/input/LauncherWindow.h"
#include "features/chat/input/TalkSelectorWindow.h"
#include "features/chat/model/TalkClock.h"
#include "features/chat/talk_tab/TalkLook.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "foundation/Reset.h"
#include "foundation/collections/OrderedMap.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/controls/Selection.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"
#include "world/mediators/hud/EmotionPanelMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

namespace {

using Types::ChatMessageType;
using World::ChatSubstance;
using World::Payload;
using World::TalkType;
using World::TalkValue;

constexpr int32_t WorldQuestionTextId = 100082010, CountdownTextId = 100083010;
constexpr double SlideSeconds = 0.2;

// What was written and not sent, or refused, in the order in which the field offers it. It outlasts a lost
// link to the servers.
Data::OfCharacter<Foundation::OrderedMap<TalkValue, std::deque<std::string>>> s_drafts;
const Foundation::OnReset s_reset([] { s_drafts = {}; });

// The strip at the foot of the field through which the player writes to the current talk, sends stamps, plays
// emotes and changes the channel.
class InputBarViewBehaviour final : public UIBehaviour {
  public:
    // Nothing uses these yet.
    void SetSortingOrder(int32_t order) {
        GetUIParent().Canvas().sortsAlone = true;
        GetUIParent().Canvas().sortingOrder = order;
    }
    void SetDefaultSortingOrder() {
        GetUIParent().Canvas().sortsAlone = false;
        GetUIParent().Canvas().sortingOrder = 0;
    }
    // Only the current talk and its wait decide that.
    void SetInputFieldEnable(bool) {}
    CALLS(SetSortingOrder, SetDefaultSortingOrder, SetInputFieldEnable);

    void OnCreated() override {
        TalkLook::LimitToOneMessage(_chatInput->InputField());
        _chatInput->EventDeactivate += Bind<&Self::OnTextInputEnd>(this);
        _stampLauncher->OnInputCallback += Bind<&Self::OnSelectStamp>(this);
        _emotionLauncher->OnInputCallback += Bind<&Self::OnSelectEmotion>(this);
        // Kept before the first tint, so that each talk's colour is mixed from the original and
        // not from the colour of the talk before.
        _fieldColor = _baseChatInputImage->GetColor();

        Wire(_chatButton, Bind<&Self::OnClickChatButton>(this));
        Wire(_stampButton, [this] { OpenLauncher(InputbarState::Stamp); });
        Wire(_emotionButton, [this] { OpenLauncher(InputbarState::Emotion); });
        // The button is switched off while emote input is blocked; a tap on it then brings a
        // notice instead of the panel.
        _emotionButton->OnDisableButtonClick += &Events::NotifyNotNow;
        Wire(_talkSelectorButton, [this] { OpenLauncher(InputbarState::TalkSelector); });
        Wire(_exitArea, Bind<&Self::CloseLauncher>(this));
        Wire(_resizeButton, OnClickResizeButton);
    }

    void OnStart() override {
        _talk.Register();
        _talk.Hear(&World::TalkAgencyMediator::NotifySetCurrentTalkHandler,
                   Bind<&Self::OnReceiveSetCurrentTalkNotify>(this));
        _talk.Hear(&World::TalkAgencyMediator::NotifyChangedRestriction,
                   Bind<&Self::OnReceiveChangedRestrictionNotify>(this));
        // The handlers above hear of later changes only, so the talk that is already current is
        // asked for once and put through the same path. Without an answer a default TalkValue
        // stands in.
        OnReceiveSetCurrentTalkNotify(_talk->RequestCurrentTalk().value_or(TalkValue()));
        Start(Initialize());
    }

    void OnEnd() override { Unregister(_talk, _emotions); }

    void CloseLauncher() { SetState(InputbarState::NonSelected); }

    FIELDS_AFTER(UIBehaviour, _toBar, _toLauncher, _worldConfirmation, _chatInput, _suitableKeyboard,
                 _chatButton, AS(_baseChatInputImage, "baseImage"), AS(_activeChatInputImage, "activeImage"),
                 _tint, _hintText, _hints, _unnamedOther, AS(_outRangeGraphic, "outRange"), _restrictionCover,
                 _restrictionText, _stampLauncher, _emotionLauncher, _talkSelector, _stampButton,
                 _emotionButton, _talkSelectorButton, _resizeButton, _exitArea);

  private:
    using Self = InputBarViewBehaviour;
    enum class InputbarState { NonSelected, Stamp, Emotion, Text, TalkSelector };

    Routine<> Initialize() {
        using World::EmotionPanelMediator;
        co_await _emotions.Registered();
        _emotions.Hear(&EmotionPanelMediator::NotifyPlayerEmotionBagUpdate,
                       [this](const std::vector<int32_t>& ids) {
                           // Ids in the update are switched on, and none is switched off for being
                           // absent. The update may come before the panel was ever opened;
                           // EnableSlot then builds the pages first.
                           for (const int32_t id : ids) _emotionLauncher->EnableSlot(id, true);
                       });
        _emotions.Hear(&EmotionPanelMediator::NotifyBlockEmotionInputAccess,
                       [this](bool isBlock) { _emotionButton->SetInteractable(!isBlock); });
        // Its panels lie over the rest of their layer.
        ++GetUIParent().Canvas().sortingOrder;
        _talkSelectorButton->Object().SetActive(App::AccountAgent::Get().IsTutorialCompleted());
    }

    // Everything that depends on the talk is renewed here. The wait is asked for again with each
    // change, because notices about the waits of other talks are dropped in
    // OnReceiveChangedRestrictionNotify.
    void OnReceiveSetCurrentTalkNotify(TalkValue talkValue) {
        _currentTalk = talkValue;
        _baseChatInputImage->SetColor(TalkLook::Tinted(_fieldColor, talkValue.Type, _tint));
        // The type's number is the index into _hints, so the list needs an entry for every type
        // that can become current: at() throws beyond its end.
        _hintText->SetText(Format(_hints.at(size_t(talkValue.Type)), OtherName()));
        _talk->RequestTalkRestrictionTime(talkValue.Type, Bind<&Self::UpdateRestriction>(this));
        // While the player is typing, the field belongs to _talkWrittenTo, and a draft of the new
        // talk would overwrite the text. OnTextInputEnd shows that draft later.
        if (_currentState != InputbarState::Text) ShowDraft();
    }

    // The bar lies under every page, also under somebody else's profile: it says to whom it speaks.
    std::string OtherName() const {
        // Other kinds of talk have no single partner, so their hint is formatted with an empty
        // name.
        if (_currentTalk.Type != TalkType::Direct) return "";
        World::Receiver<World::DirectTalkRoomCacheMediator> cache;
        cache.Register();
        const auto rooms = World::AskNow(cache->RequestDirectTalkList);
        const auto* const room = rooms ? FirstWith(*rooms, &Types::ChatRoom::Id, _currentTalk.Id) : nullptr;
        const auto* const other =
            room ? ChatRoomExt::OtherCharacter(*room, App::AccountAgent::CurrentCharacterId()) : nullptr;
        return other ? other->Name : _unnamedOther;
    }

    void OnReceiveChangedRestrictionNotify(TalkType type, int64_t until) {
        if (type == _currentTalk.Type) UpdateRestriction(until);
    }

    void UpdateRestriction(int64_t until) { _countdown.Start(*this, DoUpdateRestriction(until)); }

    // Counts down to a time in milliseconds on the clock of TalkNow. With 125000 left, seconds is
    // 125 and the text gets 2 and 5. During the last 999 it gets 0 and 0 and the bar is still
    // blocked. A time that has already passed skips the loop and lifts the wait at once.
    Routine<> DoUpdateRestriction(int64_t until) {
        while (until > World::TalkNow()) {
            const int64_t seconds = (until - World::TalkNow()) / 1000;
            _restrictionText->SetText(TalkLook::Text(CountdownTextId, seconds / 60 % 60, seconds % 60));
            ShowRestriction(true);
            co_await NextFrame();
        }
        ShowRestriction(false);
    }

    // A talk of type None or Recruitment is covered even without a wait, but then no countdown is
    // shown. The emote button is left alone, since emotes are not sent to a talk.
    void ShowRestriction(bool isWaiting) {
        const bool blocked =
            isWaiting || _currentTalk.Type == TalkType::None || _currentTalk.Type == TalkType::Recruitment;
        _restrictionText->Object().SetActive(isWaiting);
        _restrictionCover->SetActive(blocked);
        _stampButton->SetInteractable(!blocked);
    }

    // A second tap closes it.
    void OpenLauncher(InputbarState request) {
        if (request == _currentState) return CloseLauncher();
        if (request == InputbarState::TalkSelector) _talkSelector->Setup();
        SetState(request);
    }

    // The one place where the state changes, so that panels, bar and highlights can't disagree.
    // Every panel is told whether it is the open one, which also closes the one that was open
    // before.
    void SetState(InputbarState state) {
        _currentState = state;
        const std::pair<InputbarState, Component*> panels[] = {
            {InputbarState::Stamp, _stampLauncher.Get()},
            {InputbarState::Emotion, _emotionLauncher.Get()},
            {InputbarState::TalkSelector, _talkSelector.Get()}};
        for (const auto& [itsState, panel] : panels) Slide(panel->Object(), itsState == state);
        const bool hasLauncher = state != InputbarState::NonSelected && state != InputbarState::Text;
        // The exit area's active flag tells whether a launcher was open until now, so it must be
        // compared before the next line sets it. Going from Stamp to Emotion finds it active
        // already and plays no transition, while going from Stamp to Text plays _toBar.
        if (hasLauncher != _exitArea->Object().IsActive()) Transition(hasLauncher ? _toLauncher : _toBar);
        _exitArea->Object().SetActive(hasLauncher);
        _activeChatInputImage->SetActive(state == InputbarState::Text);
        _outRangeGraphic->SetActive(state == InputbarState::Text);
    }

    // Up out of the bar, or back into it.
    static void Slide(SceneObject& panel, bool isOpen) {
        // SetState calls this for all the panels each time; one that is closed already has nothing
        // to animate.
        if (!isOpen && !panel.IsActive()) return;
        Rectangle& area = Need(panel.Get<Rectangle>());
        // A slide still under way is stopped first, so that two animations don't pull the same
        // panel in opposite directions after quick taps.
        KillAllOf(area);
        panel.SetActive(true);
        // An open panel rests one panel height above its closed place: with a height of 300 it
        // goes from 0 to 300. When closing, it stays active until the slide is over, or it would
        // vanish at once.
        AnimateAnchoredPosition(area, {0, isOpen ? area.Height() : 0}, SlideSeconds)
            .Target(&area)
            .OnComplete([&panel, isOpen] { panel.SetActive(isOpen); });
    }

    void OnClickChatButton() {
        SetState(InputbarState::Text);
        // Fixed for the whole edit. A change of the current talk while typing must not send the
        // text to somebody else.
        _talkWrittenTo = _currentTalk;
        // The field holds it now.
        if (auto& drafts = (*s_drafts)[_currentTalk]; !drafts.empty()) drafts.pop_front();
        _chatInput->Activate(_suitableKeyboard);
    }

    void OnTextInputEnd(const std::string& text, bool wasCanceled) {
        const bool saysSomething = !IsBlank(text);
        // Kept before the check below, so that unsent text isn't lost when the edit ends because
        // the bar is being switched off or destroyed. It goes to the front, the place from which
        // OnClickChatButton took the draft: with drafts A and B, opening leaves B, and cancelling
        // gives A and B again.
        if (wasCanceled && saysSomething) (*s_drafts)[_talkWrittenTo].push_front(text);
        if (!IsEnable() || Object().IsDying()) return;
        // If a launcher was opened during the edit, the state is no longer Text, and resetting it
        // would close that launcher.
        if (_currentState == InputbarState::Text) SetState(InputbarState::NonSelected);
        // The field gets the next draft of the current talk, or is emptied, whether the text was
        // sent or not.
        ShowDraft();
        if (wasCanceled) return;
        // Return begins the next message.
        Selection::Select(&_chatButton->Object());
        if (saysSomething)
            TryTalk(_talkWrittenTo, ChatMessageType::Message, Payload::CreateMessageJson(text));
    }

    // Looks at the first draft without taking it out; it leaves the queue when the player opens
    // the field.
    void ShowDraft() {
        const auto& drafts = (*s_drafts)[_currentTalk];
        _chatInput->InputField().SetText(drafts.empty() ? "" : drafts.front());
    }

    void OnSelectStamp(int32_t stampId) {
        // A panel that is sliding away still takes taps.
        if (_currentState != InputbarState::Stamp) return;
        TryTalk(_currentTalk, ChatMessageType::Stamp, Payload::CreateStampJson(stampId));
        CloseLauncher();
    }

    void OnSelectEmotion(int32_t masterEmotionId) {
        if (_currentState != InputbarState::Emotion) return;
        // Emotes go straight to their own mediator, past TryTalk, so neither the confirmation nor
        // the wait of a talk applies to them.
        _emotions->RequestPlayerExecuteEmotion(masterEmotionId);
        CloseLauncher();
    }

    static void OnClickResizeButton() {
        if (GeneralInformationAdjuster::Exists()) GeneralInformationAdjuster::Get(false)->AutoResize();
    }

    void TryTalk(TalkValue to, ChatMessageType type, const std::string& json) {
        const ChatSubstance talk = World::ChatUtility::CreateChatSubstance(to, type, json);
        // Only posts to the world are confirmed first; everything else is sent at once.
        if (to.Type != TalkType::World) return SendTalk(talk);
        Start(ConfirmAndSend(talk));
    }

    // Takes the talk by value, since the routine goes on after TryTalk and its local have gone.
    Routine<> ConfirmAndSend(ChatSubstance talk) {
        const ConfirmTimeRestrictionOrder order{TalkLook::Text(WorldQuestionTextId), talk};
        const WindowExit exit = co_await OpenWindow(_worldConfirmation, this, order);
        const auto* const answered = exit.Value<ChatSubstance>();
        if (answered && exit.Param == order.ResultParam_Yes) {
            // What the window handed back is sent, because its words have been checked. Otherwise
            // the player's own wording is given back, so a draft never holds the altered text.
            SendTalk(*answered);
        } else {
            GiveBack(talk);
        }
    }

    void SendTalk(const ChatSubstance& talk) {
        // The talk is copied into the callback, because the result comes after the caller's object
        // may be gone. WhileAlive keeps a late result from reaching a bar that no longer exists.
        const auto onFinish = [this, talk](Types::ChatResult result) {
            if (result == Types::ChatResult::Success) return;
            TellWhyNotSent(result);
            GiveBack(talk);
        };
        if (talk.Type == World::ChatSubstanceType::Stamp) {
            _talk->RequestTalkSendStamp(talk.TalkValue, talk.Stamp.stamp_id, WhileAlive(*this, onFinish));
        } else if (talk.Type == World::ChatSubstanceType::Message) {
            _talk->RequestTalkSendMessage(talk.TalkValue, talk.Message.message, WhileAlive(*this, onFinish));
        }
    }

    // What the player has written meanwhile goes before it.
    void GiveBack(const ChatSubstance& talk) {
        // An empty message, as when there is only a stamp, leaves no draft. The text returns to
        // the talk it was meant for, even if another one is current by now.
        if (!talk.Message.message.empty()) (*s_drafts)[talk.TalkValue].push_back(talk.Message.message);
        if (_currentState != InputbarState::Text) ShowDraft();
    }

    UITransitionDestination _toBar, _toLauncher;
    Door _worldConfirmation;
    Ref<ChatInput> _chatInput;
    KeyboardKind _suitableKeyboard = KeyboardKind::Default;
    Ref<UIButton> _chatButton, _stampButton, _emotionButton, _talkSelectorButton, _resizeButton, _exitArea;
    Ref<Graphic> _baseChatInputImage;
    float _tint = 0;
    Ref<TextElement> _hintText, _restrictionText;
    std::vector<std::string> _hints;  // by TalkType
    std::string _unnamedOther;
    Ref<SceneObject> _activeChatInputImage, _outRangeGraphic, _restrictionCover;
    Ref<LauncherWindow> _stampLauncher, _emotionLauncher;
    Ref<TalkSelectorWindow> _talkSelector;

    World::Receiver<World::TalkAgencyMediator> _talk;
    World::Receiver<World::EmotionPanelMediator> _emotions;
    Color _fieldColor{};
    // Changed by SetState alone. The handlers of the launchers and of the text field compare it to
    // tell whether their input still counts.
    InputbarState _currentState = InputbarState::NonSelected;
    // What is being typed goes to the talk in which it was begun.
    TalkValue _currentTalk, _talkWrittenTo;
    RoutineSlot _countdown;
};
COMPONENT(InputBarViewBehaviour);

// While one of its panels is open, the back key closes that.
class OpenLauncherBehaviour final : public UIBehaviour, public ICloseTriggerReceiver {
  public:
    // Closing goes through the bar, so that its state, exit area and transition change along with
    // the panel.
    void OnCloseTriggered() override { Need(FindUIBehaviour<InputBarViewBehaviour>()).CloseLauncher(); }
    FIELDS_AFTER(UIBehaviour);
};
COMPONENT(OpenLauncherBehaviour);

}

}
