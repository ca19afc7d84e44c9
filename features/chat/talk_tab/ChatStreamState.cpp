#include "features/chat/talk_tab/ChatStreamState.h"

#include "app/session/AccountAgent.h"
#include "data/events/DialogEvents.h"
#include "features/chat/model/TalkClock.h"
#include "features/chat/talk_tab/ChatListItemViews.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/framework/overlays/BriefBlock.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

using World::AskNow;
using World::ChatSubstance;
using World::TalkValue;
using ItemType = ChatListItemViewBase::ItemType;

namespace {

constexpr int32_t NoProfilesYetNotificationId = 140030000;
// Overflow, date and unread: they change when the oldest entry goes.
constexpr int TopBars = 3;

}

void ChatStreamState::OnCreated() {
    TalkContentState::OnCreated();
    Sheet().OnEnable += WhileAlive(*this, [this] { NotifyFromEnableListener(true); });
    Sheet().OnDisable += WhileAlive(*this, [this] { NotifyFromEnableListener(false); });
}

void ChatStreamState::OnStart() {
    Register(_blocked, _talk);
    _blocked.Hear(&World::NgCharacterMediator::NotifyNgCharacterList,
                  Bind<&ChatStreamState::OnNotifyNgCharacterList>(this));
    _opening = Need(GeneralInformationAdjuster::Get(false)).Opened.Add([this] {
        if (!GeneralInformationAdjuster::IsPageInView()) GoToNews();
    });
}

void ChatStreamState::OnEnd() {
    _setup.Stop();
    _opening.End();
    Unregister(_blocked, _talk);
}

Routine<> ChatStreamState::SetupRoutine(TalkValue room) {
    _talk->RequestSetCurrentTalk(room);
    StopFollowing();
    const std::shared_ptr<World::ChatLog> log =
        AskNow(_talk->RequestTalkLog, room.Type, room.Id).value_or(nullptr);
    if (!log) co_return;
    RoutineHandle history;
    if (!log->Imported()) {
        history = _history.Start(*this, Import(room, log));
        co_await BlockBriefly(history);
    }

    if (std::exchange(_talkValue, room) != room) {
        _isAnotherRoom = true;
        _readedTimeStamp = TalkRecord::Get_ReadedTime(room);
    } else {
        GoToNews();
    }
    _chatLog = log;
    _following = log->OnReceiveNotify.Add(Bind<&ChatStreamState::OnAddedMessage>(this));
    TakeAll();
    ShowChanges();
    // What is said meanwhile is seen. The past takes its place before it.
    co_await World::EndsInTime(history);
    // An empty room says so itself.
    if (!log->Imported() && log->Count() > 0) Events::NotifyNotLoaded();
}

// Without it the room shows what has come live, and the next visit asks again.
Routine<> ChatStreamState::Import(TalkValue room, std::shared_ptr<World::ChatLog> log) {
    auto history = co_await Ask(_talk->RequestTalkHistory, room);
    if (!history) co_return;
    log->RegisterHistory(history.Value<0>(), std::move(history.Value<1>()));
    if (_chatLog == log) TakeAll();
}

void ChatStreamState::TakeAll() {
    _substances.EmbellishFull(*_chatLog, _readedTimeStamp, [this](int64_t sender) {
        return AskNow(_blocked->RequestNgCharacterContains, sender).value_or(false);
    });
    _areRowsOutdated = true;
    if (_isSeen) ReadAll();
}

bool ChatStreamState::ReadAll() {
    const int count = _substances.Count();
    return TalkRecord::Get_Read(_talkValue, count > 0 ? _substances.At(count - 1).TimeStamp : 0);
}

void ChatStreamState::OnNotifyNgCharacterList(const std::vector<int64_t>&) {
    if (_chatLog) TakeAll();
}

void ChatStreamState::StopFollowing() {
    _following.End();
    _chatLog = nullptr;
}

void ChatStreamState::Cleanup() {
    _setup.Stop();
    StopFollowing();
    _talkValue = {};
    _readedTimeStamp = TalkRecord::AllRead;
    _substances.Clear();
    _areRowsOutdated = true;
}

void ChatStreamState::OnAddedMessage(const ChatSubstance& message) {
    if (_isSeen) TalkRecord::Get_Read(_talkValue);
    _readedTimeStamp = TalkRecord::Get_ReadedTime(_talkValue);
    // Left out for want of an answer, it comes with the list of the blocked.
    if (AskNow(_blocked->RequestNgCharacterContains, message.CharacterId).value_or(true)) return;
    _hasSpoken |= message.CharacterId == App::AccountAgent::CurrentCharacterId();
    // Among older ones, where it was missed.
    if (_chatLog->At(_chatLog->Count() - 1).TimeStamp != message.TimeStamp) return TakeAll();
    _newItems += _substances.Add(*_chatLog, message, _readedTimeStamp);
}

void ChatStreamState::OnUpdate() {
    FollowView();
    ShowChanges();
}

bool ChatStreamState::IsAtNewest() const { return !_listView->IsInitialized() || _listView->IsAtStart(); }

// What has come meanwhile is read as it comes into view, and begins below a bar, which goes when the page
// does. Who looks at older messages, or at a window, doesn't see it yet.
void ChatStreamState::FollowView() {
    const bool isInView = _isVisible && GeneralInformationAdjuster::IsPageInView();
    if (std::exchange(_isInView, isInView) && !isInView && !_isAnotherRoom) {
        _readedTimeStamp = TalkRecord::Get_ReadedTime(_talkValue);
        MoveUnreadBar();
    }
    const bool isSeen = isInView && !Need(UIBlocker::Get()).IsShown() && (_isAnotherRoom || IsAtNewest());
    if (std::exchange(_isSeen, isSeen) || !isSeen) return;
    _areRowsOutdated |= _isAnotherRoom;
    _readedTimeStamp = TalkRecord::Get_ReadedTime(_talkValue);
    if (ReadAll()) MoveUnreadBar();
}

void ChatStreamState::MoveUnreadBar() {
    _substances.RemoveUnreadBar();
    _substances.InsertUnreadBar(_readedTimeStamp);
    _areRowsOutdated = true;
}

// Whoever comes back, or taps the mark, looks for what is new, and not for the older messages that he was
// reading before.
void ChatStreamState::GoToNews() {
    const TalkRecord* const record = TalkRecord::Instance();
    if (record && record->IsUnRead(_talkValue)) _listView->GoToStart();
}

void ChatStreamState::NotifyFromEnableListener(bool enable) {
    if (enable) GoToNews();
    _isVisible = enable;
    FollowView();
    if (_talkValue != TalkValue()) {
        _areRowsOutdated = true;
        OnVisible(enable);
    }
    ShowChanges();
}

void ChatStreamState::DropPostsOlderThan(int64_t milliseconds) {
    if (!_chatLog) return;
    const int64_t limit = World::TalkNow() - milliseconds;
    _chatLog->RemoveAll(
        [&](const ChatSubstance& it) { return it.RecruitmentState && it.TimeStamp <= limit; });
}

void ChatStreamState::ShowChanges() {
    if (!_isVisible) return;
    ShowWhetherEmpty();
    if (!_newItems && !_areRowsOutdated) return;
    VirtualList& list = *_listView;
    const int count = _substances.Count(), added = std::exchange(_newItems, 0);
    const bool wasAtNewest = IsAtNewest();
    const bool hasSpoken = std::exchange(_hasSpoken, false);
    if (added && list.IsInitialized()) {
        list.Prepend(added, count);
        for (int row = count - TopBars; row < count; ++row) list.Refresh(row);
    }
    if (std::exchange(_areRowsOutdated, false))
        ScrollListExt::Initialize(list, count, Bind<&ChatStreamState::OnGetItemByIndex>(this));
    if (wasAtNewest || hasSpoken || _isAnotherRoom) list.GoToStart();
    // What is unread in an empty room has yet to come, and a collapsed panel has no room to show it.
    if (_isSeen && count > 0 && std::exchange(_isAnotherRoom, false)) GoToFirstUnread();
}

void ChatStreamState::ShowWhetherEmpty() {
    const bool isEmpty = _substances.Count() == 0 && _chatLog && !_chatLog->OwnMessages;
    _goZeroContentsText->SetActive(isEmpty && _chatLog->Imported());
    if (_unloadedText) _unloadedText->SetActive(isEmpty && !_chatLog->Imported() && !_setup.Running());
}

// The bar comes to the top, with the unread messages below it.
void ChatStreamState::GoToFirstUnread() {
    const std::optional<int> bar = _substances.UnreadBarIndex();
    if (!bar) return;
    const float barHeight = Need(_listView->templates[size_t(ItemType::Unread)]->Get<Rectangle>()).Height();
    _listView->GoTo(_substances.Count() - 1 - *bar, _listView->View()->Viewport()->Height() - barHeight);
}

// Row 0 is the newest that the list knows of.
VirtualRow* ChatStreamState::OnGetItemByIndex(VirtualList& list, int index) {
    const int position = _substances.Count() - 1 - _newItems - index;
    if (index < 0 || position < 0) return nullptr;
    const ChatSubstance& item = _substances.At(position);
    const int kind = int(ChatListItemViewBase::ItemTypeOf(item));
    VirtualRow* const row = list.NewRow(kind);
    auto* const view = row ? row->Object().Get<ChatListItemViewBase>() : nullptr;
    if (!view) {
        Log::Info(Format("{6} is null: ({0},{1}) ({2} : {3}) {4}/{5}", _talkValue.Type, _talkValue.Id,
                         item.Type, kind, position, _substances.Count(), row ? "view" : "item"));
        return nullptr;
    }
    view->Setup(item);
    view->OnClickAction = Bind<&ChatStreamState::OnClickTalkItem>(this);
    return row;
}

void ChatStreamState::OnClickTalkItem(const ChatSubstance& item) {
    if (!App::AccountAgent::Get().IsTutorialCompleted())
        return Events::SimpleNotificationEvent::Post(NoProfilesYetNotificationId);
    _characterIdForProfile = item.CharacterId;
    ShowWindow("CharacterProfileUI", this);
}

}
