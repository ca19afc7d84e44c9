/*
 * Packs a small game, starts the asset system with diagnostic events switched on or off, and
 * compares the events that come out with fixed lists. Events reach a test in two ways: as objects
 * through a registered handler, which fills the fixture's list, or as bytes through the
 * collector's connection. Begin has to come before Listen, because the tests are about what a late
 * listener still hears.
 */
#include <gmock/gmock.h>

#include "assets/OperationManager.h"
#include "assets/catalog/InitializationData.h"
#include "assets/diagnostics/DiagnosticEventCollector.h"
#include "platform/core/Format.h"
#include "tests/assets/AssetFixture.h"

using namespace Foundation;
using enum DiagnosticEventType;
using testing::ElementsAre;

namespace {

struct DiagnosticsTest : AssetTest {
    void Begin(bool postsEvents) {
        Author("built-in/row.json", R"({"name": "Row"})");
        ASSERT_THAT(PackAll(), ElementsAre());
        InitializationData settings;
        // PackAll has to come first, since the settings it leaves are read back here with one
        // switch changed, and Initialize must find the changed file.
        ASSERT_TRUE(FromJson(*Files::ReadAll(local + "/Settings.json"), settings));
        settings.PostDiagnosticEvents = postsEvents;
        Write(local + "/Settings.json", ToJson(settings));
        ASSERT_EQ(Initialize(InitializationMode::BuiltInOnly), AsyncOperationStatus::Succeeded);
    }
    void Listen() {
        DiagnosticEventCollector::RegisterEventHandler(
            [this](const DiagnosticEvent& event) { events.push_back(event); });
    }
    std::vector<int32_t> ValuesOf(DiagnosticEventType type) const {
        std::vector<int32_t> values;
        for (const DiagnosticEvent& event : events) {
            if (event.Stream == type) values.push_back(event.Value);
        }
        return values;
    }

    std::vector<DiagnosticEvent> events;
};

}

TEST(DiagnosticEvent, TravelsAsTheseBytes) {
    DiagnosticEvent event{std::vector{7}, 100, PoolCount, 2, -1, "G", "竜"};
    // Lengths and counts are written doubled: 2 for the one byte of "G", 6 for the three UTF-8
    // bytes of the other text, 2 for the single dependency. The values 2, -1 and 100 take four
    // bytes each, lowest first.
    const std::vector<uint8_t> bytes{2,   'G', 6,   2,   0, 0, 0, 6, 0xE7, 0xAB, 0x9C, 255,
                                     255, 255, 255, 100, 0, 0, 0, 2, 7,    0,    0,    0};
    EXPECT_EQ(event.Serialize(), bytes);
    EXPECT_EQ(DiagnosticEvent::Deserialize(bytes), event);
    EXPECT_ANY_THROW(DiagnosticEvent::Deserialize({bytes.begin(), bytes.end() - 1}));
    event.Dependencies.reset();
    EXPECT_EQ(DiagnosticEvent::Deserialize(event.Serialize()), event);
}

TEST_F(DiagnosticsTest, TellOfAnOperationsWholeLifeAndLateListenersOfWhatLives) {
    Begin(true);
    Listen();
    // The start is over by now, yet its operation still lives, so the new handler is told of it
    // once.
    ASSERT_EQ(events.size(), 1u);
    EXPECT_THAT(events[0].DisplayName, testing::StartsWith("Initialization<"));

    events.clear();
    std::string sent;
    DiagnosticEventCollector::Get(false)->Connection = [&](std::string_view, std::span<const uint8_t> bytes) {
        const auto event = DiagnosticEvent::Deserialize({bytes.begin(), bytes.end()});
        sent += Format("{0}={1} ", int32_t(event.Stream), event.Value);
    };
    OperationManager::CreateCompletedOperation(1, std::make_exception_ptr(Error("on purpose"))).Release();
    // The connection writes into a local string, so it is taken away before later events could add
    // to it.
    DiagnosticEventCollector::Get(false)->Connection = nullptr;
    EXPECT_EQ(sent, "7=0 8=0 10=2 8=1 9=0 6=0 10=1 10=0 11=0 ");

    AssetSystem::SetInstanceProvider(std::make_shared<PooledInstanceProvider>(1.f));
    Wait(AssetSystem::InstantiateAsync("row")).Release();
    // Thirty steps are three seconds, enough for the pool to drop the released object after its
    // one second: the count goes from 1 back to 0.
    Step(30);
    EXPECT_THAT(ValuesOf(PoolCount), ElementsAre(0, 1, 0));
    EXPECT_EQ(ValuesOf(FrameRate).back(), 10);
    EXPECT_EQ(ValuesOf(HeapSize).size(), ValuesOf(FrameRate).size());
}

TEST_F(DiagnosticsTest, EndWithTheStartUnlessTheSettingsKeepThem) {
    Begin(false);
    Listen();
    OperationManager::CreateCompletedOperation(1).Release();
    EXPECT_TRUE(events.empty());
}
