#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "platform/core/Guarded.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/CameraPass.h"
#include "platform/drawing/Drawable.h"
#include "platform/drawing/Gl.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/Trace.h"
#include "platform/frame/Loop.h"
#include "platform/system/System.h"

namespace Platform::Graphics {

namespace {

int s_singlePictures = 0;

using Steps = std::vector<void (*)()>;

// Filled by static objects of other files, so they are made on first use.
Steps& Before() {
    static Steps steps;
    return steps;
}
Steps& Top() {
    static Steps steps;
    return steps;
}

void Run(const Steps& steps) {
    for (void (*step)() : steps) Guarded("Drawing a frame", step);
}

// How high the screen can be seen before these cameras draw: the interface may cover its upper end.
float HeightBefore(std::span<Camera* const> later) {
    float height = 1;
    // A pixel is covered where its middle is.
    const float halfPixel = 0.5f / float(Screen().Width());
    for (const Camera* camera : later) {
        if (camera->target) continue;
        const View view = camera->View();
        for (const Drawable* drawable : Drawable::All()) {
            const Rect covered = drawable->Covers(view);
            if (covered.XMin() <= halfPixel && covered.XMax() >= 1 - halfPixel && covered.YMax() >= 1 &&
                drawable->IsFor(*camera))
                height = std::clamp(covered.YMin(), 0.0f, height);
        }
    }
    return height;
}

void TakeTurn() {
    if (System::IsPaused()) return;
    if (!Loop::ByHand()) return DrawFrameIfChanged();
    // What the game asks of cameras is right without a picture too.
    for (Camera* camera : Camera::All()) CameraPass seen(*camera);
}
const Loop::Turn s_turn(Stage::Draw, &TakeTurn);

}

bool IsSinglePicture() { return s_singlePictures > 0 || Loop::ByHand(); }
SinglePicture::SinglePicture() { ++s_singlePictures; }
SinglePicture::~SinglePicture() { --s_singlePictures; }

BeforeDrawing::BeforeDrawing(void (*run)()) { Before().push_back(run); }
void RunBeforeDrawing() { Run(Before()); }
OnTop::OnTop(void (*draw)()) { Top().push_back(draw); }

void DrawFrame() {
    Gl::Start();
    Gl::FreeNames();
    SetActiveTarget(nullptr);
    Clear({0, 0, 0, 1});
    CameraPass::PrepareAll();
    // Thin lines fade in the smaller copies of pictures. A screen less than two thirds as wide as the
    // device's shows the copies that are right for that width.
    SetGlobalVector("_MipBias", glm::vec4(std::min(std::log2(ScreenScale() * 3 / 2), 0.f)));
    const std::vector<Camera*> cameras = Camera::All();
    const auto wipesScreen = [](const Camera* c) { return !c->target && c->clear == CameraClear::Color; };
    for (auto camera = cameras.begin(); camera != cameras.end(); ++camera) {
        CameraPass pass(**camera);
        // Such as the field's behind a menu.
        const bool isCovered = !(*camera)->target && std::any_of(camera + 1, cameras.end(), wipesScreen);
        if (!isCovered) pass.Draw((*camera)->target ? 1 : HeightBefore({camera + 1, cameras.end()}));
    }
    Run(Top());
}

void DrawFrameIfChanged() { Gl::Trace::DrawUnlessShown(&DrawFrame); }

}
