#pragma once

#include <any>
#include <gtest/gtest.h>
#include <map>
#include <optional>

#include "platform/scene/Asset.h"
#include "tools/fingers/Fingers.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/windows/OpenWindow.h"

namespace Tovanel::UI {

class SoloWindowView;

// The UI manager with its lasting roots, dialogs and overlays, on the built-in content and master data, with
// a clear screen and no servers. Play it with Fingers.
class UiTest : public testing::Test {
  protected:
    UiTest();
    ~UiTest() override;

    // Opens a window by its address, or by its key, as code would, and waits until it takes touches. `exit`
    // gets what it closes with.
    UIWindow& Open(const std::string& address, std::any order = {}, const std::string& edgeClass = {});
    UIWindow& OpenByKey(const std::string& key, std::any order = {}, Component* source = nullptr);
    std::optional<WindowExit> exit;

    UIRoot& MakeRoot(const std::string& key);

    // A template of the test's own, which later ones can name by this address.
    SceneObject& Author(const std::string& address, std::string_view json);

    // A copy of such a template, on a canvas of its own and laid out.
    SceneObject& Show(std::string_view json);

    // Until nothing blocks touches.
    static void Settle();
    // Takes a routine to its end.
    static void Finish(Routine<> routine);

  private:
    UIWindow& Open(SoloWindowView* view, Component* source, std::any order);

    const std::string _folder;
    std::map<std::string, std::shared_ptr<SceneObject>> _authored;
};

}
