/*
 * Checks delegates, which bind a function to an object, and events, which call a list of them. The
 * tests turn on two questions: when two delegates are equal, since Remove depends on it, and what
 * happens when an object, a handler or the event itself goes away, even in the middle of a call.
 * Alive is the base by which a delegate learns that its object is gone.
 */
#include <gtest/gtest.h>
#include <memory>
#include <optional>

#include "platform/core/Event.h"

using namespace Platform;

namespace {

struct IListener {
    virtual ~IListener() = default;
    virtual void Hear(int value) = 0;
};

struct Padding {
    virtual ~Padding() = default;
    int padding = 0;
};

// Padding comes first, so the IListener part does not lie at the start of the object. Pointers to
// the two differ in address although they mean the same listener.
struct Listener : Padding, IListener, Alive {
    void Hear(int value) override { heard.push_back(value); }
    void Other(int) {}
    std::vector<int> heard;
};

}

TEST(Delegate, EqualsAnyOtherOfTheSameObjectAndFunction) {
    using Hear = Delegate<void(int)>;
    Listener a, b;
    const Hear hear = Bind<&Listener::Hear>(&a);
    EXPECT_EQ(hear, Hear(Bind<&Listener::Hear>(&a)));
    EXPECT_NE(hear, Hear(Bind<&Listener::Hear>(&b)));
    EXPECT_NE(hear, Hear(Bind<&Listener::Other>(&a)));
    // Bound through the interface or through the class, it is one object and one function, so both
    // must be equal.
    EXPECT_EQ(Hear(Bind<&IListener::Hear>(static_cast<IListener*>(&a))), Hear(Bind<&IListener::Hear>(&a)));
    // A lambda can be told apart by its copies alone: another with the same empty body is a
    // different one.
    const Hear lambda = [](int) {}, copy = lambda, other = [](int) {};
    EXPECT_EQ(lambda, copy);
    EXPECT_NE(lambda, other);
}

TEST(Delegate, IsSkippedOnceItsObjectIsGone) {
    auto listener = std::make_unique<Listener>();
    // IListener itself knows nothing of Alive, so the life has to be found through the whole
    // object behind it.
    const Delegate<void(int)> hear = Bind<&IListener::Hear>(static_cast<IListener*>(listener.get()));
    hear(1);
    EXPECT_EQ(listener->heard, std::vector{1});
    listener.reset();
    EXPECT_FALSE(hear);
    // Calling it after the object's end does nothing, and the object's memory is not touched.
    hear(2);
}

TEST(Delegate, HandsOnWhatCannotBeCopied) {
    struct Keeper : Alive {
        void Keep(std::unique_ptr<int> value) { kept = std::move(value); }
        std::unique_ptr<int> kept;
    } keeper;
    const Delegate<void(std::unique_ptr<int>)> keep = Bind<&Keeper::Keep>(&keeper);
    keep(std::make_unique<int>(7));
    EXPECT_EQ(*keeper.kept, 7);
}

TEST(Delegate, MayBeReplacedInItsOwnCall) {
    std::string heard;
    Delegate<void()> callback;
    // The assignment replaces the very lambda that is running, which afterwards still reads its
    // own text. The delegate must therefore keep the old one until its call returns.
    callback = [&, text = std::string("what the first one holds, on the heap")] {
        callback = [&] { heard += ", then the next"; };
        heard = text;
    };
    callback();
    callback();
    EXPECT_EQ(heard, "what the first one holds, on the heap, then the next");
}

TEST(Delegate, OfAnInterfaceWhoseObjectHasNoLifeIsRefused) {
    struct Mortal : IListener {
        void Hear(int) override {}
    } mortal;
    // Refused when bound, not at the first call, since a delegate to this object could not notice
    // its end.
    EXPECT_THROW((void)Bind<&IListener::Hear>(static_cast<IListener*>(&mortal)), ArgumentError);
}

TEST(Event, CallsTheListAsItStoodWithoutWhatWasRemovedMeanwhile) {
    Event<> event;
    std::string calls;
    Subscription b, c;
    event
        .Add([&] {
            calls += 'A';
            b.End();
            // Adds C in the first round alone. C is not called in the round that added it, and b,
            // ended before its turn, is not called either.
            if (calls == "A") c = event.Add([&] { calls += 'C'; });
        })
        .Forever();
    b = event.Add([&] { calls += 'B'; });
    event.Raise();
    EXPECT_EQ(calls, "A");
    event.Raise();
    EXPECT_EQ(calls, "AAC");
}

TEST(Event, WhatIsRemovedAfterAClearHearsNothingMore) {
    Event<> event;
    // A plain function pointer can be handed over twice and compares equal, which Remove needs to
    // find it.
    void (*const removed)() = [] { ADD_FAILURE(); };
    event += [&] {
        event.Clear();
        // Clear has already emptied the event, but the running call still has the handler ahead of
        // it. Remove must reach it there too.
        event.Remove(removed);
    };
    event += removed;
    event.Raise();
}

TEST(Event, ClearDuringARaiseLetsTheRestHearIt) {
    Event<> event;
    std::string calls;
    event
        .Add([&] {
            calls += 'A';
            event.Clear();
            // The inner call finds an empty event and calls nobody. B is called once, by the outer
            // one, because Clear, unlike Remove, spares those still to come.
            event.Raise();
        })
        .Forever();
    event.Add([&] { calls += 'B'; }).Forever();
    event.Raise();
    EXPECT_EQ(calls, "AB");
    EXPECT_TRUE(event.Empty());
    event.Raise();
    EXPECT_EQ(calls, "AB");
}

TEST(Event, RemoveTakesOutTheEqualOneAddedLast) {
    Event<int> event;
    Listener listener;
    event.Add(Bind<&Listener::Hear>(&listener)).Forever();
    event.Add(Bind<&Listener::Hear>(&listener)).Forever();
    event.Remove(Bind<&Listener::Hear>(&listener));
    // One of the two equal handlers is left, so the value is heard once.
    event.Raise(7);
    EXPECT_EQ(listener.heard, std::vector{7});
}

TEST(Event, MayBeDestroyedByItsHandlerAndLeavesSubscriptionsHarmless) {
    auto event = std::make_unique<Event<>>();
    std::string calls;
    Subscription a = event->Add([&] {
        calls += 'A';
        // The event ends inside its own call. B is not called any more, and ending its
        // subscription later must not reach for the event.
        event.reset();
    });
    Subscription b = event->Add([&] { calls += 'B'; });
    event->Raise();
    EXPECT_EQ(calls, "A");
    b.End();
}

TEST(Event, RaiseSafelyGoesOnAfterAHandlerThatThrows) {
    Event<> event;
    int calls = 0;
    event.Add([] { throw InvalidOperation("on purpose"); }).Forever();
    event.Add([&] { ++calls; }).Forever();
    event.RaiseSafely();
    EXPECT_EQ(calls, 1);
    // Raise lets the error out at the first handler, so the second is not called and the count
    // stays at 1.
    EXPECT_THROW(event.Raise(), InvalidOperation);
    EXPECT_EQ(calls, 1);
}

TEST(Event, EmptyMeansThatNobodyLivingListens) {
    Event<int> event;
    auto listener = std::make_unique<Listener>();
    event.Add(Bind<&Listener::Hear>(listener.get())).Forever();
    EXPECT_FALSE(event.Empty());
    event.Add(WhileAlive(*listener, [](int) {})).Forever();
    listener.reset();
    // Both handlers depended on the listener, one bound to it and one tied by WhileAlive. They no
    // longer count, though nobody removed them.
    EXPECT_TRUE(event.Empty());
}

TEST(Event, RemoveKnowsAHandlerThatTakesLessThanTheEventGives) {
    struct Follower : Alive {
        // Takes an int64_t and returns a number, where the event gives an int and wants nothing
        // back. The fitting in between must not hide which function it is.
        int Follow(int64_t) { return ++calls; }
        int calls = 0;
    } follower;
    Event<int> event;
    event.Add(Bind<&Follower::Follow>(&follower)).Forever();
    event.Remove(Bind<&Follower::Follow>(&follower));
    event.Raise(1);
    EXPECT_EQ(follower.calls, 0);
}
