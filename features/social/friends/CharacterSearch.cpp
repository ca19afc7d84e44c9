/*
 * Turns typed text into a profile lookup and shows the player it finds. When editing ends, the
 * text is turned down for its length, recognised as the player's own id, ignored because its
 * character is already shown, or searched for. _nowSearchId is set once a player is found and
 * cleared whenever hiding begins. Hiding and searching both run in the one slot _search.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/social/characters/CharacterBarView.h"
#include "features/social/characters/CharacterListWindow.h"
#include "platform/core/Text.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/input/InputField.h"
#include "ui/widgets/input/UISearchId.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileMediator.h"

namespace Tovanel::UI {

namespace {

using Events::SimpleNotificationEvent;

constexpr int SearchIdLength = 13;
constexpr int32_t NotFoundNotification = 130020001, OwnIdNotification = 130020002;

// Finds a player by the search id, and shows the player's own to pass on.
class CharacterSearchMainState final : public CharacterListWindow, public IUpdatableBehaviour {
  public:
    void OnCreated() override {
        Wire(_applyButton, [this] { CloseWindow(); });
        _characterView->OnClickAction = [this](const auto& found) { ToProfile(found.Simple.CharacterId); };
        _searchIdEdit->SetCharacterLimit(SearchIdLength);
        _searchIdEdit->OnEndEdit += Bind<&CharacterSearchMainState::OnEndEditSearchId>(this);
    }

    void OnStart() override {
        _profiles.Register();
        _ownSearchId->Apply(App::AccountAgent::CurrentSearchCode());
        _isInitialized = true;
    }

    // With a mark where the next digit goes.
    void OnUpdate() override {
        // Refilled from the field on each update, so no change handler is needed: "123" with focus
        // shows as "123_".
        _typedSearchId->Apply(_searchIdEdit->Text() + (_searchIdEdit->IsFocused() ? "_" : ""));
    }

    FIELDS_AFTER(CharacterListWindow, _searchIdEdit, _typedSearchId, _ownSearchId, _characterView,
                 AS(_characterViewAnimation, "found"), _applyButton);

  private:
    static bool IsOwnSearchId(const std::string& id) {
        // The own code may hold hyphens while the typed text is compared as it is, so a copy is
        // stripped first: "12-34" matches "1234".
        std::string own = App::AccountAgent::CurrentSearchCode();
        std::erase(own, '-');
        return id == own;
    }

    void OnEndEditSearchId(const std::string& text, bool wasCancel) {
        // The editing also ends when the window closes.
        if (wasCancel || !Object().IsActiveInHierarchy()) return;
        // Any other length, an empty text included, takes away the shown character without a
        // notice.
        if (Utf16Length(text) != SearchIdLength) {
            _search.Start(*this, HideCharacter());
        } else if (IsOwnSearchId(text)) {
            SimpleNotificationEvent::Post(OwnIdNotification);
        } else if (text != _nowSearchId) {
            // After a miss _nowSearchId stays empty, so the same id can be tried again.
            _search.Start(*this, SearchRoutine(text));
        }
    }

    // The text is taken by value, since the routine lives on after the handler's reference may
    // have ended.
    Routine<> SearchRoutine(std::string text) {
        std::string searchId;
        // The hyphen goes only between groups: "ab" and "cd" become "ab-cd".
        for (const std::string& group : CharacterSearchIdFunc::Split(text))
            searchId += (searchId.empty() ? "" : "-") + group;
        Busy busy;
        // Asked before the old character is hidden and awaited after, so the animation fills part
        // of the wait.
        auto asked = Ask(_profiles->RequestSimpleProfileSearch, searchId);
        co_await HideCharacter();
        const auto found = co_await World::Loaded(std::move(asked), [&] {
            busy.Hide();
            Events::NotifyNotLoaded();
        });
        if (!found) co_return;
        // The outer value is missing when loading failed, the inner one when no player was found.
        if (!*found) co_return SimpleNotificationEvent::Post(NotFoundNotification);
        _nowSearchId = text;
        _characterViewAnimation->Object().SetActive(true);
        _characterView->Setup({**found});
        _characterViewAnimation->Play("Show");
    }

    Routine<> HideCharacter() {
        _nowSearchId.clear();
        if (!_characterViewAnimation->IsActiveAndEnabled()) co_return;
        _characterViewAnimation->Play("Hide");
        // Deactivating at once would cut the animation off.
        co_await Until([this] { return !_characterViewAnimation->IsPlaying(); });
        _characterViewAnimation->Object().SetActive(false);
    }

    Ref<Utility::InputField> _searchIdEdit;
    Ref<UISearchId> _typedSearchId, _ownSearchId;
    Ref<CharacterBarView> _characterView;
    Ref<UIAnimation> _characterViewAnimation;
    Ref<UIButton> _applyButton;

    World::Receiver<World::CharacterProfileMediator> _profiles;
    // Of the character that is shown.
    std::string _nowSearchId;
    RoutineSlot _search;
};

COMPONENT(CharacterSearchMainState);

}

}
