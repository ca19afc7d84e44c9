/*
 * Holds the steps that the closing and the moving scene share: fading in, setting up the account
 * link from the endpoint guide, and logging in when the account is needed.
 */
#include "app/scenes/closure/Farewell.h"

#include "account/LinkAuthUtil.h"
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "network/http/DestinationPointInformation.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/OpenWindow.h"

namespace App {

using namespace Platform;
using namespace Tovanel::UI;

Routine<> BeginFarewell() {
    co_await UIManagerUtility::DoFadeIn(FarewellFadeDuration);
    const auto& guide = ::Network::DestinationPointInformation::Get();
    co_await LinkAuthUtil::Initialize(guide.LinkServerBearerToken(), guide.LinkServerUrl());
}

Routine<bool> LoginOrErrorScene() {
    const QuelorLink::LinkLoginResult login = (co_await WhileBusy(LinkAuthUtil::Login())).Result;
    if (login.IsSuccess()) co_return true;
    // Awaited before false is returned, so a caller that gets false has only to stop, without
    // reporting the failure again.
    co_await SceneDirector::MoveToErrorSceneAsync(LinkAuthUtil::LoginErrorDialogId(login.Code()),
                                                  {login.CodeValue()});
    co_return false;
}

void FarewellWindow::OnClickSupportMenuButton() { ShowWindow("SupportMenuUI", this); }

}
