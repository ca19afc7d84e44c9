/*
 * Tests two kinds of singleton component: one whose options say whether a request may create it
 * and where it is put, and an older one that makes itself on the first Get. Both must give way
 * when their object dies or the game ends.
 */
#include "platform/scene/Singletons.h"
#include "tests/data/LogLines.h"
#include "tests/platform/scene/SceneFixture.h"

using namespace Platform;

namespace {

struct Clockwork : SingletonComponent<Clockwork> {
    static constexpr SingletonOptions Options{.CreateOnRequest = true};
};
struct CardShelf : SingletonComponent<CardShelf> {
    static constexpr auto Options = SingletonOptions::Of(SingletonOptions::Flags::OrganizeInHierarchy);
};
struct TouchGuard : EngineSingleton<TouchGuard> {};

using SingletonsTest = SceneTest;

}

TEST_F(SingletonsTest, IsMadeOnRequestWhereItsClassAllowsThat) {
    EXPECT_FALSE(Clockwork::Get(false));
    EXPECT_FALSE(Clockwork::Exists());
    Clockwork* const made = Clockwork::Get(true);
    ASSERT_TRUE(made);
    EXPECT_EQ(made->Object().Name(), "Clockwork");
    EXPECT_EQ(Clockwork::Get(false), made);
    // CardShelf doesn't set CreateOnRequest, so even a request that allows making one comes back
    // empty.
    EXPECT_FALSE(CardShelf::Get(true));

    Scenes::AddBuilt("Next", [] {});
    LoadScene("Next");
    Step();
    EXPECT_EQ(Clockwork::Get(false), made);
}

TEST_F(SingletonsTest, TheFirstOneIsTheSingletonAndOnlyItIsPutInOrder) {
    CardShelf* const first = Create("first")->Add<CardShelf>();
    CardShelf* const second = Create("second")->Add<CardShelf>();
    EXPECT_EQ(CardShelf::Get(false), first);
    EXPECT_EQ(first->Object().Parent()->Name(), "Singletons");
    EXPECT_FALSE(second->Object().Parent());
}

TEST_F(SingletonsTest, OneInADyingTreeGivesWayAtOnce) {
    SceneObject* const world = Create("world");
    CardShelf* const old = Create("old", world)->Add<CardShelf>();
    // Becoming the singleton has moved the object away from the world, so it is hung back to let
    // it die with that tree.
    old->Object().SetParent(world, Keep::Local);
    Destroy(world);
    EXPECT_FALSE(CardShelf::Exists());
    CardShelf* const next = Create("next")->Add<CardShelf>();
    Step();
    EXPECT_EQ(CardShelf::Get(false), next);
}

TEST_F(SingletonsTest, ThereIsNoneWhileTheGameEnds) {
    ASSERT_TRUE(Clockwork::Get(true));
    Loop::Quit();
    EXPECT_FALSE(Clockwork::Exists());
    EXPECT_FALSE(Clockwork::Get(true));
    EXPECT_FALSE(TouchGuard::Get());
}

TEST_F(SingletonsTest, TheOlderFormNeverComesBack) {
    TouchGuard* const made = TouchGuard::Get();
    ASSERT_TRUE(made);
    EXPECT_EQ(TouchGuard::Get(), made);
    Destroy(&made->Object());
    // Once made and destroyed, it isn't made again, neither at once nor a frame later. Resetting
    // the scenes lifts that.
    EXPECT_FALSE(TouchGuard::Get());
    Step();
    EXPECT_FALSE(TouchGuard::Get());
    Scenes::ResetForTests();
    EXPECT_TRUE(TouchGuard::Get());
}

TEST_F(SingletonsTest, TheOlderFormSaysWhenItHadToMakeOne) {
    const LogLines log;
    TouchGuard::Get();
    TouchGuard::Get();
    // The second call finds the one made by the first, so there is a single line.
    EXPECT_EQ(log.Text(), "No instances of TouchGuard\n");
}
