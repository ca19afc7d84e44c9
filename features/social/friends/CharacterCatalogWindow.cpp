/*
 * Runs the inherited Find with the player's own character id on start, and again on coming back
 * from a window that the search button or a row led to. Both handlers raise one flag before they
 * leave, and the next return consumes it. ShowList passes the inherited filtered model to the list
 * controller.
 */
#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "features/social/characters/CharacterBrowser.h"
#include "features/social/characters/CharacterLists.h"

namespace Tovanel::UI {

namespace {

// Browses the other players whom the game knows of.
class CharacterCatalogMainState final : public CharacterBrowser, public ITransitionEndFromSubWindowNode {
  public:
    CharacterCatalogMainState() : CharacterBrowser("CharacterCatalog") {}

    void OnCreated() override {
        CharacterBrowser::OnCreated();
        Wire(_searchButton, [this] {
            _mayHaveFollowed = true;
            Transition(_toSearchById);
        });
        _characterListController->OnClickAction = [this](auto character) {
            _mayHaveFollowed = true;
            ToProfile(character->Simple.CharacterId);
        };
    }

    void OnStart() override { Start(Setup()); }
    void OnTransitionEndFromSubWindowNode() override {
        // The exchange lowers the flag as it reads it, so one visit brings one reload. A return
        // that neither handler led to keeps the list.
        if (std::exchange(_mayHaveFollowed, false)) Start(Setup());
    }

    FIELDS_AFTER(CharacterBrowser, AS(_toSearchById, "toSearch"), _searchButton,
                 AS(_characterListController, "characterList"));

  private:
    Routine<> Setup() {
        const Waiting waiting;
        co_await Find({App::AccountAgent::CurrentCharacterId()});
    }

    void ShowList() override { _characterListController->SetData(_filteredModel); }

    UITransitionDestination _toSearchById;
    Ref<UIButton> _searchButton;
    Ref<CharacterListViewController> _characterListController;
    bool _mayHaveFollowed = false;
};

COMPONENT(CharacterCatalogMainState);

}

}
