/*
 * Opens a help page in a web view, by a button or unasked when the stored update time differs from
 * that of the master row. OnStart finds the row, shows or hides the button and may start the
 * opening. The window gets its address from GetWebViewParam and reports back to MarkAsSeen once
 * loaded, which stores the time that a later OnStart compares.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "data/savedata/HelpSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "features/menus/pages/WebViewPopup.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/core/Log.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/windows/OpenWindow.h"

namespace Tovanel::UI {

namespace {

using ::Network::DestinationPointInformation;

constexpr float HelpWindowHeight = 1624;

// The question mark of a screen, which can lie above what covers that screen.
class HelpButton final : public Component {
  public:
    const Ref<UIButton>& Button() const { return _helpButton; }

    void OnEnabled() override {
        _helpButton->ResetTrigger();
        const UIManager* const manager = UIManager::Get();
        // Without a manager there is neither a camera nor a base order to take, so the canvas
        // stays as it is.
        if (!manager) return;
        _canvas->SetCamera(manager->CurrentCamera());
        LieAbove(true);
        if (_overrideSortingOrder)
            _canvas->sortingOrder = manager->SortOrderBase(_sortOrderLevel) + _sortOrder;
    }

    // Or among the rest of its screen, for as long as the page is open.
    void LieAbove(bool isAbove) { _canvas->sortsAlone = isAbove && _overrideSortingOrder; }

    FIELDS(_helpButton, _canvas, _overrideSortingOrder, _sortOrderLevel, _sortOrder);

  private:
    Ref<UIButton> _helpButton;
    Ref<Canvas> _canvas;
    bool _overrideSortingOrder = false;
    SortOrderLevel _sortOrderLevel = SortOrderLevel::Contents;
    int32_t _sortOrder = 0;
};

// Opens the help page of its node: by the button, and by itself while the player has not seen it as it is
// now.
class HelpViewController final : public UIBehaviour, public IWebViewParamGet {
  public:
    WebViewParam GetWebViewParam() override {
        // _helpInfo must be set by now; OpenHelpWindow checks it before passing this object on.
        const std::string pages = DestinationPointInformation::Get().HelpUrl();
        return {.Url = DestinationPointInformation::GetUrl(pages) + _helpInfo->UrlPath,
                .WindowHeight = HelpWindowHeight,
                .OnLoaded = Bind<&HelpViewController::MarkAsSeen>(this)};
    }

    void OnCreated() override {
        WireRoutine(_helpButton->Button(), Bind<&HelpViewController::OpenHelpWindow>(this));
    }

    void OnStart() override {
        InitializeIfNeeded();
        const bool isOffered = _helpInfo && !_helpInfo->HideFlag;
        _helpButton->Object().SetActive(isOffered);
        // Any difference counts, not just a later time. A page that never loaded was not marked,
        // so it opens by itself again.
        if (isOffered && SaveData().TryGetUpdateTime(_masterHelpUrlId) != _helpInfo->DateTimeBinary)
            Start(OpenOnceTheScreenStands());
    }

    // A window that closes takes the button along.
    void OnEnd() override {
        if (HasTransitionProcess() && !GetUIParent().IsClosing()) _helpButton->Object().SetActive(false);
    }

    FIELDS_AFTER(UIBehaviour, _masterHelpUrlId, _helpButton);

  private:
    static Data::HelpSaveData& SaveData() {
        return Need(Data::SaveDataManager::Get().TryGet<Data::HelpSaveData>());
    }

    void InitializeIfNeeded() {
        // A row once found is kept. Without a guide or a row _helpInfo stays empty, and OnStart
        // hides the button.
        if (_helpInfo || !DestinationPointInformation::Get().HasGuide()) return;
        if (const auto* const row = Data::Master().HelpTable->Find(_masterHelpUrlId)) {
            _helpInfo = *row;
        } else {
            Log::Error(Format("Missing helpUrl from id<{0}>", _masterHelpUrlId));
        }
    }

    Routine<> OpenOnceTheScreenStands() {
        co_await ScreenStands();
        co_await OpenHelpWindow();
    }

    Routine<> OpenHelpWindow() {
        // Checked here because the component may have been disabled during the wait for the
        // screen.
        if (!_helpInfo || !IsEnable()) co_return;
        _helpButton->LieAbove(false);
        co_await OpenWindow("WebViewPopupUI", this);
        // Reached after the page has closed; _overrideSortingOrder still decides whether the
        // button rises at all.
        _helpButton->LieAbove(true);
    }

    void MarkAsSeen() {
        SaveData().Write(_masterHelpUrlId, _helpInfo->DateTimeBinary);
        SaveData().Save();
    }

    int32_t _masterHelpUrlId = 0;
    Ref<HelpButton> _helpButton;

    // A copy of the row, which also serves as the sign that the lookup has succeeded.
    std::optional<Data::HelpTable::Help> _helpInfo;
};

COMPONENT(HelpButton);
COMPONENT(HelpViewController);

}

}
