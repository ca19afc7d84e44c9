/*
 * Gives tests a canvas with a scaler on a screen of their choice, and helpers that put things on
 * it and draw it. Add builds on Area, so a component always gets an object with a placed
 * rectangle. Input and pointers are reset before and after each test, so no touch is carried from
 * one to another.
 */
#pragma once

#include "platform/drawing/Graphics.h"
#include "platform/system/Device.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/Pointers.h"
#include "tests/platform/scene/SceneFixture.h"

namespace Platform {

// An overlay canvas over the whole screen.
class CanvasTest : public SceneTest {
  protected:
    explicit CanvasTest(const Device::Screen& screen = {}) {
        ForgetInput();
        // The screen is set before the canvas is made, which thus starts with the right size.
        Device::SetScreen(screen);
        canvas = Create("canvas")->Add<Canvas>();
        canvas->Object().Add<CanvasScaler>();
    }
    ~CanvasTest() override {
        ForgetInput();
        Device::ResetForTests();
    }
    static void ForgetInput() {
        Input::ResetForTests();
        Pointers::ResetForTests();
    }

    // From the upper left corner of the parent.
    Rectangle& Area(std::string name, const Rect& place, SceneObject* parent = nullptr) {
        // Without a parent the new object goes directly onto the canvas.
        auto& area = *Create(std::move(name), parent ? parent : &canvas->Object())->Add<Rectangle>();
        area.SetInset(Edge::Left, place.X, place.Width);
        area.SetInset(Edge::Top, place.Y, place.Height);
        return area;
    }
    template <class T>
    T& Add(std::string name, const Rect& place, SceneObject* parent = nullptr) {
        return *Area(std::move(name), place, parent).Object().Add<T>();
    }

    Picture Draw() {
        Graphics::DrawFrame();
        return Graphics::ReadPixels();
    }

    Canvas* canvas;
};

}
