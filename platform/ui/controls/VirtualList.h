#pragma once

#include <string_view>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/core/Fields.h"
#include "platform/scene/Asset.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/LayoutGroup.h"
#include "platform/ui/Rectangle.h"

namespace Platform {

class ScrollView;

// On each object that a list makes for a row.
class VirtualRow final : public Component {
  public:
    int Index() const { return _index; }
    // For what is done once for each object, which shows one row after the other.
    bool IsSetUp = false;

  private:
    friend class VirtualList;
    int _index = -1;
    int _template = 0;
};

// Shows thousands of rows in a scroll view, with objects for those in view only. Rows may differ in height.
// With several columns it is a grid, in which each column goes down by itself.
class VirtualList final : public Component {
  public:
    // Fills an object from list.NewRow and answers it. None leaves a gap.
    using Builder = Delegate<VirtualRow*(VirtualList&, int)>;

    // After the scroll view, so that no row is missing where it has moved.
    static constexpr int Order = 1001;

    OptionalRef<ScrollView> view;  // none: the one on the same object
    std::vector<Asset<SceneObject>> templates;
    int32_t columns = 1;
    Padding padding;
    glm::vec2 gap{0, 0};
    bool fromBottom = false;  // row 0 is the lowest: for talk
    FIELDS(view, templates, columns, padding, gap, fromBottom);

    // A second time it logs an error and only sets the count.
    void Init(int count, Builder builder);
    bool IsInitialized() const { return bool(_builder); }
    int RowCount() const { return _count; }
    // Without reset the content stays where it is.
    void SetCount(int count, bool reset);
    // For one column: so many rows have come before row 0, and some may have gone at the other end. Those in
    // view stay where they are, and are not built again.
    void Prepend(int added, int count);

    // For the builder: an object of the template with this number or name.
    VirtualRow* NewRow(int number);
    VirtualRow* NewRow(std::string_view name);

    // Asks the builder again, if the row is in view.
    void Refresh(int row);
    void RefreshAll();
    // Its object has another height now.
    void RowSizeChanged(int row);
    // None when it is not in view.
    VirtualRow* RowAt(int row) const;

    // Puts the row this far behind the start of the viewport; one past the end is the last one.
    void GoTo(int row, float offset);
    void GoToStart() { GoTo(0, std::max(padding.top, padding.bottom)); }
    // Also where a finger has left it a little short of that.
    bool IsAtStart() const { return Offset() < 30; }
    glm::vec2 ContentPosition() const;
    void SetContentPosition(const glm::vec2& position);

    ScrollView* View() const;
    void OnLateUpdate() override;

  private:
    // The lengths of the rows of one column, gaps included, with quick sums.
    class Column {
      public:
        void Resize(size_t count, float length, bool atFront);
        void Set(size_t row, float length);
        float Length(size_t row) const { return _lengths[row]; }
        size_t Count() const { return _lengths.size(); }
        float Before(size_t row) const;
        // The row that lies there.
        size_t At(float place) const;

      private:
        void Add(size_t row, float length);
        std::vector<float> _lengths;
        std::vector<double> _sums;
    };
    struct Shown {
        int Row;
        Ref<VirtualRow> What;  // none for a gap
    };
    // A row that others must not move, and where it is behind the start of the viewport.
    struct Anchor {
        int Row = -1;
        float Place = 0;
    };

    Rectangle* Content() const;
    size_t ColumnCount() const { return columns > 1 ? size_t(columns) : 1; }
    Column& ColumnOf(int row) { return _columns[size_t(row) % ColumnCount()]; }
    float StartOf(int row);
    float GuessedLength() const;
    void ParkBeyondTheEnd();
    // How far the viewport begins behind the start of the content.
    float Offset() const;
    void SetOffset(float offset);
    float ViewLength() const;

    Anchor FindAnchor();
    void Hold(const Anchor& anchor);
    void FitContent();
    void PlaceRow(const Shown& shown);
    void Follow();
    void Build(Shown& shown);
    void Park(Shown& shown);
    void SwitchParkedOff();

    Builder _builder;
    int _count = 0;
    std::vector<Column> _columns;
    std::vector<Shown> _shown;
    std::vector<std::vector<Ref<VirtualRow>>> _parked;  // by template
    float _seenOffset = 0, _seenLength = -1;
    bool _building = false;
};

}
