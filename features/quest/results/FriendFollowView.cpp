/*
 * Loads recommended players once and lets the user page through them and follow or unfollow the
 * one in view. Load fills the list, Turn picks the entry to show, and UpdateButtons derives the
 * buttons from that entry's status. SetFollow moves the status through a pending state while the
 * answer is awaited, then settles it.
 */
#include "features/quest/results/FriendFollowView.h"

#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/quest/QuestUtility.h"
#include "ui/widgets/UIButton.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(FriendFollowView);

void FriendFollowView::OnCreated() {
    _backGround->SetActive(false);
    // One step back is size - 1 steps forward in the ring: with 5 entries, 0 + 4 leads to 4. On an
    // empty list Turn returns before the wrapped number matters.
    Wire(_leftArrowButton, [this] { Turn(_recommendFriendList.size() - 1); });
    Wire(_rightArrowButton, [this] { Turn(1); });
    Wire(_followButton, [this] { Start(SetFollow(true)); });
    Wire(_unfollowButton, [this] { Start(SetFollow(false)); });
}

void FriendFollowView::DoStart() {
    if (!std::exchange(_hasAsked, true)) Start(Load());
}

Routine<> FriendFollowView::Load() {
    const auto profiles = co_await Ask(_recommended->RequestRecommendedSimpleProfiles);
    if (!profiles || profiles->empty()) co_return;
    for (const Types::SimpleProfile& profile : *profiles) _recommendFriendList.push_back({profile});
    _leftArrowButton->Object().SetActive(profiles->size() > 1);
    _rightArrowButton->Object().SetActive(profiles->size() > 1);
    _backGround->SetActive(true);
    Turn(0);
}

void FriendFollowView::Turn(size_t steps) {
    if (_recommendFriendList.empty()) return;
    _currentRecommendFriendIndex = (_currentRecommendFriendIndex + steps) % _recommendFriendList.size();
    _characterBarView->Setup({_recommendFriendList[_currentRecommendFriendIndex].Simple});
    _followNumber->SetText(Format("{0}/{1}", _currentRecommendFriendIndex + 1, _recommendFriendList.size()));
    UpdateButtons();
}

// While a request runs, the button that was pressed stays in view but can't be pressed again.
void FriendFollowView::UpdateButtons() {
    using enum FollowStatus;
    const FollowStatus status = _recommendFriendList[_currentRecommendFriendIndex].Status;
    const bool isFollowed = status == Follow || status == RequestUnfollow;
    _followButton->Object().SetActive(!isFollowed);
    _followButton->SetInteractable(status == Unfollow);
    _unfollowButton->Object().SetActive(isFollowed);
    _unfollowButton->SetInteractable(status == Follow);
}

Routine<> FriendFollowView::SetFollow(bool follow) {
    using enum FollowStatus;
    if (_recommendFriendList.empty()) co_return;
    // The list is filled once, so the entry outlasts the wait.
    Offered& offered = _recommendFriendList[_currentRecommendFriendIndex];
    // A press that no longer fits the status, such as a second one during the wait, ends here.
    if (offered.Status != (follow ? Unfollow : Follow)) co_return;
    offered.Status = follow ? RequestFollow : RequestUnfollow;
    UpdateButtons();
    const Waiting waiting;
    const auto followed = co_await Ask(_following->RequestFollowSet, offered.Simple.CharacterId, follow);
    if (!followed) Events::NotifyNotSaved();
    // Without an answer the status goes back: a failed follow gives !follow = false, so Unfollow.
    offered.Status = (followed ? *followed : !follow) ? Follow : Unfollow;
    // The user may have turned to another entry meanwhile; this redraws the one in view.
    UpdateButtons();
}

}
