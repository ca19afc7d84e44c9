#pragma once

#include <utility>

#include "foundation/Reset.h"

namespace Foundation::inline Services {

// The base of a class of which there is one object, made when it is first asked for and kept until the
// program ends: class Downloads : public Singleton<Downloads> { friend Singleton; Downloads(); ~Downloads();
// ... };
template <class T>
class Singleton {
  public:
    Singleton(const Singleton&) = delete;

    static T& Get() {
        static const OnReset reset([] { delete std::exchange(s_instance, nullptr); });
        if (!s_instance) s_instance = new T;
        return *s_instance;
    }
    static bool HasInstance() { return s_instance; }

  protected:
    Singleton() = default;
    ~Singleton() = default;

  private:
    static inline T* s_instance = nullptr;
};

}
