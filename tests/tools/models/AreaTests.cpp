/*
 * Enters areas in a showroom and checks them as places to walk, to draw, to look at and to listen
 * in. Paths across the navigation mesh prove that an area is connected, and triangle counts bound
 * the cost of a view. The places written in the server's world file are tested against the same
 * ground, so the two sets of data cannot drift apart unnoticed.
 */
#include <gtest/gtest.h>

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/scene/Search.h"
#include "platform/sound/Mixer.h"
#include "platform/sound/SoundListener.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tests/Pictures.h"
#include "tools/sheets/Showroom.h"
#include "world/camera/ThirdPersonCamera.h"

using namespace Sheets;

TEST(Areas, EachCanBeWalkedFromEndToEndAndOntoItsTerraceAndIsLightToDraw) {
    Showroom showroom;
    for (const auto& area : Data::Master().AreaTable->items) {
        SCOPED_TRACE(area.ScenePaths[0]);
        showroom.EnterArea(area.ID);
        // With at, an area that has no navigation surface fails by an exception instead of reading
        // past the end.
        const NavigationMesh& ground = FindAll<NavigationSurface>().at(0)->Mesh();
        NavigationPath path;
        ground.FindPath({-14, 0, -3}, {14, 0, 3}, path);
        EXPECT_EQ(path.Status, NavigationPath::Complete);
        EXPECT_NEAR(path.Corners.back().y, 0, 0.02);

        // The goal lies one unit beyond the end of the link, and exactly one link start means that
        // the way up crosses it once.
        ground.FindPath({0, 0, 0}, FindAll<NavigationLink>().at(0)->end + glm::vec3(0, 0, 1), path);
        EXPECT_EQ(path.Status, NavigationPath::Complete);
        EXPECT_EQ(path.LinkStarts.size(), 1);

        for (const float x : {-12.0f, -6.0f, 0.0f, 6.0f, 12.0f}) {
            showroom.Follow({x, 0, 0});
            const size_t triangles = showroom.TrianglesInView();
            // The lower bound catches a view in which the area is missing, which an upper bound
            // alone would let pass.
            EXPECT_TRUE(triangles > 1'000 && triangles < 25'000) << triangles << " at " << x;
        }
    }
}

TEST(Areas, WhatTheServersPutThereStandsOnTheGround) {
    Showroom showroom;
    const JsonText world(*Files::ReadAll("server/world.json"));
    const JsonValue areas = world.Root().Member("Areas");
    // With an empty list the loop would check nothing and the test would pass.
    ASSERT_GT(areas.Size(), 0);
    for (size_t i = 0; i < areas.Size(); ++i) {
        const JsonValue area = areas.Element(i);
        int32_t id = 0;
        area.Member("Id").Get(id);
        // The world file speaks of rows in ExcelAreaTable, whereas the showroom enters an area by
        // its visual kit, so the id is translated first.
        showroom.EnterArea(Data::Master().ExcelAreaTable->FindOrDefault(id).VisualKitId);
        std::vector<JsonValue> places{area.Member("Arrival")};
        for (const char* list : {"Npcs", "Warps", "Points", "Spawns"})
            for (size_t j = 0; j < area.Member(list).Size(); ++j)
                places.push_back(area.Member(list).Element(j).Member("At"));
        for (const JsonValue& written : places) {
            glm::vec3 place;
            ASSERT_TRUE(ReadJson(written, place));
            // A place may be at most 0.05 from the walkable ground, so one that floats or is sunk
            // deeper fails.
            EXPECT_TRUE(Navigation::Sample(place, 0.05f)) << "area " << id << ", x " << place.x;
        }
    }
}

TEST(Areas, TheMeadowLiesInItsOwnLight) {
    Showroom showroom;
    showroom.EnterArea(2);
    showroom.Follow({-3, 0, 0});
    ExpectPicture(showroom.Shoot(180, 320), "meadow");
}

TEST(Areas, WhatHappensWhereTheCameraLooksIsHeardInFullAndFromTheMiddle) {
    Showroom showroom;
    const glm::vec3 hero(12, 0, 0);
    SceneObject& camera = showroom.Add("field/Camera");
    camera.SetLocalPosition(hero + camera.Get<World::ThirdPersonCamera>()->lookAtOffset);
    ASSERT_TRUE(SoundListener::Heard());
    const glm::vec3 ears = SoundListener::Heard()->Object().WorldPosition();
    Mixer mixer;
    // A fresh voice is made just to read its default MinDistance, within which a sound is not yet
    // weakened by distance. The check on x below keeps the sound from leaning to one side.
    EXPECT_LT(glm::distance(ears, hero), Voice(mixer).MinDistance);
    EXPECT_NEAR(ears.x, hero.x, 0.5);
}
