/*
 * Builds a running UI for each test and tears it down again. The constructor clears what earlier
 * tests left, points the data and cache folders at a new folder, creates the services and the
 * lasting roots, and only then loads the content and fades in. Waiting goes through Fingers, which
 * also drives routines step by step to their end. Templates that a test authors are kept by
 * address, and both later templates and opened windows look there first.
 */
#include "tests/ui/UiTest.h"

#include <filesystem>

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Template.h"
#include "platform/system/Folders.h"
#include "platform/system/Resources.h"
#include "platform/ui/Canvas.h"
#include "tests/Fixtures.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/windows/SoloWindowView.h"
#include "ui/widgets/UIPreloadResources.h"

namespace Tovanel::UI {

namespace {

Routine<> LoadContent() {
    co_await Foundation::AssetSystem::InitializeAsync(Foundation::InitializationMode::BuiltInOnly);
    co_await Data::MasterDataTable::Initialize();
    co_await UIPreloadResources::Initialize();
}

// The test's own templates, and what is built into the game.
struct Finder : AssetFinder {
    explicit Finder(const std::map<std::string, std::shared_ptr<SceneObject>>& authored)
        : Authored(authored) {}

    // A test's own template hides a built-in one with the same address. Where neither exists the
    // answer is null.
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        if (const auto own = Authored.find(address); own != Authored.end())
            return AssetAs(type, typeid(SceneObject), own->second);
        const AnyAsset builtIn = Resources::LoadAny(address);
        return builtIn ? AssetAs(type, *builtIn.Type->info, builtIn.Held) : nullptr;
    }

    const std::map<std::string, std::shared_ptr<SceneObject>>& Authored;
};

// The key is taken by value on purpose: a coroutine keeps a copy of such a parameter, while a
// reference might end before the last step.
Routine<> Make(std::string key) { co_await UIManager::Get()->CreateUIRootRoutine(key); }

}

UiTest::UiTest() : _folder(Fixtures::NewFolder()) {
    Foundation::ResetForTests();
    Folders::SetData(_folder + "/data");
    Folders::SetCache(_folder + "/cache");
    for (const char* service :
         {"GestureRecognizer", "UIManager", "ProcessingScreen", "DialogController", "NowLoadingView"})
        Instantiate(Resources::Load<SceneObject>(std::string("ui/") + service));
    // The roots are made through UIManager::Get(), so the loop above has to come first.
    for (const char* key : {"FadeView", "TouchBlocker", "LoadingScreen", "ContentsPopup"}) MakeRoot(key);
    Finish(LoadContent());
    Finish(UIManagerUtility::DoFadeIn(0));
}

// Everything is reset before the folder goes, since the data and cache paths lie inside it.
UiTest::~UiTest() {
    Foundation::ResetForTests();
    std::filesystem::remove_all(_folder);
}

UIWindow& UiTest::Open(const std::string& address, std::any order, const std::string& edgeClass) {
    Door door{.window = address, .in = edgeClass};
    if (const auto own = _authored.find(address); own != _authored.end())
        door.windowTemplate = {own->second, address};
    return Open(SoloWindowView::Instantiate(door), nullptr, std::move(order));
}

UIWindow& UiTest::OpenByKey(const std::string& key, std::any order, Component* source) {
    return Open(SoloWindowView::Instantiate(key), source, std::move(order));
}

UIWindow& UiTest::Open(SoloWindowView* view, Component* source, std::any order) {
    const Ref<UIParent> root = Need(view).GetUIParent();
    // Cleared first, so that `exit` cannot still hold how an earlier window closed.
    exit.reset();
    view->Open(true, source, std::move(order), [this](const WindowExit& closed) { exit = closed; });
    Settle();
    return Need(root->CurrentSubWindow());
}

UIRoot& UiTest::MakeRoot(const std::string& key) {
    Finish(Make(key));
    return Need(UIManager::Get()->GetUIRoot(key));
}

// A second call with the same address replaces the template. The new one is stored only after it
// was read, so it can name earlier templates but not itself.
SceneObject& UiTest::Author(const std::string& address, std::string_view json) {
    Finder finder(_authored);
    auto read = ReadTemplate(address, json, finder);
    if (!read) throw Error(read.Error());
    return *(_authored[address] = *read);
}

// Uses the fixed address "Shown", so each call replaces the template of the one before, while
// copies already made are separate objects.
SceneObject& UiTest::Show(std::string_view json) {
    SceneObject& shown = *Instantiate(Author("Shown", json), &Create("Canvas")->Add<Canvas>()->Object());
    Fingers::Wait(0.05);
    return shown;
}

void UiTest::Settle() {
    Fingers::WaitUntil([] { return !TouchBlocker::IsBlocking(); }, "free touches");
}

// Step() is called from within the condition, and false from it means that the routine has ended.
void UiTest::Finish(Routine<> routine) {
    Fingers::WaitUntil([&] { return !routine.Step(); }, "the end of a routine", 60);
}

}
