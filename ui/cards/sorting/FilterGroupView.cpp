#include "ui/cards/sorting/FilterGroupView.h"

#include "data/events/DialogEvents.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/text/RichText.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Toggle.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(FilterGroupView);

namespace {

constexpr int32_t ChooseAtLeastOne = 130040100;
constexpr double FoldSeconds = 0.1;

// "<icon=Fire>" in a text.
struct Tag {
    size_t At, Length;
    std::shared_ptr<SpriteSheet> Sheet;
};

std::optional<Tag> FindTag(const std::string& text, std::string_view opening) {
    const size_t at = text.find(opening), end = text.rfind('>'), name = at + opening.size();
    if (at == std::string::npos || end == std::string::npos || end <= name) return std::nullopt;
    return Tag{at, end + 1 - at, SortFilter::SpriteAsset(text.substr(name, end - name))};
}

// A picture that is grey while it is off.
class FilterItemView final : public FilterItemViewBase {
  public:
    void OnCreated() override { Wire(_button, Bind<&FilterItemView::OnClick>(this)); }

    void Setup(const std::string& displayText, FilterValue::Item value) override {
        const std::shared_ptr<SpriteSheet> sheet = FindTag(displayText, "<icon=").value().Sheet;
        if (sheet && !sheet->Sprites.empty()) _icon->SetSprite(sheet->Sprites.front().Shared());
        _valueItem = value;
        SetValueDisable(value.disable);
    }

    void SetValueDisable(bool disable) override {
        _valueItem.disable = disable;
        _icon->SetColor(disable ? Color{0.5f, 0.5f, 0.5f, 1} : Color{1, 1, 1, 1});
        _chosenMark->SetActive(!disable);
        NotifyClickHandler();
    }

    FIELDS(_icon, _button, _chosenMark);

  private:
    void OnClick() { SetValueDisable(!_valueItem.disable); }

    Ref<Image> _icon;
    Ref<UIButton> _button;
    Ref<SceneObject> _chosenMark;
};
COMPONENT(FilterItemView);

class FilterItemViewWithCheckbox final : public FilterItemViewBase {
  public:
    void OnCreated() override { _toggle->Changed += Bind<&FilterItemViewWithCheckbox::OnValueChanged>(this); }

    void Setup(const std::string& displayText, FilterValue::Item value) override {
        std::string words = displayText;
        if (const std::optional<Tag> tag = FindTag(words, "<sprite=")) {
            _words->SetSprites(tag->Sheet);
            words.replace(tag->At, tag->Length, "<sprite=0>");
        }
        _words->SetText(std::move(words));
        _valueItem = value;
        SetValueDisable(value.disable);
    }

    void SetValueDisable(bool disable) override {
        _valueItem.disable = disable;
        _toggle->SetSilently(!disable);
        NotifyClickHandler();
    }

    FIELDS(_words, _toggle);

  private:
    void OnValueChanged(bool isOn) { SetValueDisable(!isOn); }

    Ref<RichText> _words;
    Ref<Toggle> _toggle;
};
COMPONENT(FilterItemViewWithCheckbox);

}

float PlaceInGrid(Rectangle& item, const Rectangle& content, size_t index, const FilterGroup& grid) {
    const size_t columns = size_t(std::max(1, grid.ColumnCount));
    const float gap = (content.Width() - 2 * grid.OffsetX - grid.ItemW * float(columns)) /
                      float(std::max<size_t>(1, columns - 1));
    const float top = (grid.ItemH + grid.SpaceY) * float(index / columns);
    item.SetInset(Edge::Left, grid.OffsetX + (gap + grid.ItemW) * float(index % columns), grid.ItemW);
    item.SetInset(Edge::Top, top, grid.ItemH);
    return top + grid.ItemH;
}

void FilterGroupView::OnCreated() {
    Wire(_gateButton, Bind<&FilterGroupView::OnClickGate>(this));
    Wire(_showAllButton, Bind<&FilterGroupView::OnClickShowAll>(this));
    Wire(_hideAllButton, Bind<&FilterGroupView::OnClickHideAll>(this));
}

void FilterGroupView::Setup(const FilterGroup& group, const FilterValue& value) {
    _id = group.id;
    _groupName->SetText(SortFilter::DisplayText(group.Name));
    for (size_t i = 0; i < group.Elements.size(); ++i) {
        const std::string text = SortFilter::DisplayText(group.Elements[i].Name);
        SceneObject& item = *Instantiate(FindTag(text, "<icon=") ? *_normalItemTemplate : *_checkItemTemplate,
                                         &_elements->Object());
        _openHeight = PlaceInGrid(Need(item.Get<Rectangle>()), *_elements, i, group);
        FilterItemViewBase& view = Need(item.Get<FilterItemViewBase>());
        view.Setup(text, value.Items[i]);
        view.NotifyClickHandler = Bind<&FilterGroupView::SwitchButtonSetup>(this);
        _itemViews.emplace_back(view);
    }
    _panel->SetFixed(1, _openHeight);
    SwitchButtonSetup();
}

FilterValue FilterGroupView::Value() const {
    FilterValue value{_id, {}};
    for (const Ref<FilterItemViewBase>& view : _itemViews) value.Items.push_back(view->ValueItem());
    return value;
}

auto FilterGroupView::AnalyzeSituation() const -> Situation {
    const size_t off = size_t(std::ranges::count(Value().Items, true, &FilterValue::Item::disable));
    return off == 0                   ? Situation::NoFilter
           : off == _itemViews.size() ? Situation::AllFilter
                                      : Situation::SomeFilter;
}

void FilterGroupView::SwitchButtonSetup() {
    const Situation situation = AnalyzeSituation();
    _showAllButton->SetInteractable(situation != Situation::NoFilter);
    _hideAllButton->SetInteractable(situation != Situation::AllFilter);
    for (size_t i = 0; i < _situationMarks.size(); ++i) _situationMarks[i]->SetActive(i == size_t(situation));
}

void FilterGroupView::SetAllDisabled(bool disable) {
    for (const Ref<FilterItemViewBase>& view : _itemViews) view->SetValueDisable(disable);
}

void FilterGroupView::OnClickGate() {
    // A group that hides everything must not be folded out of sight.
    if (_isOpen && AnalyzeSituation() == Situation::AllFilter)
        return Events::SimpleNotificationEvent::Post(ChooseAtLeastOne);
    _isOpen = !_isOpen;
    _arrow->SetLocalEuler({0, 0, _isOpen ? 0 : 180});
    _fold.Kill();
    _fold = Animate([this] { return Need(_panel->Object().Get<Rectangle>()).Height(); },
                    [this](float height) { _panel->SetFixed(1, height); }, _isOpen ? _openHeight : 0.0f,
                    FoldSeconds)
                .Target(this)
                .RealTime();
}

}
