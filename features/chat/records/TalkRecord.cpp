#include "features/chat/records/TalkRecord.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "data/savedata/RecordSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "features/chat/model/TalkClock.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/RecordExtensions.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(TalkRecord);

using World::TalkType;
using World::TalkValue;

namespace {

using Element = Data::TalkRecordElement;

Data::TalkRecordSaveData& Saved() {
    return Need(Data::SaveDataManager::Get().TryGet<Data::TalkRecordSaveData>());
}

Element* Find(TalkValue room) { return FirstWith(Saved().Records(), &Element::TalkValue, room); }

// Also what is kept back for now.
bool HasNews(const Element& element) { return element.Readed < element.Unread; }

// Keeps of this type only the rooms that the player still has, with what was said in them meanwhile. Those
// that are not known yet are new, or have been read up to now.
void Follow(TalkType type, const std::vector<Types::ChatRoom>& rooms, bool areOthersNew = false) {
    std::erase_if(Saved().Records(), [&](const Element& element) {
        return element.TalkValue.Type == type &&
               !std::ranges::count(rooms, element.TalkValue.Id, &Types::ChatRoom::Id);
    });
    for (const Types::ChatRoom& room : rooms) {
        const int64_t last = room.LastMessagedAt.value_or(0);
        if (Element* const element = Find({type, room.Id})) {
            element->Unread = std::max(element->Unread, last);
        } else {
            Saved().Records().push_back(
                {.TalkValue = {type, room.Id}, .Readed = areOthersNew ? 0 : last, .Unread = last});
        }
    }
}

}

void TalkRecord::OnCreated() {
    SingletonComponent::OnCreated();
    Saved().Load();
    Register(_direct, _groups, _parties, _talk, _blocked);
    _blocked.Hear(&World::NgCharacterMediator::NotifyNgCharacterList,
                  [this](const std::vector<int64_t>&) { Notify(); });
    _talk.Hear(&World::TalkAgencyMediator::NotifyTalk, Bind<&TalkRecord::OnReceiveTalkNotify>(this));
    _direct.Hear(&World::DirectTalkRoomCacheMediator::NotifyDirectTalkJoinHandler,
                 Bind<&TalkRecord::OnReceiveDirectTalkJoinNotify>(this));
    _groups.Hear(&World::GroupCacheMediator::NotifyGroupCreate,
                 Bind<&TalkRecord::OnReceiveGroupCreateNotify>(this));
    // What was said before the player joined is no news, but what is said once the game is closed will be.
    _groups.Hear(&World::GroupCacheMediator::NotifyGroupAccept,
                 [this](const Types::Group&) { Start(FollowGroups()); });
    _groups.Hear(&World::GroupCacheMediator::NotifyGroupLeave,
                 [this](const Types::Group& group) { Forget({TalkType::Group, group.Id}); });
    _parties.Hear(&World::PartyCacheMediator::NotifyPartyLeave,
                  [this](const Types::PartyGroup& party) { Forget({TalkType::Party, party.Id}); });
}

Routine<> TalkRecord::Initialize() {
    const auto asked = _news.Ask();
    co_await Until([] { return App::AccountAgent::HasCharacterInfo(); });
    _isReadElsewhere = App::AccountAgent::HasComeFromElsewhere() && !Saved().IsStored();
    if (!App::AccountAgent::Get().IsTutorialCompleted()) co_return Notify();
    _news.Answer(asked, [] {
        // Nothing that was said in these before the login is kept anywhere. The calls for members that still
        // stand are told again, also those that the player has read.
        Follow(TalkType::Party, {});
        if (Element* const calls = Find({TalkType::Recruitment})) calls->Unread = calls->Readed;
    });
    // The login may still be about to load all saved data anew.
    Save();
    Notify();
    co_await All(FollowGroups(),
                 FollowListed(TalkType::Direct, [this] { return Ask(_direct->RequestDirectTalkList); }));
}

Routine<> TalkRecord::FollowGroups() {
    return FollowListed(TalkType::Group, [this] { return Ask(_groups->RequestGroupTalkList); });
}

template <class Asker>
Routine<> TalkRecord::FollowListed(TalkType type, Asker rooms) {
    const auto asked = _news.Ask();
    const auto listed = co_await World::KeepAsking(rooms);
    // A list that has not come says nothing about its rooms.
    if (!listed) co_return;
    // Only a talk between two is begun by others.
    const bool areOthersNew = type == TalkType::Direct && !_isReadElsewhere;
    _news.Answer(asked, [=] { Follow(type, *listed, areOthersNew); });
    if (type == TalkType::Direct) {
        _isReadElsewhere = false;
        for (const Types::ChatRoom& room : *listed)
            _partners[room.Id] = ChatRoomExt::OtherCharacterId(room, App::AccountAgent::CurrentCharacterId());
    }
    Save();
    Notify();
}

void TalkRecord::Save() {
    // From a record without the private talks the next visit would take them all for new.
    if (_isReadElsewhere) return;
    Saved().Write();
    _isUnflushed = true;
    if (!_flushing.Running()) _flushing.Start(*this, Flush());
}

// A lively room is read with every message: the disk gets that at once, but only once a second.
Routine<> TalkRecord::Flush() {
    while (std::exchange(_isUnflushed, false)) {
        Preferences::Save();
        co_await RealSeconds(1);
    }
}

int64_t TalkRecord::Get_ReadedTime(TalkValue room) {
    return Instance() ? Instance()->ReadedTime(room) : AllRead;
}

bool TalkRecord::Get_Read(TalkValue room, int64_t seenUntil) {
    return Instance() && !Instance()->IsSilenced(room) && Instance()->Read(room, seenUntil);
}

std::vector<TalkValue> TalkRecord::Unreads() const {
    std::vector<TalkValue> rooms;
    for (const Element& element : Saved().Records())
        if (IsUnread(element)) rooms.push_back(element.TalkValue);
    return rooms;
}

bool TalkRecord::IsUnRead(TalkValue room) const {
    const Element* const element = Find(room);
    return element && IsUnread(*element);
}

int64_t TalkRecord::ReadedTime(TalkValue room) const {
    const Element* const element = Find(room);
    return element && !IsSilenced(room) ? element->Readed : AllRead;
}

bool TalkRecord::Read(TalkValue room, int64_t seenUntil) {
    const Element* const element = Find(room);
    const int64_t until = element ? std::max(element->Unread, seenUntil) : 0;
    if (!element || element->Readed >= until) return false;
    _news.Tell([room, until] {
        if (Element* const element = Find(room)) element->Readed = std::max(element->Readed, until);
    });
    Save();
    Notify();
    return true;
}

bool TalkRecord::IsBlocked(int64_t characterId) const {
    return World::AskNow(_blocked->RequestNgCharacterContains, characterId).value_or(false);
}

bool TalkRecord::IsSilenced(TalkValue room) const {
    const auto partner = room.Type == TalkType::Direct ? _partners.find(room.Id) : _partners.end();
    return partner != _partners.end() && IsBlocked(partner->second);
}

bool TalkRecord::IsUnread(const Element& element) const {
    return HasNews(element) && !IsSilenced(element.TalkValue);
}

void TalkRecord::UpdateUnread(TalkValue room, int64_t time) {
    const bool wasUnread = IsUnRead(room);
    // Who comes back has done with what was said before he left.
    const int64_t* const leftAt = _leftAt.Find(room);
    _news.Tell([=, readed = leftAt ? *leftAt : 0] {
        if (Element* const element = Find(room)) {
            element->Unread = std::max(element->Unread, time);
        } else {
            Saved().Records().push_back({.TalkValue = room, .Readed = readed, .Unread = time});
        }
    });
    // Only of a room that is saved does the next start ask what is new in it, and the list may fail to come.
    if (!wasUnread) Save();
}

// Nothing is left in which its talk could be read.
void TalkRecord::Forget(TalkValue room) {
    _leftAt[room] = World::TalkNow() + World::ClocksDiffer;
    const bool isKnown = Find(room);
    _news.Tell([room] {
        std::erase_if(Saved().Records(), [&](const Element& it) { return it.TalkValue == room; });
    });
    if (!isKnown) return;
    Save();
    Notify();
}

void TalkRecord::OnReceiveTalkNotify(TalkValue room, const World::ChatSubstance& message) {
    if (room.Type == TalkType::World || room.Type == TalkType::Area) return;
    const bool isDirect = room.Type == TalkType::Direct;
    const bool isOwn = message.CharacterId == App::AccountAgent::CurrentCharacterId();
    // Between two it is news once he is heard again.
    if (!isDirect && IsBlocked(message.CharacterId)) return;
    // The list of rooms may still be on its way.
    if (isDirect && !isOwn) _partners.emplace(room.Id, message.CharacterId);
    // A last word may come after the player has gone. What is newer means that he is back.
    const int64_t* const leftAt = _leftAt.Find(room);
    if (leftAt && message.TimeStamp <= *leftAt) return;
    // What the player has said is no news, but does not make up for what was unread before it.
    const Element* const element = Find(room);
    const bool isKnown = isOwn && !(element && HasNews(*element));
    UpdateUnread(room, message.TimeStamp);
    if (!isKnown || !Read(room)) Notify();
}

void TalkRecord::OnReceiveDirectTalkJoinNotify(const Types::ChatRoom& room) {
    _partners[room.Id] = ChatRoomExt::OtherCharacterId(room, App::AccountAgent::CurrentCharacterId());
    UpdateUnread(ChatRoomExt::TalkValue(&room), room.LastMessagedAt.value_or(0));
}

// Nobody has said anything in it yet.
void TalkRecord::OnReceiveGroupCreateNotify(const Types::Group& group) {
    UpdateUnread(GroupExt::TalkValue(&group), 0);
}

}
