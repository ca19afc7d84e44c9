/*
 * Sends agents over a small built area and checks their way, their speed and their place after
 * fixed numbers of steps. An agent moves its own next position along the way and leaves the scene
 * object where it is, except on a warp. Links, lost ground and obstacles each interrupt the way,
 * and the tests pin down which of these it resumes from by itself. A default step lasts 0.1
 * seconds, so ten steps at speed 2 cover 2 units.
 */
#include "platform/navigation/AgentTypeList.h"
#include "platform/navigation/NavigationAgent.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Template.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;
using glm::vec3;

namespace {

class NavigationAgentTest : public SceneTest {
  protected:
    // Two floors, 3 units apart, with a link between them.
    NavigationSurface& Area() {
        SceneObject* const area = Create("Area");
        NavigationSurface* const surface = area->Add<NavigationSurface>();
        Floor(*area, {0, 0, 0}, {20, 1, 20});
        Floor(*area, {23, 0, 0}, {20, 1, 20});
        NavigationLink* const link = Create("Link", area)->Add<NavigationLink>();
        link->start = {10, 0, 0};
        link->end = {13, 0, 0};
        return *surface;
    }
    void Floor(SceneObject& area, const vec3& middle, const vec3& size) {
        BoxCollider* const box = Create("Floor", &area)->Add<BoxCollider>();
        // Lowers the box by half its height, so that middle is the middle of its top, where agents
        // walk.
        box->SetCenter(middle - vec3(0, size.y / 2, 0));
        box->SetSize(size);
    }
    NavigationAgent& Agent(const vec3& at, float speed = 2) {
        SceneObject* const object = Create("Agent");
        object->SetLocalPosition(at);
        NavigationAgent* const agent = object->Add<NavigationAgent>();
        agent->speed = speed;
        return *agent;
    }
};

}

TEST_F(NavigationAgentTest, WalksToExactlyWhereItIsSent) {
    Area();
    NavigationAgent& agent = Agent({0, 0, 0});
    const vec3 goal{3.3f, 0, 0.7f};
    agent.SetDestination(goal);
    EXPECT_GT(agent.RemainingDistance(), 3.3f);
    EXPECT_EQ(agent.SteeringTarget(), goal);
    // Known without a step in between. The way is about 3.373 long, so speed 2 leaves 2 * 3.3 /
    // 3.373 = 1.956 along x.
    EXPECT_NEAR(agent.Velocity().x, 2 * 3.3f / std::hypot(3.3f, 0.7f), 1e-4f);
    Step(10);
    EXPECT_NEAR(agent.NextPosition().x, 2 * 3.3f / std::hypot(3.3f, 0.7f), 1e-4f);
    EXPECT_EQ(agent.Position(), vec3(0)) << "the game moves the object";
    agent.SetStopped(true);
    const float left = agent.RemainingDistance();
    Step(10);
    EXPECT_EQ(agent.RemainingDistance(), left);
    agent.SetStopped(false);
    Step(10);
    EXPECT_EQ(agent.RemainingDistance(), 0);
    EXPECT_EQ(agent.NextPosition(), goal);
    EXPECT_EQ(agent.Velocity(), vec3(0));
    EXPECT_EQ(agent.PathTo(goal).Corners.size(), 1);
}

TEST_F(NavigationAgentTest, AWarpTakesTheObjectAlongAndEndsTheWay) {
    Area();
    NavigationAgent& agent = Agent({0, 0, 0});
    agent.SetDestination({5, 0, 0});
    Step();
    // The point lies 0.3 above the floor and is brought down to it, which is why y is 0 below.
    agent.Warp({-4, 0.3f, 2});
    EXPECT_EQ(agent.RemainingDistance(), 0);
    EXPECT_EQ(agent.Destination(), vec3(-4, 0, 2));
    EXPECT_EQ(agent.Position(), vec3(-4, 0, 2));

    agent.SetDestination({5, 0, 2});
    agent.SetNextPosition({3, 0, 2});
    EXPECT_FLOAT_EQ(agent.RemainingDistance(), 2) << "it plans anew from there";
}

TEST_F(NavigationAgentTest, WaitsAtALinkUntilItIsTakenAcross) {
    Area();
    NavigationAgent& agent = Agent({8, 0, 0}, 5);
    agent.SetDestination({18, 0, 0});
    // Two seconds at speed 5 would cover the 10 units to the goal, so being at 9.4 shows that it
    // waits. Walkable ground stops about 0.6 short of a floor's edge: 10 - 0.6 on this side and 13
    // + 0.6 on the other.
    Step(20);
    ASSERT_TRUE(agent.OnLink());
    EXPECT_NEAR(agent.NextPosition().x, 9.4f, 0.3f);
    EXPECT_NEAR(agent.LinkEnd().x, 13.6f, 0.3f);
    EXPECT_GT(agent.RemainingDistance(), 8);
    agent.CompleteLink();
    EXPECT_FALSE(agent.OnLink());
    EXPECT_NEAR(agent.NextPosition().x, 13.6f, 0.3f);

    // The agent stands at an end of the link each time, so it is on the link at once, without a
    // step. Setting the same way again as a path must not lose that.
    for (const vec3& goal : {vec3(8, 0, 0), vec3(18, 0, 0)}) {
        agent.SetDestination(goal);
        ASSERT_TRUE(agent.OnLink()) << "it turns back where it has landed";
        agent.SetPath(agent.PathTo(goal));
        ASSERT_TRUE(agent.OnLink());
        agent.CompleteLink();
    }
    Step(20);
    EXPECT_EQ(agent.NextPosition(), vec3(18, 0, 0));
}

TEST_F(NavigationAgentTest, LosesItsWayWithTheGroundAndTakesHoldOfTheNextOne) {
    NavigationSurface& area = Area();
    NavigationAgent& agent = Agent({0, 0, 0});
    agent.SetDestination({5, 0, 0});
    Step();
    Destroy(&area.Object());
    Step();
    EXPECT_EQ(agent.RemainingDistance(), 0);
    agent.SetDestination({6, 0, 0});
    EXPECT_EQ(agent.RemainingDistance(), 0);
    EXPECT_EQ(agent.Destination(), vec3(6, 0, 0));
    EXPECT_EQ(agent.PathTo({1, 0, 0}).Status, NavigationPath::Invalid);
    EXPECT_EQ(Navigation::Sample({0, 0, 0}, 100), std::nullopt);

    Area();
    Step();
    EXPECT_EQ(agent.RemainingDistance(), 0);
    // New ground does not bring the old destination back; it has to be set again. The distance is
    // then 1, counted from the object's place at 0 and not from the 0.2 walked before.
    agent.SetDestination({1, 0, 0});
    EXPECT_EQ(agent.RemainingDistance(), 1);
    agent.SetEnabled(false);
    EXPECT_EQ(agent.RemainingDistance(), 0);
}

TEST_F(NavigationAgentTest, AnObstacleCountsFromTheNextQueryAndPushesAside) {
    Area();
    NavigationAgent& inside = Agent({0, 0, 0.2f});
    NavigationAgent& coming = Agent({-5, 0, 0});
    coming.SetDestination({5, 0, 0});
    NavigationObstacle* const line = Create("Line")->Add<NavigationObstacle>();
    line->size = {0.1f, 5, 4};
    // There was no step since the obstacle came, so the query itself has to take it in. The line
    // is 0.1 wide, and the agent's margin around it makes about 0.6.
    EXPECT_NEAR(std::abs(Navigation::Sample({0, 0, 0}, 5)->x), 0.6f, 0.3f);
    Step(40);
    EXPECT_NEAR(std::abs(inside.NextPosition().x), 0.6f, 0.3f);
    EXPECT_NEAR(coming.NextPosition().x, -0.6f, 0.3f);
    EXPECT_EQ(coming.RemainingDistance(), 0) << "it does not plan again by itself";
    line->SetEnabled(false);
    EXPECT_EQ(Navigation::Sample({0, 0, 0}, 5), vec3(0));
}

TEST_F(NavigationAgentTest, ACopyOfASurfaceServesAnotherType) {
    AgentTypeList list;
    const std::vector<AgentType> before = Navigation::AgentTypes();
    list.types = {{.Name = "Player"}, {.Name = "Giant", .Radius = 3, .Height = 9}};
    list.OnLoaded();

    NavigationSurface& surface = Area();
    surface.SetEnabled(false);
    NavigationSurface* const copy = Instantiate(surface);
    // The type is set while the copy is still disabled, as the surface was when it was copied, so
    // the copy first serves as a Giant's.
    copy->agentType = "Giant";
    copy->SetEnabled(true);
    copy->Build();
    surface.SetEnabled(true);
    // Each type keeps its own distance from the edge at -10: about 0.6 for the Player and the
    // radius of 3 for the Giant.
    EXPECT_NEAR(Navigation::Nearest("Player", {-10, 0, 0}, 9).Point.x, -9.4f, 0.3f);
    EXPECT_NEAR(Navigation::Nearest("Giant", {-10, 0, 0}, 9).Point.x, -7, 1.5f);

    // The types are held by Navigation and not by the fixture, so they are put back for the tests
    // that follow.
    list.types = before;
    list.OnLoaded();
}
