/*
 * Measures whole frames of a user interface: a screen at rest, one where all rows change, and a
 * long list that scrolls over it. One more benchmark only asks what lies under a finger. Screen
 * builds the common content in its constructor and lets it settle before the clock starts. A frame
 * is a step of the loop followed by drawing, in that order, so that changes made before it are in
 * the picture.
 */
#include <benchmark/benchmark.h>

#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/text/PlainText.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasTree.h"
#include "platform/ui/Image.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/VirtualList.h"
#include "platform/ui/touch/Pointers.h"

// Run with GALLIUM_NOOP=1, which leaves out the software rasteriser.
namespace Platform {

namespace {

// 300 elements: rows of a plate, an icon and a text.
struct Screen {
    Screen() {
        Loop::ResetForTests();
        Scenes::ResetForTests();
        canvas = Create("canvas")->Add<Canvas>();
        canvas->Object().Add<CanvasScaler>();
        SceneObject& column = *Create("column", &canvas->Object());
        column.Add<Rectangle>()->SetSize({1080, 1900});
        column.Add<ColumnLayout>();
        // A hundred rows of 18 take 1800 of the column's 1900, and still 1850 when Change makes
        // each half a unit higher.
        for (int i = 0; i < 100; ++i) {
            SceneObject& row = *Create("row", &column);
            row.Add<Rectangle>()->SetSize({1000, 18});
            plates.push_back(row.Add<Image>());
            SceneObject& icon = *Create("icon", &row);
            icon.Add<Rectangle>()->SetInset(Edge::Left, 0, 18);
            icon.Get<Rectangle>()->SetHeight(18);
            icon.Add<Image>()->SetSprite(sprite);
            SceneObject& caption = *Create("caption", &row);
            caption.Add<Rectangle>()->SetInset(Edge::Left, 30, 900);
            caption.Get<Rectangle>()->SetHeight(18);
            texts.push_back(caption.Add<PlainText>());
            texts.back()->SetFontSize(12);
        }
        Change(0);
        // Lets layout, glyphs and anything else that is made once come to rest, so that the timed
        // frames are alike.
        for (int i = 0; i < 20; ++i) Frame();
    }
    ~Screen() { Scenes::ResetForTests(); }

    // Consecutive numbers differ in text, colour and height, so no row can be skipped. For to = 3,
    // row 5 reads "Lv.8" and its plate has red 1 and height 18.5; for to = 4 it is "Lv.9", red 0
    // and 18.
    void Change(int to) {
        for (size_t i = 0; i < texts.size(); ++i) {
            texts[i]->SetText("装備中の武器を強化 Lv." + std::to_string(to + int(i)));
            plates[i]->SetColor({float(to % 2), 0.5f, 0.5f, 1});
            plates[i]->GetRectangle().SetHeight(18 + float(to % 2) * 0.5f);
        }
    }
    static void Frame() {
        Loop::Step(1 / 60.);
        Graphics::DrawFrame();
    }

    // Initialised before the constructor's body runs, which hands it to the icons.
    const std::shared_ptr<Sprite> sprite = std::make_shared<Sprite>(std::make_shared<Texture>(16, 16));
    Canvas* canvas;
    std::vector<Image*> plates;
    std::vector<PlainText*> texts;
};

void AScreenOf300ElementsThatStandsStill(benchmark::State& state) {
    const Screen screen;
    for (auto _ : state) Screen::Frame();
    // Read after the loop, so it reports the picture of the last frame.
    state.counters["calls"] = screen.canvas->Tree()->Picture().DrawCalls();
}
BENCHMARK(AScreenOf300ElementsThatStandsStill)->Unit(benchmark::kMicrosecond);

void AScreenOf300ElementsThatAllChange(benchmark::State& state) {
    Screen screen;
    int to = 0;
    for (auto _ : state) {
        // Starts with 1, because the constructor has already shown 0.
        screen.Change(++to);
        Screen::Frame();
    }
    state.counters["calls"] = screen.canvas->Tree()->Picture().DrawCalls();
}
BENCHMARK(AScreenOf300ElementsThatAllChange)->Unit(benchmark::kMicrosecond);

void AFingerOnAScreenOf300Elements(benchmark::State& state) {
    const Screen screen;
    // No frame is stepped here, so the query works on the layout the constructor left behind.
    for (auto _ : state) benchmark::DoNotOptimize(Hits({500, 900}));
}
BENCHMARK(AFingerOnAScreenOf300Elements)->Unit(benchmark::kMicrosecond);

// 60 units a frame, which is faster than reading.
void AListThatScrolls(benchmark::State& state) {
    // The 300 elements stay on the canvas beside the list, so their cost at rest is part of each
    // frame.
    const Screen screen;
    SceneObject& object = *Create("list", &screen.canvas->Object());
    object.Add<Rectangle>()->SetSize({1080, 1900});
    ScrollView& view = *object.Add<ScrollView>();
    view.content = Create("content", &object)->Add<Rectangle>();
    VirtualList& list = *object.Add<VirtualList>();
    const auto row = MakeTemplate("Row");
    row->Add<Rectangle>()->SetSize({1000, 100});
    row->Add<Image>();
    row->Add<PlainText>();
    // The first template, which is the one NewRow(0) asks for below.
    list.templates.emplace_back(row);
    // Called with the index of an item to supply its row. Running with 100 and 10000 items shows
    // whether a frame depends on the length of the list.
    list.Init(int(state.range(0)), [](VirtualList& from, int index) {
        VirtualRow* const made = from.NewRow(0);
        made->Object().Get<PlainText>()->SetText("剣士 " + std::to_string(index));
        return made;
    });
    for (auto _ : state) {
        view.ShiftContent({0, 60});
        // A hundred rows of 100 are 10000 units, which 60 a frame soon use up. Going back to the
        // first item near the end keeps the list moving however many rounds are run.
        if (view.NormalizedPosition().y < 0.1f) list.GoTo(0, 0);
        Screen::Frame();
    }
}
BENCHMARK(AListThatScrolls)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

}

}
