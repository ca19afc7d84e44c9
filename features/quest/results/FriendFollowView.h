/*
 * Declares a panel that works through two mediators: one supplies the recommended players, the
 * other changes who is followed. Both receivers are registered from OnStart to OnEnd, and DoStart
 * begins the loading.
 */
#pragma once

#include "features/social/characters/CharacterBarMiniView.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"

namespace Tovanel::UI {

// Offers other players to follow, one at a time. With nobody to offer it stays unseen.
class FriendFollowView final : public UIBehaviour {
  public:
    // Asks for them, the first time.
    void DoStart();

    void OnCreated() override;
    void OnStart() override { Register(_recommended, _following); }
    void OnEnd() override { Unregister(_recommended, _following); }

    FIELDS_AFTER(UIBehaviour, AS(_backGround, "followPanel"), _leftArrowButton, _rightArrowButton,
                 _followButton, _unfollowButton, _followNumber, _characterBarView);

  private:
    // The two Request values mark an answer that is still awaited; until it comes the entry keeps
    // its old button.
    enum class FollowStatus { Unfollow, Follow, RequestFollow, RequestUnfollow };
    struct Offered {
        Types::SimpleProfile Simple;
        FollowStatus Status = FollowStatus::Unfollow;
    };

    Routine<> Load();
    void Turn(size_t steps);
    void UpdateButtons();
    Routine<> SetFollow(bool follow);

    Ref<SceneObject> _backGround;
    Ref<UIButton> _leftArrowButton, _rightArrowButton, _followButton, _unfollowButton;
    Ref<UITextReference> _followNumber;
    Ref<CharacterBarMiniView> _characterBarView;

    std::vector<Offered> _recommendFriendList;
    // Turn takes it modulo the list's size, so it stays a valid index once the list is filled.
    size_t _currentRecommendFriendIndex = 0;
    // Set before the answer comes, so DoStart doesn't ask again after a failed load.
    bool _hasAsked = false;
    World::Receiver<World::RecommendedCharacterMediator> _recommended;
    World::Receiver<World::FollowingCharacterMediator> _following;
};

}
