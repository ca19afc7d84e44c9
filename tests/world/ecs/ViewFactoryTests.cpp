/*
 * Checks that the factories build the right view for each type, and that combat texts are reused
 * in a ring. The tests count nodes in the database or look for a view component below the built
 * object.
 */
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/hud/CombatTextFactory.h"
#include "world/units/building/WarpViewFactory.h"
#include "world/views/warp/Warp.h"

namespace World {

namespace {

using ViewFactoryTest = WorldTest;

TEST_F(ViewFactoryTest, CombatTextsGoRoundInARing) {
    MakeWorld();
    auto& texts = Get<CombatTextFactory>();
    const auto next = [&] { return Ref(texts.TryBuildCombatText(CombatTextType::Miss)); };
    const auto first = next(), second = next();
    // Two texts exist already, so the count starts at 2 and stops when the first comes back. With
    // five places, the sixth call returns the first and ring is 5. The 100 only bounds the loop.
    size_t ring = 2;
    while (ring < 100 && next() != first) ++ring;
    EXPECT_EQ(NodesDB().QueryNodes<CombatTextNode>().size(), ring);

    CombatTextFactory::Stacks hidden{{CombatTextType::Miss, {second}}};
    texts.ClearInactiveInstances(hidden);
    EXPECT_TRUE(first && !second);
    // The walk above stopped at the first text, so the place now due is the one of the second,
    // which was just cleared.
    EXPECT_TRUE(next());
    EXPECT_EQ(NodesDB().QueryNodes<CombatTextNode>().size(), ring) << "the emptied place is filled anew";

    texts.ClearAll();
    EXPECT_TRUE(NodesDB().QueryNodes<CombatTextNode>().empty());
}

TEST_F(ViewFactoryTest, EveryKindOfCombatTextHasItsView) {
    MakeWorld();
    for (const CombatTextType type : Values<CombatTextType>()) {
        const CombatTextNode* const text = Get<CombatTextFactory>().TryBuildCombatText(type);
        EXPECT_EQ(text ? text->View().TextType() : CombatTextType::None, type);
    }
}

TEST_F(ViewFactoryTest, AWarpPointGetsTheViewOfItsType) {
    using Types::WarpPointType;
    MakeWorld();
    int64_t id = 0;
    // The 9 equals neither of the other two types and must produce neither a line nor a button.
    for (const WarpPointType type : {WarpPointType::Line, WarpPointType::ButtonUp, WarpPointType(9)}) {
        Get<UnitFactory>().BuildWarpPoint(++id, {});
        Warp& warp = *NodesDB().TryQueryNode<WarpViewNode>(id)->WarpViewComponent->WarpView;
        Get<WarpViewFactory>().BuildView(warp, type);
        EXPECT_EQ(bool(warp.Object().GetBelow<WarpLine>(Inactive::Include)), type == WarpPointType::Line);
        EXPECT_EQ(bool(warp.Object().GetBelow<WarpButton>(Inactive::Include)),
                  type == WarpPointType::ButtonUp);
    }
}

}

}
