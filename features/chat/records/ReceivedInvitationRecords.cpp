/*
 * Keeps the saved list of invitations, with their read marks, in step with those still pending on
 * the servers. A start, an invitation, an answer to one or a call of Read leads to StartUpdate.
 * Its routine notifies, asks the derived class for the pending ids, merges them into the records,
 * saves and notifies again. The party and group classes supply the list and the events; the shared
 * template does the rest.
 */
#include "features/chat/records/ReceivedInvitationRecords.h"

#include <algorithm>

#include "app/session/AccountAgent.h"
#include "data/savedata/SaveDataManager.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "world/mediators/Asking.h"

namespace Tovanel::UI {

COMPONENT(ReceivedPartyInvitationRecord);
COMPONENT(ReceivedGroupInvitationRecord);

using World::GroupCacheMediator;
using World::PartyCacheMediator;

template <class Self, class SaveData, auto Id>
SaveData& ReceivedInvitationRecord<Self, SaveData, Id>::Saved() {
    return Need(Data::SaveDataManager::Get().TryGet<SaveData>());
}

template <class Self, class SaveData, auto Id>
std::vector<int64_t> ReceivedInvitationRecord<Self, SaveData, Id>::Unreads() const {
    Ids ids;
    for (const auto& element : Saved().Records())
        if (!element.Readed) ids.push_back(element.*Id);
    return ids;
}

template <class Self, class SaveData, auto Id>
bool ReceivedInvitationRecord<Self, SaveData, Id>::IsUnRead(int64_t id) const {
    // An id without a record counts as not unread.
    return std::ranges::count(Unreads(), id);
}

template <class Self, class SaveData, auto Id>
void ReceivedInvitationRecord<Self, SaveData, Id>::Read(int64_t id) {
    // The pointer leads into the saved records, which Update may erase from or add to, so it must
    // not be used after StartUpdate.
    auto* const found = FirstWith(Saved().Records(), Id, id);
    if (!found) return;
    found->Readed = true;
    StartUpdate();
}

template <class Self, class SaveData, auto Id>
void ReceivedInvitationRecord<Self, SaveData, Id>::StartUpdate() {
    _updating.Start(static_cast<Self&>(*this), Update());
}

template <class Self, class SaveData, auto Id>
Routine<> ReceivedInvitationRecord<Self, SaveData, Id>::Update() {
    // What has been read is seen at once, however long the list takes.
    this->Notify();
    // Whether the tutorial is completed is asked of the account only once there is a character.
    co_await Until([] { return App::AccountAgent::HasCharacterInfo(); });
    std::optional<Ids> pending;
    // During the tutorial, or if the list can't be had, pending stays none and the records are
    // left alone. An empty list is an answer too, and clears them.
    if (App::AccountAgent::Get().IsTutorialCompleted()) pending = co_await AskForInvitations();
    if (pending) {
        auto& records = Saved().Records();
        // With records 1 and 2 and a pending list of 2 and 3, record 1 goes, 2 keeps its read mark
        // and 3 is added. An id that was dropped and comes back gets a new record without the old
        // mark.
        std::erase_if(records,
                      [&](const auto& element) { return !std::ranges::count(*pending, element.*Id); });
        for (const int64_t id : *pending)
            if (!std::ranges::count(records, id, Id)) records.emplace_back().*Id = id;
        Saved().Save();
    }
    // Also sent when no list came, so listeners hear twice from an update that runs to its end.
    this->Notify();
}

// The template's bodies are in this file alone, so a further kind of record needs its own
// instantiation here.
template class ReceivedInvitationRecord<ReceivedPartyInvitationRecord,
                                        Data::ReceivedPartyInvitationRecordSaveData,
                                        &Data::ReceivedPartyInvitationElement::PartyId>;
template class ReceivedInvitationRecord<ReceivedGroupInvitationRecord,
                                        Data::ReceivedGroupInvitationRecordSaveData,
                                        &Data::ReceivedGroupInvitationElement::GroupId>;

void ReceivedPartyInvitationRecord::OnCreated() {
    SingletonComponent::OnCreated();
    // The records must be loaded before a handler can start an update, which merges into them and
    // saves the result.
    Saved().Load();
    _parties.Register();
    _parties.Hear(&PartyCacheMediator::NotifyPartyInvite,
                  [this](const Types::PartyGroupInvitation&) { StartUpdate(); });
    for (const auto answered :
         {&PartyCacheMediator::NotifyPartyReject, &PartyCacheMediator::NotifyPartyAccept})
        _parties.Hear(answered, [this](const Types::PartyGroup&) { StartUpdate(); });
}

Routine<std::optional<std::vector<int64_t>>> ReceivedPartyInvitationRecord::AskForInvitations() {
    auto answer =
        co_await World::KeepAsking([this] { return Ask(_parties->RequestPartyInvitationList, false); });
    // An empty list here would make Update drop every record, so a failed request has to give
    // none.
    if (!answer) co_return std::nullopt;
    Ids ids;
    for (const Types::PartyGroupInvitation& invitation : answer.Value<0>())
        ids.push_back(invitation.PartyGroup.Id);
    co_return ids;
}

void ReceivedGroupInvitationRecord::OnCreated() {
    SingletonComponent::OnCreated();
    Saved().Load();
    _groups.Register();
    // What the notice says about the group is not used: the whole list is asked for anew, so the
    // three can share a handler.
    for (const auto changed : {&GroupCacheMediator::NotifyGroupInvite, &GroupCacheMediator::NotifyGroupReject,
                               &GroupCacheMediator::NotifyGroupAccept})
        _groups.Hear(changed, [this](const Types::Group&) { StartUpdate(); });
}

Routine<std::optional<std::vector<int64_t>>> ReceivedGroupInvitationRecord::AskForInvitations() {
    const auto answer =
        co_await World::KeepAsking([this] { return Ask(_groups->RequestGroupInvitationList); });
    if (!answer) co_return std::nullopt;
    Ids ids;
    for (const Types::Group& group : *answer) ids.push_back(group.Id);
    co_return ids;
}

}
