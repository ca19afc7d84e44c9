#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <typeindex>

#include "tests/data/LogLines.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"

namespace World {

// Makes a world in the active scene, with the game's own templates. It starts in the next frames, connected
// or not. Beside a TestGame, a plan with ProviderType::All() joins it to the servers.
FieldContext& CreateTestWorld(WorldPlan plan);

// A world of only the engines that a test names, with the game's master data and no servers: the test takes
// the place of providers, screens and all other engines.
//
//     MakeWorld({MpGaugeEngine, Listener<PlayerMpGaugeUpdateInfo>(ActiveWeaponPanelEngine)});
//     Get<BattleStatusFactory>().BuildBattleStatusMp(Player).Mp->SetMp(3, 10);
//     Raise<EnchantEffectSequencer>(EnchantUpdateEngine, EnchantAddInfo{}, EnchantCondition::AddEnchant);
//     EXPECT_EQ(Heard<PlayerMpGaugeUpdateInfo>().back().Payload.CurrentMp, 3);
class WorldTest : public testing::Test {
  protected:
    // The character that is played, and the area that it is in.
    static constexpr int64_t Player = 7, Area = 100;

    // One of the game's engines by its id, or any other in its place.
    struct Member : EngineType {
        Member(EngineId id);
        Member(EngineType type) : EngineType(type) {}
    };

    template <class P>
    struct HeardStep {
        EngineId By;
        int Condition;
        P Payload;
    };

    WorldTest();
    ~WorldTest() override;

    // Each returns when the world has started.
    void MakeWorld(const std::vector<Member>& engines = {}, WorldKind kind = WorldKind::Main);
    void MakePlannedWorld(WorldPlan plan);
    // All engines, and still no providers.
    void MakeWholeWorld(WorldKind kind = WorldKind::Main) { MakePlannedWorld({kind, EngineType::All(), {}}); }
    void EndWorld();

    Composition& TheWorld() const { return context->GetComposition(); }
    Entities& NodesDB() const { return TheWorld().NodesDB(); }
    // A mediator, sequencer or factory.
    template <class T>
    T& Get() const {
        return TheWorld().Get<T>();
    }

    // As that engine would; it need not be in the world.
    template <class S, class P>
    void Raise(EngineId source, P&& payload, int condition = 0) {
        Get<S>().Next(source, payload, condition);
    }

    // Takes an engine's place in the graphs, and notes these payloads in Heard.
    template <class... P>
    static EngineType Listener(EngineId id) {
        struct Listening : Engine, Notes<P>... {
            using Engine::Engine;
        };
        return EngineType::Of<Listening>(id);
    }
    template <class P>
    static std::vector<HeardStep<P>>& Heard() {
        std::shared_ptr<void>& steps = s_heard[typeid(P)];
        if (!steps) steps = std::make_shared<std::vector<HeardStep<P>>>();
        return *static_cast<std::vector<HeardStep<P>>*>(steps.get());
    }

    void Step(int frames = 1, double seconds = 1.0 / 60);
    void Pass(double seconds, double step = 0.1);
    // False, and a failed test, when it does not come true in this time.
    bool StepUntil(const std::function<bool()>& condition, double seconds = 10);

    // The server's clock, in Unix milliseconds. It goes on with the steps.
    static int64_t ServerNow();

    Ref<FieldContext> context;
    // All that is logged from the end of the set-up on.
    std::unique_ptr<LogLines> log;

  private:
    template <class P>
    struct Notes : IStep<P> {
        void Step(P& payload, int condition) override {
            const EngineId by = dynamic_cast<Engine&>(*this).Id();
            if constexpr (std::is_copy_constructible_v<P>) {
                Heard<P>().push_back({by, condition, payload});
            } else {
                Heard<P>().push_back({by, condition, std::move(payload)});
            }
        }
    };

    static std::map<std::type_index, std::shared_ptr<void>> s_heard;
    const std::string _folder;
};

}
