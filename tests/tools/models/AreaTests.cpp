#include <gtest/gtest.h>

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/scene/Search.h"
#include "tests/Pictures.h"
#include "tools/sheets/Showroom.h"

using namespace Sheets;

TEST(Areas, EachCanBeWalkedFromEndToEndAndOntoItsTerraceAndIsLightToDraw) {
    Showroom showroom;
    for (const auto& area : Data::MasterDataTable::Get()->AreaTable->items) {
        SCOPED_TRACE(area.ScenePaths[0]);
        showroom.EnterArea(area.ID);
        const NavigationMesh& ground = FindAll<NavigationSurface>().at(0)->Mesh();
        NavigationPath path;
        ground.FindPath({-14, 0, -3}, {14, 0, 3}, path);
        EXPECT_EQ(path.Status, NavigationPath::Complete);
        EXPECT_NEAR(path.Corners.back().y, 0, 0.02);

        ground.FindPath({0, 0, 0}, FindAll<NavigationLink>().at(0)->end + glm::vec3(0, 0, 1), path);
        EXPECT_EQ(path.Status, NavigationPath::Complete);
        EXPECT_EQ(path.LinkStarts.size(), 1);

        for (const float x : {-12.0f, -6.0f, 0.0f, 6.0f, 12.0f}) {
            showroom.Follow({x, 0, 0});
            const size_t triangles = showroom.TrianglesInView();
            EXPECT_TRUE(triangles > 1'000 && triangles < 25'000) << triangles << " at " << x;
        }
    }
}

TEST(Areas, TheMeadowLiesInItsOwnLight) {
    Showroom showroom;
    showroom.EnterArea(2);
    showroom.Follow({-3, 0, 0});
    ExpectPicture(showroom.Shoot(180, 320), "meadow");
}
