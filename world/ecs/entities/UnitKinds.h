/*
 * Names the kinds of unit as empty types, each of which carries its list of nodes in its base
 * class. A kind adds no state or code of its own, so to change what a unit is made of means to
 * change its list here. Kinds that share a node type can be handled alike by code that works on
 * that node.
 */
#pragma once

#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitNodes.h"

// Which nodes each kind of unit has. Its template carries the implementer of the kind's name.
namespace World {

// Has all that CharacterDescriptor lists, and also the target, cursor and skill reserve effect
// nodes. A node added to one of the two usually needs a look at the other.
struct PlayerDescriptor : Descriptor<PlayerTargetNode, VisibleUnitNode, MovableUnitNode, TouchableUnitNode,
                                     CharacterInformationNode, HeadUpDisplayDockerNode, EnchantViewHolderNode,
                                     SkillExecutableNode, UnitViewNode, CharacterViewNode, PlayerCursorNode,
                                     HeadUpDisplaySkillReserveEffectNode> {};
struct CharacterDescriptor
    : Descriptor<VisibleUnitNode, MovableUnitNode, TouchableUnitNode, HeadUpDisplayDockerNode,
                 CharacterInformationNode, EnchantViewHolderNode, SkillExecutableNode, UnitViewNode,
                 CharacterViewNode> {};
struct CreatureDescriptor
    : Descriptor<VisibleUnitNode, MovableUnitNode, TouchableUnitNode, CreatureInformationNode,
                 HeadUpDisplayDockerNode, EnchantViewHolderNode, UnitViewNode, CreatureViewNode,
                 SkillExecutableNode> {};
// Shares its view nodes with creatures, but cannot be touched and has no information node.
struct SummonDescriptor : Descriptor<VisibleUnitNode, MovableUnitNode, SummonableNode, CreatureViewNode,
                                     UnitViewNode, SkillExecutableNode> {};
struct NpcDescriptor : Descriptor<VisibleUnitNode, NpcViewNode> {};
struct WarpDescriptor : Descriptor<VisibleUnitNode, WarpViewNode> {};
struct HarvestDescriptor : Descriptor<VisibleUnitNode, TouchableUnitNode, InteractableUnitNode,
                                      HeadUpDisplayDockerNode, HarvestViewNode, HarvestInformationNode> {};
// Lists no VisibleUnitNode, though TouchableUnitNode refers to a visible component of its own
// accord.
struct QuestBoardDescriptor : Descriptor<TouchableUnitNode, InteractableUnitNode, QuestBoardNode> {};
struct CaptureStudioCharacterViewDescriptor : Descriptor<CaptureStudioCharacterViewNode> {};

}
