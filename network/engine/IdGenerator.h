#pragma once

#include <atomic>
#include <cstdint>

namespace ixengine::foundation {

// Counts upwards: the first id is the one after the start. For any thread.
class IdGenerator {
  public:
    explicit IdGenerator(int64_t startId) : _last(startId) {}

    int64_t Generate() { return ++_last; }

  private:
    std::atomic<int64_t> _last;
};

}
