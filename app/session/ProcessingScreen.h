#pragma once

#include <optional>

#include "platform/scene/Singletons.h"
#include "ui/framework/overlays/TouchBlock.h"

namespace Platform {
class Canvas;
}

namespace Tovanel::UI {

using namespace Platform;

class UIAnimation;

// The game shows that it is waiting, and takes no touches, while this lives: Busy busy;
class [[nodiscard]] Busy {
  public:
    // Held for longer than this many real seconds it leads to the error path; 0 is the usual time.
    explicit Busy(float patience = 0);
    Busy(Busy&& other) noexcept : _period(std::exchange(other._period, 0)) {}
    ~Busy() { Hide(); }

    // Hides it before this object ends.
    void Hide();

  private:
    // The overlay's period when this was taken: what a clean-up has dropped is not given back again.
    int64_t _period = 0;
};

// For answers that mostly come before anybody wonders: only a wait that lasts shows the symbol. Touches go on
// unless a TouchBlock stands beside it.
class [[nodiscard]] BusyIfSlow {
  public:
    BusyIfSlow();
    BusyIfSlow(const BusyIfSlow&) = delete;
    ~BusyIfSlow() { Hide(); }

    // Hides it before this object ends.
    void Hide();

  private:
    int64_t _period = 0;
};

// Both, around an answer without which the player can't go on.
struct [[nodiscard]] Waiting {
    TouchBlock Block;
    BusyIfSlow Slow;

    // Ends both before this object does.
    void Hide() {
        Slow.Hide();
        Block.Release();
    }
};

// Around a question to the account server: co_await WhileBusy(LinkAuth::Get().ShowEmailBackup())
template <template <class> class Question, class Answer>
Routine<Answer> WhileBusy(Question<Answer> question) {
    // Two calls, the one after the other, to a server that never answers.
    constexpr float longestAnswer = 100;
    const Busy busy(longestAnswer);
    co_return co_await std::move(question);
}

// The overlay for both: a turning symbol, which stays for a moment at least, so that it never flickers. It
// blocks touches from the first Busy until it has gone, or until only slow answers keep it.
class ProcessingScreen final : public SingletonComponent<ProcessingScreen> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};

    // Null before the start-up has made it.
    static ProcessingScreen* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    bool IsShowing() const { return _routineHandler.Running(); }
    // Lets touches through while it is still shown.
    void UnblockTouchOperation() { _touchBlock.reset(); }
    // Hides it at once, whoever holds it.
    void Cleanup();

    void OnCreated() override;
    void OnEnabled() override;

    FIELDS(_rootCanvas, _symbol, _uiAnimation);

  private:
    friend class Busy;
    friend class BusyIfSlow;
    void Show();
    Routine<> ShowRoutine();
    Routine<> ShowLater();
    void EndSlow();

    Ref<Canvas> _rootCanvas;
    Ref<SceneObject> _symbol;
    Ref<UIAnimation> _uiAnimation;

    RoutineSlot _routineHandler, _slowWait;
    int32_t _busyCount = 0, _slowCount = 0;
    // One of the answers that are waited for has not come in time.
    bool _isSlow = false;
    int64_t _period = 0;
    std::optional<TouchBlock> _touchBlock;
};

}
