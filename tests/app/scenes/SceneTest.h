#pragma once

#include <algorithm>
#include <deque>
#include <filesystem>

#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "foundation/EventBus.h"
#include "tests/TestGame.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/Fingers.h"

// A game whose dialogs a test knows by their ids.
class SceneTest : public TestGame, public Platform::Alive {
  protected:
    using DialogEvent = Tovanel::Events::DialogEvent;

    SceneTest() { WatchDialogs(); }

    // Again after the game has been restarted.
    void WatchDialogs() {
        _dialogs.clear();
        Foundation::EventBus::Subscribe<DialogEvent>(Platform::Bind<&SceneTest::OnDialog>(this));
    }

    // The id of the next dialog, once it is there.
    int32_t NextDialog(double seconds = 70) {
        for (double passed = 0; _dialogs.empty() && passed < seconds; passed += 0.1) Step(0.1);
        if (_dialogs.empty()) throw Platform::InvalidOperation("No dialog has come in " + SceneName());
        const int32_t id = _dialogs.front();
        _dialogs.pop_front();
        return id;
    }
    bool HasDialogs() const { return !_dialogs.empty(); }

    // The next dialog must be this one, and have this button. The tour may want its picture.
    void Answer(int32_t dialogId, std::string_view caption, std::string_view picture = {}) {
        if (const int32_t id = NextDialog(); id != dialogId)
            throw Platform::InvalidOperation(
                Platform::Format("The dialog {0} has come, not {1}", id, dialogId));
        if (!picture.empty()) NotePicture(picture);
        Fingers::Tap(caption);
    }

    void WaitForScene(const std::string& name) {
        for (int steps = 0; SceneName() != name && steps < 300; ++steps) Step(0.1);
        if (SceneName() != name) throw Platform::InvalidOperation("In " + SceneName() + ", not in " + name);
    }

    int CountAccounts() const {
        const std::filesystem::directory_iterator files(folder + "/players/accounts");
        return int(std::count_if(begin(files), end(files),
                                 [](const auto& f) { return f.path().extension() == ".json"; }));
    }

  private:
    bool OnDialog(DialogEvent& dialog) {
        _dialogs.push_back(dialog.MasterDialogNotificationId);
        return true;
    }

    std::deque<int32_t> _dialogs;
};
