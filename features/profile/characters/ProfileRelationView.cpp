#include "features/profile/characters/ProfileRelationView.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "platform/core/Log.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(ProfileRelationView);

namespace {

using Events::SimpleNotificationEvent;

enum RelationNotice : int32_t {
    Blocked = 130030020,
    Unblocked = 130030021,
    TalkBegun = 130050010,
    TalkExists = 130050011,
    TalkNotBegun = 130050012,
};

}

void ProfileRelationView::OnCreated() {
    _followButton->Changed += Bind<&ProfileRelationView::OnValueChangeFollow>(this);
    _ngButton->Changed += Bind<&ProfileRelationView::OnValueChangeNg>(this);
    WireRoutine(_talkButton, Bind<&ProfileRelationView::OnClickDirectTalk>(this));
}

void ProfileRelationView::Reset(int64_t characterId) {
    _targetCharacterId = characterId;
    _loaded = _wanted = {};
    _nowFollow = _maxFollow = 0;
    UpdateView();
}

Routine<> ProfileRelationView::SetupFollow() {
    auto askBlocked =
        Ask(_blocked->RequestNgCharacterContains, _targetCharacterId).Within(World::AnswerSeconds);
    auto askFollowed = Ask(_following->RequestFollowingList).Within(World::AnswerSeconds);
    if (const auto isBlocked = co_await std::move(askBlocked)) _loaded.IsNg = *isBlocked;
    if (const auto answer = co_await std::move(askFollowed)) {
        const auto& [followed, maximum] = *answer;
        _nowFollow = std::ssize(followed);
        _maxFollow = maximum;
        _loaded.IsFollow =
            std::ranges::count(followed, _targetCharacterId, &Types::SimpleProfile::CharacterId);
    }
    _wanted = {_loaded.IsNg, _loaded.IsFollow && !_loaded.IsNg};
    UpdateView();
}

void ProfileRelationView::OnValueChangeFollow(bool value) {
    _wanted.IsFollow = value && !_wanted.IsNg;
    UpdateView();
}

void ProfileRelationView::OnValueChangeNg(bool value) {
    _wanted = {.IsNg = value, .IsFollow = false};
    UpdateView();
    SimpleNotificationEvent::Post(value ? Blocked : Unblocked);
}

void ProfileRelationView::UpdateView() {
    const bool isOther = _targetCharacterId != App::AccountAgent::CurrentCharacterId();
    _ngButton->SetSilently(_wanted.IsNg);
    _followButton->SetSilently(_wanted.IsFollow);
    _ngButton->SetInteractable(isOther);
    _followButton->SetInteractable(isOther && !_wanted.IsNg);
    _talkButton->SetInteractable(isOther && !_wanted.IsNg);
    _textFollowNowMax->Format(_nowFollow + _wanted.IsFollow - _loaded.IsFollow, _maxFollow);
}

Routine<> ProfileRelationView::OnClickDirectTalk() {
    const Busy busy;
    const auto exists = co_await Ask(_directTalk->RequestDirectTalkCreate, _targetCharacterId);
    SimpleNotificationEvent::Post(!exists ? TalkNotBegun : *exists ? TalkExists : TalkBegun);
}

Routine<> ProfileRelationView::Commit() {
    const int64_t id = _targetCharacterId;
    const bool isBlockSaved =
        _wanted.IsNg == _loaded.IsNg || co_await Ask(_blocked->RequestNgCharacterSet, id, _wanted.IsNg);
    const bool isFollowSaved = _wanted.IsFollow == _loaded.IsFollow ||
                               co_await Ask(_following->RequestFollowSet, id, _wanted.IsFollow);
    if (isBlockSaved && isFollowSaved) co_return;
    Log::Error(Format("Whether {0} is blocked or followed was not saved", id));
    Events::NotifyNotSaved();
}

}
