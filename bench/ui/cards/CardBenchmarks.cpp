/*
 * Measures the card screens with the game's built-in content: a scrolling grid of weapon cards,
 * the opening of the sort and filter editors, and filtering with sorting on plain data. Each
 * benchmark first creates a Cards, which resets the global state, points the data and cache
 * folders at a temporary directory and loads what the others need. It must outlive everything
 * built from it, because its destructor resets that state again and deletes the directory.
 */
#include <benchmark/benchmark.h>
#include <filesystem>

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "platform/core/Waits.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/system/Folders.h"
#include "platform/system/Resources.h"
#include "platform/ui/Canvas.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/cards/sorting/CharacterCatalog.h"
#include "ui/framework/windows/SoloWindowView.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

// Run with GALLIUM_NOOP=1, which leaves out the software rasteriser.
namespace Tovanel::UI {

namespace {

namespace AssetSystem = Foundation::AssetSystem;
using Weapon = std::shared_ptr<WeaponCardModel>;

// The built-in content, and a builder of cards.
struct Cards {
    Cards() {
        // The reset comes first and the folders are set before Load, so that loading already uses
        // the temporary directory.
        Foundation::ResetForTests();
        Folders::SetData(folder + "/data");
        Folders::SetCache(folder + "/cache");
        // Runs the loading to its end by hand, with a frame between steps so that what it waits
        // for can make progress.
        for (Routine<> loading = Load(); loading.Step();) Frame();
    }
    ~Cards() {
        // Resets before deleting, so that the folder goes only after its users.
        Foundation::ResetForTests();
        std::filesystem::remove_all(folder);
    }

    Routine<> Load() {
        // The asset system has to be ready first, since the template and the card below are loaded
        // through it.
        co_await AssetSystem::InitializeAsync(Foundation::InitializationMode::BuiltInOnly);
        co_await Data::MasterDataTable::Initialize();
        co_await UIPreloadResources::Initialize();
        Instantiate(*co_await AssetSystem::LoadAssetAsync<SceneObject>(CardModelBuilder::TemplateAddress));
        card = co_await AssetSystem::LoadAssetAsync<SceneObject>("ui/cards/WeaponCard");
    }
    static void Frame() {
        Loop::Step(1 / 60.);
        Graphics::DrawFrame();
    }
    static std::vector<Weapon> Weapons(size_t count) {
        const auto& all = CardModelBuilder::Get()->GetAllWeaponCardModel();
        std::vector<Weapon> weapons;
        // Picks models from all over the list instead of its beginning: with 1000 models, i = 1
        // and 2 take 919 and 838. As 7919 is prime, none comes twice before all have been taken,
        // unless the size is a multiple of it. The list must not be empty.
        for (size_t i = 0; i < count; ++i) weapons.push_back(all[i * 7919 % all.size()]);
        return weapons;
    }

    const std::string folder = std::filesystem::temp_directory_path() / "dravik-card-benchmarks";
    Asset<SceneObject> card;
};

// The icons of weapons are not built in: their classes' stand in for them.
struct WeaponCell : ListViewItem<Weapon> {
    void Setup(const Weapon& weapon) override {
        ListViewItem::Setup(weapon);
        WeaponCardView& card = *Object().Get<WeaponCardView>();
        const WeaponCardModel::CardVisualData& visual = weapon->Visual;
        card.SetFace(
            {{visual.CardBackground, visual.CardFrame, visual.Category}, {}, visual.WeaponClassIcon});
        // Spreads the levels from 1 to 50; the id 120 gives 1 + 20 = 21.
        card.SetupLevel(1 + weapon->MasterWeaponId() % 50);
    }
};
struct WeaponGrid : GridLayoutListViewController<Weapon, WeaponCell> {};

// A line in four frames; the cost should not grow with the count.
void AGridOfCardsThatScrolls(benchmark::State& state) {
    const Cards cards;
    SceneObject& screen = Create("Canvas")->Add<Canvas>()->Object();
    WeaponGrid& grid = *Instantiate(Resources::Load<SceneObject>("kit/Grid"), &screen)->Add<WeaponGrid>();
    const std::shared_ptr<SceneObject> cell = MakeTemplate("Cell");
    cell->Add<Rectangle>();
    // Shares ownership of the whole object but points at its component, so the template lives as
    // long as the grid holds this pointer.
    grid.itemTemplate = std::shared_ptr<ListViewItemBase>(cell, cell->Add<WeaponCell>());
    // Builds each cell from the loaded card and ignores the template it is given. It refers to the
    // local cards, which was declared first and so outlives the call.
    grid.BuildItemFunc = [&](const WeaponCell&, SceneObject& parent) {
        return Instantiate(cards.card, &parent)->Add<WeaponCell>();
    };
    // A line is 224 + 16 = 240 high, which at 60 a frame takes four frames.
    grid.cellSize = {168, 224};
    grid.spacing = {16, 16};
    grid.SetData(Cards::Weapons(size_t(state.range(0))), 5);
    // The distance the content can travel, known only once the data is set. It must be above zero,
    // or the remainder below has no value.
    const float way = grid.ContentSize().y - grid.ViewportRect().Height;
    float y = 0;
    for (auto _ : state) {
        // Moves down and back up without a jump. If way were 1000, y = 960 would give 960, 1020
        // gives |-980| = 980, and 1980 gives |-20| = 20.
        grid.Content().SetAnchoredPosition({0, std::abs(std::remainder(y += 60, 2 * way))});
        Cards::Frame();
    }
    // Shows whether the number of cells grows with the data or only with what is visible.
    state.counters["cards"] = grid.InstanceCount();
}
BENCHMARK(AGridOfCardsThatScrolls)->Arg(200)->Arg(2000)->Unit(benchmark::kMicrosecond);

// The longest frame, in processor time, of the first opening and of the later ones.
void AnEditorThatOpens(benchmark::State& state, EditType editor) {
    const Cards cards;
    Instantiate(Resources::Load<SceneObject>("ui/UIManager"));
    const auto setting = SortFilter::Create("Weapon-DeckEdit");
    setting->EditType = editor;
    const Door door{
        .window = "ui/common/SortFilter", .in = "SortFilterSettingEditTransition", .useBlocker = false};
    // The flag is declared in the loop's head and lasts over all rounds. The exchange returns true
    // once, so the first round fills one counter and the other four share the second.
    for (bool isFirst = true; auto _ : state) {
        double& longest = state.counters[std::exchange(isFirst, false) ? "first ms" : "later ms"].value;
        Ref<SoloWindowView> view;
        for (int frame = 0; frame < 40; ++frame) {
            timespec start, end;
            // Counts only the time this thread is computing, so sleeping and other threads do not
            // lengthen a frame.
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &start);
            // The view is empty only in frame 0, so creating and opening the window count as part
            // of that frame.
            if (!view) (view = SoloWindowView::Instantiate(door))->Open(true, nullptr, setting);
            Cards::Frame();
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &end);
            // The nanoseconds may be less than at the start: from 1.9 s to 2.1 s is 1000 - 800 =
            // 200 ms.
            longest =
                std::max(longest, 1e3 * (end.tv_sec - start.tv_sec) + 1e-6 * (end.tv_nsec - start.tv_nsec));
        }
        // Outside the measured frames, so that closing does not count towards the longest and the
        // next round opens a new window.
        Destroy(&view->Object());
        Cards::Frame();
    }
}
BENCHMARK_CAPTURE(AnEditorThatOpens, Sort, EditType::Sort)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AnEditorThatOpens, Filter, EditType::Filter)->Iterations(5)->Unit(benchmark::kMillisecond);

// By names, the dearest of all keys.
void FilteringAndSorting2000(benchmark::State& state) {
    const Cards cards;
    std::vector<CharacterCatalog::Character> all;
    for (const Weapon& weapon : Cards::Weapons(2000)) {
        Types::SimpleProfile& profile = all.emplace_back(std::make_shared<SimpleProfilePlus>())->Simple;
        // The size already includes the new entry, so ids run from 1 to 2000.
        profile.CharacterId = int64_t(all.size());
        // The number separates characters whose weapons share a name: 31, 62, 93, 24 and so on,
        // with a hundred different values before it repeats.
        profile.CharacterName = weapon->Name() + std::to_string(all.size() * 31 % 100);
        // Each fiftieth is a man, 40 of 2000, which gives the filter on race a small group to tell
        // apart.
        profile.Avatar.Race = all.size() % 50 ? Types::Race::Woman : Types::Race::Man;
    }
    const auto setting = SortFilter::Create("CharacterCatalog");
    const auto filters = CharacterCatalog::NewFilterItemFuncs(setting->Name);
    setting->Filter.Enable(20, int32_t(Types::Race::Man), false);
    setting->Sort2.Set(SortValue{30});
    for (auto _ : state) {
        // Processing changes the list in place, so each round needs a fresh copy, and the copying
        // is included in the time.
        auto shown = all;
        setting->Filter.Process(shown, filters);
        setting->Sort2.Process(shown, CharacterCatalog::SortItemFuncs());
        state.counters["shown"] = double(shown.size());
    }
}
BENCHMARK(FilteringAndSorting2000)->Unit(benchmark::kMicrosecond);

}

}
