#pragma once

#include <optional>
#include <vector>

#include "data/savedata/RecordSaveData.h"
#include "features/chat/records/UnreadRecord.h"
#include "platform/scene/Singletons.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

// Which of the pending invitations the player has looked at, by the id of their party or group. It is saved
// for each character.
template <class Self, class SaveData, auto Id>
class ReceivedInvitationRecord : public UnreadRecord<Self, std::vector<int64_t>> {
  public:
    std::vector<int64_t> Unreads() const override;
    bool IsUnRead(int64_t id) const;
    void Read(int64_t id);

  protected:
    using Ids = std::vector<int64_t>;

    ~ReceivedInvitationRecord() = default;
    static SaveData& Saved();
    void StartUpdate();
    // None where the list can't be had.
    virtual Routine<std::optional<Ids>> AskForInvitations() = 0;

  private:
    Routine<> Update();

    // The latest finds all that the others would have, and doesn't wait for their next try.
    RoutineSlot _updating;
};

class ReceivedPartyInvitationRecord final
    : public SingletonComponent<ReceivedPartyInvitationRecord>,
      public ReceivedInvitationRecord<ReceivedPartyInvitationRecord,
                                      Data::ReceivedPartyInvitationRecordSaveData,
                                      &Data::ReceivedPartyInvitationElement::PartyId> {
  public:
    void OnCreated() override;
    void OnStart() override { StartUpdate(); }

  private:
    Routine<std::optional<Ids>> AskForInvitations() override;

    World::Receiver<World::PartyCacheMediator> _parties;
};

class ReceivedGroupInvitationRecord final
    : public SingletonComponent<ReceivedGroupInvitationRecord>,
      public ReceivedInvitationRecord<ReceivedGroupInvitationRecord,
                                      Data::ReceivedGroupInvitationRecordSaveData,
                                      &Data::ReceivedGroupInvitationElement::GroupId> {
  public:
    void OnCreated() override;
    void OnStart() override { StartUpdate(); }

  private:
    Routine<std::optional<Ids>> AskForInvitations() override;

    World::Receiver<World::GroupCacheMediator> _groups;
};

}
