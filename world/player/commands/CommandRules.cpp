/*
 * Decides from a table whether a command may become a task. A row belongs to a command and a
 * column to a player state, and both enums index the table directly, so their order must match it.
 * An open menu or an ending quest can refuse a command before the state is looked at.
 */
#include "world/player/commands/CommandRules.h"

#include <array>

namespace World {

namespace {

constexpr Admission Task = Admission::Task, No = Admission::Refused, Log = Admission::Unsupported;

struct Rule {
    bool UnderMenu, AtQuestEnd;
    std::array<Admission, 7> ByState;
};

// clang-format off
constexpr Rule Rules[] = {
    // menu  end     Idle  Dead  Skill Emote Harv. Inv.  Teleporting
    {false, false, {Task, Log,  Task, Task, Task, Log,  No}},    // Harvest
    {true,  true,  {Log,  Log,  Log,  Log,  Log,  Log,  No}},    // JoinSkirmish
    {true,  true,  {Log,  Log,  Log,  Log,  Log,  Log,  No}},    // LeaveSkirmish
    {false, true,  {Task, Log,  Task, Task, Task, Task, No}},    // MoveToDestination
    {false, true,  {Task, Log,  Task, Task, Task, Task, No}},    // MoveToHarvestTarget
    {false, true,  {Task, Log,  Task, Task, Task, Task, No}},    // MoveToSkillTarget
    {true,  true,  {Task, Log,  Task, Task, Task, Log,  No}},    // SelectTarget
    {true,  true,  {No,   Log,  No,   No,   No,   No,   No}},    // StopMove, which only interrupts
    {false, false, {Task, Log,  Task, Task, Task, Log,  No}},    // UseFood
    {false, false, {Task, Log,  Task, Task, Task, Log,  No}},    // UseWeaponSkill
    {true,  true,  {Task, Task, Task, Task, Log,  Task, Task}},  // WithdrawWeapon
    {false, true,  {Task, Log,  Log,  Task, Log,  Task, No}},    // UseEmotion
    {true,  true,  {Task, Log,  Log,  Log,  Log,  Task, No}},    // ForceMoveToDestination
};
// clang-format on
static_assert(std::size(Rules) == Platform::Count<PlayerCommandType>());

}

// A Harvest command with the menu open is refused, though the Idle column says Task. With the menu
// closed and no quest, the same command from a dead player gives Unsupported.
Admission Admit(PlayerCommandType command, PlayerState state, bool isShowingMenu,
                std::optional<Types::QuestState> questState) {
    const Rule& rule = Rules[size_t(command)];
    // An empty optional compares as less than a value, so the first comparison is false without a
    // quest. The second alone would be true.
    const bool isQuestEnding =
        questState >= Types::QuestState::SuccessSkit && questState <= Types::QuestState::End;
    if ((isShowingMenu && !rule.UnderMenu) || (isQuestEnding && !rule.AtQuestEnd)) return No;
    return rule.ByState[size_t(state)];
}

}
