/*
 * Fills a list with the players who are followed, and reads it again after every sub window. Two
 * paths end in Show: the answer to Load's request, and the mediator's NotifyFollowingList, which
 * is heard from OnStart on. Show sets the list, the sign for an empty one and the count together,
 * so they agree.
 */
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

    void OnStart() override {
        _following.Register();
        _following.Hear(&World::FollowingCharacterMediator::NotifyFollowingList,
                        Bind<&FollowListMainState::Show>(this));
        Start(Setup());
    }
    void OnEnd() override { _following.Unregister(); }
    // He may have let somebody go.
    void OnTransitionEndFromSubWindowNode() override { Start(Setup()); }

    FIELDS_AFTER(CharacterListWindow, AS(_characterListController, "characterList"), _followCount, _empty);

  private:
    Routine<> Setup() {
        const Waiting waiting;
        // Load returns normally after a failure too, so the window still counts as initialized
        // then.
        co_await World::InTime(_loading.Start(*this, Load()));
        _isInitialized = true;
    }

    Routine<> Load() {
        const auto followed = co_await Ask(_following->RequestFollowingList);
        // A failed request leaves the list and the count as they were.
        if (!followed) co_return Events::NotifyNotLoaded();
        const auto& [profiles, mostFollowed] = *followed;
        Show(profiles, mostFollowed);
    }

    void Show(const std::vector<Types::SimpleProfile>& profiles, int64_t mostFollowed) {
        const CharacterList models = ListOf(profiles);
        _characterListController->SetData(models);
        _empty->SetActive(models.empty());
        // The number of profiles comes first, then mostFollowed: 3 profiles and a mostFollowed of
        // 50 are passed as 3 and 50.
        _followCount->Format(models.size(), mostFollowed);
        _followCount->Object().SetActive(true);
    }

    Ref<CharacterListViewController> _characterListController;
    Ref<UITextReferenceBind> _followCount;
    Ref<SceneObject> _empty;

    World::Receiver<World::FollowingCharacterMediator> _following;
    RoutineSlot _loading;
};

COMPONENT(FollowListMainState);

}

}
