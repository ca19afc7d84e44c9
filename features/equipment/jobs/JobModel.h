#pragma once

#include <optional>
#include <vector>

#include "data/masterdata/Jobs.h"
#include "features/menus/gauges/CharacterParameterGaugeModel.h"
#include "platform/core/Event.h"
#include "world/ecs/components/JobInfo.h"

namespace Tovanel::UI {

// One of the player's jobs, as the job screen shows it.
struct JobModel {
    // None for the novice, which nobody can return to, and where master rows are missing.
    static std::optional<JobModel> Of(const World::JobInfo& job, const World::CharacterStatus& systemLimit);

    int64_t RemainingExp() const;
    float ExpRatio() const;

    int32_t Id = 0;
    std::string Name, Description;
    int32_t Level = 0;
    int64_t CurrentExp = 0, NextExp = 0;
    int32_t EquippableLeadWeaponNumber = 0, EquippableSubWeaponNumber = 0;
    const Data::JobVisualTable::JobVisualRecord* Assets = nullptr;
    // Null in a deck that has none.
    std::shared_ptr<World::WeaponInfo> MainWeapon;
    CharacterParameter StatusParameter;
    // The job's own, then those that its passives add.
    std::vector<Types::WeaponClass> EquippableMainWeaponClasses;
    World::AvatarPassives AvatarPassives;
};

// A control with which the player picks another job.
struct IJobChangeOperator {
    Platform::Event<IJobChangeOperator*, int32_t /*jobId*/, bool /*fromLeft*/> ChangeJob;
    Platform::Event<IJobChangeOperator*> NextJob, PreviousJob;
};

// A view of the focused job. The cause is null for the first one.
struct IJobChangeViewer {
    virtual void SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) = 0;
};

}
