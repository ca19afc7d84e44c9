#pragma once

#include <gtest/gtest.h>
#include <string>

#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Search.h"

namespace Platform {

// One empty scene, and a loop that is stepped by hand.
class SceneTest : public testing::Test {
  protected:
    SceneTest() {
        Loop::ResetForTests();
        Scenes::ResetForTests();
    }
    ~SceneTest() override {
        Scenes::ResetForTests();
        Loop::ResetForTests();
    }
    void Step(int frames = 1, double seconds = 0.1) {
        while (frames-- > 0) Loop::Step(seconds);
    }
};

}
