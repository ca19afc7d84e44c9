/*
 * Checks how a world is put together from a plan of engines and providers, how it runs and how it
 * ends. A probe engine writes a note from each of its hooks into a shared list, and the tests
 * compare that list with the expected order. A second shared string picks the note at which the
 * probe throws, so the same hooks also show how far a failure spreads. Mediators and an event
 * outside the world show who hears what, and that the subscriptions go with the world. The last
 * tests cover idle allocations and the judging of HTTP responses.
 */
#include <sanitizer/allocator_interface.h>

#include "assets/AssetSystem.h"
#include "foundation/ServiceRegistry.h"
#include "network/http/GroupsEndpoints.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "platform/system/System.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/contexts/GameContext.h"
#include "world/ecs/entities/FieldState.h"

namespace World {

namespace {

using Foundation::ServiceRegistry;
using Lines = std::vector<std::string>;
using enum EngineId;

// The list outlives a single test, so the fixture's constructor empties it; without that, the
// notes of one test would turn up in the next.
Lines s_done;
// Holds the full text of a note, such as "tick 17", and not just the name of a hook, so one engine
// of two can be made to fail.
std::string s_throwsIn;
Event<int> s_wire;

// Hands over the notes and leaves an empty list, so each check sees only what was written since
// the one before.
Lines Done() { return std::exchange(s_done, {}); }

// These have the names of mediators that the worlds list: a world goes by the name.
struct MpGaugeMediator : UIMediator {
    Event<int> NotifyMp;
    Request<int()> RequestMp;
};
struct AreaCharactersMediator : UIMediator {};
struct TelopMediator : NetworkMediator {
    Event<int> NotifyTelop;
};
struct StatusMediator : NetworkMediator {};
// Asking a world for this one throws InvalidOperation, and a provider that takes it is reported as
// lacking a row.
struct UnlistedMediator : UIMediator {};

// Forwards the outer event to the mediator by reference. The subscription is held through Keep, so
// it must end with the provider: otherwise s_wire would call into a mediator that has gone.
struct TelopProvider : Provider {
    explicit TelopProvider(TelopMediator& mediator) {
        Keep(s_wire.Add([&mediator](int telop) { mediator.NotifyTelop.Raise(telop); }));
    }
};

// The using-declaration makes StartTask callable from the tests. A note is the hook's word and the
// engine's id, 17 for DestinationCursorEngine and 18 for DetailStatusEngine.
struct Probe : Engine {
    using Engine::Engine, Engine::StartTask;

    void RegisterMediators() override {
        Note("wire");
        gauge.RequestMp = [] { return 5; };
    }
    void OnFrameworkInitialized() override { Note("start"); }
    void Update() override { Note("tick"); }
    void OnLowMemory() override { Note("low"); }
    void Dispose() override { Note("end"); }

    void Note(const std::string& what) const {
        s_done.push_back(what + ' ' + std::to_string(int(Id())));
        // The note is written before the throw, so a failing hook still shows in the list, and
        // what is absent after it was really not run.
        if (s_done.back() == s_throwsIn) throw Error("broken");
    }
    // "work" is written when the body first runs, which is in a step after the ticks and not at
    // the call of StartTask. "worked" would show that the wait ran to its end.
    Routine<> Work(int frames) {
        s_done.push_back("work");
        co_await Frames(frames);
        s_done.push_back("worked");
    }

    // Fetched while the engine is being constructed, so the mediators must be obtainable before
    // the engines are made.
    MpGaugeMediator& gauge = Get<MpGaugeMediator>();
};

struct CompositionTest : WorldTest {
    CompositionTest() {
        s_done.clear();
        s_throwsIn.clear();
    }

    // Not in the order of the table.
    static WorldPlan Plan() {
        // Engine 18 stands before 17 here, yet the tests expect 17 first in each hook: the order
        // comes from the table of engines and not from the plan.
        return {WorldKind::Main,
                {EngineType::Of<Probe>(DetailStatusEngine), EngineType::Of<Probe>(DestinationCursorEngine)},
                {ProviderType::Of<TelopProvider, TelopMediator>("TelopMediator")}};
    }
    // Drops the notes of wiring and starting, so a test begins with an empty list and a running
    // world.
    void Begin() {
        MakePlannedWorld(Plan());
        s_done.clear();
    }
    // Needs a world made from Plan(): the cast relies on a Probe standing under this id, and the
    // result of FindEngine is not checked.
    Probe& First() { return static_cast<Probe&>(*TheWorld().FindEngine(DestinationCursorEngine)); }
};

TEST_F(CompositionTest, HooksRunInAddingOrder) {
    MakePlannedWorld(Plan());
    // Both engines are wired before either starts, so a start hook can rely on the requests that
    // another engine has set.
    EXPECT_EQ(Done(), (Lines{"wire 17", "wire 18", "start 17", "start 18"}));
    Step();
    System::RaiseLowMemory();
    EXPECT_EQ(Done(), (Lines{"tick 17", "tick 18", "low 17", "low 18"}));
    EndWorld();
    EXPECT_EQ(Done(), (Lines{"end 17", "end 18"}));
    EXPECT_EQ(log->Text(), "");
}

TEST_F(CompositionTest, AnEnginesExceptionEndsOnlyThatTick) {
    Begin();
    s_throwsIn = "tick 17";
    First().StartTask(First().Work(5));
    Step();
    // The exception of 17 cuts off the rest of this tick: 18 does not tick and the task does not
    // begin. The next step runs all three.
    EXPECT_EQ(Done(), Lines{"tick 17"});
    EXPECT_NE(log->Text().find("DestinationCursorEngine"), std::string::npos);
    s_throwsIn.clear();
    Step();
    EXPECT_EQ(Done(), (Lines{"tick 17", "tick 18", "work"}));
}

TEST_F(CompositionTest, TasksEndWithTheWorldAndTellNobody) {
    Begin();
    const auto tell = [](Task) { s_done.push_back("told"); };
    const Task running = First().StartTask(First().Work(100)).OnTaskCompleted(tell);
    // A default std::stop_token can never be signalled, so this task shows that the end of the
    // world stops even a task that was given a token of its own.
    const Task elsewhere = First().StartTask(First().Work(100), std::stop_token()).OnTaskCompleted(tell);
    Step(2);
    // No step lies between this start and the end of the world, so the task ends while it is still
    // waiting for its first turn.
    const Task queued = First().StartTask(First().Work(100)).OnTaskCompleted(tell);
    s_done.clear();
    EndWorld();
    // Gives a late callback the chance to write "told", which the next check would then find.
    Step(2);
    EXPECT_EQ(Done(), (Lines{"end 17", "end 18"}));
    for (const Task& task : {running, elsewhere, queued}) EXPECT_FALSE(task.IsRunning());
}

TEST_F(CompositionTest, AWorldMadeInTheStepThatEndedTheLastTakesItsPlace) {
    Begin();
    Receiver<TelopMediator> telops;
    int heard = 0;
    Register(telops);
    telops.Hear(&TelopMediator::NotifyTelop, [&](int) { ++heard; });

    // The throw in the first engine's Dispose must not keep the second from being disposed, nor
    // the next world from starting.
    s_throwsIn = "end 17";
    Destroy(&context->Object());
    MakePlannedWorld(Plan());
    EXPECT_EQ(Done(), (Lines{"end 17", "end 18", "wire 17", "wire 18", "start 17", "start 18"}));
    Step(2);
    // The old world's departure must not take the new one out of the registry, although both
    // happen close together.
    EXPECT_EQ(ServiceRegistry::GetService<IContext>(), context.Get());

    // The receiver was bound to the mediator of the old world and does not move over by itself. It
    // has to register and hear anew before the second raise reaches it.
    s_wire.Raise(1);
    EXPECT_EQ(heard, 0);
    ASSERT_TRUE(telops.Register());
    telops.Hear(&TelopMediator::NotifyTelop, [&](int) { ++heard; });
    s_wire.Raise(2);
    EXPECT_EQ(heard, 1);
    EndWorld();
    EXPECT_TRUE(s_wire.Empty());
    EXPECT_FALSE(ServiceRegistry::GetService<IContext>());
}

TEST_F(CompositionTest, AWorldThatCannotStartSaysSoAndNeverTicks) {
    // The second engine is wired but not started, and five steps bring no tick.
    s_throwsIn = "start 17";
    context = CreateTestWorld(Plan());
    Step(5);
    EXPECT_TRUE(context->HasFailed());
    EXPECT_EQ(Done(), (Lines{"wire 17", "wire 18", "start 17"}));
}

TEST_F(CompositionTest, TheMainGameWaitsForItsServerButNotForEver) {
    const auto templates = Foundation::AssetSystem::LoadAssetAsync<GameContext>("field/GameContext");
    StepUntil([&] { return templates.IsCompleted(); });
    context = Instantiate(templates.Result());
    // After the first Pass the world is still waiting, and 3 more make it fail, so the limit lies
    // above 29 and at most at 32.
    Pass(29, 1);
    EXPECT_FALSE(context->IsInitialized() || context->HasFailed());
    Pass(3, 1);
    EXPECT_TRUE(context->HasFailed());
}

TEST_F(CompositionTest, AScreenHearsOnceAndOnlyWhileItIsRegistered) {
    Receiver<MpGaugeMediator> gauge;
    EXPECT_FALSE(gauge.Register());
    Begin();
    int heard = 0;
    // Registers and subscribes twice, as a screen that is opened again would. The raise of 3 must
    // then add 3 and not 6.
    for (int twice = 0; twice < 2; ++twice) {
        Register(gauge);
        gauge.Hear(&MpGaugeMediator::NotifyMp, [&](int mp) { heard += mp; });
    }
    First().gauge.NotifyMp.Raise(3);
    EXPECT_EQ(gauge->RequestMp(), 5);

    Unregister(gauge);
    First().gauge.NotifyMp.Raise(4);
    EXPECT_EQ(heard, 3);
    // A request through an unregistered receiver gives an empty answer, so the caller needs no
    // check before the arrow.
    EXPECT_FALSE(gauge->RequestMp());

    Register(gauge);
    EndWorld();
    // The receiver was still registered when the world ended, and it must notice that by itself.
    EXPECT_FALSE(gauge);
    EXPECT_FALSE(gauge->RequestMp());
}

TEST_F(CompositionTest, ANetworkMediatorTakesOneReceiverAtATime) {
    Begin();
    Receiver<TelopMediator> first, second;
    EXPECT_TRUE(first.Register());
    EXPECT_FALSE(second.Register());
    first.Unregister();
    EXPECT_TRUE(second.Register());
}

TEST_F(CompositionTest, EachWorldHasAndPublishesWhatItsListsSay) {
    for (const WorldKind kind : {WorldKind::Main, WorldKind::Tutorial}) {
        const bool isMain = kind == WorldKind::Main;
        // Both kinds are offered both engines, and each takes only the one that its own list
        // holds.
        MakeWorld({EngineType::Of<Probe>(PartyEngine), EngineType::Of<Probe>(TutorialProgressEngine)}, kind);
        EXPECT_EQ(TheWorld().FindEngine(PartyEngine) != nullptr, isMain);
        EXPECT_EQ(TheWorld().FindEngine(TutorialProgressEngine) != nullptr, !isMain);
        EXPECT_EQ(TheWorld().Find<PartyFactory>() != nullptr, isMain);
        // Where the mediator is listed, two calls give the same object; in the tutorial they give
        // two different ones.
        EXPECT_EQ(&Get<TelopMediator>() == &Get<TelopMediator>(), isMain);

        // Having a mediator is not the same as publishing it: both worlds hold these two, but a
        // receiver finds only AreaCharactersMediator, and only in the main world.
        ASSERT_TRUE(TheWorld().Find<AreaCharactersMediator>() && TheWorld().Find<StatusMediator>());
        EXPECT_EQ(Receiver<AreaCharactersMediator>().Register(), isMain);
        EXPECT_FALSE(Receiver<StatusMediator>().Register());
        EXPECT_THROW(Get<UnlistedMediator>(), InvalidOperation);
        // The bool counts as 1 or 0: the main world names the listed engine that it was not given
        // exactly once, and the tutorial does not miss it.
        EXPECT_EQ(std::ranges::count(TheWorld().Missing(), "WarpEngine"), isMain);
        EndWorld();
    }
}

TEST_F(CompositionTest, AProviderWithoutARowIsNamed) {
    struct Lost : Provider {
        explicit Lost(UnlistedMediator&) {}
    };
    WorldPlan plan = Plan();
    // The superfluous provider does not stop the world from being made; it is reported in
    // Missing().
    plan.Providers.push_back(ProviderType::Of<Lost, UnlistedMediator>("UnlistedMediator"));
    MakePlannedWorld(plan);
    EXPECT_EQ(std::ranges::count(TheWorld().Missing(), "A row for the provider of UnlistedMediator"), 1);
}

TEST_F(WorldTest, BothWorldsHaveAllThatIsListedAndComeAndGoWithoutComplaint) {
    // Main comes twice, so that a world also follows one of its own kind and would trip over what
    // that one left behind.
    for (const WorldKind kind : {WorldKind::Tutorial, WorldKind::Main, WorldKind::Main}) {
        MakePlannedWorld(WorldPlan::Whole(kind));
        EXPECT_EQ(TheWorld().Missing(), Lines());
        Step(3);
        EndWorld();
    }
    EXPECT_EQ(log->Text(), "");
}

TEST_F(WorldTest, ATickOfTheIdleWorldAllocatesNothing) {
    MakeWholeWorld();
    // Lets whatever is allocated in the first ticks happen before the counting starts.
    Step(3);
    // Static, because the hooks are plain function pointers and their lambdas can capture nothing;
    // thread_local, so that allocations of other threads do not count.
    static thread_local int s_taken;
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++s_taken; },
                                              [](const volatile void*) {});
    // Called directly and not through Step, so that only the world's own update is measured.
    context->OnUpdate();
    EXPECT_EQ(s_taken, 0);
}

TEST(Succeeded, AnHttpResponseNeedsAGoodStatusTheCodeZeroAndItsData) {
    // No code means a response without a header. Code 3 has a name and is passed on as it is,
    // while the unknown 4711, a bad status, a missing header or missing data give -1.
    const struct {
        int64_t status;
        std::optional<int64_t> code;
        bool hasData;
        std::optional<int64_t> failsWith;
        const char* line;
    } cases[] = {
        {200, 0, true, {}, ""},
        {500, 0, true, -1, "List Failed : Unknown Error\n"},
        {200, 0, false, -1, "List Failed : Unknown Error\n"},
        {200, 3, false, 3, "List Failed : CharacterNotFound\n"},
        {200, 4711, true, -1, "List Failed : Unknown Error\n"},
        {200, {}, true, -1, "List Failed : Unknown Error\n"},
    };
    for (const auto& one : cases) {
        Network::ChatDirectListResponse response;
        response.HttpStatusCode = one.status;
        if (one.code)
            (response.ResponseHeader = std::make_shared<Types::ResponseHeader>())->ErrorCode = *one.code;
        if (one.hasData) response.Data = std::make_shared<Network::ChatDirectListResponseData>();
        std::optional<int64_t> told;
        const LogLines log;
        const FailedResponse failed = [&](int64_t code) { told = code; };
        EXPECT_EQ(Succeeded(response, failed, "List Failed : {0}"), !one.failsWith);
        // On success both are empty, which also shows that the callback was not called.
        EXPECT_EQ(told, one.failsWith);
        EXPECT_EQ(log.Text(), one.line);
    }
}

}

}
