/*
 * Slides a card into view when a private message or an invitation reaches the player. The
 * stationary state waits for the character, asks the caches once and requests the transition to
 * the main state, which listens until its end. A message waits for the end of the frame and then
 * passes the checks on sender, block list and settings, while an invitation goes straight to a
 * toast. The settings travel from the first state to the second through Setup.
 */
#include "app/session/AccountAgent.h"
#include "features/chat/records/TalkRecord.h"
#include "features/chat/toaster/TalkToasterItemView.h"
#include "platform/core/Waits.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/Template.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/PlayerNotificationSettingMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

namespace {

using World::AskNow;
using World::ChatSubstance;
using World::Receiver;
using World::TalkType;
using Category = Types::NotificationSettingCategory;
using Settings = std::vector<Types::NotificationSetting>;

constexpr double SlideSeconds = 1, StaySeconds = 2;
constexpr float TopMargin = 50;

// The caches that decide who gets a toast.
struct ToasterCaches {
    Receiver<World::FollowingCharacterMediator> Follows;
    Receiver<World::GroupCacheMediator> Groups;
    Receiver<World::PartyCacheMediator> Parties;
    Receiver<World::NgCharacterMediator> Blocked;
    Receiver<World::PlayerNotificationSettingMediator> Notifications;

    ToasterCaches() { Register(Follows, Groups, Parties, Blocked, Notifications); }
};

// Lets private messages and invitations slide in from the top of the field.
class TalkToasterMainState final : public UIBehaviour {
  public:
    // Replaces the whole list, at first and again on each settings update. It touches no cache, so
    // it can run before OnStart.
    void Setup(const Settings& settings) { _settingsNotification = settings; }

    void OnStart() override {
        using Self = TalkToasterMainState;
        // The caches must exist before the handlers below are hung on them. OnEnd destroys them
        // again.
        _caches.emplace();
        _talk.Register();
        _talk.Hear(
            &World::TalkAgencyMediator::NotifyTalk,
            [this](World::TalkValue room, const ChatSubstance& it) { Start(TellUnlessRead(room, it)); });
        _caches->Notifications.Hear(
            &World::PlayerNotificationSettingMediator::NotifyUpdateNotificationSettingHandler,
            Bind<&Self::Setup>(this));
        _caches->Groups.Hear(&World::GroupCacheMediator::NotifyGroupInvite,
                             [this](const Types::Group& group) { Toast().SetupGroupInvitation(group); });
        _caches->Parties.Hear(
            &World::PartyCacheMediator::NotifyPartyInvite,
            [this](const Types::PartyGroupInvitation& it) { Toast().SetupPartyInvitation(it.PartyGroup); });
    }
    void OnEnd() override {
        _talk.Unregister();
        _caches.reset();
    }

    FIELDS_AFTER(UIBehaviour, AS(_toasterItemTemplate, "toast"), _toasterRoot);

  private:
    // Who has the room open in the panel has read it by then.
    Routine<> TellUnlessRead(World::TalkValue room, ChatSubstance message) {
        // Room and message are held by value, because the caller's references need not outlive
        // this wait.
        co_await EndOfFrame();
        const TalkRecord* const record = TalkRecord::Instance();
        if (!record || record->IsUnRead(room)) Tell(room, message);
    }

    // What a cache can't tell at once gives no toast.
    void Tell(World::TalkValue room, const ChatSubstance& message) {
        const int64_t sender = message.CharacterId;
        if (sender == App::AccountAgent::CurrentCharacterId()) return;
        // No answer counts as blocked here, and as not followed further down: each default is the
        // one that gives no toast.
        if (AskNow(_caches->Blocked->RequestNgCharacterContains, sender).value_or(true)) return;

        // The setting is tested before a cache is asked. A room of another type, or one whose
        // setting is off, matches no branch and ends without a toast.
        if (room.Type == TalkType::Party && IsWanted(Category::PartyGroupChatInGame)) {
            const auto party = AskNow(_caches->Parties->RequestPartyMyAffiliation);
            // The outer value is empty when the cache gave no answer, the inner one when the
            // answer is that there is no party.
            if (party && *party) Toast().Setup(message, **party);
        } else if (room.Type == TalkType::Group && IsWanted(Category::GroupChatInGame)) {
            const auto groups =
                AskNow(_caches->Groups->RequestGroupList).value_or(std::vector<Types::Group>());
            // The pointer leads into the local list, so the list has to stay in a variable until
            // Setup returns.
            if (auto* const group = FirstWith(groups, &Types::Group::Id, room.Id))
                Toast().Setup(message, *group);
        } else if (room.Type == TalkType::Direct && IsWanted(Category::FolloweeInGame)) {
            if (AskNow(_caches->Follows->RequestFollowContains, sender).value_or(false))
                Toast().Setup(message);
        }
    }

    bool IsWanted(Category category) const {
        return NotificationSettingExt::GetValue(_settingsNotification, category);
    }

    // A new one, in front of those that are still there.
    TalkToasterItemView& Toast() {
        TalkToasterItemView& view = *Instantiate(_toasterItemTemplate, _toasterRoot.Get());
        SceneObject& toast = view.Object();
        toast.SetLocalPosition({0, 0, 0});
        // A toast starts at height 0 of the root and moves down by its own height plus the margin:
        // one 120 high ends at -170.
        const float way = Need(toast.Get<Rectangle>()).Height() + TopMargin;
        // One second down, two at rest, one back up: the toast is destroyed after four. Each has
        // its own sequence, so a new one neither waits for nor moves the others.
        MakeSequence()
            .Append(AnimateLocalPosition(toast, Axis::Y, -way, SlideSeconds))
            .AppendInterval(StaySeconds)
            .Append(AnimateLocalPosition(toast, Axis::Y, 0, SlideSeconds))
            .Target(&toast)
            .OnComplete([&toast] { Destroy(&toast); });
        return view;
    }

    Asset<TalkToasterItemView> _toasterItemTemplate;
    Ref<SceneObject> _toasterRoot;
    std::optional<ToasterCaches> _caches;
    Receiver<World::TalkAgencyMediator> _talk;
    Settings _settingsNotification;
};

// Fills the caches before the first message comes, and then leads on. What they could not have is asked for
// again when it is needed, but for the settings.
class TalkToasterStationaryState final : public UIBehaviour {
  public:
    void OnStart() override { Start(Setup()); }

  private:
    Routine<> Setup() {
        using World::AnswerSeconds;
        co_await Until([] { return App::AccountAgent::HasCharacterInfo(); });
        const ToasterCaches caches;
        // All four questions are put before the first wait, so that one slow answer does not delay
        // the asking of the next. The first three answers are dropped, as the asking is meant to
        // fill the caches.
        auto follows = Ask(caches.Follows->RequestFollowingList).Within(AnswerSeconds);
        auto groups = Ask(caches.Groups->RequestGroupList).Within(AnswerSeconds);
        auto party = Ask(caches.Parties->RequestPartyMyAffiliation).Within(AnswerSeconds);
        const auto ask = [&] { return Ask(caches.Notifications->RequestNotificationSettingList); };
        auto settings = ask().Within(AnswerSeconds);
        co_await std::move(follows);
        co_await std::move(groups);
        co_await std::move(party);
        auto read = co_await std::move(settings);
        // The transition comes before the settings are asked for again, so that missing settings
        // don't hold up the main state. Until they arrive its list is empty.
        Need(FindUIBehaviour<SimplyToNextState>()).RequestTransition();
        if (!read) read = co_await World::KeepAsking(ask);
        if (read) Need(FindUIBehaviour<TalkToasterMainState>()).Setup(*read);
    }
};

COMPONENT(TalkToasterMainState);
COMPONENT(TalkToasterStationaryState);

}

}
