#pragma once

#include <optional>
#include <vector>

#include "platform/core/Enum.h"
#include "platform/text/TextAnchor.h"
#include "platform/ui/Layout.h"

namespace Platform {

class AuthoredReader;
class JsonValue;

// Authored by its fields, or as one number, [sides, ends] or [left, top, right, bottom].
struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    FIELDS(left, right, top, bottom);

    void ReadAuthored(const JsonValue& from, AuthoredReader& reader);
};

// Lays out the children of its object, and takes the size that they need. Whoever changes its fields in code
// calls MarkForLayout.
class LayoutGroup : public Component, public WishesSize {
  public:
    Padding padding;
    TextAnchor alignment = TextAnchor::UpperLeft;

    // For layouts: gives the children their length and place in this direction.
    virtual void Arrange(int axis) = 0;
    // Whether its children or its own size have changed since that was done.
    bool IsOutdated() const;
    void Arranged();

    void OnEnabled() override;
    void OnDisabled() override { MarkForLayout(Object()); }
    void OnAnimated() override { MarkForLayout(Object()); }

    FIELDS(padding, alignment);

  protected:
    // Those that take room.
    std::vector<Rectangle*> Children() const;
    float PaddingBefore(int axis) const { return axis ? padding.top : padding.left; }
    float PaddingOf(int axis) const {
        return axis ? padding.top + padding.bottom : padding.left + padding.right;
    }
    // The size of the room inside the padding.
    float Inner(int axis) const;
    // How much of what is left over lies before the children.
    float ShareBefore(int axis) const { return float(axis ? int(alignment) / 3 : int(alignment) % 3) * 0.5f; }
    // From the left or the top.
    static void Put(Rectangle& child, int axis, float place, float length);

  private:
    std::optional<glm::vec2> _arrangedSize;
    uint32_t _arrangedTree = 0;
};

// Children in a line, each as long as it prefers. What is left goes to those that are flexible; what is
// missing is taken from those that can be shorter. Children without wishes keep their own size.
class LineLayout : public LayoutGroup {
  public:
    float spacing = 0;
    // Children with wishes are as wide as the column, or as high as the row.
    bool fillAcross = true;
    // Above 0: all children are this long, or equally shorter where there is less room.
    float even = 0;
    FIELDS_AFTER(LayoutGroup, spacing, fillAcross, even);

    SizeWish Wish(int axis) final;
    void Arrange(int axis) final;

  protected:
    explicit LineLayout(int along) : _along(along) {}

  private:
    SizeWish WishOfChild(const Rectangle& child, int axis) const;
    void ArrangeAlong(int axis);
    void ArrangeAcross(int axis);

    const int _along;
};

class RowLayout final : public LineLayout {
  public:
    RowLayout() : LineLayout(0) {}
    FIELDS_AFTER(LineLayout);
};

class ColumnLayout final : public LineLayout {
  public:
    ColumnLayout() : LineLayout(1) {}
    FIELDS_AFTER(LineLayout);
};

ENUM(GridLimit, (None, 0), (Columns, 1), (Rows, 2));

// Children of one size, row by row. Without a limit a row takes as many as fit.
class GridLayout final : public LayoutGroup {
  public:
    glm::vec2 cellSize{100, 100};
    glm::vec2 spacing{0, 0};
    GridLimit limit = GridLimit::None;
    int32_t limitCount = 2;
    FIELDS_AFTER(LayoutGroup, cellSize, spacing, limit, limitCount);

    SizeWish Wish(int axis) override;
    void Arrange(int axis) override;

  private:
    // Columns or rows that this many children take.
    int CountAlong(int axis, int children) const;
    float LengthOf(int axis, int count) const;
};

}
