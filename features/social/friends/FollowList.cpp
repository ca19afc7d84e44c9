#include "app/session/ProcessingScreen.h"
#include "features/social/characters/CharacterListWindow.h"
#include "features/social/characters/CharacterLists.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/FollowingCharacterMediator.h"

namespace Tovanel::UI {

namespace {

// All whom the player follows.
class FollowListMainState final : public CharacterListWindow, public ITransitionEndFromSubWindowNode {
  public:
    void OnCreated() override {
        _characterListController->OnClickAction = [this](auto character) {
            ToProfile(character->Simple.CharacterId);
        };
    }

    void OnStart() override { Start(Setup()); }
    // He may have let somebody go.
    void OnTransitionEndFromSubWindowNode() override { Start(Setup()); }

    FIELDS_AFTER(CharacterListWindow, AS(_characterListController, "characterList"), _followCount, _empty);

  private:
    Routine<> Setup() {
        const TouchBlock block;
        const BusyIfSlow slow;
        World::Receiver<World::FollowingCharacterMediator> following;
        following.Register();
        const auto followed = co_await World::Loaded(Ask(following->RequestFollowingList));
        _isInitialized = true;
        if (!followed) co_return;
        const auto& [profiles, mostFollowed] = *followed;
        const CharacterList models = ListOf(profiles);
        _characterListController->SetData(models);
        _empty->SetActive(models.empty());
        _followCount->Format(models.size(), mostFollowed);
        _followCount->Object().SetActive(true);
    }

    Ref<CharacterListViewController> _characterListController;
    Ref<UITextReferenceBind> _followCount;
    Ref<SceneObject> _empty;
};

COMPONENT(FollowListMainState);

}

}
