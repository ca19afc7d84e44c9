/*
 * Groups the components of a unit into small nodes, each holding references to just the components
 * that one concern works with. Several nodes refer to the same component types, so one unit can be
 * reached through many nodes. Each node repeats its references in FIELDS in the order of
 * declaration, and the two must be kept in step when a reference is added or removed.
 */
#pragma once

#include "world/ecs/entities/UnitComponents.h"

// How engines find units. The id of each of these nodes is the server's id of the unit.
namespace World {

// Every unit has one.
struct VisibleUnitNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITransformComponent> Transform;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(SceneObject, Transform, Visible);
};

// Holds no visible component, so code that must know whether the unit is seen needs another node,
// such as VisibleUnitNode.
struct MovableUnitNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<IMovableUnitComponent> Movable;
    Ref<ITransformComponent> Transform;
    FIELDS(SceneObject, Movable, Transform);
};

struct TouchableUnitNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITouchableUnitComponent> Touchable;
    Ref<ITransformComponent> Transform;
    Ref<IVisibleUnitComponent> Visible;
    // Among the nodes here, the group is referred to only by this one.
    Ref<IUnitGroupComponent> Group;
    FIELDS(SceneObject, Touchable, Transform, Visible, Group);
};

// The widest of these nodes: it joins the view with the movement, scale and shadow. A unit that
// has it therefore needs a movable component as well, even if it stands still.
struct UnitViewNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITransformComponent> Transform;
    Ref<IUnitViewComponent> View;
    Ref<IMovableUnitComponent> Movable;
    Ref<IViewScaleComponent> ViewScale;
    Ref<IVisibleUnitComponent> Visible;
    Ref<IShadowComponent> Shadow;
    FIELDS(SceneObject, Transform, View, Movable, ViewScale, Visible, Shadow);
};

// Refers to the view and its scale besides the skill component. The kinds that list this node also
// list UnitViewNode, which refers to the same two component types.
struct SkillExecutableNode : Node {
    Ref<ISkillExecutableComponent> SkillExecute;
    Ref<ITransformComponent> Transform;
    Ref<IUnitViewComponent> UnitView;
    Ref<IViewScaleComponent> ViewScale;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(SkillExecute, Transform, UnitView, ViewScale, Visible);
};

struct InteractableUnitNode : Node {
    Ref<IInteractableUnitComponent> Interactable;
    Ref<ITransformComponent> Transform;
    FIELDS(Interactable, Transform);
};

// Needs the unit's view too, so it fits only units that have an IUnitViewComponent.
struct EnchantViewHolderNode : Node {
    Ref<IEnchantViewHoldableComponent> EnchantViewHolder;
    Ref<IUnitViewComponent> UnitView;
    FIELDS(EnchantViewHolder, UnitView);
};

struct CharacterInformationNode : Node {
    Ref<ICharacterInformationComponent> Information;
    Ref<IUnitNameComponent> UnitName;
    FIELDS(Information, UnitName);
};

// Unlike CreatureViewNode it has no reference to the view scale; a character's scale is reached
// through UnitViewNode or SkillExecutableNode.
struct CharacterViewNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITransformComponent> Transform;
    Ref<ICharacterViewComponent> View;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(SceneObject, Transform, View, Visible);
};

// A character that stands apart, for its portrait.
struct CaptureStudioCharacterViewNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    // The same component type as in CharacterViewNode, but without a transform or a visible
    // component beside it, so code that works on that node does not cover this one.
    Ref<ICharacterViewComponent> View;
    FIELDS(SceneObject, View);
};

struct CreatureInformationNode : Node {
    Ref<ICreatureInformationComponent> Information;
    Ref<IUnitNameComponent> UnitName;
    FIELDS(Information, UnitName);
};

struct CreatureViewNode : Node {
    Ref<ISceneObjectComponent> SceneObject;
    Ref<ITransformComponent> Transform;
    Ref<ICreatureViewComponent> View;
    Ref<IViewScaleComponent> ViewScale;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(SceneObject, Transform, View, ViewScale, Visible);
};

// Refers to no scene object, unlike the character and creature views, and brings its own shadow
// because the NPC kind does not list UnitViewNode.
struct NpcViewNode : Node {
    Ref<INpcViewComponent> View;
    Ref<IShadowComponent> Shadow;
    Ref<IVisibleUnitComponent> Visible;
    Ref<ITransformComponent> Transform;
    FIELDS(View, Shadow, Visible, Transform);
};

// Goes with a movable component and a transform, but asks for no view.
struct SummonableNode : Node {
    Ref<ISummonableComponent> Summonable;
    Ref<IMovableUnitComponent> Movable;
    Ref<ITransformComponent> Transform;
    FIELDS(Summonable, Movable, Transform);
};

struct PlayerTargetNode : Node {
    Ref<IPlayerTargetComponent> Target;
    FIELDS(Target);
};

struct PlayerCursorNode : Node {
    Ref<IPlayerCursorComponent> PlayerCursor;
    Ref<ITransformComponent> Transform;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(PlayerCursor, Transform, Visible);
};

}
