#pragma once

#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "assets/operations/OwnedHandle.h"
#include "data/masterdata/Creatures.h"
#include "platform/core/Bounds.h"
#include "world/ecs/components/CharacterAvatarInformation.h"
#include "world/ecs/components/SkillResult.h"
#include "world/ecs/components/UnitKind.h"
#include "world/ecs/entities/SceneComponents.h"

namespace Platform {
class BoxCollider;
class NavigationAgent;
}

// The aspects of units: whatever the server announces with a place in the field.
namespace World {

class LegacyUnit;
class LegacyCharacter;
class LegacyCreature;
class Npc;
class PlayerCursorView;
class ShadowView;

// The build of a unit's model, which goes when this is released.
using UnitViewHandle = Foundation::OwnedHandle<Ref<LegacyUnit>>;

struct IVisibleUnitComponent : virtual IComponent {
    Event<bool> OnVisibleChanged;
    bool IsVisible = false;
    // Game time.
    double LastUpdatedVisibleTime = 0, LastInvisibleTime = 0;
    World::UnitKind::Value UnitKind{};

    void SetVisible(bool isVisible);

  protected:
    // Whether a listener's exception is logged, and the others are still told.
    bool RaisesSafely() const;
};

struct IMovableUnitComponent : virtual IComponent {
    bool IsJump = false, IsMoving = false, IsResyncPosition = false;
    glm::vec3 Destination{0};
    std::optional<glm::vec3> JumpEndPosition;
    Linked<NavigationAgent, Search::OwnObject> NavAgent{*this};
};

// A ray that hits the collider finds this on the same object, and by its id the unit's nodes.
struct ITouchableUnitComponent : virtual IComponent {
    Linked<BoxCollider, Search::OwnObject> Collider{*this};
    int64_t UnitId = 0;
    double LastTouchedTime = 0;  // real time

    // Without a collider it never is.
    bool IsTouchable() const;
    void SetTouchable(bool isTouchable);
};

// Units of different groups are enemies.
struct IUnitGroupComponent : virtual IComponent {
    std::optional<int64_t> GroupId;
};

struct ISkillExecutableComponent : virtual IComponent {
    std::deque<SkillExecuteTaskInfo> ReserveExecuteTask;
    std::vector<ReserveSkillHitEffect> ReserveSkillHitEffects;
    std::deque<ReserveSkillHitResultPerformance> ReserveSkillHitResults;
};

// The view knows where the unit faces.
struct IUnitViewComponent : virtual IComponent {
    Linked<LegacyUnit> UnitView{*this};
};

struct IViewScaleComponent : virtual IComponent {
    glm::vec3 ViewScale{0};  // the body's width, height and depth
};

struct IShadowComponent : virtual IComponent {
    Linked<World::ShadowView> ShadowView{*this};
};

// One effect on a unit, and the enchantments that it stands for.
struct EnchantViewInfo {
    std::set<int64_t> EnchantInstanceIds;
    Foundation::AsyncOperationHandle<Ref<SceneObject>> VisualKitInstance;
};

struct IEnchantViewHoldableComponent : virtual IComponent {
    std::map<int32_t, EnchantViewInfo> EnchantViews;  // by visual kit
};

struct ICharacterInformationComponent : virtual IComponent {
    int32_t Level = 0;
    int32_t MasterJobId = 0;
    Types::Race Race{};
};

struct IUnitNameComponent : virtual IComponent {
    std::string Name;
    int32_t NameStyleRef = 0;

    void SetName(std::string name, int32_t nameStyleRef);
};

struct ICharacterViewComponent : virtual IComponent {
    std::optional<CharacterAvatarInformation> AvatarInfo;
    Linked<LegacyCharacter> CharacterView{*this};
    UnitViewHandle ViewHandle;
    int32_t CurrentMasterWeaponId = 0;
    bool IsActiveView = false;  // may have a model
    bool IsHidden = false;      // has lost its place to others, with its model or without
};

struct ICreatureInformationComponent : virtual IComponent {
    const Data::ExcelCreatureTable::Creature* CreatureMasterData = nullptr;
    const Data::CreatureInfoTable::CreatureInfo* CreatureVisualData = nullptr;

    // With both rows the creature has its name too.
    virtual void SetInformation(const Data::ExcelCreatureTable::Creature* masterData,
                                const Data::CreatureInfoTable::CreatureInfo* visualData) = 0;
};

struct ICreatureViewComponent : virtual IComponent {
    Linked<LegacyCreature> CreatureView{*this};
    UnitViewHandle ViewHandle;
    std::optional<int32_t> MasterCreatureId;
    int32_t MasterCreatureVisualId = -1;
    bool DoSpawnAnimation = false;
};

struct INpcViewComponent : virtual IComponent {
    Linked<Npc> NpcView{*this};
    UnitViewHandle ViewHandle;
    int32_t NpcVisualKitId = 0;
};

struct ISummonableComponent : virtual IComponent {
    int64_t OwnerId = 0;
    const Data::CreatureInfoTable::CreatureInfo* CreatureVisualData = nullptr;
    bool IsSkillAction = false;  // it does not follow its owner meanwhile
    float DefaultMoveSpeed = 0;
};

struct IPlayerCursorComponent : virtual IComponent {
    Linked<PlayerCursorView> PlayerCursor{*this};
};

struct IPlayerTargetComponent : virtual IComponent {
    std::optional<int64_t> TargetingUnitId;
};

struct IInteractableUnitComponent : virtual IComponent {
    Bounds3 InteractableRange;
};

}
