/*
 * Runs the windows in which a player founds a party or a group. A sheet holds the name, comment
 * and icon, while the inherited list holds who is to be invited; a shared base works with both,
 * and the two final classes add the request for their kind of circle. Typed text goes through a
 * word check before the sheet takes it over. A tap on the create button waits for running checks,
 * asks the servers, tells the player the outcome and closes the window on success.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/social/GroupWordCheck.h"
#include "features/social/circles/CircleSheet.h"
#include "features/social/circles/InviteeList.h"
#include "platform/core/Text.h"
#include "platform/core/Waits.h"
#include "platform/scene/StyleSheet.h"
#include "platform/ui/touch/Pointers.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

using App::AccountAgent;
using Events::SimpleNotificationEvent;
using Types::SystemWordCheckCategory;

constexpr int32_t FoundedNotification = 130000000;

// Founds a party or a group, and invites its first members.
class CircleCreateMainState : public InviteeList, public IGroupIconIdGet, public IGroupIconIdSet {
  public:
    bool HasDraft() const final {
        // The icon isn't counted, so picking another one makes no draft by itself.
        return !_sheet->Name().empty() || !_sheet->Comment().empty() || InviteeList::HasDraft();
    }
    int32_t GetGroupIconId() final { return _sheet->Icon(); }
    void SetGroupIconId(int32_t src) final { _sheet->SetIcon(src); }

    void OnCreated() final {
        InviteeList::OnCreated();
        WireRoutine(_createButton, Bind<&CircleCreateMainState::OnClickCreate>(this));
        _sheet->OnClickIcon = [this] { Transition(_toSelectGroupIcon); };
        _sheet->OnNameTyped = [this](const std::string& text) {
            // Goes by the raw text, ahead of any word check. A name refused later turns the button
            // off again in OnGroupNameChanged.
            _createButton->SetInteractable(!IsBlank(text));
        };
        _sheet->OnNameEntered = [this](const std::string& text) { CheckName(text); };
        _sheet->OnCommentEntered = [this](const std::string& text) {
            _commentCheck.Start(*this, OnGroupCommentChanged(text));
        };
    }
    void OnStart() final { Start(SetupRoutine()); }

    FIELDS_AFTER(InviteeList, AS(_toSelectGroupIcon, "toIcon"), _sheet, _createButton,
                 AS(_textInstruction, "instruction"));

  protected:
    using InviteeList::InviteeList;

    virtual Routine<> OnClickCreate() = 0;

    // `ask` sends the request.
    Routine<> Create(auto ask) {
        // The tap that ends the typing counts once the servers have looked at what was typed.
        if (!_nameCheck.Running() && _sheet->TypedName() != _sheet->Name()) CheckName(_sheet->TypedName());
        // Cleared before the wait, so only a refusal that arrives during it stops this attempt.
        // After an earlier refusal the sheet already holds the last accepted comment again, and
        // that one may be sent.
        _isCommentRefused = false;
        co_await Until([this] { return !_nameCheck.Running() && !_commentCheck.Running(); });
        // Leaves the window open with its entries. The name tested is the one the sheet has
        // accepted, not the text in the field.
        if (_sheet->Name().empty() || _isCommentRefused || !CheckCount()) co_return;
        Busy busy;
        auto made =
            co_await ask(_sheet->Name(), _sheet->Comment(), _sheet->Icon(), GroupUtility::IdsOf(_listInvite));
        busy.Hide();
        if (!made) {
            // Serves twice: as the fallback handed to NotificationOf, and as the notification
            // itself where that returns none.
            const int32_t otherwise = _kind.FirstCreateFailure;
            co_return SimpleNotificationEvent::Post(
                NotificationOf(made.Error(), otherwise).value_or(otherwise));
        }
        // The circle can exist although some invitations failed. So the success is posted first,
        // then the people left out are named, and the window closes after that.
        const auto& [circle, failedCharacterIds] = *made;
        SimpleNotificationEvent::Post(FoundedNotification, {circle.Name});
        co_await TellNotInvited(failedCharacterIds);
        CloseWindow();
    }

  private:
    Routine<> SetupRoutine() {
        World::Receiver<World::CharacterProfileCacheMediator> profiles;
        profiles.Register();
        const Busy busy;
        // Filled from the session first, so the founder is in _existing even when the profile
        // request fails or comes back empty. GetInviteOrder hands _existing on to the picker,
        // which leaves these people out.
        Types::SimpleProfile own{.CharacterId = AccountAgent::CurrentCharacterId(),
                                 .CharacterName = AccountAgent::CurrentCharacterName()};
        const auto found = co_await Ask(profiles->RequestSimpleProfile, std::vector{own.CharacterId})
                               .Within(World::AnswerSeconds);
        if (found && !found->empty()) own = found->front();
        _existing = ListOf({own});

        _textInstruction->Format(_kind.Capacity);
        UpdateList();
        _sheet->SetEditable({.Name = true, .Comment = true, .Icon = true});
        // There is no name yet; typing one that isn't blank turns the button on.
        _createButton->SetInteractable(false);
        _sheet->SetName("");
        _sheet->SetComment("");
        _sheet->SetIcon(GroupUtility::DefaultGroupIconId());
        _isInitialized = true;
    }

    void CheckName(const std::string& text) { _nameCheck.Start(*this, OnGroupNameChanged(text)); }
    // Takes the text by value, because the routine goes on after the caller's string may have
    // ended. The copy is also what the later comparison with the typed name needs.
    Routine<> OnGroupNameChanged(std::string text) {
        // A blank name is stored as empty without asking the servers, and Create then stops at its
        // test for an empty name.
        if (IsBlank(text)) co_return _sheet->SetName("");
        const auto name = co_await Check(text, SystemWordCheckCategory::Name);
        // An answer about an earlier name says nothing about this one.
        if (_sheet->TypedName() != text) co_return;
        if (name) co_return _sheet->SetName(name->Text);
        _sheet->RefuseName();
        _createButton->SetInteractable(false);
    }

    Routine<> OnGroupCommentChanged(std::string text) {
        const auto allowed = co_await Check(text, SystemWordCheckCategory::Post);
        // A refusal puts the last accepted comment back into the sheet, and the flag tells a
        // waiting Create to give up.
        _isCommentRefused = !allowed;
        _sheet->SetComment(allowed ? text : _sheet->Comment());
    }

    // It blocks touches, but not the one that has ended the typing.
    static Routine<std::optional<GroupWordCheck::Words>> Check(std::string text,
                                                               SystemWordCheckCategory category) {
        co_await Until([] { return !Pointers::AnyDown(); });
        co_return co_await GroupWordCheck::WordCheckRoutine(std::move(text), category);
    }

    // With the founder, as many as there are places are one too many.
    void UpdateList() final {
        InviteeList::UpdateList();
        _capacityText->SetColor(
            StyleSheet::ColorOf(std::ssize(_listInvite) == _kind.Capacity ? "coral" : "sea"));
    }

    UITransitionDestination _toSelectGroupIcon;
    // Create reads Running on both to learn whether a verdict is still outstanding.
    RoutineSlot _nameCheck, _commentCheck;
    bool _isCommentRefused = false;  // since the player last tapped on the button
    Ref<CircleSheet> _sheet;
    Ref<UIButton> _createButton;
    Ref<UITextReferenceBind> _textInstruction;
};

// Founds a party with its recruitment state at None, so it starts out closed to direct joining.
class PartyCreateMainState final : public CircleCreateMainState {
  public:
    PartyCreateMainState() : CircleCreateMainState(PartyKind) {}

  private:
    Routine<> OnClickCreate() override {
        _parties.Register();
        // The pack carries name, comment, icon and invitee ids in the order in which Create passes
        // them, so the request's parameters must keep that order. Create holds the lambda by
        // value, and so it lasts as long as the routine.
        return Create([this](const auto&... sheet) {
            return Ask(_parties->RequestPartyCreate, sheet..., Types::PartyGroupRecruitmentState::None);
        });
    }

    // A member rather than a local of OnClickCreate, which returns the routine before the request
    // has been answered.
    World::Receiver<World::PartyCacheMediator> _parties;
};

class GroupCreateMainState final : public CircleCreateMainState {
  public:
    GroupCreateMainState() : CircleCreateMainState(GroupKind) {}

  private:
    // Works as for a party, but the request takes the four values of the sheet and list alone.
    Routine<> OnClickCreate() override {
        _groups.Register();
        return Create([this](const auto&... sheet) { return Ask(_groups->RequestGroupCreate, sheet...); });
    }

    World::Receiver<World::GroupCacheMediator> _groups;
};

COMPONENT(PartyCreateMainState);
COMPONENT(GroupCreateMainState);

}

}
