#pragma once

#include "platform/core/Enum.h"

namespace World {

// All engines, in the order in which they are added to a world, ticked and told of nodes.
ENUM(EngineId, (ActiveEnchantPanelEngine, 1), (ActiveFoodPanelEngine, 2), (ActiveWeaponPanelEngine, 3),
     (AnimaGaugeEngine, 4), (AreaBuildEngine, 5), (AvatarBagEngine, 6), (BattleStatusUpdateEngine, 7),
     (BattleDockEngine, 8), (CaptureStudioViewBuildEngine, 9), (CharacterProfileEngine, 10),
     (CharacterViewActiveEngine, 11), (CharacterViewBuildEngine, 12), (CollectionStatusUpdateEngine, 13),
     (CombatTextSpawnEngine, 14), (ContentsUIEngine, 15), (CreatureViewBuildEngine, 16),
     (CurrencyBagEngine, 17), (DestinationCursorEngine, 18), (DetailStatusEngine, 19), (DropEngine, 20),
     (DropScaleEngine, 21), (EmotionEngine, 22), (EmotionPanelEngine, 23), (EnchantUpdateEngine, 24),
     (EnchantViewEmitEngine, 25), (FollowingCharacterEngine, 26), (FoodRelatedBagEngine, 27),
     (GroupEngine, 28), (HarvestEngine, 29), (HarvestToolBagEngine, 30), (HarvestViewBuildEngine, 31),
     (HeadUpDisplayAnimaGaugeEngine, 32), (HeadUpDisplayBattleRecruitEngine, 33),
     (HeadUpDisplayCharacterJobEngine, 34), (HeadUpDisplayChatBalloonEngine, 35),
     (HeadUpDisplayCreatureElementEngine, 36), (HeadUpDisplayExpGaugeEngine, 37),
     (HeadUpDisplayHarvestBalloonEngine, 38), (HeadUpDisplayHarvestGaugeEngine, 39),
     (HeadUpDisplayHealthBarEngine, 40), (HeadUpDisplayHitNoticeEngine, 41),
     (HeadUpDisplayLevelUpEffectEngine, 42), (HeadUpDisplayScaleEngine, 43),
     (HeadUpDisplaySkillBalloonEngine, 44), (HeadUpDisplaySkillReserveEffectEngine, 45),
     (HeadUpDisplaySkirmishCapacityEngine, 46), (HeadUpDisplaySortOrderEngine, 47),
     (HeadUpDisplayStatusUpNotifyEngine, 48), (HeadUpDisplayUnitNameEngine, 49),
     (JobLevelUpNotificationEngine, 50), (JobUpdateEngine, 51), (KnockedOutWindowEngine, 52),
     (MentionInvokeEngine, 53), (MissionRecordEngine, 54), (MpGaugeEngine, 55), (NgCharacterEngine, 56),
     (NpcViewBuildEngine, 57), (NotificationSettingEngine, 58), (OverallPowerStatusNotificationEngine, 59),
     (PartyEngine, 60), (PlayerAIEngine, 61), (PlayerCommandExecuteEngine, 62), (PlayerCursorEngine, 63),
     (PlayerHarvestEngine, 64), (PlayerInputEngine, 65), (PlayerMoveEngine, 66),
     (PlayerNavigatorCursorEngine, 67), (PlayerSkillEngine, 68), (PlayerSkirmishEngine, 69),
     (PlayerStateEngine, 70), (PlayerTargetEngine, 71), (QuestBoardEngine, 72),
     (QuestClearConditionViewEngine, 73), (QuestNavigationEngine, 74), (QuestProgressEngine, 75),
     (QuestRecordEngine, 76), (QuestSkitEngine, 77), (RecommendedCharacterEngine, 78),
     (RewardInvokeEngine, 79), (SkillExecuteEngine, 80), (SkillHitEffectPerformEngine, 81),
     (SkirmishEngine, 82), (BgmUpdateEngine, 83), (StatusUpdateEngine, 84), (SummonMoveEngine, 85),
     (TalkAgencyEngine, 86), (TargetCursorEngine, 87), (TeleportEngine, 88), (ThirdPersonCameraEngine, 89),
     (TutorialProgressEngine, 90), (UIQueueingEngine, 91), (UnitAppearEngine, 92),
     (UnitInformationUpdateEngine, 93), (UnitInteractableEngine, 94), (UnitMoveEngine, 95),
     (UnitSkillEffectActiveEngine, 96), (UnitShadowEngine, 97), (UnitTouchEngine, 98),
     (UnitViewActionEngine, 99), (UnitVisibleEngine, 100), (WarpEngine, 101), (WarpViewBuildEngine, 102),
     (WeaponBagEngine, 103), (WeaponViewBuildEngine, 104), (XMarkCursorEngine, 105));

}
