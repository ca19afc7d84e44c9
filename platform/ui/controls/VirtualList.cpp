/*
 * Shows a long list with row objects for the part in view, and parks those that leave it, by
 * template, to be used again. Each column holds the lengths of its rows, guessed until they are
 * built, in a tree of sums that leads from a row to its place and back. Most changes remember an
 * anchor row with its place in view, change the lengths, and let Hold bring the anchor back there.
 * Follow then builds what has come into view. Offsets count from the end at which row 0 lies,
 * which fromBottom decides.
 */
#include "platform/ui/controls/VirtualList.h"

#include <algorithm>
#include <cmath>

#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/scene/Template.h"
#include "platform/ui/controls/ScrollView.h"

namespace Platform {

COMPONENT(VirtualRow);
COMPONENT(VirtualList);

// The sums are a binary indexed tree: the entry at i - 1 covers the i & -i rows that end with row
// i - 1. A change to row 2 of 8 goes to i = 3, 4 and 8, so three sums change and not all that
// follow.
void VirtualList::Column::Add(size_t row, float length) {
    for (size_t i = row + 1; i <= _sums.size(); i += i & -i) _sums[i - 1] += length;
}

// Known rows keep their lengths and new ones get the given one, at the front or at the end.
// Shrinking cuts at the end in both cases.
void VirtualList::Column::Resize(size_t count, float length, bool atFront) {
    if (atFront && count > _lengths.size())
        _lengths.insert(_lengths.begin(), count - _lengths.size(), length);
    _lengths.resize(count, length);
    _sums.assign(count, 0);
    for (size_t i = 0; i < count; ++i) {
        _sums[i] += _lengths[i];
        // Hands each finished sum to the next entry that contains it, which builds the tree in one
        // pass: entry 0 goes into 1, and 1 into 3.
        const size_t above = i + ((i + 1) & -(i + 1));
        if (above < count) _sums[above] += _sums[i];
    }
}

void VirtualList::Column::Set(size_t row, float length) {
    Add(row, length - _lengths[row]);
    _lengths[row] = length;
}

// The sum of the rows ahead of this one, without its own. For row 6 it adds the entries for i = 6,
// which are rows 4 and 5, and for i = 4, which are rows 0 to 3.
float VirtualList::Column::Before(size_t row) const {
    double sum = 0;
    for (size_t i = row; i > 0; i -= i & -i) sum += _sums[i - 1];
    return float(sum);
}

size_t VirtualList::Column::At(float place) const {
    // Takes ever smaller blocks of rows as long as they end at or before the place. With three
    // rows of 100 and a place of 150, the block of two is too long, the block of one fits, and the
    // answer is row 1. A place beyond the end gives the number of rows.
    double left = place;
    size_t row = 0, step = 1;
    while (step * 2 <= _sums.size()) step *= 2;
    for (; step > 0; step /= 2) {
        if (row + step > _sums.size() || _sums[row + step - 1] > left) continue;
        row += step;
        left -= _sums[row - 1];
    }
    return row;
}

ScrollView* VirtualList::View() const { return view ? view.Get() : Object().Get<ScrollView>(); }

Rectangle* VirtualList::Content() const {
    const ScrollView* const scroll = View();
    return scroll ? scroll->content.Get() : nullptr;
}

float VirtualList::ViewLength() const {
    const Rectangle* const viewport = View()->Viewport();
    return viewport ? viewport->Height() : 0;
}

// Rows are dealt out to the columns in turn: with 3 columns, row 7 has the index 7 / 3 = 2 in its
// column.
float VirtualList::StartOf(int row) {
    return (fromBottom ? padding.bottom : padding.top) + ColumnOf(row).Before(size_t(row) / ColumnCount());
}

// 0 where the starting edges of contents and viewport meet, and below 0 while the contents are
// pulled away from there into the view.
float VirtualList::Offset() const {
    const Rectangle* const areas[] = {Content()};
    const Rectangle& viewport = *View()->Viewport();
    const Bounds3 content = BoundsFrom(viewport.Object(), areas);
    return fromBottom ? viewport.Own().YMin() - content.Min().y : content.Max().y - viewport.Own().YMax();
}

void VirtualList::SetOffset(float offset) {
    const float way = offset - Offset();
    // A greater offset moves the contents up when it counts from the top, and down when it counts
    // from the bottom. Tiny differences from rounding do not move them.
    if (std::abs(way) > 0.01f) View()->ShiftContent({0, fromBottom ? -way : way});
}

void VirtualList::Init(int count, Builder builder) {
    // A second call changes the count only and keeps the first builder.
    if (IsInitialized()) {
        Log::Error(Object().Path() + ": the list is initialized already");
        return SetCount(count, false);
    }
    _builder = std::move(builder);
    if (Rectangle* const content = Content()) {
        // Rows that come or change below what is read do not move it.
        content->SetAnchors({content->AnchorMin().x, 1}, {content->AnchorMax().x, 1});
        content->SetPivot({content->Pivot().x, 1});
    }
    SetCount(count, true);
}

void VirtualList::SetCount(int count, bool reset) {
    _count = std::max(count, 0);
    if (!Content() || !View()->Viewport()) return;
    const size_t columnCount = ColumnCount();
    _columns.resize(columnCount);
    // Rounds up for the first columns: 7 rows in 3 columns make 9 / 3 = 3, 8 / 3 = 2 and 7 / 3 =
    // 2.
    for (size_t i = 0; i < columnCount; ++i)
        _columns[i].Resize((size_t(_count) + columnCount - 1 - i) / columnCount, GuessedLength(), fromBottom);
    ParkBeyondTheEnd();

    // Taken before the height changes and put back after it, unless a reset goes to the start.
    const glm::vec2 position = ContentPosition();
    FitContent();
    if (reset) {
        SetOffset(0);
    } else {
        Content()->SetAnchoredPosition(position);
    }
    Follow();
}

void VirtualList::Prepend(int added, int count) {
    // With several columns, new numbers could send rows to another column, away from their known
    // lengths.
    if (_columns.size() != 1) throw InvalidOperation("Only a list of one column can grow at its start");
    // Found with the old numbers and lengths, then renumbered, so that Hold brings the same row
    // back to the same place.
    Anchor anchor = FindAnchor();
    if (anchor.Row >= 0) anchor.Row += added;
    _count = std::max(count, 0);
    Column& column = _columns.front();
    // Grows at the front first, so that known lengths move along with their rows, and then fits
    // the end. With 10 rows, 5 added and a count of 12, it grows to 15 and drops the last 3.
    column.Resize(column.Count() + size_t(added), GuessedLength(), true);
    column.Resize(size_t(_count), GuessedLength(), false);
    for (Shown& shown : _shown) {
        shown.Row += added;
        if (shown.What) shown.What->_index = shown.Row;
    }
    ParkBeyondTheEnd();
    Hold(anchor);
    // What was being read has gone itself.
    if (anchor.Row >= _count) GoTo(_count - 1, 0);
    Follow();
}

// A row that fits its contents has no height before it is filled.
float VirtualList::GuessedLength() const {
    const Rectangle* const area =
        !templates.empty() && templates[0] ? templates[0]->Get<Rectangle>() : nullptr;
    // The gap is part of each stored length, so sums of lengths are places. FitContent takes off
    // the one behind the last row.
    return (area && area->Height() > 0 ? area->Height() : 100) + gap.y;
}

void VirtualList::ParkBeyondTheEnd() {
    for (Shown& shown : _shown)
        if (shown.Row >= _count) Park(shown);
    std::erase_if(_shown, [&](const Shown& shown) { return shown.Row >= _count; });
}

void VirtualList::FitContent() {
    // The longest column decides. The 0 also catches an empty one, which would come out as minus
    // the gap.
    float length = 0;
    for (const Column& column : _columns) length = std::max(length, column.Before(column.Count()) - gap.y);
    length += padding.top + padding.bottom;
    // A short talk stands at the bottom of its view.
    Content()->SetHeight(fromBottom ? std::max(length, ViewLength()) : length);
}

VirtualRow* VirtualList::NewRow(int number) {
    if (number < 0 || number >= int(templates.size()) || !templates[size_t(number)]) {
        Log::Error(Object().Path() + " has no row template " + std::to_string(number));
        return nullptr;
    }
    _parked.resize(templates.size());
    auto& parked = _parked[size_t(number)];
    while (!parked.empty()) {
        const Ref<VirtualRow> row = parked.back();
        parked.pop_back();
        // The object was destroyed while it was parked, so its entry is dropped and the next is
        // tried.
        if (!row) continue;
        row->Object().SetActive(true);
        return row.Get();
    }
    SceneObject* const object = Instantiate(*templates[size_t(number)], &Content()->Object());
    VirtualRow* const row = &GetOrAdd<VirtualRow>(*object);
    // Tells Park later to which template's store the row goes back.
    row->_template = number;
    object->SetActive(true);
    return row;
}

VirtualRow* VirtualList::NewRow(std::string_view name) {
    for (size_t i = 0; i < templates.size(); ++i)
        if (templates[i] && templates[i]->Name() == name) return NewRow(int(i));
    Log::Error(Object().Path() + " has no row template \"" + std::string(name) + "\"");
    return nullptr;
}

VirtualRow* VirtualList::RowAt(int row) const {
    auto* const found = FirstWith(_shown, &Shown::Row, row);
    return found ? found->What.Get() : nullptr;
}

// Leaves the object active. Follow switches off what is still parked when it ends, so a row that
// is taken again at once does not go off and on.
void VirtualList::Park(Shown& shown) {
    if (!shown.What) return;
    _parked.resize(std::max(_parked.size(), size_t(shown.What->_template) + 1));
    _parked[size_t(shown.What->_template)].push_back(shown.What);
    shown.What->_index = -1;
    shown.What = nullptr;
}

void VirtualList::SwitchParkedOff() {
    for (const auto& rows : _parked)
        for (const Ref<VirtualRow>& row : rows)
            if (row) row->Object().SetActive(false);
}

// The builder may return none, and the row then takes up the gap alone. An exception is logged
// here, so the other rows are still built.
void VirtualList::Build(Shown& shown) {
    const int row = shown.Row;
    float length = gap.y;
    try {
        shown.What = _builder(*this, row);
        if (shown.What) {
            shown.What->_index = row;
            // Comes before the layout, since with several columns it sets the width, on which the
            // height may depend.
            PlaceRow(shown);
            LayoutNow(shown.What->Object());
            length += shown.What->Object().Get<Rectangle>()->Height();
        }
    } catch (...) {
        Log::Exception(std::current_exception(), Object().Path() + " makes row " + std::to_string(row));
    }
    if (ColumnOf(row).Length(size_t(row) / ColumnCount()) != length)
        ColumnOf(row).Set(size_t(row) / ColumnCount(), length);
}

void VirtualList::PlaceRow(const Shown& shown) {
    Rectangle* const area = shown.What ? shown.What->Object().Get<Rectangle>() : nullptr;
    if (!area) return;
    area->SetInset(fromBottom ? Edge::Bottom : Edge::Top, StartOf(shown.Row), area->Height());
    if (ColumnCount() == 1) return;
    const float count = float(ColumnCount());
    // Contents 340 wide with 10 of padding on each side, gaps of 10 and 3 columns give (340 - 20 -
    // 20) / 3 = 100. Row 4 is in column 1 and starts at 10 + 110 = 120.
    const float width = (Content()->Width() - padding.left - padding.right - gap.x * (count - 1)) / count;
    area->SetInset(Edge::Left, padding.left + float(shown.Row % columns) * (width + gap.x), width);
}

// The first row that begins in view, or else one that reaches into it.
VirtualList::Anchor VirtualList::FindAnchor() {
    const float offset = Offset();
    Anchor anchor;
    for (const Shown& shown : _shown) {
        const float place = StartOf(shown.Row) - offset;
        // A row that begins in view beats one that begins before it, and among equals the one
        // nearest to the edge wins: of -20, 30 and 80 it is 30.
        const bool better =
            (place >= 0) != (anchor.Place >= 0) ? place >= 0 : std::abs(place) < std::abs(anchor.Place);
        if (anchor.Row < 0 || better) anchor = {shown.Row, place};
    }
    return anchor;
}

// Places all shown rows anew, since lengths ahead of them may have changed. An anchor 30 into the
// view whose start went from 500 to 560 moves the offset from 470 to 530, so it seems to stand
// still.
void VirtualList::Hold(const Anchor& anchor) {
    FitContent();
    for (const Shown& shown : _shown) PlaceRow(shown);
    if (anchor.Row >= 0 && anchor.Row < _count) SetOffset(StartOf(anchor.Row) - anchor.Place);
}

void VirtualList::Follow() {
    if (!_builder || !Content() || _building) return;
    // The builder runs inside this loop and may call the list, so the flag keeps a second Follow
    // from starting within the first.
    _building = true;
    // Each row may turn out to be of another height than was guessed, which lets others in.
    for (int round = 0; round < 20; ++round) {
        const float from = Offset(), to = from + ViewLength();
        const float start = fromBottom ? padding.bottom : padding.top;
        std::vector<int> wanted;
        for (size_t i = 0; i < _columns.size(); ++i) {
            const Column& column = _columns[i];
            // Begins with the row that holds the near edge of the view and stops at the first that
            // starts at or beyond the far one.
            for (size_t at = column.At(std::max(from - start, 0.0f)); at < column.Count(); ++at) {
                const int row = int(at * ColumnCount() + i);
                if (StartOf(row) >= to) break;
                wanted.push_back(row);
            }
        }
        const auto isWanted = [&](int row) { return std::ranges::find(wanted, row) != wanted.end(); };
        for (Shown& shown : _shown)
            if (!isWanted(shown.Row)) Park(shown);
        std::erase_if(_shown, [&](const Shown& shown) { return !isWanted(shown.Row); });
        // Taken before new rows are built, so that it is one that stays in view and its place is
        // still the one seen.
        const Anchor anchor = FindAnchor();
        bool added = false;
        for (const int row : wanted) {
            if (std::ranges::find(_shown, row, &Shown::Row) != _shown.end()) continue;
            Shown shown{row, nullptr};
            Build(shown);
            _shown.push_back(shown);
            added = true;
        }
        // Nothing new means that no length has changed in this round, and the choice of rows
        // stands.
        if (!added) break;
        Hold(anchor);
    }
    SwitchParkedOff();
    _building = false;
    _seenOffset = Offset();
    _seenLength = ViewLength();
}

void VirtualList::OnLateUpdate() {
    if (!_builder || !Content()) return;
    // A talk keeps to the lower edge of a view that changes its height. What has sprung back from beyond it
    // until now would coast on.
    if (fromBottom && ViewLength() != _seenLength) {
        View()->Stop();
        FitContent();
        // Uses the offset from before the view changed its height, cut to what can now be
        // scrolled.
        SetOffset(std::clamp(_seenOffset, 0.0f, std::max(Content()->Height() - ViewLength(), 0.0f)));
    }
    // Whatever moved the contents, a finger, a bar or code, shows here as another offset.
    if (Offset() != _seenOffset || ViewLength() != _seenLength) Follow();
}

void VirtualList::Refresh(int row) {
    auto* const shown = FirstWith(_shown, &Shown::Row, row);
    if (!shown || _building) return;
    const Anchor anchor = FindAnchor();
    // Keeps Follow from running within the builder, where it could erase from the shown rows while
    // one of them is being rebuilt.
    _building = true;
    // Parked first, so that the builder can get the same object back from NewRow.
    Park(*shown);
    Build(*shown);
    _building = false;
    Hold(anchor);
    Follow();
}

void VirtualList::RefreshAll() {
    // A copy, since each refresh may change the shown rows. One that has left them by its turn is
    // passed over.
    const std::vector<Shown> shown = _shown;
    for (const Shown& one : shown) Refresh(one.Row);
}

void VirtualList::RowSizeChanged(int row) {
    const VirtualRow* const shown = RowAt(row);
    if (!shown) return;
    // Found while the old length still counts, so that it keeps the place that is seen now.
    const Anchor anchor = FindAnchor();
    ColumnOf(row).Set(size_t(row) / ColumnCount(), shown->Object().Get<Rectangle>()->Height() + gap.y);
    Hold(anchor);
    Follow();
}

void VirtualList::GoTo(int row, float offset) {
    if (!_count || !Content()) return;
    row = std::clamp(row, 0, _count - 1);
    // A view that still coasts would carry the contents away from the row.
    View()->Stop();
    // Rows that come into view may be of another height than was guessed.
    for (int round = 0; round < 3; ++round) {
        const float most = std::max(Content()->Height() - ViewLength(), 0.0f);
        // The offset says how far into the view the row begins: a start of 500 and an offset of 30
        // scroll to 470. Near the end the row comes to lie further in, since the contents go no
        // further.
        SetOffset(std::clamp(StartOf(row) - offset, 0.0f, most));
        Follow();
    }
}

glm::vec2 VirtualList::ContentPosition() const {
    return Content() ? Content()->AnchoredPosition() : glm::vec2(0);
}

void VirtualList::SetContentPosition(const glm::vec2& position) {
    if (!Content()) return;
    Content()->SetAnchoredPosition(position);
    // Follows now and not with the next late update, so the rows for the new place are there on
    // return.
    Follow();
}

}
