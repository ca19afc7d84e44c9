#pragma once

#include <memory>

#include "ui/framework/windows/ModalWindowTransition.h"

namespace Tovanel::UI {

class OtherItemModel;

// Which currency, ticket or the like a description is to tell of.
struct OtherItemOrder {
    std::shared_ptr<OtherItemModel> ItemModel;
};

struct IOtherItemOrderGet {
    virtual OtherItemOrder GetOtherItemOrder() = 0;
};
struct IOtherItemOrderSet {
    virtual void SetOtherItemOrder(const OtherItemOrder& order) = 0;
};

struct OpenOtherTransition final : OrderTransition<&IOtherItemOrderGet::GetOtherItemOrder,
                                                   &IOtherItemOrderSet::SetOtherItemOrder, HandOver::Last> {};

}
