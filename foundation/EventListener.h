#pragma once

#include <any>

namespace Foundation {

// A callback in a list, with what its owner wants to get back when it is called. Nothing uses it yet.
template <class DelegateT>
struct EventListener {
    DelegateT Callback;
    std::any UserData;
};

}
