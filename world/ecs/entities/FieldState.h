/*
 * Holds the field's shared state in plain components, each reached through a node with a reference
 * to it, and declares the factories that build such nodes. Code queries a node and reads or
 * changes the component behind it. The menu status and the skirmish also raise events, but only
 * from their methods: a direct write to a field changes the state without telling listeners.
 */
#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "foundation/collections/OrderedMap.h"
#include "world/ecs/components/BattleValues.h"
#include "world/ecs/components/MenuType.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/entities/PlainFactory.h"

// What engines know together of the field, without any scene object.
namespace World {

struct IAreaInformationComponent : virtual IComponent {
    int64_t AreaId = 0;
    int32_t AreaLayoutId = -1;  // while none is loaded
    std::optional<int32_t> MasterAreaId;
    int32_t MasterFieldId = 0;
    int32_t ChannelNumber = 0;
};

// Change IsShowingMenu through SetShowingMenu, or listeners miss it. CurrentMenuType has no event
// of its own.
struct IContentsUIStatusComponent : virtual IComponent {
    Event<bool> OnShowingMenuStateChanged;
    bool IsShowingMenu = false;
    MenuType CurrentMenuType = MenuType::None;

    void SetShowingMenu(bool isShowingMenu);
};

struct ICollectionStatusComponent : virtual IComponent {
    int64_t CollectionLevel = 0;
};

// The mere existence of its node counts as a teleport under way: IsTeleporting reads none of these
// fields.
struct ITeleportInformationComponent : virtual IComponent {
    TeleportInformation Information;
    World::TeleportTaskFlag TeleportTaskFlag{};
};

struct ISkirmishComponent : virtual IComponent {
    Event<> OnMemberUpdated;
    std::optional<int64_t> OwnerUnitId;
    std::set<int64_t> MemberIds, ReservationMemberIds;
    // Both are handed to UpdateMembers and not counted from MemberIds, so they need not match the
    // size of the set.
    int32_t CurrentCapacity = 0, MaxCapacity = 0;
    std::optional<Types::BattleGroupJoinRequestResult> LastJoinRequestResult;

    bool HasOwner() const { return OwnerUnitId.has_value(); }
    // Ask this before comparing the two capacities: without an owner they set no limit.
    bool HasMemberLimit() const { return HasOwner(); }
    int32_t ReservationMemberCount() const { return int32_t(ReservationMemberIds.size()); }

    // Raises no event. Passing none takes the owner away, and the member limit with it.
    void Setup(std::optional<int64_t> ownerUnitId) { OwnerUnitId = ownerUnitId; }
    void UpdateMembers(const std::vector<int64_t>& memberIds,
                       const std::vector<int64_t>& reservationMemberIds, int32_t currentCapacity,
                       int32_t maxCapacity);
};

// One effect can be held several times, hence a list for each. Ask ContainEnchantEffect instead of
// looking for the key, as a list may be empty.
struct IEnchantComponent : virtual IComponent {
    Foundation::OrderedMap<Types::EnchantEffect, std::vector<EnchantInfo>> Enchants;

    bool ContainEnchantEffect(Types::EnchantEffect effect) const;
};

struct IPartyMemberComponent : virtual IComponent {
    std::set<int64_t> MemberIds;
};

// A world has one of each of these two.
struct AreaNode : Node {
    Ref<IAreaInformationComponent> AreaInformation;
    FIELDS(AreaInformation);
};

struct ContentsUIStatusNode : Node {
    Ref<IContentsUIStatusComponent> Status;
    FIELDS(Status);
};

// By the unit's id.
struct CollectionStatusNode : Node {
    Ref<ICollectionStatusComponent> Status;
    FIELDS(Status);
};

struct EnchantNode : Node {
    Ref<IEnchantComponent> Enchant;
    FIELDS(Enchant);
};

// By the ids that the server gives them.
struct TeleportNode : Node {
    Ref<ITeleportInformationComponent> TeleportInformation;
    FIELDS(TeleportInformation);
};

// Whether the player is on the way to another area.
bool IsTeleporting(const Entities& nodesDB);

struct SkirmishNode : Node {
    Ref<ISkirmishComponent> Skirmish;
    FIELDS(Skirmish);
};

struct PartyNode : Node {
    Ref<IPartyMemberComponent> Party;
    FIELDS(Party);
};

// Build takes no id because the node always gets id 0, so one world has room for one.
struct AreaFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    AreaNode& Build();
};

struct ContentsUIStatusFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    ContentsUIStatusNode& Build();
};

struct CollectionStatusFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    CollectionStatusNode& BuildCollectionStatus(int64_t id);
};

struct TeleportFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    TeleportNode& Build(int64_t id);
};

struct SkirmishFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    SkirmishNode& BuildSkirmish(int64_t id);
};

struct PartyFactory final : PlainFactory {
    using PlainFactory::PlainFactory;
    PartyNode& BuildParty(int64_t id);
};

}
