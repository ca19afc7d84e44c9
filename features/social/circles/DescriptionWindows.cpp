/*
 * Shows one party or group to a player who belongs to it, was invited or, for a party, may join it
 * directly, and turns their choice into requests. Each window gets an order with the circle's id,
 * loads the details, sets up the shared description and then implements its hooks to renew,
 * update, leave, reject and join. The stored _party or _group is what those requests work on, so
 * Load fills it before anything is shown. The party window also hears updates and works out afresh
 * whether joining can be offered.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/social/circles/CircleDescription.h"
#include "features/social/circles/InvitationRules.h"
#include "network/ServerTime.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using namespace Types;

constexpr int32_t RecruitmentEndedNotification = 131010304, PartyFullDialog = 131010030;
// In place of the offer to join.
constexpr int32_t FullText = 10000013, RecruitmentEndedText = 10000014, InvitationLapsedText = 10000015;
constexpr const char* ProfileKey = "CharacterProfileUI";

// None while there is room for another.
std::optional<int32_t> FullTextOf(const auto& circle) {
    // Takes a party or a group, as both carry the two counts. With 3 of 4 members it returns
    // nothing, with 4 of 4 the text.
    if (circle.NumberOfMembers < circle.MaximumNumberOfMembers) return {};
    return FullText;
}

class PartyDescriptionMainState final : public CircleDescription, public IPartyDescriptionOrderSet {
  public:
    PartyDescriptionMainState() : CircleDescription(PartyKind) {}

    void SetPartyDescriptionOrder(PartyDescriptionOrder order) override {
        // Stored before the listener and Load start, since both lead to ShowWhetherOpen, which
        // reads the relation from it.
        _order = order;
        _parties.Register();
        _parties.Hear(&World::PartyCacheMediator::NotifyPartyUpdate, [this](const PartyGroup& party) {
            // Updates about other parties are passed over.
            if (party.Id == _party.Id) Show(party);
        });
        Start(Load());
    }

    FIELDS_AFTER(CircleDescription, _openToAll);

  private:
    static Circle CircleOf(const PartyGroup& party) {
        return {party.Id, party.Name, party.Comment, PartyGroupExt::MasterPartyIconId()};
    }

    Routine<> Load() {
        using enum PartyGroupRecruitmentState;
        Busy busy;
        auto detail = co_await World::Loaded(Ask(_parties->RequestPartyDetail, _order.PartyId));
        // A failed request closes the window without a notice from here; an answer that holds no
        // party closes it with the kind's Gone notice.
        if (!detail) co_return CloseWindow();
        if (!detail.Value<0>()) co_return CloseWith(_kind.Gone);
        _party = *detail.Value<0>();
        // The order was made for a party open to direct joining, but recruitment has ended since,
        // so there is nothing left to offer.
        if (_order.DeclarationRecruitment == DirectJoin && _party.RecruitmentState == None)
            co_return CloseWith(RecruitmentEndedNotification);
        ShowWhetherOpen();
        co_await Setup(CircleOf(_party), detail.Value<1>(), _order.RelationValue);
        // Hidden by hand, because the routine may go on to wait for a dialog and the object would
        // otherwise last until its end.
        busy.Hide();
        _isInitialized = true;
        // Only an invited player is told by dialog that the party is full and then sent away.
        // Others keep the window, where the text from WhyNoJoining replaces the offer.
        if (!IsInvited() || !FullTextOf(_party)) co_return;
        co_await ScreenStands();
        co_await Events::DialogEvent::ShowAsync(
            {.MasterDialogNotificationId = PartyFullDialog, .MasterButtonIds = {Events::CommonButton::Ok}});
        CloseWindow();
    }

    Routine<> RenewQuietly() override {
        auto detail = co_await Ask(_parties->RequestPartyDetailQuietly, _party.Id);
        // A failed renewal leaves what is shown as it is. An answer without a party still renews
        // the members.
        if (!detail) co_return;
        if (const auto& party = detail.Value<0>()) Show(*party);
        co_await RenewMembers(detail.Value<1>());
    }

    void Show(const PartyGroup& party) {
        // The copy is replaced first, because everything below and the later requests read it.
        _party = party;
        Renew(CircleOf(_party));
        ShowWhetherOpen();
    }

    bool IsRecruiting() const { return _party.RecruitmentState == PartyGroupRecruitmentState::DirectJoin; }
    // Runs on loading and on each update, so the mark for an open party and the offer to join
    // follow the latest counts and recruitment state.
    void ShowWhetherOpen() {
        const auto whyNoJoining = WhyNoJoining();
        _openToAll->SetActive(IsRecruiting() && !whyNoJoining);
        ApplyRelation(_order.RelationValue, whyNoJoining);
    }
    // The order decides which reason wins. A full party comes first, whatever else holds; open
    // recruitment then makes the state of an invitation irrelevant. For example, with 3 of 4
    // members, no recruitment and an invitation 31 minutes old, the result is
    // InvitationLapsedText; the same party with recruitment open gives none.
    std::optional<int32_t> WhyNoJoining() const {
        if (const auto full = FullTextOf(_party)) return full;
        if (IsRecruiting()) return {};
        if (!IsInvited()) return RecruitmentEndedText;
        if (HasLapsed()) return InvitationLapsedText;
        return {};
    }
    bool IsInvited() const { return _order.RelationValue == Relation::ReceivedInvitation; }

    // Looks through the invitations at hand without waiting. No list, or no invitation from this
    // party, counts as not lapsed. Only Expired matters here, as WhyNoJoining tests for a full
    // party itself; WhyLapsed tests the age first, so an old invitation into a full party is still
    // found.
    bool HasLapsed() const {
        const auto invitations = World::AskNow(_parties->RequestPartyInvitationList, false);
        return std::ranges::any_of(
            invitations.value_or(std::vector<PartyGroupInvitation>()), [this](const auto& invitation) {
                return invitation.PartyGroup.Id == _party.Id &&
                       WhyLapsed(invitation, App::ServerNow()) == PartyGroupInvitationRejectReason::Expired;
            });
    }

    // A profile leads to its party, so profiles would pile up: one that is open shows the member instead.
    void OnClickCharacter(int64_t characterId) override {
        const UIManager& manager = Need(UIManager::Get());
        if (!manager.HasUIRootInstance(ProfileKey)) return ShowWindow(ProfileKey, this, characterId);
        // Either pointer can be null: there may be no current sub window, or none that takes a
        // character id. Then no profile is switched, and this window closes all the same.
        const UIWindow* const profile = manager.GetUIRoot(ProfileKey)->CurrentSubWindow();
        if (auto* const view = profile ? profile->FindUIBehaviour<ICharacterIdSet>() : nullptr)
            view->SetCharacterId(characterId);
        CloseWindow();
    }

    // Passes on the comment and icon alone, with nullopt for the other two fields. The result is
    // built from the party in the answer, and is none when the request fails.
    Routine<std::optional<Circle>> AskUpdate(std::optional<std::string> comment,
                                             std::optional<int64_t> iconId) override {
        const auto party = co_await Ask(_parties->RequestPartyUpdate, _party.Id, std::nullopt, comment,
                                        iconId, std::nullopt);
        co_return party ? std::optional(CircleOf(*party)) : std::nullopt;
    }

    Routine<bool> AskLeave() override {
        co_return bool(co_await Ask(_parties->RequestPartyLeave, _party.Id));
    }

    // The request takes a list, so the one party goes in as its single entry, with UserAction as
    // the reason to set it apart from an invitation that lapsed.
    Routine<bool> AskReject() override {
        const std::vector<PartyGroupInvitationRejectionRequest> targets = {
            {_party.Id, PartyGroupInvitationRejectReason::UserAction}};
        co_return bool(co_await Ask(_parties->RequestPartyInvitationReject, targets));
    }

    Routine<std::optional<int32_t>> AskJoin() override {
        // Into an open party it takes none.
        if (IsInvited() && !(HasLapsed() && IsRecruiting()))
            co_return JoinFailureOf(co_await Ask(_parties->RequestPartyInvitationAccept, _party));
        co_return JoinFailureOf(co_await Ask(_parties->RequestPartyDirectJoin, _party.Id));
    }

    World::Receiver<World::PartyCacheMediator> _parties;
    Ref<SceneObject> _openToAll;
    // Kept after loading, because the relation in it decides on each update what is offered, and
    // in AskJoin which request is sent.
    PartyDescriptionOrder _order;
    PartyGroup _party;
};

// Describes a group. It has no recruitment and no lapse to weigh, so a lack of room is the one
// reason here against joining, and the order needn't be kept once Load has drawn the relation from
// it.
class GroupDescriptionMainState final : public CircleDescription, public IGroupDescriptionOrderSet {
  public:
    GroupDescriptionMainState() : CircleDescription(GroupKind) {}

    void SetGroupDescriptionOrder(GroupDescriptionOrder order) override {
        _groups.Register();
        Start(Load(order));
    }

  private:
    static Circle CircleOf(const Group& group) {
        return {group.Id, group.Name, group.Comment, int32_t(group.MasterGroupIconId)};
    }

    Routine<> Load(GroupDescriptionOrder order) {
        const Busy busy;
        auto detail = co_await World::Loaded(Ask(_groups->RequestGroupGet, order.GroupId));
        if (!detail) co_return CloseWindow();
        if (!detail.Value<0>()) co_return CloseWith(_kind.Gone);
        _group = *detail.Value<0>();
        // An order that doesn't say the player belongs is treated as an invitation.
        const Relation relation = order.Belong ? Relation::Belong : Relation::ReceivedInvitation;
        ApplyRelation(relation, FullTextOf(_group));
        co_await Setup(CircleOf(_group), detail.Value<1>(), relation);
        _isInitialized = true;
    }

    Routine<> RenewQuietly() override {
        auto detail = co_await Ask(_groups->RequestGroupGetQuietly, _group.Id);
        if (!detail) co_return;
        // The assignment runs first, so the stored group and the view are renewed from the same
        // answer.
        if (const auto& group = detail.Value<0>()) Renew(CircleOf(_group = *group));
        co_await RenewMembers(detail.Value<1>());
    }

    Routine<std::optional<Circle>> AskUpdate(std::optional<std::string> comment,
                                             std::optional<int64_t> iconId) override {
        const auto group =
            co_await Ask(_groups->RequestGroupUpdate, _group.Id, std::nullopt, comment, iconId);
        co_return group ? std::optional(CircleOf(*group)) : std::nullopt;
    }

    Routine<bool> AskLeave() override { co_return bool(co_await Ask(_groups->RequestGroupLeave, _group.Id)); }

    Routine<bool> AskReject() override {
        // Error is read only if the request failed, as the left side ends the test on success.
        const auto rejected = co_await Ask(_groups->RequestGroupInvitationReject, _group.Id);
        // With the group its invitation has gone too.
        co_return rejected || rejected.Error() == GroupInvitationRejectResultCode::NotExistsGroup;
    }

    Routine<std::optional<int32_t>> AskJoin() override {
        co_return JoinFailureOf(co_await Ask(_groups->RequestGroupInvitationAccept, _group));
    }

    World::Receiver<World::GroupCacheMediator> _groups;
    Group _group;
};

COMPONENT(PartyDescriptionMainState);
COMPONENT(GroupDescriptionMainState);

}

}
