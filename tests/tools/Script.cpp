/*
 * Binds the words of a script to the actions of the game fixture and then plays the script file
 * that an environment variable names. The test is disabled, so a plain run of the suite passes
 * over it.
 */
#include "tools/script/Script.h"

#include "app/session/AccountAgent.h"
#include "platform/system/Device.h"
#include "tests/TestGame.h"
#include "tools/script/ShortCuts.h"

namespace {

using Script = TestGame;

// What tools/play runs by hand.
TEST_F(Script, DISABLED_Play) {
    Scripts::Script script;
    script.Words["start"] = [this](auto&) { StartGame(); };
    script.Words["new-player"] = [this](auto&) { servers->SkipsTutorial = false; };
    script.Words["screen"] = [](Scripts::Line& line) {
        const int width = line.Next<int>();
        Platform::Device::SetScreen({.Width = width, .Height = line.Next<int>()});
    };
    script.Words["enter"] = [this](auto&) { Enter(); };
    script.Words["restart"] = [this](auto&) { RestartGame(); };
    // The character is looked up whenever a short cut is taken, not when the words are bound, so
    // an earlier line of the script may still change who is playing.
    script.TakeShortCut = [this](const std::string& line) {
        Scripts::TakeShortCut(*servers, App::AccountAgent::CurrentCharacterId(), line);
    };
    script.PlayFile(&Platform::Need(std::getenv("DRAVIK_SCRIPT")));
}

}
