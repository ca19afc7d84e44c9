/*
 * Checks the order in which the event bus calls its listeners and how its list changes, above all
 * while a post is under way. Three listeners are subscribed as a, b, c, and each adds its name to
 * the Noise that is passed along, so the returned text is the exact order of calls. A listener's
 * act can subscribe, unsubscribe, post, throw or return false, which takes it off the bus. The bus
 * is shared by all tests and is reset after each.
 */
#include <functional>
#include <gmock/gmock.h>
#include <string>

#include "foundation/EventBus.h"

using namespace Platform;
namespace EventBus = Foundation::EventBus;

namespace {

struct Noise {
    std::string Heard;
};

// Says its name and does what the test has given it.
struct Listener : Alive {
    explicit Listener(std::string n) : name(std::move(n)) {}
    // The name is added before act runs, so a listener is on record even when it leaves or throws
    // in that same call. Without an act it returns true and stays.
    bool OnNoise(Noise& noise) {
        noise.Heard += name;
        return !act || act();
    }
    // Makes a new delegate at each call. Unsubscribing works because two delegates for the same
    // object and method count as equal.
    EventBus::EventListener<Noise> Bound() { return Bind<&Listener::OnNoise>(this); }

    std::string name;
    std::function<bool()> act;
};

struct EventBusTest : testing::Test {
    EventBusTest() {
        for (Listener* listener : {&a, &b, &c}) EventBus::Subscribe(listener->Bound());
    }
    ~EventBusTest() override { Foundation::ResetForTests(); }

    std::string Post() {
        Noise noise;
        EventBus::Post(noise);
        return noise.Heard;
    }

    Listener a{"a"}, b{"b"}, c{"c"}, d{"d"}, e{"e"};
};

}

TEST_F(EventBusTest, CallsTheNewestFirstAndAListenerAsOftenAsItWasSubscribed) {
    EXPECT_EQ(Post(), "cba");
    EventBus::Subscribe(a.Bound());
    EXPECT_EQ(Post(), "acba");
    // Takes away one of a's two subscriptions, not both. The next line shows that removing a
    // listener that was never subscribed does nothing.
    EventBus::Unsubscribe(a.Bound());
    EventBus::Unsubscribe(d.Bound());
    EXPECT_EQ(Post(), "cba");
    EXPECT_THROW(EventBus::Subscribe<Noise>(nullptr), ArgumentNull);
}

TEST_F(EventBusTest, TheLastListenerTakesThePlaceOfOneThatReturnsFalse) {
    a.act = [] { return false; };
    EXPECT_EQ(Post(), "cba");
    // The list a, b, c becomes c, b when the last one fills the gap at the front. Read from the
    // newest end, that is "bc".
    EXPECT_EQ(Post(), "bc");
}

TEST_F(EventBusTest, AListenerAddedDuringAPostHearsTheNextOne) {
    b.act = [&] {
        // The name doubles as a flag, so d and e are subscribed in the first post only.
        if (b.name == "b") {
            EventBus::Subscribe(d.Bound());
            EventBus::Subscribe(e.Bound());
        }
        b.name = "B";
        return true;
    };
    EXPECT_EQ(Post(), "cba");
    // The two newcomers are called as d, e, though e was subscribed last: those added during a
    // post join the list in reverse order.
    EXPECT_EQ(Post(), "decBa");
}

TEST_F(EventBusTest, ListenersThatLeaveDuringAPostDisturbNoOther) {
    // b is taken off twice, by Unsubscribe and by returning false. That must not cost c its place,
    // and a must not be called any more in the same post.
    b.act = [&] {
        EventBus::Unsubscribe(a.Bound());
        EventBus::Unsubscribe(b.Bound());
        return false;
    };
    EXPECT_EQ(Post(), "cb");
    EXPECT_EQ(Post(), "c");
}

TEST_F(EventBusTest, APostInsideAPostReachesEveryoneAndTheOuterOneGoesOn) {
    c.act = [&] {
        c.act = nullptr;
        b.act = [] { return false; };
        EXPECT_EQ(Post(), "cba");
        return true;
    };
    // The inner post calls all three and drops b. The outer one had got no further than c, so only
    // a is left for it.
    EXPECT_EQ(Post(), "ca");
    EXPECT_EQ(Post(), "ca");
}

TEST_F(EventBusTest, AFailureReachesThePosterAndLeavesTheBusWhole) {
    b.act = [&]() -> bool {
        EventBus::Subscribe(d.Bound());
        throw InvalidOperation("no");
    };
    EXPECT_THROW(Post(), InvalidOperation);
    b.act = nullptr;
    // d was subscribed before the throw and is kept, and b is still there because throwing is not
    // the same as returning false.
    EXPECT_EQ(Post(), "dcba");
}

TEST_F(EventBusTest, AListenerWhoseObjectHasGoneIsForgotten) {
    {
        Listener brief("x");
        // The listener is destroyed without unsubscribing; the post below must skip it instead of
        // calling into a dead object.
        EventBus::Subscribe(brief.Bound());
    }
    EXPECT_EQ(Post(), "cba");
}

namespace {

bool Echo(Noise& noise) {
    noise.Heard += "echo ";
    return true;
}

}

TEST_F(EventBusTest, APlainFunctionIsUnsubscribedByItsName) {
    EventBus::Subscribe<Noise>(&Echo);
    EXPECT_THAT(Post(), testing::StartsWith("echo"));
    EventBus::Unsubscribe<Noise>(Echo);
    EXPECT_THAT(Post(), testing::Not(testing::HasSubstr("echo")));
}
