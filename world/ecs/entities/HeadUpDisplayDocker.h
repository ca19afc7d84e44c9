#pragma once

#include "world/ecs/entities/UnitComponents.h"

namespace Platform {
class Canvas;
class CanvasGroup;
}

namespace World {

class HeadUpDisplaySkillReserveEffectView;

// The order of the dockers' canvases.
struct HeadUpDisplaySortOrder {
    enum Value {
        Default = 100,
        InCombatUnit = 1000,
        PartyMember = 1100,
        InCombatCharacter = 2000,
        InCombatPartyMember = 2001,
        MainTarget = 3000,
        Player = 9000,
        CombatText = 10000,
    };
};

// Where widgets hang on a unit. They are scaled, faded and sorted as one block.
struct IHeadUpDisplayDockerComponent : virtual IComponent {
    Ref<Platform::Canvas> Canvas;
    Ref<Platform::CanvasGroup> CanvasGroup, NameGroup;
    Ref<SceneObject> UpperRoot, LowerRoot;
    Ref<SceneObject> AnimaGaugeRoot, BattleRecruitRoot, ChatBalloonRoot, ExpGaugeRoot, HarvestBalloonRoot,
        HarvestGaugeRoot, HealthBarRoot, HitNoticeRoot, SkillBalloonRoot, SkirmishCapacityRoot,
        TargetCursorRoot, UnitNameRoot, XMarkCursorRoot;

    int32_t HeadUpDisplayStyleId = 0;
    bool IsReady = false;  // the style has been applied
    // Where the upper root rests, and how much higher it hangs to leave room for the names of others.
    float UpperHeight = 0, Rise = 0;
    // The rise that it is moving to. None while there is no room for its name.
    std::optional<float> WantedRise = 0;
    // Nobody is drawn below it, and so nothing of it is.
    bool IsUnitHidden = false;
    Event<> OnUnitHiddenChanged;

    virtual bool IsAlive() const = 0;
};

// Of the upper or the lower root; one on which nothing hangs stays.
void SetRootHeight(const Ref<SceneObject>& root, float y);

struct HeadUpDisplayDockerNode : Node {
    Ref<IHeadUpDisplayDockerComponent> HUDDocker;
    Ref<ITransformComponent> Transform;
    Ref<IVisibleUnitComponent> Visible;
    FIELDS(HUDDocker, Transform, Visible);

    bool IsSeen() const { return Visible->IsVisible && !HUDDocker->IsUnitHidden; }
};

// On the template of every unit that carries widgets.
class HeadUpDisplayDockerImplementer final : public Component, public IHeadUpDisplayDockerComponent {
  public:
    bool IsAlive() const override { return !Object().IsDying(); }

    FIELDS(Canvas, CanvasGroup, NameGroup, UpperRoot, LowerRoot, AnimaGaugeRoot, BattleRecruitRoot,
           ChatBalloonRoot, ExpGaugeRoot, HarvestBalloonRoot, HarvestGaugeRoot, HealthBarRoot, HitNoticeRoot,
           SkillBalloonRoot, SkirmishCapacityRoot, TargetCursorRoot, UnitNameRoot, XMarkCursorRoot);
};

// The glow of the player who has reserved a skill.
struct IHeadUpDisplaySkillReserveEffectComponent : virtual IComponent {
    Linked<HeadUpDisplaySkillReserveEffectView> SkillReserveView{*this};
};

struct HeadUpDisplaySkillReserveEffectNode : Node {
    Ref<IHeadUpDisplaySkillReserveEffectComponent> View;
    FIELDS(View);
};

}
