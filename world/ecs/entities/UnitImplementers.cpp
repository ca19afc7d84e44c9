/*
 * Defines the one component per kind of unit that serves all the aspects its nodes refer to. The
 * classes build up in layers: a unit has a kind and visibility, an actor adds movement, skills and
 * view, and a fighter adds touch, group, name and enchantments. Constructors set the kind and the
 * starting values. After each frame's updates, actors compare the change count of their object and
 * raise OnTransformChanged if it has moved; the player also uses that moment to attach an effect
 * to its model.
 */
#include "platform/scene/ComponentFields.h"
#include "world/ecs/entities/SkeletonEffect.h"
#include "world/ecs/entities/UnitKinds.h"

namespace World {

namespace {

class UnitImplementer : public SceneImplementer, public IVisibleUnitComponent {
  protected:
    // Assigned in the body, because a constructor's initializer list cannot name a member of a
    // base class.
    explicit UnitImplementer(World::UnitKind::Value kind) { UnitKind = kind; }
};

// A unit that walks and uses skills.
class ActorImplementer : public UnitImplementer,
                         public IMovableUnitComponent,
                         public ISkillExecutableComponent,
                         public IUnitViewComponent,
                         public IViewScaleComponent,
                         public IShadowComponent {
  public:
    void OnLateUpdate() override {
        // HasMoved also stores the count it has read, so a second call in the same frame would
        // give false. Ask it once per frame, or a move is lost to whoever asks later.
        if (!HasMoved()) return;
        // Player, character and creature get the guarded raise, as they do for visibility; a
        // summon, the remaining actor, gets the plain one.
        if (RaisesSafely()) {
            OnTransformChanged.RaiseSafely();
        } else {
            OnTransformChanged.Raise();
        }
    }

  protected:
    using UnitImplementer::UnitImplementer;
};

// One that also has a name and a side, and can be struck.
class FighterImplementer : public ActorImplementer,
                           public ITouchableUnitComponent,
                           public IUnitGroupComponent,
                           public IUnitNameComponent,
                           public IEnchantViewHoldableComponent {
  protected:
    using ActorImplementer::ActorImplementer;
};

class CharacterImplementer final : public FighterImplementer,
                                   public ICharacterViewComponent,
                                   public ICharacterInformationComponent {
  public:
    CharacterImplementer() : FighterImplementer(UnitKind::Character) {
        Level = 1;
        // A starting size only; the player's is taller, at 2 instead of 1.5.
        ViewScale = {1, 1.5f, 1};
    }
};
COMPONENT(CharacterImplementer);

// Its template has no collider: nobody taps their own character.
class PlayerImplementer final : public FighterImplementer,
                                public ICharacterViewComponent,
                                public ICharacterInformationComponent,
                                public IPlayerCursorComponent,
                                public IPlayerTargetComponent,
                                public IHeadUpDisplaySkillReserveEffectComponent {
  public:
    PlayerImplementer() : FighterImplementer(UnitKind::Player) {
        IsActiveView = true;
        ViewScale = {1, 2, 1};
    }

    void OnLateUpdate() override {
        // This override replaces the actor's, so without the call the player's moves would no
        // longer be announced.
        FighterImplementer::OnLateUpdate();
        // Checked each frame, so an effect that has gone is attached anew. The arrow throws if the
        // template holds no ISkeletonEffect.
        if (_reserveEffect->HasEffectInstance()) return;
        // While there is no model the root is null, and the next frame tries again.
        if (SceneObject* const root = _skeleton->SkeletonRoot()) _reserveEffect->AttachToRoot(*root);
    }

  private:
    // Both are found through their interfaces, so this code need not know the view classes.
    Linked<IHasSkeleton> _skeleton{*this};
    Linked<ISkeletonEffect> _reserveEffect{*this};
};
COMPONENT(PlayerImplementer);

class CreatureImplementer final : public FighterImplementer,
                                  public ICreatureViewComponent,
                                  public ICreatureInformationComponent {
  public:
    CreatureImplementer() : FighterImplementer(UnitKind::Creature) {}

    void SetInformation(const Data::ExcelCreatureTable::Creature* masterData,
                        const Data::CreatureInfoTable::CreatureInfo* visualData) override {
        CreatureMasterData = masterData;
        // A null master row clears CreatureMasterData but leaves the visual row and the name as
        // they were. A master row with a null visual row clears the visual data and likewise keeps
        // the earlier name.
        if (!masterData) return;
        CreatureVisualData = visualData;
        if (visualData) SetName(masterData->Name, masterData->NameVisualKitId);
    }
};
COMPONENT(CreatureImplementer);

// An actor but not a fighter: it has no collider to touch, no group and no name of its own.
class SummonImplementer final : public ActorImplementer,
                                public ICreatureViewComponent,
                                public ISummonableComponent {
  public:
    SummonImplementer() : ActorImplementer(UnitKind::Summon) {}
};
COMPONENT(SummonImplementer);

// Derives from UnitImplementer directly, as warp points and harvests do. None of these three has
// the actor's OnLateUpdate, so their OnTransformChanged is not raised from here.
class NpcImplementer final : public UnitImplementer, public INpcViewComponent, public IShadowComponent {
  public:
    NpcImplementer() : UnitImplementer(UnitKind::Npc) {}
};
COMPONENT(NpcImplementer);

class WarpImplementer final : public UnitImplementer, public IWarpViewComponent {
  public:
    WarpImplementer() : UnitImplementer(UnitKind::WarpPoint) {}
};
COMPONENT(WarpImplementer);

// It shares touch and group with the fighters, and so takes these aspects one by one instead of
// inheriting movement and skills with them.
class HarvestImplementer final : public UnitImplementer,
                                 public ITouchableUnitComponent,
                                 public IInteractableUnitComponent,
                                 public IUnitGroupComponent,
                                 public IHarvestViewComponent,
                                 public IHarvestInformationComponent {
  public:
    HarvestImplementer() : UnitImplementer(UnitKind::Harvest) {}
};
COMPONENT(HarvestImplementer);

// Nothing uses it yet.
class QuestBoardImplementer final : public SceneImplementer,
                                    public IVisibleUnitComponent,
                                    public ITouchableUnitComponent,
                                    public IInteractableUnitComponent,
                                    public IUnitGroupComponent {
  public:
    FIELDS(InteractableRange);
};
COMPONENT(QuestBoardImplementer);

// Has the character's view aspect without being a unit: no kind, no visibility flag and no
// announcement of moves.
class CaptureStudioCharacterImplementer final : public SceneImplementer, public ICharacterViewComponent {
  public:
    // Active from the start, as with the player; an ordinary character begins with false.
    CaptureStudioCharacterImplementer() { IsActiveView = true; }
};
COMPONENT(CaptureStudioCharacterImplementer);

}

}
