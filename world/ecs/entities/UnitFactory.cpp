/*
 * Turns templates into unit entities, each kind with its own descriptor and template field. The
 * shared Build places the object, builds the entity under the unit's id and hands back the node
 * that the unit kinds have in common. Kinds that can be tapped then pass through MakeTappable,
 * which also lets a failed build through as null.
 */
#include "world/ecs/entities/UnitFactory.h"

#include "world/ecs/entities/UnitKinds.h"

namespace World {

using Holder = ContextTemplateHolder;

template <class D>
VisibleUnitNode* UnitFactory::Build(TemplateField original, int64_t unitId, const glm::vec3& position) {
    SceneObject& object = *Instantiate(Templates().*original, nullptr, Place::At(position));
    // BuildFrom returns the first node of the descriptor, whose type differs by kind, so the
    // common node is looked up by id.
    return BuildFrom<D>(object, unitId) ? nodesDB.TryQueryNode<VisibleUnitNode>(unitId) : nullptr;
}

VisibleUnitNode* UnitFactory::MakeTappable(VisibleUnitNode* unit) {
    // The result of the query is used unchecked: only kinds whose descriptor includes
    // TouchableUnitNode may be passed here.
    if (unit) nodesDB.TryQueryNode<TouchableUnitNode>(unit->ID)->Touchable->UnitId = unit->ID;
    return unit;
}

VisibleUnitNode* UnitFactory::BuildPlayer(int64_t unitId, const glm::vec3& position) {
    return Build<PlayerDescriptor>(&Holder::Player, unitId, position);
}

VisibleUnitNode* UnitFactory::BuildCharacter(int64_t unitId, const glm::vec3& position) {
    return MakeTappable(Build<CharacterDescriptor>(&Holder::Character, unitId, position));
}

VisibleUnitNode* UnitFactory::BuildCreature(int64_t unitId, const glm::vec3& position) {
    return MakeTappable(Build<CreatureDescriptor>(&Holder::Creature, unitId, position));
}

VisibleUnitNode* UnitFactory::BuildHarvest(int64_t unitId, const glm::vec3& position) {
    return MakeTappable(Build<HarvestDescriptor>(&Holder::Harvest, unitId, position));
}

VisibleUnitNode* UnitFactory::BuildWarpPoint(int64_t unitId, const glm::vec3& position) {
    return Build<WarpDescriptor>(&Holder::WarpPoint, unitId, position);
}

VisibleUnitNode* UnitFactory::BuildNpc(int64_t unitId, const glm::vec3& position) {
    return Build<NpcDescriptor>(&Holder::Npc, unitId, position);
}

SummonableNode* UnitFactory::BuildSummon(int64_t unitId, int64_t ownerId, const glm::vec3& position) {
    // A failed build has to end here, since the node queried next is used without a check.
    if (!Build<SummonDescriptor>(&Holder::Summon, unitId, position)) return nullptr;
    SummonableNode* const node = nodesDB.TryQueryNode<SummonableNode>(unitId);
    node->Summonable->OwnerId = ownerId;
    return node;
}

CaptureStudioCharacterViewNode* CaptureStudioUnitViewFactory::BuildCharacter(int64_t unitId) {
    SceneObject& object = *Instantiate(Templates().CaptureStudioCharacterView);
    // Its implementer has no IVisibleUnitComponent, so the descriptor's own first node is returned
    // instead of a VisibleUnitNode.
    return BuildFrom<CaptureStudioCharacterViewDescriptor>(object, unitId);
}

}
