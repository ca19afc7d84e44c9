#pragma once

#include <type_traits>
#include <typeinfo>

#include "foundation/Throw.h"
#include "platform/core/Delegate.h"

namespace Foundation::inline Services {

using namespace Platform;

// The one object behind each interface, for those who know only the interface. It has none once the object is
// gone. For the main thread.
class ServiceRegistry {
  public:
    // Only one object may be registered for an interface at a time.
    template <class T>
    static void RegisterService(T* serviceObject) {
        Register(KeyOf<T>(), serviceObject,
                 serviceObject ? Platform::Details::AliveOf(serviceObject).GetLife() : Life());
    }
    template <class T>
    static void UnregisterService() {
        Unregister(KeyOf<T>());
    }
    // None where nothing is registered.
    template <class T>
    static T* GetService() {
        return static_cast<T*>(Find(KeyOf<T>()));
    }
    template <class T>
    static bool IsRegistered() {
        return Has(KeyOf<T>());
    }
    // The same of an interface that is known only at run time. Nothing uses it yet.
    static bool IsRegistered(const std::type_info& serviceType) { return Has(serviceType); }
    static void UnregisterAll();

  private:
    template <class T>
    static const std::type_info& KeyOf() {
        static_assert(std::is_abstract_v<T>, "not an interface");
        return typeid(T);
    }
    static void Register(const std::type_info& type, void* service, Life life);
    static void Unregister(const std::type_info& type);
    static void* Find(const std::type_info& type);
    static bool Has(const std::type_info& type);
};

}
