/*
 * Keeps a list of reset functions, which OnReset objects fill as they are constructed, and takes
 * the process back to its start. Registered functions must cope with running more than once, since
 * the list is not emptied.
 */
#include "foundation/Reset.h"

#include <vector>

#include "platform/core/Log.h"
#include "platform/core/Routine.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Random.h"
#include "platform/frame/Workers.h"
#include "platform/motion/Animation.h"
#include "platform/scene/Scene.h"
#include "platform/sound/Sound.h"
#include "platform/system/Apps.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"
#include "platform/system/Preferences.h"
#include "platform/system/Resources.h"
#include "platform/system/System.h"
#include "platform/system/Web.h"
#include "platform/ui/touch/Pointers.h"
#include "platform/window/Input.h"

namespace Foundation {

namespace {

// Filled by static objects of other files, so it is made on first use.
std::vector<void (*)()>& Resets() {
    static std::vector<void (*)()> resets;
    return resets;
}

}

OnReset::OnReset(void (*reset)()) { Resets().push_back(reset); }

// The count is read once, before the loop, so a function that is registered while the others run
// waits for the next reset.
void ResetForTests() {
    using namespace Platform;
    // Scenes go first because the hooks of their objects may still ask for services, settings or
    // singletons that the registered functions clear.
    Scenes::ResetForTests();
    // One may be the first to ask for what another then names here.
    for (size_t i = Resets().size(); i-- > 0;) Resets()[i]();
    // The platform follows the registered functions, since these may still use it: the one in
    // Task.cpp calls Tasks itself.
    Tasks::ResetForTests();
    Animation::ResetForTests();
    Web::ResetForTests();
    Workers::ResetForTests();
    Resources::ResetForTests();
    Sound::ResetForTests();
    Graphics::ResetForTests();
    Input::ResetForTests();
    Pointers::ResetForTests();
    System::ResetForTests();
    Apps::ResetForTests();
    Device::ResetForTests();
    Preferences::ResetForTests();
    Folders::ResetForTests();
    Log::ResetForTests();
    Loop::ResetForTests();
    // The same seed each time, so that a test doesn't depend on the random numbers drawn before
    // it.
    Random::Seed(1);
}

}
