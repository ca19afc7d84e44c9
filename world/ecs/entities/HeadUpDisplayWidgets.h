/*
 * Gives each kind of widget a node type for its view and a factory that takes its template from
 * ContextTemplateHolder. The kinds listed with WIDGET are pooled and need nothing more. The
 * harvest gauge has a single-view factory instead, and the skill balloon's factory adds the
 * loading of assets to its pool.
 */
#pragma once

#include <vector>

#include "assets/operations/AsyncOperationHandle.h"
#include "world/ecs/entities/SceneFactory.h"

// The widgets that hang on the dockers of units: each kind's view, and how many hidden ones are kept.
namespace World {

// For example, the HitNotice line declares HeadUpDisplayHitNoticeNode and
// HeadUpDisplayHitNoticeFactory with a depth of 16. Kind must be the name of a member of
// ContextTemplateHolder; View is free, as HealthBar shows. Writing "class View" also declares the
// view, so its header is not needed here.
#define WIDGET(Kind, View, depth)                                                                  \
    using HeadUpDisplay##Kind##Node = ViewNode<class View>;                                        \
    struct HeadUpDisplay##Kind##Factory final                                                      \
        : SceneObjectPoolFactory<HeadUpDisplay##Kind##Node, &ContextTemplateHolder::Kind, depth> { \
        using SceneObjectPoolFactory::SceneObjectPoolFactory;                                      \
    }

WIDGET(AnimaGauge, HeadUpDisplayAnimaGaugeView, 16);
// With a depth of 0 no hidden view is kept.
WIDGET(BattleRecruit, HeadUpDisplayBattleRecruitView, 0);
WIDGET(CharacterJob, HeadUpDisplayCharacterJobView, 32);
WIDGET(ChatBalloon, HeadUpDisplayChatBalloonView, 16);
WIDGET(CreatureElement, HeadUpDisplayCreatureElementView, 32);
WIDGET(ExpGauge, HeadUpDisplayExpGaugeView, 1);
WIDGET(HarvestBalloon, HeadUpDisplayHarvestBalloonView, 4);
WIDGET(HealthBar, HeadUpDisplayUnitHealthBarView, 16);
WIDGET(HitNotice, HeadUpDisplayHitNoticeView, 16);
WIDGET(LevelUpEffect, HeadUpDisplayLevelUpEffectView, 2);
WIDGET(SkirmishCapacity, HeadUpDisplaySkirmishCapacityView, 0);
WIDGET(StatusUpNotification, HeadUpDisplayStatusUpNotificationView, 1);
WIDGET(UnitName, HeadUpDisplayUnitNameView, 32);

#undef WIDGET

using HeadUpDisplayHarvestGaugeNode = ViewNode<class HeadUpDisplayHarvestGaugeView>;

struct HeadUpDisplayHarvestGaugeFactory final
    : SingleViewFactory<HeadUpDisplayHarvestGaugeNode, &ContextTemplateHolder::HarvestGauge> {
    using SingleViewFactory::SingleViewFactory;
};

using HeadUpDisplaySkillBalloonNode = ViewNode<class HeadUpDisplaySkillBalloonView>;

// It also keeps the sprites and materials of all balloon styles in their master rows while its world lives.
class HeadUpDisplaySkillBalloonFactory final
    : public SceneObjectPoolFactory<HeadUpDisplaySkillBalloonNode, &ContextTemplateHolder::SkillBalloon, 32>,
      public IPersistentAssetHandler {
  public:
    using SceneObjectPoolFactory::SceneObjectPoolFactory;

    Routine<> LoadAssets() override;
    void ReleaseAssets() override;

  private:
    // Leaves a filled slot or an empty path alone. The slot is written after a wait, so it must
    // outlive the load.
    template <class T>
    Routine<> Load(std::string path, Asset<T>* into);

    // One for each load that was started, finished or not.
    std::vector<Foundation::AsyncOperationHandle<>> _assetsHandles;
    // Never set back: after a release this factory loads nothing more.
    bool _isReleased = false;
};

}
