/*
 * Lets the player pick people to invite from a list that can be filtered. The order tells whom to
 * leave out; the ticks live on the characters themselves, and deciding gathers the ticked ones for
 * whoever opened the window to fetch. The party version narrows the candidates through Admit and
 * adds a button that ticks the rows shown. Counts and the result come from the full list, the
 * state of that button from the filtered one.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/profile/characters/BackToField.h"
#include "features/social/characters/CharacterBrowser.h"
#include "features/social/characters/CharacterLists.h"
#include "features/social/circles/Circles.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/switches/StateButtons.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

namespace {

bool IsSelected(const CharacterCatalog::Character& character) { return character->Selected; }

// Lets the player tick whom to invite, of those who are neither members nor chosen already. Ticks stay when
// a filter hides their rows.
class SelectNewGroupMemberState : public CharacterBrowser,
                                  public IInviteOrderSet,
                                  public ICharactersGet,
                                  public IDraftHolder {
  public:
    SelectNewGroupMemberState() : CharacterBrowser("SelectNewGroupMember") {}

    void SetInviteOrder(InviteOrder order) final { Start(Setup(std::move(order))); }
    CharacterList GetCharacters() final { return _selectedCharacters; }
    // Goes through the full list, so a tick on a row hidden by a filter still makes a draft.
    bool HasDraft() const final { return std::ranges::any_of(_fullModel, IsSelected); }

    void OnCreated() override {
        CharacterBrowser::OnCreated();
        Wire(_decideButton, Bind<&SelectNewGroupMemberState::OnClickDecide>(this));
        Wire(_cancelButton, [this] { CloseWindow(); });
        _characterListController->OnClickAction = [this](auto it) { ToProfile(it->Simple.CharacterId); };
        // Which row changed doesn't matter, as the selection is counted afresh.
        _characterListController->OnChangeToggleAction = [this](auto) { ShowSelection(); };
    }

    FIELDS_AFTER(CharacterBrowser, AS(_characterListController, "characterList"),
                 AS(_textSelectCharacterCount, "selectCount"), _decideButton, _cancelButton);

  protected:
    virtual void ShowSelection() {
        // Includes those chosen on an earlier visit: with 3 in the order and 2 ticked now it shows
        // 5.
        _textSelectCharacterCount->Format(_chosenBefore + std::ranges::count_if(_fullModel, IsSelected));
    }

  private:
    Routine<> Setup(InviteOrder order) {
        const Busy busy;
        _chosenBefore = std::ssize(order.Invite);
        // Members and earlier choices are joined into one list, since neither may turn up as a
        // candidate.
        order.Existing.insert(order.Existing.end(), order.Invite.begin(), order.Invite.end());
        co_await Find(GroupUtility::IdsOf(order.Existing));
    }

    void ShowList() final {
        _characterListController->SetData(_filteredModel);
        ShowSelection();
    }

    void OnClickDecide() {
        // Starts from the full list and drops what isn't ticked, so people hidden by a filter are
        // kept.
        _selectedCharacters = _fullModel;
        std::erase_if(_selectedCharacters, std::not_fn(IsSelected));
        CloseWindow("Selected");
    }

    Ref<CharacterToggleListViewController> _characterListController;
    Ref<UITextReferenceBind> _textSelectCharacterCount;
    Ref<UIButton> _decideButton, _cancelButton;

    int64_t _chosenBefore = 0;
    CharacterList _selectedCharacters;
};

// The same for a party, which only takes who is playing and in no other. One button ticks all that are shown.
class SelectNewPartyMemberState final : public SelectNewGroupMemberState {
  public:
    void OnCreated() override {
        SelectNewGroupMemberState::OnCreated();
        Wire(&_buttonAllCheck->Button(), Bind<&SelectNewPartyMemberState::OnClickAllCheck>(this));
    }

    FIELDS_AFTER(SelectNewGroupMemberState, AS(_buttonAllCheck, "allCheckButton"));

  private:
    // Keeps a candidate only if the answer has a status for them that says logged in and in no
    // party. Someone without a status is dropped too. If the request fails, the player is
    // notified, nobody is kept and the result is false.
    Routine<bool> Admit(CharacterList& found) override {
        World::Receiver<World::PartyCacheMediator> parties;
        parties.Register();
        const auto statuses =
            co_await Ask(parties->RequestPartyMemberCandidateStatusList,
                         App::AccountAgent::CurrentCharacterId(), GroupUtility::IdsOf(found));
        if (!statuses) Events::NotifyNotLoaded();
        std::erase_if(found, [&](const auto& candidate) {
            // The test for a missing answer comes first, so the list behind it is read only when
            // there is one.
            return !statuses || std::ranges::none_of(*statuses, [&](const auto& status) {
                return status.CharacterId == candidate->Simple.CharacterId && status.IsLoggedIn &&
                       !status.PartyGroupJoined;
            });
        });
        co_return bool(statuses);
    }

    void ShowSelection() override {
        SelectNewGroupMemberState::ShowSelection();
        // The test for an empty list is needed because all_of is true for no rows, which would
        // show the button as on with nothing to tick. Setting it without notifying keeps this from
        // counting as a change by the player.
        _buttonAllCheck->SetIsOnWithoutNotify(!_filteredModel.empty() &&
                                              std::ranges::all_of(_filteredModel, IsSelected));
    }

    void OnClickAllCheck() {
        // Turns the rows to the opposite of what the button shows: if all of them are ticked they
        // are cleared, otherwise all are ticked. Rows hidden by a filter keep their ticks. The
        // result is read from _fullModel, so both lists must point to the same characters.
        for (const auto& character : _filteredModel) character->Selected = !_buttonAllCheck->State();
        Prepare();
    }

    Ref<OrnamentStateButton> _buttonAllCheck;
};

COMPONENT(SelectNewGroupMemberState);
COMPONENT(SelectNewPartyMemberState);

}

}
