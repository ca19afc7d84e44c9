/*
 * Puts the name of a skill over the unit that starts it. Both kinds of skill start lead into
 * ShowSkillBalloon, which checks the unit, then the skill, then the balloon style, and takes a
 * widget last, so a rejected skill leaves a balloon that is already up as it was. Widgets come
 * back when they have faded, when the unit disappears or when its docker is removed.
 */
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Text.h"
#include "ui/framework/UISound.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDisappearSequencer.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/overhead/DockedWidget.h"
#include "world/hud/overhead/HeadUpDisplayEngine.h"

namespace World {

namespace {

// A negative BalloonId means that the skill has no balloon, while 0 passes. A blank name is
// refused too, as there would be nothing to read.
bool HasBalloon(const Data::SkillTable::Skill& skill) {
    using Type = decltype(skill.Type);
    return skill.Type != Type::Normal && skill.Type != Type::CounterAttack && skill.BalloonId >= 0 &&
           !IsBlank(skill.Name);
}

// Names the skills that units begin, but for their plain attacks.
class HeadUpDisplaySkillBalloonEngine : public HeadUpDisplayEngine,
                                        public Follows<HeadUpDisplayDockerNode>,
                                        public Steps<SkillActionStartedInfo, FoodSkillActionStartedInfo,
                                                     UnitDisappearedInfo, TeleportInformation> {
  public:
    using HeadUpDisplayEngine::HeadUpDisplayEngine;

    void RemoveNode(HeadUpDisplayDockerNode& node) override { _activeNodes.Return(node.ID); }
    void OnLowMemory() override { _factory.Clear(); }

    void Step(SkillActionStartedInfo& info, int) override {
        ShowSkillBalloon(info.UnitId, info.MasterSkillId, info.SkillLevel);
    }
    void Step(FoodSkillActionStartedInfo& info, int) override {
        // Food skills are shown with level 0, the same value that creatures get below.
        ShowSkillBalloon(info.UnitId, info.MasterSkillId, 0);
    }
    void Step(UnitDisappearedInfo& info, int) override { _activeNodes.Return(info.UnitId); }
    void Step(TeleportInformation& teleport, int step) override {
        // Between areas that are not towns the factory keeps what it holds.
        if (step == TeleportStep::ClearMemory && IsTown(teleport.NextMasterAreaId)) _factory.Clear();
    }

  private:
    void ShowSkillBalloon(int64_t unitId, int32_t masterSkillId, int32_t skillLevel) {
        const UnitStanding unit = StandingOf(unitId);
        if (!CheckShowSkillBalloonCondition(unit)) return;
        const Data::MasterDataTable& master = Data::Master();
        const auto* const skill = master.SkillTable->Find(masterSkillId);
        if (!skill) return Log::Error(Format("Missing SkillData from masterSkillId<{0}>", masterSkillId));
        // A skill without a balloon is an ordinary case and passes silently, while a BalloonId
        // without a row in the table is an error in the data and is logged.
        if (!HasBalloon(*skill)) return;
        const auto* const style = master.SkillBalloonTable->Find(skill->BalloonId);
        if (!style) return Log::Error(Format("Missing SkillBalloonId<{0}>", skill->BalloonId));

        auto* const balloon = _activeNodes.Take(unitId, *DockerOf(unitId)->HUDDocker->SkillBalloonRoot);
        if (!balloon) return;
        balloon->OnShowCompleted = _activeNodes.ReturnerOf(unitId);
        balloon->Show(*style, skill->Name, skill->NameKana, unit.Kind == UnitKind::Creature ? 0 : skillLevel);
        if (unit.IsPlayer()) Tovanel::UI::PlayUISound("SkillBalloon");
    }

    // Must stay declared before _activeNodes: members are initialised in the order of declaration,
    // and _activeNodes is built from this reference.
    HeadUpDisplaySkillBalloonFactory& _factory = Get<HeadUpDisplaySkillBalloonFactory>();
    DockedWidgets<HeadUpDisplaySkillBalloonView, HeadUpDisplaySkillBalloonFactory> _activeNodes{_factory};
};
ENGINE(HeadUpDisplaySkillBalloonEngine);

}

}
