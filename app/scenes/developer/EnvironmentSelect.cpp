/*
 * Runs a console with two panels of server settings, one filled from a list of known environments
 * and one typed by hand. Fetching the list makes a button for each environment; choosing one asks
 * its servers for their endpoints and writes the answer into the active panel. Applying builds an
 * address from the active panel, points the endpoint guide at it and saves the settings. The
 * active panel is state shared by nearly all of this, so it is set before anything else runs.
 */
#include <algorithm>

#include "app/scenes/developer/DevelopmentEnvironments.h"
#include "app/session/SceneDirector.h"
#include "foundation/Settings.h"
#include "network/BuildInformation.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/core/ParseNumber.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/system/Url.h"
#include "platform/text/TextElement.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/input/InputField.h"

// Lets a developer point the game at other servers. Nothing in a build for players leads here.
namespace App {

using namespace Platform;
using namespace Tovanel::UI;
using ::Network::DestinationPointInformation;

namespace {

// One set of input fields. The preset and the manual panel have the same ones, so the table below
// can go through either of them.
struct EnvironmentPanel final : Component {
    Ref<Utility::InputField> SchemeInput, HostnameInput, PortInput, ApiVersion, CdnServerUrl;
    FIELDS(SchemeInput, HostnameInput, PortInput, ApiVersion, CdnServerUrl);
};

// The fields of a panel, and the settings that keep the hand-typed ones.
constexpr std::pair<Ref<Utility::InputField> EnvironmentPanel::*, const char*> PanelFields[] = {
    {&EnvironmentPanel::SchemeInput, "LastManualScheme"},
    {&EnvironmentPanel::HostnameInput, "LastManualHosename"},
    {&EnvironmentPanel::PortInput, "LastManualPort"},
    {&EnvironmentPanel::ApiVersion, "LastManualApiVersion"},
    {&EnvironmentPanel::CdnServerUrl, "LastManualCdnServerUrl"}};

Foundation::SettingGroup& Settings() { return Foundation::PlayerSettings::Group("DebugLoginSettings"); }

// The fallback is for a setting that has not been stored; a setting without any value gives an
// empty text.
std::string Remembered(const char* key, const std::string& otherwise = "") {
    return Settings().GetString(key, otherwise).Value().value_or("");
}

std::string BaseUrl(const std::string& scheme, const std::string& host, int32_t port) {
    return Url{.Scheme = scheme, .Host = host, .Port = port, .Path = "/"}.Text();
}

class EnvironmentSelectConsoleController final : public Component {
  public:
    // Done here and not in OnStart, because FetchEnvironments reads the active panel.
    void OnCreated() override { Activate(*presetPanel); }

    void OnStart() override {
        presetPanel->SchemeInput->SetText("http");
        presetPanel->HostnameInput->SetText("localhost");
        presetPanel->PortInput->SetText("3000");
        // Each entry of the table names a member, which is looked up in the manual panel; the
        // preset panel's own values are never kept in these settings.
        for (const auto& [field, key] : PanelFields) (*manualPanel.*field)->SetText(Remembered(key));
        platformField->SetText(Remembered("LastPlatform", BuildInformation::Load().StoreType));
        versionCodeField->SetText(Remembered("LastClientVersionCode", "1"));
        FetchEnvironments();
        Start(UIManagerUtility::DoFadeIn(1));
    }

    void OnClickPresetButton() { Activate(*presetPanel); }
    void OnClickManualButton() { Activate(*manualPanel); }

    void FetchEnvironments() {
        // The old buttons are removed here, not in RebuildList. If a fetch is already running, the
        // call below does nothing, and the running one fills the emptied list when it ends.
        serverEnvironments->DestroyChildren();
        // Success and failure both rebuild the list. After a failure it shows the environments
        // from the last fetch that worked, if there were any.
        DevelopmentEnvironments::Get().FetchEnvironments(
            _activePanel->SchemeInput->Text(), Bind<&EnvironmentSelectConsoleController::RebuildList>(this),
            WhileAlive(*this, [this](std::exception_ptr) { RebuildList(); }));
    }

    // Changes only what the fields show; the values are stored when ApplyManualSettings runs.
    void CopyPresetToManualSettings() {
        for (const auto& [field, key] : PanelFields)
            (*manualPanel.*field)->SetText((*presetPanel.*field)->Text());
    }

    void ApplyManualSettings() {
        // Built before anything is stored: a port that isn't a number throws here, and the
        // remembered values stay as they were.
        const std::string url = UrlOfActivePanel();
        for (const auto& [field, key] : PanelFields)
            Settings().GetString(key, "").SetValue((*manualPanel.*field)->Text());
        Apply(url);
    }
    void ApplyEnvironmentSettings() { Apply(UrlOfActivePanel()); }
    void MoveToNextScene() { Need(SceneDirector::Get()).MoveToNextScene(); }

    Ref<SceneObject> serverEnvironments;
    Asset<UIButton> environmentButton;
    Ref<UIButton> presetButton, manualButton;
    Ref<EnvironmentPanel> presetPanel, manualPanel;
    Ref<Utility::InputField> platformField, versionCodeField;
    FIELDS(serverEnvironments, environmentButton, presetButton, manualButton, presetPanel, manualPanel,
           platformField, versionCodeField);
    CALLS(OnClickPresetButton, OnClickManualButton, FetchEnvironments, CopyPresetToManualSettings,
          ApplyManualSettings, ApplyEnvironmentSettings, MoveToNextScene);

  private:
    // Keeps three things in step: the panel the other methods work on, the one panel that is
    // visible, and the buttons, of which only the one for the other panel can be pressed.
    void Activate(EnvironmentPanel& panel) {
        _activePanel = panel;
        const bool isPreset = presetPanel == &panel;
        presetButton->SetInteractable(!isPreset);
        manualButton->SetInteractable(isPreset);
        presetPanel->Object().SetActive(isPreset);
        manualPanel->Object().SetActive(!isPreset);
    }

    std::string UrlOfActivePanel() const {
        const std::string text = _activePanel->PortInput->Text();
        const auto port = ParseNumber<int32_t>(text);
        if (!port) throw ArgumentError("This is no port: " + text, "Port");
        return BaseUrl(_activePanel->SchemeInput->Text(), _activePanel->HostnameInput->Text(), *port);
    }

    // The platform and version come from the fields, whereas choosing an environment uses those of
    // the build.
    void Apply(const std::string& url) {
        DestinationPointInformation::Get().Initialize(url, platformField->Text(), versionCodeField->Text());
        Settings().Save();
        Preferences::Save();
    }

    void RebuildList() {
        const auto& manifests = DevelopmentEnvironments::Get().StartupServerManifests();
        for (const StartupServerManifest& manifest : manifests) {
            UIButton* const button = Instantiate(environmentButton, serverEnvironments.Get());
            Need(button->Object().GetBelow<TextElement>()).SetText(manifest.Name);
            // OnSelectChanged later finds the row of an environment by this name.
            button->Object().SetName(manifest.Name);
            // The handler keeps its own copy of the manifest, because a later fetch replaces the
            // list while the button may still exist.
            Wire(button, WhileAlive(*this, [this, manifest] { OnSelectChanged(manifest); }));
        }
        // The choice falls on the environment used last, then on "master", then on the first in
        // the list. With an empty list nothing is chosen, and the fields stay as they are.
        auto selected =
            std::ranges::find(manifests, Remembered("LastEnvironment"), &StartupServerManifest::Name);
        if (selected == manifests.end())
            selected = std::ranges::find(manifests, "master", &StartupServerManifest::Name);
        if (!manifests.empty()) OnSelectChanged(selected == manifests.end() ? manifests.front() : *selected);
    }

    void OnSelectChanged(const StartupServerManifest& manifest) {
        Settings().GetString("LastEnvironment", "").SetValue(manifest.Name);
        // The chosen row is the one that can't be pressed, which also marks it. Rows that share
        // its name are disabled with it.
        for (SceneObject* row : serverEnvironments->Children())
            Need(row->Get<UIButton>()).SetInteractable(row->Name() != manifest.Name);
        _update.Start(*this, ExecuteUpdateEndpoint(manifest));
    }

    // Takes the manifest by value: the routine is suspended while it waits for the servers, and a
    // reference into the list could be left dangling by a new fetch.
    Routine<> ExecuteUpdateEndpoint(StartupServerManifest manifest) {
        const BuildInformation build = BuildInformation::Load();
        DestinationPointInformation& guide = DestinationPointInformation::Get();
        guide.Initialize(BaseUrl(manifest.Scheme, manifest.Host, manifest.Port), build.StoreType,
                         build.VersionHash);
        // On failure the panel's fields keep their old values, though the guide has already been
        // pointed at the chosen environment.
        if (!co_await guide.RequestDestinationPoint()) co_return;
        // An address that can't be parsed becomes an empty Url, so its parts don't stop the
        // routine.
        const Url api = Url::Parse(guide.ApiServerUrl()).value_or(Url());
        // The answer goes to the panel that is active at this moment, after the wait, and not to
        // the one that was active when the button was pressed.
        _activePanel->SchemeInput->SetText(api.Scheme);
        _activePanel->HostnameInput->SetText(api.Host);
        _activePanel->PortInput->SetText(std::to_string(api.Port));
        // This field gets the whole path of the API address. UrlOfActivePanel doesn't read it
        // back: the address it builds always ends in a plain "/".
        _activePanel->ApiVersion->SetText(api.Path);
        _activePanel->CdnServerUrl->SetText(guide.AssetbundleUrl());
    }

    Ref<EnvironmentPanel> _activePanel;
    RoutineSlot _update;
};

COMPONENT(EnvironmentPanel);
COMPONENT(EnvironmentSelectConsoleController);

}

}
