/*
 * Lists the player's direct rooms and group rooms. Notices from the caches, the block list and the
 * talk record ask for a build; a build gets the rooms from the derived class, stores them and sets
 * up the virtual list, which then fetches its rows by index. Messages that arrive meanwhile go
 * straight to the rows that exist. The last list that came is kept when a later request fails.
 * Derived pages register their own receivers before they call the base's OnStart, as the first
 * build may need them at once.
 */
#include "data/events/Notices.h"
#include "data/util/RoutineQueue.h"
#include "features/chat/model/ChatLog.h"
#include "features/chat/records/TalkRecord.h"
#include "features/chat/talk_tab/PrivateListItems.h"
#include "features/chat/talk_tab/TalkState.h"
#include "features/social/DescriptionOrders.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/overlays/BriefBlock.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/units/AreaCharactersMediator.h"

namespace Tovanel::UI {

namespace {

using World::TalkValue;
using Models = std::vector<ChatRoomPlus>;

// A page that lists the player's rooms of one kind. While it is shown, no room is the current talk.
class TalkListState : public TalkContentState {
  public:
    void OnStart() override {
        _isEntering = true;
        Register(_talk, _blocked);
        _talk.Hear(&World::TalkAgencyMediator::NotifyTalk,
                   [this](TalkValue room, const World::ChatSubstance& it) {
                       // Filtered once here, so the rows need not know who is blocked.
                       if (!IsBlocked(it.CharacterId)) _notifyRows.Raise(room, it);
                   });
        _blocked.Hear(&World::NgCharacterMediator::NotifyNgCharacterList,
                      [this](const auto&) { QueueBuild(); });
        _talk->RequestSetCurrentTalk({});
        // Asked for anew, "none" is not known.
        _goZeroContentsText->SetActive(false);
        // A list left from an earlier visit keeps its count until the new one comes.
        if (_models.empty()) _textBottomInfo->SetText("");
        if (TalkRecord* const record = TalkRecord::Instance())
            _record =
                record->Listen([this](const std::vector<TalkValue>&) { OnReceiveRecordUpdateNotify(); });
        QueueBuild();
        // Not for later builds: every message in a lively room asks for one.
        const Until entered([this] { return !_isEntering; });
        Start(BlockBriefly(entered));
        Start(BusyWhileSeen(Sheet().Object(), entered));
    }
    void OnEnd() override {
        Unregister(_talk, _blocked);
        _record.End();
    }

    FIELDS_AFTER(TalkContentState, AS(_gridView, "list"), AS(_goZeroContentsText, "empty"),
                 AS(_textBottomInfo, "count"), _limit);

  protected:
    // Otherwise the list is built anew in view, and nobody waits for it.
    bool IsEntering() const { return _isEntering; }
    // None where they can't be had. TellMissing says so, also while they are only late.
    virtual Routine<std::optional<Models>> AskForRooms() = 0;
    void TellMissing() {
        _isMissing = true;
        _textBottomInfo->Format(UnknownText(), _limit);
        // The exchange lets the notice appear once per entry. Later builds that fail still change
        // the text below, but quietly. Clearing the flag also ends the wait begun in OnStart.
        if (std::exchange(_isEntering, false)) Events::NotifyNotLoaded();
    }
    virtual void OnClickItemOption(const ChatRoomPlus& model) = 0;
    // The record may have got a list that the page could not have.
    virtual void OnReceiveRecordUpdateNotify() {
        if (_isMissing) {
            QueueBuild();
        } else {
            // Enough for the new marks, because a row asks the record again whenever it is drawn.
            _gridView->RefreshAll();
        }
    }

    bool IsBlocked(int64_t characterId) const {
        // If nobody answers, the player counts as not blocked.
        return World::AskNow(_blocked->RequestNgCharacterContains, characterId).value_or(false);
    }

    // One that has yet to begin will find the same.
    void QueueBuild() {
        // The flag covers only a build that is waiting for its turn. If three notices come while
        // one build is waiting for its answer, the first queues another build and the other two
        // add nothing.
        if (!std::exchange(_isBuildQueued, true)) _queue.Run(SetupChannelItems());
    }

    Ref<VirtualList> _gridView;
    Models _models;

  private:
    Routine<> SetupChannelItems() {
        // Cleared before the request: a change from now on may be missing from its answer, and
        // must be able to queue another build.
        _isBuildQueued = false;
        // The page may have ended before this build's turn came.
        if (!IsEnable()) co_return;
        std::optional<Models> rooms = co_await AskForRooms();
        // Shown only for a list known to be empty. Without an answer it stays hidden, and the old
        // rows stay too.
        _goZeroContentsText->SetActive(rooms && rooms->empty());
        if (!rooms) co_return;
        _isMissing = _isEntering = false;
        // Before Initialize, because the row callback reads its models from here.
        _models = std::move(*rooms);
        ScrollListExt::Initialize(*_gridView, int(_models.size()),
                                  Bind<&TalkListState::OnGetItemByIndex>(this));
        _textBottomInfo->Format(_models.size(), _limit);
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        if (index < 0 || index >= int(_models.size())) return nullptr;
        const ChatRoomPlus& model = _models[size_t(index)];
        const TalkValue room = ChatRoomExt::TalkValue(&model.Room);
        VirtualRow* const row = list.NewRow("PrivateListItemMini");
        auto& view = Need(Need(row).Object().Get<PrivateListItemMiniView>());
        // A row is used again as the list scrolls. Its handlers are joined once; otherwise one
        // click or message would be handled several times.
        if (!std::exchange(row->IsSetUp, true)) {
            view.OnClick = Bind<&TalkListState::OnClickItem>(this);
            view.OnClickOption = Bind<&TalkListState::OnClickItemOption>(this);
            _notifyRows += Bind<&PrivateListItemMiniView::OnReceiveTalkNotify>(&view);
        }
        view.SetupItem(model);
        view.SetVisibleNewMark(TalkRecord::Instance() && TalkRecord::Instance()->IsUnRead(room));

        // The room's record is as old as its cache; what was said since is in its log.
        const auto log = World::AskNow(_talk->RequestTalkLog, room.Type, room.Id).value_or(nullptr);
        // Steps back over blocked players. With five messages of which the last two are blocked,
        // it goes from 4 to 2; with nothing left it ends at -1 and the room's own last message
        // stays.
        int last = log ? log->Count() - 1 : -1;
        while (last >= 0 && IsBlocked(log->At(last).CharacterId)) --last;
        // Only a later message replaces the one from the cache. Where the room has no time at all,
        // the comparison with the empty optional holds, so the log wins.
        if (last >= 0 && log->At(last).TimeStamp > model.Room.LastMessagedAt)
            view.OnReceiveTalkNotify(room, log->At(last));
        return row;
    }

    void OnClickItem(const ChatRoomPlus& model) { Tab().ChangeViewTo(ChatRoomExt::TalkValue(&model.Room)); }

    Ref<SceneObject> _goZeroContentsText;
    Ref<UITextReferenceBind> _textBottomInfo;
    int32_t _limit = 0;
    World::Receiver<World::TalkAgencyMediator> _talk;
    World::Receiver<World::NgCharacterMediator> _blocked;
    Subscription _record;
    Event<TalkValue, const World::ChatSubstance&> _notifyRows;
    Data::RoutineQueue _queue{1, [this](Routine<> routine) { Start(std::move(routine)); }};
    bool _isBuildQueued = false, _isEntering = false, _isMissing = false;
};

class DirectTalkListState final : public TalkListState {
  public:
    void OnStart() override {
        Register(_rooms, _profiles, _area);
        _rooms.Hear(&World::DirectTalkRoomCacheMediator::NotifyDirectTalkJoinHandler,
                    [this](const Types::ChatRoom&) { QueueBuild(); });
        _area.Hear(&World::AreaCharactersMediator::NotifyCharacterUpdated, [this] {
            // While unseen it asks for nothing; the OnEnable handler below catches up.
            if (Sheet().Object().IsActiveInHierarchy()) Renew(_models);
        });
        // The others have grown and changed clothes while the list stood here unseen.
        _return = Sheet().OnEnable.Add([this] { Renew(_models); });
        TalkListState::OnStart();
    }
    void OnEnd() override {
        Unregister(_rooms, _profiles, _area);
        _return.End();
        TalkListState::OnEnd();
    }

  private:
    Routine<std::optional<Models>> AskForRooms() override {
        const auto rooms =
            co_await World::Loaded(Ask(_rooms->RequestDirectTalkList), [this] { TellMissing(); });
        if (!rooms) co_return std::nullopt;
        Models models;
        for (const Types::ChatRoom& room : *rooms) {
            ChatRoomPlus& model = models.emplace_back(ChatRoomPlusExt::ToChatRoomPlus(room));
            // The room stays in the list, but without what the blocked player said last.
            if (IsBlocked(model.CharacterId)) model.Room.LastMessage.reset();
        }
        // Given the new models, because _models still holds the old list until this routine has
        // returned.
        Renew(models);
        // Fills in what is known by now. Profiles that come later are added to _models by
        // LoadProfiles, which then redraws the rows.
        AddProfiles(models);
        co_return models;
    }

    void Renew(const Models& models) {
        std::vector<int64_t> ids;
        for (const ChatRoomPlus& model : models)
            if (model.CharacterId != -1) ids.push_back(model.CharacterId);
        // A newer request takes the slot of one still running, so late profiles for an older list
        // are not applied.
        _naming.Start(*this, LoadProfiles(std::move(ids)));
    }

    // No row waits for its own: it has the name.
    Routine<> LoadProfiles(std::vector<int64_t> ids) {
        const auto profiles = co_await Ask(_profiles->RequestSimpleProfileQuietly, ids);
        // On failure the profiles known before stay in use.
        if (!profiles) co_return;
        _known = *profiles;
        AddProfiles(_models);
        _gridView->RefreshAll();
    }

    void AddProfiles(Models& models) const {
        // A player who is not among the known profiles keeps the profile the model already has, if
        // any.
        for (ChatRoomPlus& model : models)
            if (auto* const found = FirstWith(_known, &Types::SimpleProfile::CharacterId, model.CharacterId))
                model.Profile = *found;
    }

    void OnClickItemOption(const ChatRoomPlus& model) override {
        if (model.Room.Category == Types::ChatCategory::Direct)
            ShowWindow("CharacterProfileUI", nullptr, model.CharacterId);
    }

    World::Receiver<World::DirectTalkRoomCacheMediator> _rooms;
    World::Receiver<World::CharacterProfileCacheMediator> _profiles;
    World::Receiver<World::AreaCharactersMediator> _area;
    Subscription _return;
    std::vector<Types::SimpleProfile> _known;
    RoutineSlot _naming;
};

class GroupTalkListState final : public TalkListState {
  public:
    void OnStart() override {
        _groups.Register();
        _groups.Hear(&World::GroupCacheMediator::NotifyGroups,
                     [this](const std::vector<Types::Group>&) { QueueBuild(); });
        TalkListState::OnStart();
    }
    void OnEnd() override {
        _groups.Unregister();
        TalkListState::OnEnd();
    }

  private:
    Routine<std::optional<Models>> AskForRooms() override {
        // Only the request made on entering may draw attention to itself; rebuilds in view use the
        // quiet one.
        const auto& request =
            IsEntering() ? _groups->RequestGroupTalkList : _groups->RequestGroupTalkListQuietly;
        const auto rooms = co_await World::Loaded(Ask(request), [this] { TellMissing(); });
        if (!rooms) co_return std::nullopt;
        Models models;
        for (const Types::ChatRoom& room : *rooms) models.push_back(ChatRoomPlusExt::ToChatRoomPlus(room));
        co_return models;
    }

    void OnClickItemOption(const ChatRoomPlus& model) override {
        // For a group, the room's id is also the group's id. The second value says that the player
        // belongs to it.
        if (model.Room.Category == Types::ChatCategory::Group)
            ShowWindow("GroupDescriptionUI", this, GroupDescriptionOrder{model.Room.Id, true});
    }

    // The marks don't wait for the list, which may fail to come.
    void OnReceiveRecordUpdateNotify() override {
        _gridView->RefreshAll();
        // Also where the list is not missing, unlike in the base. Many notices cost little, since
        // QueueBuild joins those that come before a build begins.
        QueueBuild();
    }

    World::Receiver<World::GroupCacheMediator> _groups;
};

COMPONENT(DirectTalkListState);
COMPONENT(GroupTalkListState);

}

}
