/*
 * Holds the player's relation to another character twice, as loaded and as wanted, and draws the
 * switches from the wanted one. Load fills both, the switches change only the wanted one, and
 * Commit sends what differs. Reset comes before Load, because Load looks for the target's id in
 * the lists that it receives. Starting a talk sends a changed block early, through the same
 * CommitBlock that Commit uses.
 */
#include "features/profile/characters/ProfileRelationView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "platform/core/Log.h"
#include "ui/cards/OwnedAmount.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(ProfileRelationView);

namespace {

using Events::SimpleNotificationEvent;

enum RelationNotice : int32_t {
    Blocked = 130030020,
    Unblocked = 130030021,
    TooManyBlocks = 130030022,
    TooManyFollows = 130030023,
    TalkBegun = 130050010,
    TalkExists = 130050011,
    TalkNotBegun = 130050012,
    TalkIsBlocked = 130050013,
};

}

void ProfileRelationView::OnCreated() {
    _followButton->Changed += Bind<&ProfileRelationView::OnValueChangeFollow>(this);
    _ngButton->Changed += Bind<&ProfileRelationView::OnValueChangeNg>(this);
    WireRoutine(_talkButton, Bind<&ProfileRelationView::OnClickDirectTalk>(this));
    // The button is also disabled on the player's own profile, so the notice is posted only where
    // a block is the reason.
    _talkButton->OnDisableButtonClick += WhileAlive(*this, [this] {
        if (_wanted.IsNg) SimpleNotificationEvent::Post(TalkIsBlocked);
    });
}

void ProfileRelationView::Reset(int64_t characterId) {
    _targetCharacterId = characterId;
    // Both are equal after this, so a Commit before anything is loaded sends nothing.
    _loaded = _wanted = {};
    _blocks.reset();
    _follows.reset();
    UpdateView();
}

// The block list is applied first, because the wanted follow depends on it. Each list is applied
// by itself: if one fails, only its own switch stays locked.
Routine<> ProfileRelationView::Load() {
    auto askFollowed = Ask(_following->RequestFollowingList);
    const auto blocked = co_await Ask(_blocked->RequestNgCharacterList);
    if (blocked) {
        _blocks = std::ssize(*blocked);
        _loaded.IsNg = _wanted.IsNg = std::ranges::count(*blocked, _targetCharacterId);
        UpdateView();
    }
    const auto followed = co_await std::move(askFollowed);
    if (followed) {
        const auto& [list, most] = *followed;
        _follows = {std::ssize(list), most};
        _loaded.IsFollow = std::ranges::count(list, _targetCharacterId, &Types::SimpleProfile::CharacterId);
        // A blocked character shows as not followed even if the list still has it. Loaded and
        // wanted then differ, and Commit sends the end of the follow.
        _wanted.IsFollow = _loaded.IsFollow && !_wanted.IsNg;
        UpdateView();
    }
    if (!blocked || !followed) Events::NotifyNotLoaded();
}

void ProfileRelationView::OnValueChangeFollow(bool value) {
    // The limit holds only for a new follow. One that was loaded as followed can be switched off
    // and on again with a full list. UpdateView keeps the switch locked until _follows is there to
    // be read.
    const bool isFull = value && !_loaded.IsFollow && _follows->Count >= _follows->Most;
    if (isFull) SimpleNotificationEvent::Post(TooManyFollows, {_follows->Most});
    _wanted.IsFollow = value && !isFull;
    UpdateView();
}

void ProfileRelationView::OnValueChangeNg(bool value) {
    const bool isFull = value && !_loaded.IsNg && *_blocks >= World::MostBlocked;
    // Either turn of this switch drops the wanted follow, so it has to be set again after
    // unblocking.
    if (!isFull) _wanted = {.IsNg = value, .IsFollow = false};
    UpdateView();
    if (isFull) return SimpleNotificationEvent::Post(TooManyBlocks, {World::MostBlocked});
    SimpleNotificationEvent::Post(value ? Blocked : Unblocked);
}

void ProfileRelationView::UpdateView() {
    const bool isOther = _targetCharacterId != App::AccountAgent::CurrentCharacterId();
    _ngButton->SetSilently(_wanted.IsNg);
    _followButton->SetSilently(_wanted.IsFollow);
    // What isn't known can't be changed.
    _ngButton->SetInteractable(isOther && _blocks);
    _followButton->SetInteractable(isOther && _follows && !_wanted.IsNg);
    _talkButton->SetInteractable(isOther && !_wanted.IsNg);
    OwnedAmount count, most;
    if (_follows) {
        // Counts the change that is not sent yet: with 30 loaded, letting go a followed character
        // shows 30 + 0 - 1 = 29.
        count = _follows->Count + _wanted.IsFollow - _loaded.IsFollow;
        most = _follows->Most;
    }
    _textFollowNowMax->Format(count, most);
}

Routine<> ProfileRelationView::OnClickDirectTalk() {
    const Busy busy;
    // He may just have been unblocked.
    co_await CommitBlock();
    const auto exists = co_await Ask(_directTalk->RequestDirectTalkCreate, _targetCharacterId);
    SimpleNotificationEvent::Post(!exists ? TalkNotBegun : *exists ? TalkExists : TalkBegun);
}

Routine<bool> ProfileRelationView::CommitBlock() {
    const bool isNg = _wanted.IsNg;
    if (isNg == _loaded.IsNg) co_return true;
    if (!co_await Ask(_blocked->RequestNgCharacterSet, _targetCharacterId, isNg)) co_return false;
    // Moved only after the servers have agreed, so a later Commit does not send the same block
    // again.
    _loaded.IsNg = isNg;
    *_blocks += isNg ? 1 : -1;
    co_return true;
}

Routine<> ProfileRelationView::Commit() {
    const int64_t id = _targetCharacterId;
    // A refused block ends the chain, and the follow is then not sent.
    if (co_await CommitBlock() && (_wanted.IsFollow == _loaded.IsFollow ||
                                   co_await Ask(_following->RequestFollowSet, id, _wanted.IsFollow)))
        co_return;
    Log::Error(Format("Whether {0} is blocked or followed was not saved", id));
    Events::NotifyNotSaved();
}

}
