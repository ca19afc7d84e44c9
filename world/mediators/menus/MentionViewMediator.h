#pragma once

#include "data/masterdata/Missions.h"
#include "world/mediators/Mediator.h"

namespace World {

// The balloon in which guidance is spoken.
struct MentionViewMediator : UIMediator {
    Event<const Data::MentionTable::Mention&> NotifyShowMention;
    Event<> NotifyHideMention;
    // What is being said is said to its end, and no more of it.
    Event<> NotifyEndMention;
    // One that was asked for will not be shown: nobody is to wait for its end.
    Event<int32_t /*masterMentionId*/> NotifyMentionDropped;
    // The view tells that it has closed.
    Request<void()> NotifyMentionHidden;
};

}
