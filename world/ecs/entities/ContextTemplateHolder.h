/*
 * Holds the assets that the factories instantiate, with a field for each kind of object and a
 * table for combat texts. Factories reach it through Factory::Templates() and name a field
 * directly, or take a pointer to one as a template argument, as the drop and cursor factories do.
 */
#pragma once

#include <vector>

#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "platform/scene/SceneObject.h"

namespace World {

// The templates from which a world's factories build. A world has them all loaded before it is made.
struct ContextTemplateHolder : Platform::Component {
    using Template = Platform::Asset<Platform::SceneObject>;

    struct CombatTextConfig {
        struct Data {
            int32_t MaxInstance = 0;
            // The type is qualified because the member bears the same name, and a plain name would
            // change its meaning within the struct.
            ContextTemplateHolder::Template Template;
            FIELDS(MaxInstance, Template);
        };
        std::vector<Data> DataTable;
        int32_t MaxDisplayOnScreen = 0;
        FIELDS(DataTable, MaxDisplayOnScreen);
    };

    Template Camera, FaceIconManager;
    Template Player, Character, Creature, Summon, Npc, Harvest, WarpPoint, CaptureStudioCharacterView;
    Template WarpLine, WarpButton;
    Template DestinationCursor, TargetCursor, XMarkCursor, ExpDrop, TreasureDrop;
    // The widgets over units.
    Template AnimaGauge, BattleRecruit, CharacterJob, ChatBalloon, CreatureElement, ExpGauge, HarvestBalloon,
        HarvestGauge, HealthBar, HitNotice, LevelUpEffect, SkillBalloon, SkirmishCapacity,
        StatusUpNotification, UnitName;
    CombatTextConfig CombatText;

    // Code that walks the fields sees just the members named here, so a new template must be added
    // to this list as well as declared.
    FIELDS(Camera, FaceIconManager, Player, Character, Creature, Summon, Npc, Harvest, WarpPoint,
           CaptureStudioCharacterView, WarpLine, WarpButton, DestinationCursor, TargetCursor, XMarkCursor,
           ExpDrop, TreasureDrop, AnimaGauge, BattleRecruit, CharacterJob, ChatBalloon, CreatureElement,
           ExpGauge, HarvestBalloon, HarvestGauge, HealthBar, HitNotice, LevelUpEffect, SkillBalloon,
           SkirmishCapacity, StatusUpNotification, UnitName, CombatText);
};

}
