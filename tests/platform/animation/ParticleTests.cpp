/*
 * Follows particle systems through playing, stopping, emitting by hand and drawing. Make gives a
 * system that stands still, and the tests start it with Play or put particles in with Emit, which
 * does not count as playing. Step then runs frames of a tenth of a second unless told otherwise.
 * The last test draws a canvas and reads single pixels, to see where particles come among the
 * images.
 */
#include "platform/animation/ParticleRenderer.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/ui/CanvasParticles.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {

namespace {

class Particles : public SceneTest {
  protected:
    ParticleSystem* Make(SceneObject* parent = nullptr) {
        auto* const system = Create("Sparks", parent)->Add<ParticleSystem>();
        system->playOnStart = false;
        // Hiding and showing the object once playOnStart is off leaves a system that does not
        // play, whatever adding the component has begun.
        system->Object().SetActive(false);
        system->Object().SetActive(true);
        system->loop = false;
        // Lowest and highest life are equal, so each particle lives exactly half a second and the
        // counts below can be foretold.
        system->life = {0.5f, 0.5f};
        return system;
    }
};

}

TEST_F(Particles, ASystemPlaysUntilItsLastParticleIsGone) {
    ParticleSystem* const system = Make();
    int stopped = 0;
    system->Stopped.Add([&] { ++stopped; }).Forever();
    EXPECT_FALSE(system->IsPlaying());
    system->Play();
    Step(14);
    EXPECT_TRUE(system->IsPlaying());
    EXPECT_FALSE(system->Particles().empty());
    // Playing again while it plays changes nothing. A fresh start here would keep it going well
    // past the two frames that follow.
    system->Play();
    Step(2);
    EXPECT_FALSE(system->IsPlaying());
    EXPECT_EQ(stopped, 1);
    Step(5);
    EXPECT_EQ(stopped, 1);
}

TEST_F(Particles, PlayingAndStoppingIncludeWhatIsBelow) {
    ParticleSystem* const top = Make();
    ParticleSystem* const below = Make(&top->Object());
    below->loop = true;
    below->emission = 20;
    below->bursts = {{.time = 0, .count = 5}};
    top->Play();
    Step(3);
    // The burst gives 5 at once, and 20 a second give 6 in 0.3 seconds.
    EXPECT_EQ(below->Particles().size(), 5 + 6);
    EXPECT_NEAR(below->Time(), 0.3f, 1e-4);
    top->Stop();
    Step(3);
    EXPECT_TRUE(below->IsPlaying());
    // After 0.6 seconds the burst has outlived its half second, and so have the oldest of the
    // other six.
    EXPECT_LT(below->Particles().size(), 6) << "the living fade out, and none is new";
    below->Play();
    Step(1);
    // The few survivors and two new ones would not be enough, so the burst has come again with the
    // new start.
    EXPECT_GT(below->Particles().size(), 6) << "it may begin again meanwhile";
    top->Stop();
    // Six frames are longer than a life, so the last particle is gone and the system is no longer
    // playing.
    Step(6);
    EXPECT_FALSE(below->IsPlaying());
}

TEST_F(Particles, OthersMayEmitMoveAndEndParticles) {
    ParticleSystem* const system = Make();
    system->maximum = 8;
    system->speed = {0, 0};
    system->gravity = 10;
    system->Emit(50);
    EXPECT_EQ(system->Particles().size(), 8);
    EXPECT_FALSE(system->IsPlaying());
    std::vector<Particle> particles = system->Particles();
    // Particles with no life left, be it 0 or less, are dropped when the list is handed back. The
    // third one thereby moves to the front.
    particles[0].Rest = 0;
    particles[1].Rest = -1;
    particles[2].Speed = {3, 0, 0};
    system->SetParticles(particles);
    EXPECT_EQ(system->Particles().size(), 6);
    Step();
    // A speed of 3 for a tenth of a second. Gravity of 10 pulls towards lower y.
    EXPECT_NEAR(system->Particles()[0].Place.x, 0.3f, 1e-5);
    EXPECT_LT(system->Particles()[0].Place.y, 0);

    system->Simulate(0.35, true);
    // The six old ones would be only 0.45 seconds old and still alive, so a count of 3 shows that
    // the simulation began from nothing.
    EXPECT_EQ(system->Particles().size(), 3);
    EXPECT_TRUE(system->IsPlaying());
}

TEST_F(Particles, WhatHasLeftASystemOfTheWorldStaysBehind) {
    ParticleSystem* const system = Make();
    system->speed = {0, 0};
    system->space = ParticleSpace::World;
    system->Object().SetLocalPosition({1, 2, 3});
    system->Emit(1);
    system->Object().SetLocalPosition({9, 9, 9});
    Step();
    // In world space the place is fixed when the particle is emitted, and moving the object
    // afterwards does not carry it along.
    EXPECT_EQ(system->Particles()[0].Place, glm::vec3(1, 2, 3));
    // Nobody added this renderer: it comes with the particle system.
    const auto* const renderer = system->Object().Get<ParticleRenderer>();
    EXPECT_EQ(renderer->WorldBounds().Center, glm::vec3(1, 2, 3));
}

using ParticlesOnCanvas = CanvasTest;

TEST_F(ParticlesOnCanvas, LieBetweenTheGraphicsBeforeAndAfterThem) {
    Add<Image>("Below", {0, 0, 400, 400}).SetColor({1, 0, 0, 1});
    SceneObject* const object = Create("Sparks", &canvas->Object());
    // The canvas has its middle at 0, 0.
    object->SetLocalPosition({-540 + 100, 960 - 100, 0});
    auto* const system = object->Add<ParticleSystem>();
    // Adding a system below a canvas must not shift its object.
    EXPECT_EQ(object->LocalPosition(), glm::vec3(-440, 860, 0));
    Add<Image>("Above", {100, 0, 400, 400}).SetColor({0, 0, 1, 1});
    system->size = {100, 100};
    system->speed = {0, 0};
    system->color = {0, 1, 0, 1};
    system->Emit(1);
    // The frame is short, so that the particle is still there when the canvas is drawn.
    Step(1, 0.01);
    const Picture drawn = Draw();
    const auto pixel = [&](int x, int fromTop) {
        // Rows are stored from the bottom up with four bytes to a pixel, so a distance from the
        // top has to be turned round.
        const uint8_t* const at =
            &drawn.Bytes[(size_t(drawn.Height - 1 - fromTop) * size_t(drawn.Width) + size_t(x)) * 4];
        return std::array{at[0], at[1], at[2]};
    };
    // The particle is centred 100 from the left and 100 wide, so it covers 50 to 150, and the blue
    // image starts at 100. At 20 there is just red, at 80 the particle lies over red, at 120 blue
    // lies over the particle.
    EXPECT_EQ(pixel(20, 100), (std::array<uint8_t, 3>{255, 0, 0}));
    EXPECT_EQ(pixel(80, 100), (std::array<uint8_t, 3>{0, 255, 0}));
    EXPECT_EQ(pixel(120, 100), (std::array<uint8_t, 3>{0, 0, 255}));
}

}
