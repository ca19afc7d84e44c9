/*
 * Carries out the scene director's changes of scene. Each state takes the scene's name from its
 * own object: entering it fades out, loads that scene and reports a failed load to the error path.
 * On a plain change the loaded scene calls ShowScene when it is ready, and only then does the
 * picture fade in. Exit answers where a way out leads; the derived states add their own exits and
 * leave the rest to SceneTransition.
 */
#include "app/session/LoadingScreenController.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "platform/core/Log.h"
#include "platform/core/Lookup.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Scene.h"
#include "ui/framework/overlays/FadeView.h"

// The states of the scene director: each loads the scene of its name when it is entered, and names where that
// leads.
namespace App {

using namespace Foundation;
using namespace Platform;
using namespace Tovanel::UI;

namespace {

class SceneTransition : public SceneState {
  public:
    float fadeDuration = 0.25f;  // below 0: no fade
    StateLink nextScene, errorScene;
    FIELDS_AFTER(SceneState, fadeDuration, nextScene, errorScene);

    // An exit that isn't listed gives null, so a caller has to be ready for a state without that
    // way out.
    const StateLink* Exit(SceneExit exit) const override {
        return Among(exit, {{SceneExit::Next, &nextScene}, {SceneExit::Error, &errorScene}}, nullptr);
    }

    void OnEnter() override {
        _isLoading = true;
        Log::Info("Change scene : " + SceneName());
        Start(Change());
    }

    // A second call while the first is still waiting or fading changes nothing.
    void ShowScene() override {
        if (!_showing.Running()) _showing = Start(Show());
    }

  protected:
    // Derived states pass the answer of SceneTransition::Exit as the last argument, so their own
    // list comes first and Next and Error still work.
    static const StateLink* Among(SceneExit exit,
                                  std::initializer_list<std::pair<SceneExit, const StateLink*>> exits,
                                  const StateLink* otherwise) {
        return Lookup(exits, exit, otherwise);
    }

  private:
    const std::string& SceneName() const { return Object().Name(); }
    bool IsActiveScene() const { return ActiveScene()->Name() == SceneName(); }
    // Tells whether the machine is still in this state; Change asks it after its waits, during
    // which the machine may have moved on.
    bool IsCurrent() const { return Machine().Current() == &Object(); }

    Routine<> Change() {
        const SceneDirector& director = Need(SceneDirector::Get());
        // The tutorial changes scenes without fade or loading screen. Otherwise a relogin hides
        // the change behind the loading screen, and a negative fadeDuration, such as -1, drops the
        // fades of Change.
        const bool fades = !director.IsTutorial && fadeDuration >= 0;
        const bool behindLoadingScreen = !director.IsTutorial && director.IsRelogin;
        LoadingScreenController& loading = Need(LoadingScreenController::Get());
        // If the loading screen already covers the picture on a relogin, fading out would only
        // darken that screen.
        if (fades && !(behindLoadingScreen && loading.IsShowing()))
            co_await UIManagerUtility::DoFadeOut(fadeDuration);
        if (behindLoadingScreen) co_await loading.Show(-1);
        // An error may have led elsewhere meanwhile.
        if (!IsCurrent()) co_return;

        const bool hasLoaded = co_await Load();
        _isLoading = false;
        if (!hasLoaded) co_return SceneDirector::MoveToErrorScene(SceneDirector::AssetErrorDialogId);
        // Otherwise the scene shows itself when it is ready.
        if (fades && behindLoadingScreen) co_await UIManagerUtility::DoFadeIn(fadeDuration);
    }

    Routine<bool> Load() {
        // What sets the asset system on its feet again is built into the game, and needs no catalog.
        if (AssetSystem::Locate(SceneName()).empty()) {
            // Scenes that the asset system can't locate are loaded from the game itself.
            const std::shared_ptr<SceneLoad> load = LoadScene(SceneName());
            co_await load;
            co_return !load->Failed();
        }
        // The handle goes with its scene, which may be over before this looks again.
        AssetSystem::SceneHandle load = AssetSystem::LoadSceneAsync(SceneName());
        co_await load;
        // Validity comes first here as well: an invalid handle means that the scene has already
        // come and gone, which is no failure. Only a failed load is released here, as no scene is
        // there to take its handle along.
        const bool failed = load.IsValid() && load.Status() == AsyncOperationStatus::Failed;
        if (failed) load.Release();
        co_return !failed;
    }

    Routine<> Show() {
        // ShowScene may be called before the loaded scene has become the active one; fading in at
        // once would uncover the scene before it.
        co_await Until([this] { return IsActiveScene(); });
        co_await UIManagerUtility::DoFadeIn(fadeDuration);
    }

    // Lets ShowScene see whether a showing is already under way.
    RoutineHandle _showing;
};

struct StartupSceneTransition final : SceneTransition {
    StateLink selectEnvironmentScene;
    FIELDS_AFTER(SceneTransition, selectEnvironmentScene);

    // The game has begun in it.
    void OnEnter() override {}

    // SelectEnvironment exists only here; any other exit is answered by the base class.
    const StateLink* Exit(SceneExit exit) const override {
        return exit == SceneExit::SelectEnvironment ? &selectEnvironmentScene : SceneTransition::Exit(exit);
    }
};

struct BootstrapSceneTransition final : SceneTransition {
    StateLink applicationUpdateScene, rebootScene, serviceTransferScene, serviceCloseScene;
    FIELDS_AFTER(SceneTransition, applicationUpdateScene, rebootScene, serviceTransferScene,
                 serviceCloseScene);

    // For Reboot this gives rebootScene. Next isn't among these four, so it falls through to the
    // base class and gives nextScene.
    const StateLink* Exit(SceneExit exit) const override {
        return Among(exit,
                     {{SceneExit::ApplicationUpdate, &applicationUpdateScene},
                      {SceneExit::Reboot, &rebootScene},
                      {SceneExit::ServiceTransfer, &serviceTransferScene},
                      {SceneExit::ServiceClose, &serviceCloseScene}},
                     SceneTransition::Exit(exit));
    }
};

struct TitleSceneTransition final : SceneTransition {
    StateLink mainScene, tutorialScene;
    FIELDS_AFTER(SceneTransition, mainScene, tutorialScene);

    // Adds the ways into the game and the tutorial; Next and Error keep the links of the base
    // class.
    const StateLink* Exit(SceneExit exit) const override {
        return Among(exit, {{SceneExit::Main, &mainScene}, {SceneExit::Tutorial, &tutorialScene}},
                     SceneTransition::Exit(exit));
    }
};

struct MainSceneTransition final : SceneTransition {
    StateLink titleScene;
    FIELDS_AFTER(SceneTransition, titleScene);

    // Only the main scene leads back to the title through an exit of its own.
    const StateLink* Exit(SceneExit exit) const override {
        return exit == SceneExit::Title ? &titleScene : SceneTransition::Exit(exit);
    }
};

COMPONENT(SceneTransition);
COMPONENT(StartupSceneTransition);
COMPONENT(BootstrapSceneTransition);
COMPONENT(TitleSceneTransition);
COMPONENT(MainSceneTransition);

}

}
