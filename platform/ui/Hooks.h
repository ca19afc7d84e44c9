#pragma once

// What a component on a canvas may want to be told: it derives from these beside Component.
namespace Platform {

// When the rectangle of its object has another size, before it is drawn.
class TakesSizeChange {
  public:
    virtual void OnSizeChanged() = 0;

  protected:
    ~TakesSizeChange() = default;
};

// When a canvas group on its object or above has changed, or other groups are above it now.
class TakesGroupChange {
  public:
    virtual void OnCanvasGroupChanged() = 0;

  protected:
    ~TakesGroupChange() = default;
};

}
