#pragma once

#include <array>

#include "data/sound/SoundCategory.h"

namespace Tovanel::Sound {

// One value for each category. Numbers from data that are none share that of None.
template <class T>
class PerCategory {
  public:
    explicit PerCategory(T value) { _values.fill(value); }

    T& operator[](SoundCategory category) { return _values[Place(category)]; }
    const T& operator[](SoundCategory category) const { return _values[Place(category)]; }

  private:
    static constexpr size_t Size = Platform::Count<SoundCategory>();
    static size_t Place(SoundCategory category) { return size_t(category) < Size ? size_t(category) : 0; }

    std::array<T, Size> _values;
};

}
