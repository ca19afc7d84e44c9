/*
 * Shows the party, group or direct room that is the tab's current talk. On start the base asks the
 * derived class to find that room in its cache, shows its name, and hands over to the general
 * stream to follow it. A room that can't be found sends the player back to the list. What was
 * found is held only from then until the page ends, and the windows opened from here learn their
 * subject from it.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "features/chat/talk_tab/ChatStreamState.h"
#include "features/social/DescriptionOrders.h"
#include "platform/text/TextElement.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/framework/windows/WindowKey.h"
#include "ui/widgets/helpers/UsualUtility.h"
#include "world/mediators/Asking.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"

namespace Tovanel::UI {

namespace {

using World::Loaded;

// The stream of the private room that the tab has opened. Where the player is not in it any more, it leads
// back.
class PrivateChatStream : public ChatStreamState {
  public:
    void OnCreated() override {
        ChatStreamState::OnCreated();
        Wire(_backButton, Bind<&PrivateChatStream::GoBack>(this));
        Wire(_descriptionButton, [this] { ShowWindow(_descriptionWindow, this); });
    }
    void OnStart() override {
        ChatStreamState::OnStart();
        // The room is read once, here. Another room of the same kind needs a new start of the
        // page.
        _setup.Start(*this, SetupCallRoutine(Tab().CurrentTalkOf(Page())));
    }
    void OnEnd() override {
        ChatStreamState::OnEnd();
        // SetupCallRoutine takes a filled _currentInfo as proof that there is a room. If the last
        // visit's were left, a start without a room would go on and read an empty optional.
        _currentInfo.reset();
    }

    FIELDS_AFTER(ChatStreamState, _bottomText, AS(_backButton, "back"), AS(_descriptionButton, "description"),
                 _descriptionWindow);

  protected:
    struct RoomInfo {
        std::string Name;
        int64_t SubjectId;  // the party, the group or the other character
    };
    virtual Routine<std::optional<RoomInfo>> FindRoom(int64_t roomId) = 0;

    void ShowName(const std::string& name) { _bottomText->SetText(name); }
    int64_t SubjectId() const { return _currentInfo ? _currentInfo->SubjectId : -1; }
    // Put off to the end of the frame, since the setup routine can get here while OnStart is still
    // running.
    void GoBackSoon() { UsualUtility::EndOfFrameAction(*this, Bind<&PrivateChatStream::GoBack>(this)); }

  private:
    Routine<> SetupCallRoutine(std::optional<World::TalkValue> room) {
        if (room) {
            // Lives only in this block, so the waiting ends once the room is found or given up,
            // before the stream itself is set up.
            const Waiting waiting;
            _currentInfo = co_await FindRoom(room->Id);
        }
        if (!_currentInfo) co_return GoBackSoon();
        ShowName(_currentInfo->Name);
        co_await SetupRoutine(*room);
    }
    // With no room given, the tab cleans up this page, forgets its current room and shows the list
    // of the same kind.
    void GoBack() { Tab().ChangeViewTo(std::nullopt); }

    Ref<TextElement> _bottomText;
    Ref<UIButton> _backButton, _descriptionButton;
    WindowKey _descriptionWindow;
    std::optional<RoomInfo> _currentInfo;
};

class PartyChatStreamBehaviour final : public PrivateChatStream, public IPartyDescriptionOrderGet {
  public:
    PartyDescriptionOrder GetPartyDescriptionOrder() override {
        return {.PartyId = SubjectId(), .RelationValue = PartyDescriptionOrder::Relation::Belong};
    }

    void OnStart() override {
        // Must come before the base's OnStart, whose routine calls FindRoom, and that asks through
        // this receiver.
        _parties.Register();
        _parties.Hear(&World::PartyCacheMediator::NotifyPartyUpdate, [this](const Types::PartyGroup& party) {
            // Until the room is found SubjectId is -1, so an earlier notice matches nothing;
            // FindRoom then brings the name itself.
            if (party.Id == SubjectId()) ShowName(party.Name);
        });
        PrivateChatStream::OnStart();
    }
    void OnEnd() override {
        _parties.Unregister();
        PrivateChatStream::OnEnd();
    }

  private:
    Routine<std::optional<RoomInfo>> FindRoom(int64_t roomId) override {
        const auto answer = co_await Loaded(Ask(_parties->RequestPartyMyAffiliation));
        // Three cases lead back: no answer, an answer that there is no party, and another party
        // than the one opened. If the tab holds party 7 and the player is now in party 9, the
        // stream does not open.
        if (!answer || !*answer || (*answer)->Id != roomId) co_return std::nullopt;
        co_return RoomInfo{(*answer)->Name, roomId};
    }

    World::Receiver<World::PartyCacheMediator> _parties;
};

class GroupChatStreamBehaviour final : public PrivateChatStream, public IGroupDescriptionOrderGet {
  public:
    GroupDescriptionOrder GetGroupDescriptionOrder() override {
        return {.GroupId = SubjectId(), .Belong = true};
    }

  private:
    Routine<std::optional<RoomInfo>> FindRoom(int64_t roomId) override {
        // A local of the coroutine, so it lives on across the wait below.
        World::Receiver<World::GroupCacheMediator> cache;
        cache.Register();
        const auto groups = co_await Loaded(Ask(cache->RequestGroupList));
        if (!groups) co_return std::nullopt;
        // Points into the list in groups, so the name is copied out before that goes.
        auto* const group = FirstWith(*groups, &Types::Group::Id, roomId);
        if (!group) co_return std::nullopt;
        co_return RoomInfo{group->Name, roomId};
    }
};

class DirectChatStreamBehaviour final : public PrivateChatStream {
  public:
    // Whichever message was tapped.
    int64_t GetCharacterId() override { return SubjectId(); }

  private:
    Routine<std::optional<RoomInfo>> FindRoom(int64_t roomId) override {
        World::Receiver<World::DirectTalkRoomCacheMediator> cache;
        cache.Register();
        const auto rooms = co_await Loaded(Ask(cache->RequestDirectTalkList));
        if (!rooms) {
            // One step further than otherwise: the list could not be shown either.
            GoBackSoon();
            // The empty result makes SetupCallRoutine ask to go back a second time. The first step
            // leads from the room to its list; the second finds no private room shown and leads to
            // the area's talk.
            co_return std::nullopt;
        }
        auto* const room = FirstWith(*rooms, &Types::ChatRoom::Id, roomId);
        if (!room) co_return std::nullopt;
        const auto* const other = ChatRoomExt::OtherCharacter(*room, App::AccountAgent::CurrentCharacterId());
        // A room without a known partner still opens, with no name and the id -1.
        co_return other ? RoomInfo{other->Name, other->CharacterId} : RoomInfo{"", -1};
    }
};

COMPONENT(PartyChatStreamBehaviour);
COMPONENT(GroupChatStreamBehaviour);
COMPONENT(DirectChatStreamBehaviour);

}

}
