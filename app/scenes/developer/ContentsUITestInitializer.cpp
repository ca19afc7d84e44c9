#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIManager.h"

namespace App {

namespace {

using namespace Platform;
using Tovanel::UI::UIManager;
namespace AssetSystem = Foundation::AssetSystem;

// For a scene that shows menus by themselves: it makes the little that they need of the game's start.
// Nothing uses it yet.
class ContentsUITestInitializer final : public Component {
  public:
    // Made before the interface.
    std::vector<Asset<SceneObject>> earlyServices;
    Asset<UIManager> uiManager;
    std::vector<std::string> uiRoots;
    Asset<SceneObject> processingScreen;
    FIELDS(earlyServices, uiManager, uiRoots, processingScreen);

    void OnCreated() override {
        for (const Asset<SceneObject>& service : earlyServices) Instantiate(*service);
    }
    void OnStart() override { Start(Initialize()); }

  private:
    Routine<> Initialize() {
        UIManager& manager = *Instantiate(uiManager);
        for (const std::string& key : uiRoots) co_await manager.CreateUIRootRoutine(key);
        Instantiate(*processingScreen);
        // Unless somebody has said where the servers are, it goes without their content.
        using enum Foundation::InitializationMode;
        co_await AssetSystem::InitializeAsync(AssetSystem::RemoteLoadPath().empty() ? BuiltInOnly : Default);
        co_await Data::MasterDataTable::Initialize();
    }
};

COMPONENT(ContentsUITestInitializer);

}

}
