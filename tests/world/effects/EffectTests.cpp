/*
 * Checks that attractors move or end particles, and that the blur effect captures a camera's
 * picture. Particles are placed by hand, moved by one step of half a second, and read back.
 */
#include "platform/core/VectorRules.h"
#include "platform/drawing/Graphics.h"
#include "tests/platform/scene/SceneFixture.h"
#include "world/effects/ParticleAttractors.h"
#include "world/effects/RenderEffect.h"

namespace World {

namespace {

struct AttractorTest : SceneTest {
    // With emission at 0 the system holds only the particles that a test places.
    AttractorTest() { system->emission = 0; }
    std::vector<Particle> After(std::initializer_list<glm::vec3> places) {
        std::vector<Particle> particles;
        for (const glm::vec3& place : places) particles.push_back({.Place = place, .Life = 9, .Rest = 9});
        system->SetParticles(particles);
        Step(1, 0.5);
        return system->Particles();
    }
    ParticleSystem* system = Create("sparks")->Add<ParticleSystem>();
};

TEST_F(AttractorTest, APointEndsWhatHasArrivedAndPullsWhatIsInRange) {
    auto* const attractor = system->Object().Add<ParticlePointAttractor>();
    attractor->point = {0, 0, 0};
    attractor->size = 0.5f;
    const auto left = After({{0.4f, 0, 0}, {3, 0, 0}, {6, 0, 0}});
    ASSERT_EQ(left.size(), 2u);
    // The particle at 0.4 lies within the size and ends, the one at 3 moves to 2.5, and the one at
    // 6 stays. Adding the two avoids relying on their order.
    EXPECT_EQ(left[0].Place.x + left[1].Place.x, 2.5f + 6);
}

TEST_F(AttractorTest, ALinePullsToItsEndAndNotBeyond) {
    auto* const attractor = system->Object().Add<ParticleLineAttractor>();
    attractor->startPoint = {-1, 0, 0};
    attractor->endPoint = {1, 0, 0};
    // The way to the end point is (-3, -4), of length 5. Half a unit along it is (-0.3, -0.4).
    EXPECT_TRUE(Same(After({{4, 4, 0}})[0].Place, {3.7f, 3.6f, 0}));
}

TEST_F(SceneTest, ABlurTakesTheCamerasPictureInTheScreensProportions) {
    auto* const camera = Create("camera")->Add<Camera>();
    camera->background = {1, 0, 0, 1};
    auto* const blur = Create("blur")->Add<LocalBlurEffect>();
    blur->textureWidth = 0;
    blur->Capture(camera);
    EXPECT_FALSE(camera->target);
    const Graphics::UseTarget target(blur->GetRenderTexture().get());
    const Picture picture = Graphics::ReadPixels();
    EXPECT_EQ(picture.Height, 227);
    EXPECT_GT(picture.Bytes[0], picture.Bytes[1] + 100);
    // The background has no green, so this green comes from the effect.
    EXPECT_GT(picture.Bytes[1], 20);
}

}

}
