/*
 * Drives the loading screen through the UI graph: Show sends the idle node on its way to the
 * "Show" node, and Hide asks the view in the current window to hide, then waits until the graph
 * has left that node. The picture's path is drawn by chance from the master data, with the default
 * texture to fall back on.
 */
#include "app/session/LoadingScreenController.h"

#include "app/session/LoadingScreenView.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Waits.h"
#include "platform/frame/Random.h"
#include "ui/framework/UIWindow.h"

namespace Tovanel::UI {

COMPONENT(IdleState);
COMPONENT(LoadingScreenController);

bool LoadingScreenController::IsInitialized() { return Data::MasterDataTable::IsLoaded(); }

bool LoadingScreenController::IsShowing() const {
    const UINode* const node = _uiParent->CurrentNode();
    return node && node->Name == "Show";
}

Routine<> LoadingScreenController::Show(int32_t masterAreaId) {
    co_await Until(&IsInitialized);
    // A call while the screen is up or moving is dropped, and the area of the earlier Show stays.
    if (!_idleState->IsEnable() || _uiParent->IsInTransition()) co_return;
    _masterAreaId = masterAreaId;
    _idleState->ToShow();
}

Routine<> LoadingScreenController::Hide() {
    // One that is still on its way up would stay.
    co_await Until([this] { return IsInitialized() && !_uiParent->IsInTransition(); });
    if (const UIWindow* window = _uiParent->CurrentSubWindow(); window && !window->IsClosing())
        if (auto* view = window->GetEnabledBehaviour<LoadingScreenView>()) view->Hide();
    co_await Until([this] { return !IsShowing(); });
}

std::string LoadingScreenController::GetBackgroundPath() const {
    const auto& rows = Data::Master().LoadingScreenTable->items;
    if (rows.empty() || Random::Range(0, 100) >= _probabilityForSelectFromSetting) return _defaultTexture;
    const int32_t drawn = Random::Range(0, rows.back().Rate);
    // The rates are running totals, in ascending order: with 20, 50 and 100 a draw of 35 passes
    // the first row and takes the second, which so has a share of 30.
    for (const auto& row : rows)
        if (drawn < row.Rate) return row.BackgroundPath;
    return _defaultTexture;
}

}
