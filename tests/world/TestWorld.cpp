/*
 * Gives tests a world that runs without servers. The fixture's constructor resets the game, points
 * it at a fresh folder, loads shared content, starts a local clock and enters a character, in that
 * order. A test then hands over a plan, which a context reads through a virtual call once its
 * object is active, and frames are stepped until the context has started or failed. The destructor
 * resets the game again and clears the static record of heard payloads, so that no test sees what
 * another left.
 */
#include "tests/world/TestWorld.h"

#include <filesystem>

#include "app/session/AccountProvider.h"
#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "network/GameTime.h"
#include "network/ServerTime.h"
#include "network/tcp/GameServerClockSynchronizer.h"
#include "platform/frame/Loop.h"
#include "platform/system/Folders.h"
#include "tests/Fixtures.h"
#include "world/ecs/entities/ContextTemplateHolder.h"

namespace World {

namespace AssetSystem = Foundation::AssetSystem;

namespace {

class TestContext final : public FieldContext {
  public:
    WorldPlan plan;

  private:
    WorldPlan Plan() const override { return plan; }
};

struct ServerClock : Network::IClockSynchronizer {
    static constexpr int64_t Start = 1'767'225'600'000;  // 2026-01-01

    int32_t Latency() const override { return 0; }
    // As of the last answer: the game counts on by itself.
    int64_t Now() const override { return told; }
    // Answers within the call, so no frame has to pass before the clock is set. Real time is in
    // seconds and the answer in milliseconds: 2.5 seconds of it give Start + 2500.
    void Synchronize(Delegate<void()> completed) override {
        told = Start + int64_t(Clock::RealTime() * 1000);
        completed();
    }

    int64_t told = Start;
};

// Steps frames of zero seconds, so that loading advances while game time stands still. The frame
// limit turns a load that hangs into an error instead of an endless loop.
void Finish(const Foundation::OperationHandle& operation) {
    for (int frame = 0; frame < 10'000 && !operation.IsCompleted(); ++frame) Loop::Step(0);
    if (operation.IsValid() && operation.Status() != Foundation::AsyncOperationStatus::Succeeded) {
        throw Error("A test world's content cannot be loaded: " + Describe(operation.Exception()));
    }
}

// Nothing changes these, and loading them takes longer than most tests: all tests of a run share them.
template <class T>
const Asset<T>& LoadOnce(const char* address) {
    // One asset is kept for each type, not for each address: a later call with the same T gets the
    // first asset. If loading throws, the static stays unset and the next call tries again.
    static const Asset<T>* const asset = [&] {
        const auto load = AssetSystem::LoadAssetAsync<T>(address);
        Finish(load);
        return new Asset<T>(load.Result());
    }();
    return *asset;
}

}

FieldContext& CreateTestWorld(WorldPlan plan) {
    const auto& templates = LoadOnce<ContextTemplateHolder>("field/ContextTemplates");
    SceneObject& object = *Create("World");
    // Inactive while it is filled in, so that the plan and the templates are in place before the
    // context is activated.
    object.SetActive(false);
    TestContext& context = *object.Add<TestContext>();
    context.plan = std::move(plan);
    context.Templates = templates;
    object.SetActive(true);
    return context;
}

std::map<std::type_index, std::shared_ptr<void>> WorldTest::s_heard;

WorldTest::Member::Member(EngineId id) {
    const auto type = std::ranges::find(All(), id, &EngineType::id);
    if (type == All().end()) throw ArgumentError("The game has no " + NameOf(id));
    EngineType::operator=(*type);
}

WorldTest::WorldTest() : _folder(Fixtures::NewFolder()) {
    Foundation::ResetForTests();
    Folders::SetData(_folder + "/data");
    Folders::SetCache(_folder + "/cache");
    Finish(AssetSystem::InitializeAsync(Foundation::InitializationMode::BuiltInOnly));
    Data::MasterDataTable::Set(LoadOnce<Data::MasterDataTable>(Data::MasterDataTable::AssetName).Shared());
    Platform::Create("Game Time")
        ->Add<App::GameTime>()
        ->StartSynchronization(std::make_shared<ServerClock>());

    auto account = std::make_unique<App::AccountProvider>();
    // Taken before the move, which leaves the pointer null. The event is raised after Initialize,
    // when the agent has the provider.
    const auto& characterInfo = account->NotifySyncCharacterInfo;
    App::AccountAgent::Get().Initialize(std::move(account));
    characterInfo.Raise({.Name = "アルト", .Race = Types::Race::Man, .UnitId = Player});
    App::AccountAgent::Get().SetCurrentAreaInfo(Area, 0, 0);
    Step(2, 0);
    log = std::make_unique<LogLines>();
}

WorldTest::~WorldTest() {
    // The log goes first, so it takes in nothing of the reset. The record is cleared after the
    // reset, which also drops what is heard during it, and the folder goes last, when the game no
    // longer runs on it.
    log.reset();
    Foundation::ResetForTests();
    s_heard.clear();
    std::filesystem::remove_all(_folder);
}

void WorldTest::MakeWorld(const std::vector<Member>& engines, WorldKind kind) {
    MakePlannedWorld({kind, {engines.begin(), engines.end()}, {}});
}

void WorldTest::MakePlannedWorld(WorldPlan plan) {
    context = CreateTestWorld(std::move(plan));
    // Ends on failure too, so a world that cannot start is reported at once with its log, not
    // after the time limit.
    StepUntil([&] { return context->IsInitialized() || context->HasFailed(); });
    if (!context->IsInitialized()) throw Error("The world has not started:\n" + log->Text());
}

void WorldTest::EndWorld() {
    context->Dispose();
    Step();
}

void WorldTest::Step(int frames, double seconds) {
    while (frames-- > 0) Loop::Step(seconds);
}

void WorldTest::Pass(double seconds, double step) { Fixtures::Pass(seconds, step); }

bool WorldTest::StepUntil(const std::function<bool()>& condition, double seconds) {
    return Fixtures::StepUntil(condition, seconds);
}

int64_t WorldTest::ServerNow() { return App::ServerNow(); }

}
