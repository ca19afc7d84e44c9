/*
 * Lays out which engine follows which while a view is built: a From names the engine that reports
 * a condition, and its On the engines that take the info next. Work enters from UnitAppearEngine,
 * CharacterViewActiveEngine or the capture studio, and the build engine's own report carries it
 * onward.
 */
#include "world/ecs/core/Engine.h"
#include "world/ecs/core/EngineId.h"
#include "world/ecs/sequencers/CaptureStudioCharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"

namespace World {

using enum EngineId;

void CharacterViewBuildSequencer::Setup() {
    using enum CharacterViewBuildCondition::Value;
    From<CharacterViewBuildInfo>(UnitAppearEngine).On(BuildView, {CharacterViewBuildEngine});
    From<CharacterViewBuildInfo>(CharacterViewActiveEngine)
        .On(BuildView, {CharacterViewBuildEngine})
        .On(ViewActivate, {UnitViewActionEngine});
    From<CharacterViewBuildInfo>(CharacterViewBuildEngine)
        .On(BuildComplete, {UnitViewActionEngine, PlayerNavigatorCursorEngine, UnitInformationUpdateEngine});
}

void CreatureViewBuildSequencer::Setup() {
    using enum CreatureViewBuildCondition::Value;
    From<CreatureViewBuildInfo>(UnitAppearEngine).On(BuildView, {CreatureViewBuildEngine});
    From<CreatureViewBuildInfo>(CreatureViewBuildEngine).On(BuildComplete, {UnitViewActionEngine});
}

void CaptureStudioCharacterViewBuildSequencer::Setup() {
    using enum CaptureStudioCharacterViewBuildCondition::Value;
    From<CaptureStudioCharacterViewBuildInfo>(CaptureStudioViewBuildEngine)
        .On(BuildView, {CharacterViewBuildEngine});
    // A failed build goes back to the studio just as a finished one does; the two graphs above
    // route only completion.
    From<CaptureStudioCharacterViewBuildInfo>(CharacterViewBuildEngine)
        .On({BuildComplete, BuildFailed}, {CaptureStudioViewBuildEngine});
}

}
