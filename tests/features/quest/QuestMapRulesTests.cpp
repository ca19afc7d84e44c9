/*
 * Checks the quest map and the texts around it against the sample master data. Most map tests
 * build a graph from a quest group, feed it records worked out from a list of cleared quests, and
 * then read back node states, links and the nodes to focus on. One test plays each sample map to
 * its end in this way, after importing its layout into the editor. The others cover link geometry,
 * camera motion under a stub camera, the wording of schedules, rules and targets, and the typing
 * out of text over real waits.
 */
#include "data/masterdata/MasterDataTable.h"
#include "features/quest/QuestCharacterFeedPlayer.h"
#include "features/quest/board/QuestBoardSchedules.h"
#include "features/quest/editor/QuestMapEditor.h"
#include "features/quest/information/QuestRules.h"
#include "features/quest/information/QuestTargetModel.h"
#include "features/quest/map/QuestMapCamera.h"
#include "features/quest/map/QuestMapGraph.h"
#include "platform/text/TextElement.h"
#include "platform/ui/Rectangle.h"
#include "tests/data/LogLines.h"
#include "tests/ui/cards/CardTest.h"

namespace Tovanel::UI {

namespace {

using State = QuestMapNodeState;
using Records = QuestMapGraph::Records;

// Map and records are built from the same master tables, so a test should pass the same group id
// to both helpers; the records then name the quests that the map has nodes for.
class QuestChoice : public CardTest {
  protected:
    // The id must be in the table, because the result of the lookup is dereferenced at once. The
    // reference points at the table's own row, not a copy.
    static const QuestRow& Quest(int32_t id) { return *Data::Master().QuestTable->Find(id); }

    // Without records the map is built from layout and quests alone, and the caller passes
    // progress later through UpdateNodeState. Both the group and the layout it names must exist.
    static QuestMapGraph MapOf(int32_t groupId, const Records& records = {}) {
        std::vector<QuestRow> quests;
        for (const QuestRow& quest : Data::Master().QuestTable->TryFindQuestGroup(groupId))
            quests.push_back(quest);
        const int32_t mapId = Data::Master().ExcelQuestGroupTable->Find(groupId)->QuestMapId;
        return QuestMapGraph(*Data::Master().QuestMapLayoutTable->Find(mapId), quests, records);
    }

    // As the servers would tell: open where every condition is met.
    static Records RecordsOf(int32_t groupId, const std::vector<int32_t>& cleared) {
        // Yields a bool that also serves as the clear count below, so a quest counts as cleared
        // once or not at all.
        const auto isCleared = [&](int32_t id) { return std::ranges::count(cleared, id) > 0; };
        Records records;
        for (const QuestRow& quest : Data::Master().QuestTable->TryFindQuestGroup(groupId)) {
            // Starts true, so a quest with no condition rows is open from the beginning. Several
            // rows must hold together, while within one row the reason decides whether all targets
            // are needed or one is enough.
            bool isOpen = true;
            for (const auto& row :
                 Data::Master().QuestReleaseConditionTable->TryFindQuestReleaseCondition(quest.ID))
                isOpen &= row.Reason == Types::QuestReleaseConditionReason::QuestAnd
                              ? std::ranges::all_of(row.TargetIds, isCleared)
                              : std::ranges::any_of(row.TargetIds, isCleared);
            records.push_back(
                {.MasterQuestId = quest.ID, .ClearCount = isCleared(quest.ID), .IsRelease = isOpen});
        }
        return records;
    }
};

TEST_F(QuestChoice, NodesFollowTheRecords) {
    using enum QuestMapNodeState;
    // Cleared goes into the records, while JustNow is handed over beside them and only affects how
    // the change is shown. With 301 in both, 301 is FirstCleared and the newly reached 302 and 307
    // are Opening; with the same records and an empty JustNow they are Cleared and Open.
    const struct {
        const char* What;
        std::vector<int32_t> Cleared, JustNow;
        // Of quests 301 to 308: 305 has a lock; 306 and 307 lie on side routes behind 303 and 301.
        std::vector<State> States;
        // Empty when nothing was just cleared. Side routes are left out: in the lock case 306 is
        // opening too, yet only 305 is expected. Clearing the goal, 308, keeps the focus on the
        // goal itself.
        std::vector<int32_t> Focus;
    } cases[] = {
        {"new", {}, {}, {Open, Close, Close, Close, Close, Hide, Hide, Close}, {}},
        {"first clear",
         {301},
         {301},
         {FirstCleared, Opening, Close, Close, Close, Hide, Opening, Close},
         {302}},
        {"a later visit", {301}, {}, {Cleared, Open, Close, Close, Close, Hide, Open, Close}, {}},
        {"lock",
         {301, 302, 303},
         {303},
         {Cleared, Cleared, FirstCleared, Open, Unlock, Opening, Open, Close},
         {305}},
        {"second road",
         {301, 302, 303, 304},
         {304},
         {Cleared, Cleared, Cleared, FirstCleared, Open, Open, Open, Close},
         {305}},
        {"second road, behind which all is done",
         {301, 302, 303, 304, 305},
         {304},
         {Cleared, Cleared, Cleared, FirstCleared, Cleared, Open, Open, Open},
         {305}},
        {"all but the goal",
         {301, 302, 303, 304, 305},
         {305},
         {Cleared, Cleared, Cleared, Cleared, FirstCleared, Open, Open, Opening},
         {308}},
        {"goal",
         {301, 302, 303, 304, 305, 308},
         {308},
         {Cleared, Cleared, Cleared, Cleared, Cleared, Open, Open, FirstCleared},
         {308}},
    };
    for (const auto& given : cases) {
        // A fresh map for each case, so that no state left by an earlier row can influence the
        // next.
        QuestMapGraph map = MapOf(3);
        map.UpdateNodeState(RecordsOf(3, given.Cleared), given.JustNow);
        std::vector<State> states;
        // Walking the ids in order makes position 0 stand for 301 and position 7 for 308, matching
        // the columns of the table.
        for (int32_t id = 301; id <= 308; ++id) states.push_back(map.FindNodeController(id)->State);
        std::vector<int32_t> focus;
        for (const QuestMapNodeController* node : map.FocusNodes()) focus.push_back(node->QuestId());
        EXPECT_EQ(states, given.States) << given.What;
        EXPECT_EQ(focus, given.Focus) << given.What;
        // The rate counts side routes as well: after the goal, six of eight quests are cleared,
        // which gives 0.75 and not 1.
        EXPECT_FLOAT_EQ(map.AchievementRate(), float(given.Cleared.size()) / 8) << given.What;
    }
}

TEST_F(QuestChoice, ASideRouteAppearsOnceAndItsRoadWaitsToGrow) {
    QuestMapGraph map = MapOf(3);
    // These references, and the one to the road, are taken once and read after each update, so
    // UpdateNodeState has to change nodes and links in place rather than rebuild them.
    const QuestMapNodeController &story = *map.FindNodeController(301), &side = *map.FindNodeController(307);
    const auto& road =
        *std::ranges::find_if(map.Links, [&](const auto& link) { return link.Equals(side, story); });
    map.UpdateNodeState(RecordsOf(3, {}), {});
    EXPECT_FALSE(road.Under.IsVisible);

    // 301 is both cleared and just cleared, which is what makes the side node ask to appear and
    // both layers of its road ask to grow.
    map.UpdateNodeState(RecordsOf(3, {301}), {301});
    EXPECT_TRUE(side.IsRequestAppear());
    EXPECT_TRUE(road.Under.IsRequested && road.Over.IsRequested);
    EXPECT_EQ(road.RouteKind(), QuestMapRouteKind::Sub);

    // The same progress without a fresh clear: the route stays released, but its appearance is not
    // requested a second time.
    map.UpdateNodeState(RecordsOf(3, {301}), {});
    EXPECT_FALSE(side.IsRequestAppear());
    EXPECT_TRUE(side.IsGroupReleased());
}

TEST_F(QuestChoice, ADrawnQuestLendsItsNodeItsName) {
    // The node is still found under its own id, 2001, while its name and GetQuestId come from the
    // drawn quest, 204. Here the records go in through the constructor, with no update afterwards.
    const QuestMapGraph map =
        MapOf(20, {{.MasterQuestId = 2001, .LottedMasterQuestId = 204, .IsRelease = true}});
    const QuestMapNodeController& node = *map.FindNodeController(2001);
    EXPECT_EQ(node.Model.QuestName, Quest(204).Name);
    EXPECT_EQ(node.GetQuestId(), 204);
    EXPECT_TRUE(map.AnyContainRandomQuest());
}

TEST_F(QuestChoice, ANewlyDrawnQuestClosesNothingBehindIt) {
    using enum QuestMapNodeState;
    QuestMapGraph map = MapOf(20);
    // The calls share one map, so their order matters: each starts from the states that the former
    // one left. The flag releases 2002 and 2003 and also gives 2003 one clear.
    const auto update = [&](bool isRelease, const std::vector<int32_t>& firstCleared = {}) {
        map.UpdateNodeState({{.MasterQuestId = 2001, .LottedMasterQuestId = 2011, .IsRelease = true},
                             {.MasterQuestId = 2002, .IsRelease = isRelease},
                             {.MasterQuestId = 2003, .ClearCount = isRelease, .IsRelease = isRelease}},
                            firstCleared);
        return std::vector{map.FindNodeController(2001)->State, map.FindNodeController(2002)->State,
                           map.FindNodeController(2003)->State};
    };
    EXPECT_EQ(update(false), std::vector({Open, Close, Close}));
    EXPECT_EQ(update(true), std::vector({Open, Open, Cleared}));
    // Drawn after the former one had been won.
    EXPECT_EQ(update(true, {2001}), std::vector({Open, Open, Cleared}));
}

TEST_F(QuestChoice, EverySampleMapIsCompleteAndCanBePlayedThrough) {
    auto& editor =
        Need(Make("ui/quest/editor/Layout").Get<TovanelEditor::QuestMapEditor::QuestMapEditorLayout>());
    EXPECT_FALSE(editor.IsSettingCompleted());
    // Read at the very end, so a layout that imports and plays through but logs a complaint still
    // fails.
    const LogLines log;
    for (const QuestGroupRow& group : Data::Master().ExcelQuestGroupTable->items) {
        editor.Import(*Data::Master().QuestMapLayoutTable->Find(group.QuestMapId));
        EXPECT_TRUE(editor.IsSettingCompleted()) << group.ID;
        // Collected over all routes of one group. Each frame is compared with those before it and
        // only then added, so every pair is tested once and no frame meets itself.
        std::vector<Rect> frames;
        for (const auto* route : editor.Groups()) {
            for (const auto* node : route->Nodes()) {
                for (const Rect& other : frames)
                    EXPECT_FALSE(other.Overlaps(node->FrameRect())) << node->MasterQuestId;
                frames.push_back(node->FrameRect());
            }
        }
        for (const auto* curve : editor.Curves()) EXPECT_GT(curve->GetPoints().size(), 2u) << group.ID;

        // Whichever road is taken first, what looks open and where the map leads can be begun.
        for (const bool takesLast : {false, true}) {
            // Each order of play starts on a new map with nothing cleared. One always takes the
            // first open node and the other the last, so forks are entered from both sides.
            QuestMapGraph map = MapOf(group.ID);
            std::vector<int32_t> cleared, justNow;
            for (;;) {
                const Records records = RecordsOf(group.ID, cleared);
                map.UpdateNodeState(records, justNow);
                // Must be read before the second update, which passes no fresh clears and would
                // leave nothing to focus on.
                QuestMapNodes offered = map.FocusNodes();
                // Settles Opening into Open, so that the search for open nodes also finds those
                // that the last clear has just reached.
                map.UpdateNodeState(records, {});
                QuestMapNodes open = map.NodesIn(State::Open);
                std::erase_if(open, [](const auto* node) { return node->IsGeneral(); });
                offered.insert(offered.end(), open.begin(), open.end());
                for (const QuestMapNodeController* node : offered) {
                    const auto* record =
                        FirstWith(records, &World::QuestRecord::MasterQuestId, node->QuestId());
                    // What the map offers is held against the release conditions, which RecordsOf
                    // evaluates without using the graph. A node that looks open while its record
                    // is closed ends the test here.
                    ASSERT_TRUE(record && record->IsRelease) << node->QuestId();
                }
                // The only way out of the loop. It relies on a cleared node leaving the Open
                // state, since one that stayed open would be picked again without end.
                if (open.empty()) break;
                justNow = {(takesLast ? open.back() : open.front())->QuestId()};
                cleared.push_back(justNow[0]);
            }
            // Equal counts mean that no quest was left unreachable when the open nodes ran out.
            EXPECT_EQ(cleared.size(), Data::Master().QuestTable->TryFindQuestGroup(group.ID).size())
                << group.ID;
        }
    }
    EXPECT_EQ(log.Text(), "");
}

TEST_F(QuestChoice, TheArrowOfEverySampleQuestShowsWhereItBegins) {
    const Data::MasterDataTable& master = Data::Master();
    for (const QuestRow& quest : master.QuestTable->items) {
        if (quest.SuccessQuestEventIds.empty()) continue;
        // Only the first success event is considered. An area of 0 is accepted for any quest;
        // otherwise it has to be the quest's start area.
        const int32_t area =
            master.ExcelQuestEventTable->FindOrDefault(quest.SuccessQuestEventIds[0]).DestinationArea;
        EXPECT_TRUE(area == 0 || area == quest.StartAreaId) << quest.ID;
    }
}

TEST(QuestMapLink, IsCutAtAPartOfItsLength) {
    using Points = std::vector<glm::vec2>;
    // The road is 1 + 3 = 4 long and the argument is a share of that length. At 0.125 the cut lies
    // 0.5 along the first stretch; at 0.625 it lies 2.5 along, so 1.5 up the second. Points beyond
    // the cut collapse onto it, which keeps the number of points constant.
    const QuestMapLinkModel road({{0, 0}, {1, 0}, {1, 3}});
    EXPECT_EQ(road.CalculateOrderCurvePoints(0), (Points{{0, 0}, {0, 0}, {0, 0}}));
    EXPECT_EQ(road.CalculateOrderCurvePoints(0.125f), (Points{{0, 0}, {0.5f, 0}, {0.5f, 0}}));
    EXPECT_EQ(road.CalculateOrderCurvePoints(0.625f), (Points{{0, 0}, {1, 0}, {1, 1.5f}}));
    EXPECT_EQ(road.CalculateReverseCurvePoints(1), (Points{{1, 3}, {1, 0}, {0, 0}}));
    // A road of no length must still give its points back, without a division by zero spoiling
    // them.
    EXPECT_EQ(QuestMapLinkModel({{2, 2}, {2, 2}}).CalculateOrderCurvePoints(0.5f), (Points{{2, 2}, {2, 2}}));
}

TEST(QuestMapMotion, AFlickRunsOutAndAPerformanceHoldsTheMapStill) {
    // Stands in for the real camera: movement is summed in Moved, while zooms and taps share one
    // counter, as the test only needs to know that neither came through.
    struct : IQuestMapCamera {
        float DragSensitive() const override { return 0.01f; }
        float FlickSensitive() const override { return 0.02f; }
        float MaxFlickSpeed() const override { return 5; }
        void AdjustZoom(float) override { ++Others; }
        void UpdateLookAtPosition(glm::vec2 velocity) override { Moved += velocity; }
        void Tap(glm::vec2) override { ++Others; }
        glm::vec2 Moved{0};
        int Others = 0;
    } camera;
    const auto section = std::make_shared<QuestMapPerformanceSection>();
    QuestMapMotionMaster motion(camera, section);
    // Plays two seconds at 60 frames each, then returns the distance moved and resets it, so each
    // check sees only its own gesture.
    const auto run = [&] {
        for (int frame = 0; frame < 120; ++frame) motion.OnLateUpdate(1 / 60.0f);
        return std::exchange(camera.Moved, {});
    };
    motion.OnDrag({100, 0});
    // A drag of 100 at a sensitivity of 0.01 moves the map by exactly 1, with nothing added by the
    // later frames.
    EXPECT_FLOAT_EQ(run().x, 1);

    motion.OnFlick({300, 300});
    // Reaching the limit of the width cancels the sideways part alone; the flick runs on
    // vertically.
    motion.OnReachMapWidthLimt();
    const glm::vec2 flicked = run();
    EXPECT_EQ(flicked.x, 0);
    // 300 at a flick sensitivity of 0.02 would carry 6, from which the braking distance is taken
    // off. The tolerance allows for the stepping by frames.
    EXPECT_NEAR(flicked.y, 6 - QuestMapMotionMaster::BrakingDistance, 0.1);

    // Scope and motion master share the section, which is how the scope blocks input. It lives to
    // the end of the test, so the flick, pinch and tap below must all be dropped.
    const QuestMapPerformanceScope performance(section);
    motion.OnFlick({300, 0});
    motion.OnPinch(2);
    motion.OnSingleTap({0, 0});
    EXPECT_EQ(run().x, 0);
    EXPECT_EQ(camera.Others, 0);
}

TEST_F(QuestChoice, TheCalendarIsPutIntoWords) {
    const auto at = [](int day, int hour, int minute = 0) {
        return CalendarTime{2026, 5, day, hour, minute};
    };
    const std::vector<CalendarTime> none, lottery{at(10, 22)};
    using namespace QuestBoardSchedules;
    // Two days and five hours are left, but only the largest unit is named. An end already past
    // gives zero minutes rather than a negative time.
    EXPECT_EQ(GetLeftScheduleText(at(10, 12), at(12, 17), none), "あと2日");
    EXPECT_EQ(GetLeftScheduleText(at(10, 12), at(10, 12, 59), none), "あと59分");
    EXPECT_EQ(GetLeftScheduleText(at(10, 12), at(9, 0), none), "あと0分");
    // The draw at 22:00 comes before the end on the 13th, so the text counts the ten hours to the
    // draw instead of the three days.
    EXPECT_EQ(GetLeftScheduleText(at(10, 12), at(13, 12), lottery), "次の週替わりまで、あと10時間");
    EXPECT_EQ(GetLeftScheduleText(at(10, 12), at(10, 22), lottery), "次の週替わりまで、あと10時間")
        << "a round that ends with it goes on";

    // True only where the second time falls exactly on the draw at 22:00; an hour before it or two
    // hours after it is not enough.
    EXPECT_TRUE(IsNextLotTime(at(9, 23), at(10, 22), lottery));
    EXPECT_FALSE(IsNextLotTime(at(9, 23), at(10, 21), lottery));
    EXPECT_FALSE(IsNextLotTime(at(10, 1), at(11, 0), lottery));

    // 23:30 plus 3600 seconds is 0:30 on the next day, here also in the next month; 0:10 plus the
    // same hour stays within its day.
    EXPECT_TRUE(QuestUtility::IsSpanningDay(at(31, 23, 30), 3600));
    EXPECT_FALSE(QuestUtility::IsSpanningDay(at(31, 0, 10), 3600));
    // Seconds are cut off, not rounded: 3599 is 59 minutes and 59 seconds. The flag switches the
    // label from the limit to the time remaining.
    EXPECT_EQ(QuestRules::TimeLimitText(3599, false), "制限時間：59分");
    EXPECT_EQ(QuestRules::TimeLimitText(5400, true), "残り時間：1時間30分");
}

TEST_F(QuestChoice, RulesAndTargetsArePutIntoWords) {
    using Blocks = std::vector<QuestRules::Block>;
    // A quest without conditions or remarks still gets both blocks, each filled with the word for
    // none.
    EXPECT_EQ(QuestRules::SpecialRules(Quest(202)), (Blocks{{"受注条件", {"なし"}}, {"備考", {"なし"}}}));
    const Blocks costly = QuestRules::SpecialRules(Quest(1002));
    // Asserted rather than expected, because the lines below index into the blocks.
    ASSERT_EQ(costly.size(), 3u) << "one of its jobs is enough";
    EXPECT_EQ(costly[0].Lines.front(), "次の条件のどれかを満たす必要があります");
    EXPECT_TRUE(costly[1].Lines.at(0).ends_with("×1"));

    auto& builder = Need(Make("ui/quest/QuestTargetModelBuilder").Get<QuestTargetModelBuilder>());
    for (const QuestRow& quest : Data::Master().QuestTable->items) {
        for (const int32_t id : quest.SuccessQuestEventIds) {
            const auto target = builder.GetQuestTargetModel(id);
            EXPECT_NE(target->GetTargetText(), "") << id;
            EXPECT_TRUE(target->IconSprite || !target->IconPath.empty()) << id;
            // A count of zero must not fulfil any target, or a quest could be won before it began.
            EXPECT_FALSE(target->IsClearEvent(0)) << id;
        }
    }
    const auto slimes = builder.GetQuestTargetModel(20201);
    EXPECT_EQ(slimes->GetCounterText(2), "2/5");
    EXPECT_TRUE(slimes->IsClearEvent(5));
    EXPECT_FALSE(builder.GetQuestTargetModel(30401)->IsDisplayCounterText());
    EXPECT_FALSE(builder.GetQuestTargetModel(404)->IsClearEvent(99));

    constexpr int32_t relic = 101;
    // Rewrites the row inside the shared table, so it has to come after the checks above that rely
    // on event 20201 needing five. As an accessory to be obtained, the target must still find an
    // icon path.
    auto& event = const_cast<Data::ExcelQuestEventTable::QuestEvent&>(
        *Data::Master().ExcelQuestEventTable->Find(20201));
    event.TriggerKind = Types::QuestEventTriggerKind::ObtainedItem;
    event.ItemCategory = Types::ItemCategory::Accessory;
    event.TargetId = relic;
    EXPECT_NE(QuestTargetModel(event.ID, builder).IconPath, "");
}

TEST_F(QuestChoice, ATextIsTypedOutSkippedAndNeverKeptWaitingByAStoppedOne) {
    UITextReference& text = Need(Show(R"({"style": "body", "UITextReference": {}})").Get<UITextReference>());
    QuestCharacterFeedPlayer player;
    // Stopped right after its start, so this feed never finishes by itself. The next one uses the
    // same player and must not wait for it.
    text.Start(player.CharacterFeedAnime("とまる", 0.1f, text)).Stop();
    const RoutineHandle typing = text.Start(player.CharacterFeedAnime("あいうえお", 0.1f, text));
    // At 0.1 seconds a character, 0.25 seconds is enough for two of the five.
    Fingers::Wait(0.25);
    EXPECT_EQ(text.Text(), "あい");
    player.Skip();
    // Only 0.4 seconds have passed in total, less than the 0.5 that five characters need, so the
    // full text can only be due to the skip.
    Fingers::Wait(0.15);
    EXPECT_EQ(text.Text(), "あいうえお");
    EXPECT_FALSE(typing.Running());
}

TEST_F(QuestChoice, NoWordMovesWhileATextIsTypedOntoAPanelThatHasJustOpened) {
    SceneObject& panel = Show(R"({"row": 0, "size": [900, 400], "children": [
        {"name": "Words", "style": "body", "grow": 1, "UITextReference": {}}]})");
    UITextReference& text = Need(panel.GetBelow<UITextReference>());
    // The width changes just before typing starts, so the first characters must already be placed
    // for the new width.
    panel.Get<Rectangle>()->SetWidth(300);
    QuestCharacterFeedPlayer player;
    const RoutineHandle typing =
        text.Start(player.CharacterFeedAnime("ギルドへようこそ。みんなで待っていました。", 0.02f, text));
    std::vector<glm::vec2> before;
    while (typing.Running()) {
        Fingers::Wait(0.02);
        std::vector<glm::vec2> pens;
        for (const TextGlyph& glyph : text.Graphic()->Layout().Glyphs) pens.push_back(glyph.Pen);
        // Glyphs already shown must keep their exact pen positions, so a word may not start on one
        // line and jump to the next as it grows. Taking the first part of the new list also
        // requires that the number of glyphs does not shrink.
        ASSERT_TRUE(std::ranges::equal(before, std::span(pens).first(before.size()))) << text.Text();
        before = pens;
    }
    // The sentence has 21 characters, so this proves that the whole text was laid out and the
    // comparisons were not made on empty lists.
    EXPECT_GT(before.size(), 20u);
}

}

}
