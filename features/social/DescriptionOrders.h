/*
 * Defines the orders for a party and for a group, each with a getter interface for the side that
 * gives it and a setter interface for the side that takes it.
 */
#pragma once

#include <cstdint>

#include "network/records/Chat.h"

// What "PartyDescriptionUI" and "GroupDescriptionUI" are opened with.
namespace Tovanel::UI {

struct PartyDescriptionOrder {
    enum class Relation { None, ReceivedInvitation, Belong };

    // Stays -1 until an id is filled in.
    int64_t PartyId = -1;
    Relation RelationValue = Relation::None;
    // As the opener has seen it.
    Types::PartyGroupRecruitmentState DeclarationRecruitment{};

    // An invitation alone does not count: ReceivedInvitation gives false.
    bool Belong() const { return RelationValue == Relation::Belong; }
};

struct GroupDescriptionOrder {
    int64_t GroupId = -1;
    bool Belong = false;
};

struct IPartyDescriptionOrderGet {
    virtual PartyDescriptionOrder GetPartyDescriptionOrder() = 0;
};
struct IPartyDescriptionOrderSet {
    virtual void SetPartyDescriptionOrder(PartyDescriptionOrder order) = 0;
};

struct IGroupDescriptionOrderGet {
    virtual GroupDescriptionOrder GetGroupDescriptionOrder() = 0;
};
struct IGroupDescriptionOrderSet {
    virtual void SetGroupDescriptionOrder(GroupDescriptionOrder order) = 0;
};

}
