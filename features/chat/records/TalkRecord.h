#pragma once

#include <map>
#include <vector>

#include "data/savedata/TalkRecords.h"
#include "features/chat/records/UnreadRecord.h"
#include "foundation/Chronicle.h"
#include "foundation/collections/OrderedMap.h"
#include "platform/scene/Singletons.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"
#include "world/mediators/talk/DirectTalkRoomCacheMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace Tovanel::UI {

// Up to when each room has been read, and when its newest message came. It is saved for each character. What
// blocked players say is no news until they are let go.
class TalkRecord final : public SingletonComponent<TalkRecord>,
                         public UnreadRecord<TalkRecord, std::vector<World::TalkValue>> {
  public:
    // The read time of a room that is not known, or silenced: no message lies after it.
    static constexpr int64_t AllRead = std::numeric_limits<int64_t>::max();

    // These two answer also where there is no record.
    static int64_t Get_ReadedTime(World::TalkValue room);
    static bool Get_Read(World::TalkValue room, int64_t seenUntil = 0);

    std::vector<World::TalkValue> Unreads() const override;
    bool IsUnRead(World::TalkValue room) const;
    int64_t ReadedTime(World::TalkValue room) const;
    // All that was news, and what else has been seen: who was blocked until now has told of nothing. Gives
    // whether there was anything to read.
    bool Read(World::TalkValue room, int64_t seenUntil = 0);

    void OnCreated() override;
    void OnStart() override { Start(Initialize()); }

  private:
    Routine<> Initialize();
    Routine<> FollowGroups();
    template <class Asker>
    Routine<> FollowListed(World::TalkType type, Asker rooms);
    void UpdateUnread(World::TalkValue room, int64_t time);
    bool IsBlocked(int64_t characterId) const;
    // Whether the other in it is blocked: what he says there waits, unseen, until he is let go.
    bool IsSilenced(World::TalkValue room) const;
    bool IsUnread(const Data::TalkRecordElement& element) const;
    void Save();
    Routine<> Flush();

    void OnReceiveTalkNotify(World::TalkValue room, const World::ChatSubstance& message);
    void OnReceiveDirectTalkJoinNotify(const Types::ChatRoom& room);
    void OnReceiveGroupCreateNotify(const Types::Group& group);
    void Forget(World::TalkValue room);

    World::Receiver<World::DirectTalkRoomCacheMediator> _direct;
    World::Receiver<World::GroupCacheMediator> _groups;
    World::Receiver<World::PartyCacheMediator> _parties;
    World::Receiver<World::TalkAgencyMediator> _talk;
    World::Receiver<World::NgCharacterMediator> _blocked;
    std::map<int64_t, int64_t> _partners;  // by direct room
    Foundation::Chronicle _news;
    Foundation::OrderedMap<World::TalkValue, int64_t> _leftAt;
    RoutineSlot _flushing;
    bool _isUnflushed = false;
    // The record has stayed on another device, and the private talks have yet to be listed on this one.
    bool _isReadElsewhere = false;
};

}
