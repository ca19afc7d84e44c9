/*
 * Checks the plain rules of the player's control with tables of cases and no world. One part asks
 * whether a command is admitted under a given state, menu and quest. The other asks where a caster
 * may stand to reach a target, first by testing points with Holds and then by letting the search
 * choose them. Ground is supplied by small callbacks, so each case decides where one can stand.
 */
#include <glm/geometric.hpp>
#include <gtest/gtest.h>

#include "world/player/Reach.h"
#include "world/player/commands/CommandRules.h"

namespace World {

namespace {

// An open menu refuses a plain move but not a forced one or the choice of a target. For weapon
// skills, a quest at Play admits what SuccessSkit refuses.
TEST(CommandRules, MenusAQuestsEndAndTheStateNarrowWhatThePlayerMayDo) {
    using enum PlayerCommandType;
    using enum PlayerState;
    using enum Admission;
    using Types::QuestState;
    const struct {
        PlayerCommandType Command;
        PlayerState State;
        bool Menu;
        std::optional<QuestState> Quest;
        Admission Expected;
    } cases[] = {
        {MoveToDestination, Idle, true, {}, Refused},
        {SelectTarget, Idle, true, {}, Task},
        {ForceMoveToDestination, Idle, true, {}, Task},
        {UseWeaponSkill, Idle, false, QuestState::Play, Task},
        {UseWeaponSkill, Idle, false, QuestState::SuccessSkit, Refused},
        {Harvest, Idle, false, QuestState::End, Refused},
        {MoveToDestination, SystemInvincible, false, QuestState::EndWaiting, Task},
        {UseEmotion, UsingSkill, false, {}, Unsupported},
        {UseFood, Dead, false, {}, Unsupported},
        {UseFood, Teleporting, false, {}, Refused},
        {WithdrawWeapon, Dead, true, QuestState::Failure, Task},
    };
    // The loop variable is a reference into the array, so the subtraction gives the number of the
    // row that failed.
    for (const auto& c : cases)
        EXPECT_EQ(Admit(c.Command, c.State, c.Menu, c.Quest), c.Expected) << &c - cases;
}

// Two wide and two deep: it is hit from 1 to 3 to its side, and from 2 before and behind it.
constexpr Reach Boar{.Target{10.1f, 0, 0}, .TargetSize{2, 1, 2}, .Range{2, 0, 1}};

TEST(Reach, ASkillHitsFromBesideItsTargetAndNotFromWithin) {
    // 7.2 is 2.9 away and holds, 7 is 3.1 away and does not, and 11 is too near at 0.9. A height
    // of 9 makes no difference.
    const std::pair<glm::vec3, bool> cases[] = {
        {{7.2f, 0, 0}, true},   {{7, 0, 0}, false},   {{13, 9, 2}, true},
        {{13, 0, 2.1f}, false}, {Boar.Target, false}, {{11, 0, 0}, false},
    };
    for (const auto& [caster, holds] : cases)
        EXPECT_EQ(Boar.Holds(caster), holds) << caster.x << ' ' << caster.z;
}

TEST(Reach, ThePointIsFreeAndOnTheCastersSideWhereThereIsOne) {
    std::vector<glm::vec3> crowd;
    // Nine comrades fill the whole depth of the left edge, half a step apart.
    for (float z = -2; z <= 2; z += 0.5f) crowd.push_back({7.1f, 0, z});
    const struct {
        const char* Name;
        glm::vec3 Caster;
        std::vector<glm::vec3> Others;
        float GroundFrom;
        // A caster at x 20 and depth 9 gets the right edge, 13.1, with the depth cut to 2. Where
        // ground begins only at 10, a caster on the left is sent across to 11.6.
        glm::vec3 Expected;
    } cases[] = {
        {"from the left", {0, 0, 0}, {}, 0, {7.1f, 0, 0}},
        {"from the right and behind", {20, 0, 9}, {}, 0, {13.1f, 0, 2}},
        {"from within", {10.2f, 0, 0}, {}, 0, {11.6f, 0, 0}},
        {"beside a comrade", {0, 0, 0}, {{7.1f, 0, 0}}, 0, {7.1f, 0, -1}},
        {"into a crowd rather than round", {0, 0, 0}, crowd, 0, {7.1f, 0, 0}},
        {"no ground on this side", {0, 0, 0}, {}, 10, {11.6f, 0, 0}},
        {"no ground at all", {0, 0, 0}, {}, 99, Boar.Target},
    };
    for (const auto& c : cases) {
        // With ground from 99 on, every point near the boar is turned down and the target's own
        // place comes back.
        const glm::vec3 point = Boar.FindPoint(c.Caster, c.Others, [&](const glm::vec3& near, float) {
            return near.x >= c.GroundFrom ? std::optional(near) : std::nullopt;
        });
        EXPECT_LT(glm::distance(point, c.Expected), 0.05f) << c.Name;
    }
    // The strip on the left is only 0.005 wide, from 8.995 to 9. The point found must still lie
    // within it.
    const Reach touch{.Target{10, 0, 0}, .TargetSize{2, 1, 2}, .Range{0.005f, 0, 1}};
    const glm::vec3 beside =
        touch.FindPoint({0, 0, 0}, {}, [](const glm::vec3& near, float) { return near; });
    EXPECT_TRUE(touch.Holds(beside)) << beside.x;
}

TEST(Reach, ManyWhoFightOneFoeAreAllSeen) {
    const Reach sword{.Target{}, .TargetSize{1, 2.4f, 1}, .Range{1.2f, 2, 0.6f}};
    const auto ground = [](const glm::vec3& near, float) { return std::optional(near); };
    std::vector<glm::vec3> fighters;
    // Four come from the left and two from the right, and each finds a place among those before
    // him.
    for (const float from : {-9, -9, -9, 9, -9, 9}) {
        const glm::vec3 place = sword.FindPlace({from, 0, 0}, fighters, ground);
        EXPECT_TRUE(sword.Holds(place)) << fighters.size();
        // There is room for four side by side. Of the others at least one half is seen.
        for (const glm::vec3& other : fighters)
            EXPECT_GT(std::abs(place.x - other.x), fighters.size() < 4 ? 0.55f : 0.25f) << fighters.size();
        // He has no reason to leave it.
        EXPECT_FALSE(sword.FindRoom(place, fighters, fighters, ground)) << fighters.size();
        // Added last, so that he was not counted as his own neighbour in the checks above.
        fighters.push_back(place);
    }
}

}

}
