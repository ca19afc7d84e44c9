#pragma once

#include <cstdint>

namespace Tovanel::UI {

// No touch and no back key reaches the game while this lives: const TouchBlock block;
class [[nodiscard]] TouchBlock {
  public:
    // One that outlasts the clean-up between two sessions.
    static constexpr struct StrongType {
    } Strong{};

    // Held for longer than this many real seconds it leads to the error path; 0 is the usual time.
    explicit TouchBlock(float timeOut = 0);
    TouchBlock(StrongType, float timeOut);
    TouchBlock(const TouchBlock&) = delete;
    ~TouchBlock() { Release(); }

    // Lets touches through before this object ends.
    void Release();

  private:
    // The blocker's period when this was taken: what a clean-up has dropped is not given back again.
    int64_t _period = 0;
    bool _isStrong = false;
};

}
