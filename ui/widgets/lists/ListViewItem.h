#pragma once

#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// One of the few objects with which a list shows its many entries.
class ListViewItemBase : public Component {
  public:
    Rectangle* Rect() const { return Object().Get<Rectangle>(); }

    virtual void Hide() { Object().SetActive(false); }
    virtual void Show() { Object().SetActive(true); }
};

// One that overrides Setup calls this class's first.
template <class T>
class ListViewItem : public ListViewItemBase {
  public:
    virtual void Setup(const T& data) { _data = data; }
    const T& Data() const { return _data; }

  private:
    T _data{};
};

}
