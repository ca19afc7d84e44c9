/*
 * Shows the Entrance's message and offers the retry button only after a failure, refreshed at each
 * OnChanged.
 */
#include "app/FirstScreen.h"

#include "app/Entrance.h"
#include "platform/scene/ComponentFields.h"

namespace App {

using namespace Platform;

COMPONENT(FirstScreen);

void FirstScreen::OnStart() {
    Entrance& entrance = Need(Entrance::Get(true));
    _changed = entrance.OnChanged.Add(Bind<&FirstScreen::Show>(this));
    _clicked = retry->OnClick.Add([] { Entrance::Get(true)->TryAgain(); });
    // Picks up whatever was told before this screen subscribed.
    Show();
}

void FirstScreen::Show() {
    const Entrance& entrance = *Entrance::Get(true);
    message->SetText(entrance.Message());
    retry->Object().SetActive(entrance.HasFailed());
}

}
