/*
 * Shows a deck model as card views: one fixed main view, and lead and sub views that are reused by
 * position and made or destroyed as the counts change. Lead frames and slot captions follow the
 * number of lead views, so the cards are set up first and the layout is done last. A staggered
 * refresh animation may follow. The job's icon, name and level are filled separately from master
 * data.
 */
#include "features/equipment/deck/WeaponDeckView.h"

#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/Template.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

COMPONENT(WeaponDeckSlotNameView);
COMPONENT(WeaponDeckJobInfoView);
COMPONENT(WeaponDeckView);

namespace {

constexpr int32_t JobLevelFormatId = 10050004;

// Trims from the end: of seven parts with a count of five, the last two go and the first five keep
// their places.
template <class T>
void DestroyBeyond(std::vector<Ref<T>>& parts, size_t count) {
    for (; parts.size() > count; parts.pop_back()) {
        // Switched off first, so the part is already inactive when the content is laid out,
        // whenever the object itself goes.
        parts.back()->Object().SetActive(false);
        Destroy(&parts.back()->Object());
    }
}

}

// Goes from the job to its visual kit, so a result also proves that the job has a row.
const Data::JobVisualTable::JobVisualRecord* FindJobVisual(int32_t masterJobId) {
    const auto& tables = Data::Master();
    const auto* const job = tables.JobTable->Find(masterJobId);
    return job ? tables.JobVisualTable->Find(job->VisualKitId) : nullptr;
}

void WeaponDeckSlotNameView::Setup(const std::vector<Types::WeaponClass>& equippableMainWeaponClasses,
                                   size_t leadSlotCount) {
    // Icons are added below, so those of the last call must go first or they would pile up.
    Cleanup();
    const CardModelBuilder& cards = Need(CardModelBuilder::Get());
    for (const Types::WeaponClass weaponClass : equippableMainWeaponClasses) {
        const SceneObject& icon = *Instantiate(*_weaponClassIconTemplate, _mainWeaponClassRoot.Get());
        Need(icon.GetBelow<Image>(Inactive::Include))
            .SetSprite(cards.GetWeaponClassSprite(weaponClass).Icon.Shared());
    }
    // Captions are switched, not made: with four of them and a count of two, slots 0 and 1 show
    // and 2 and 3 are hidden.
    for (size_t slot = 0; SceneObject* const caption : _leadSlots->Children())
        caption->SetActive(slot++ < leadSlotCount);
}

void WeaponDeckJobInfoView::Setup(int32_t masterJobId, int32_t level) {
    const auto* const visual = FindJobVisual(masterJobId);
    for (Graphic* part : std::initializer_list<Graphic*>{&*_jobIcon, &*_jobLevelText, &*_jobNameText})
        part->SetEnabled(visual);
    if (!visual) return;
    _jobIcon->SetSprite(visual->JobIcon.Shared());
    _jobLevelText->SetText(UiText::Format(UiTextType::UiWeaponDeckText, JobLevelFormatId, level));
    // Needs no null check, since a visual is found only through this same row.
    _jobNameText->SetText(Data::Master().JobTable->Find(masterJobId)->Name);
    const std::shared_ptr<Material> material = _jobNameText->OwnMaterial();
    material->SetColor(Id("_UnderlayColor"), visual->JobTextUnderlayColor);
    material->SetColor(Id("_GlowColor"), visual->JobTextGlowColor);
}

void WeaponDeckView::ApplyDeckModel(std::shared_ptr<WeaponDeckModel> editDeckModel, bool playAnimation) {
    _editDeckModel = std::move(editDeckModel);
    _mainWeaponView->SetupCard(_editDeckModel->MainWeapon());
    ShowCards(_editDeckModel->LeadWeapons(), _leadWeaponViews, *_leadHolder);
    ShowCards(_editDeckModel->SubWeapons(), _subWeaponViews, *_subHolder);

    // Read after ShowCards, when there is one view for each lead card.
    const size_t leads = _leadWeaponViews.size();
    DestroyBeyond(_leadWeaponFrames, leads);
    while (_leadWeaponFrames.size() < leads)
        _leadWeaponFrames.emplace_back(Instantiate(_leadWeaponFrameTemplate, _frameHolder.Get()));
    _slotNameView->Setup(_editDeckModel->Terms().EquippableMainWeaponClasses, leads);

    LayoutNow(_deckScrollRect->content->Object());
    if (playAnimation) _refresh.Start(*this, PlayRefreshAnimation());
}

void WeaponDeckView::ShowCards(const DeckCards& cards, std::vector<Ref<DeckCardView>>& views,
                               SceneObject& holder) {
    DestroyBeyond(views, cards.size());
    // Only new views are adopted; those kept were adopted when they were made. A kept view may be
    // given a different card below, so a view does not stand for a card from one call to the next.
    while (views.size() < cards.size())
        Adopt(*views.emplace_back(Instantiate(_weaponCardViewTemplate, &holder)));
    for (size_t i = 0; i < cards.size(); ++i) {
        views[i]->SlotIndex = int32_t(i);
        views[i]->SetupCard(cards[i]);
    }
}

void WeaponDeckView::Adopt(DeckCardView& view) {
    view.SetScrollRect(*_deckScrollRect);
    view.DraggableObject().ForwardTo(*this);
}

std::vector<Ref<DeckCardView>> WeaponDeckView::Views() const {
    // Main, then leads, then subs. The refresh animation takes its delays from this order.
    std::vector views{_mainWeaponView};
    views.insert(views.end(), _leadWeaponViews.begin(), _leadWeaponViews.end());
    views.insert(views.end(), _subWeaponViews.begin(), _subWeaponViews.end());
    return views;
}

DeckCardView* WeaponDeckView::FindView(const DeckCard& card) const {
    // Compares the card objects themselves, so two cards with the same weapon are told apart.
    for (const Ref<DeckCardView>& view : Views())
        if (view->EditModel().get() == &card) return view.Get();
    return nullptr;
}

float WeaponDeckView::RefreshDelay(int32_t index) const {
    // At least one, as it divides below. With five per row, index 7 waits 7 / 5 * 0.05 + 2 * 0.02
    // = 0.11 seconds; the row part grows with each card, not by whole rows.
    const int32_t perRow = std::max(_cardPerRow, 1);
    return float(index) / float(perRow) * RefreshCardRowSpeed +
           float(index % perRow) * RefreshCardColumnSpeed;
}

Routine<> WeaponDeckView::PlayRefreshAnimation() {
    const Busy busy;
    for (const Ref<DeckCardView>& view : Views()) view->BodyAnimation().Hide();
    co_await Frames(2);
    int32_t index = 0;
    // The views are listed again, since the deck may have changed during the two frames.
    for (const Ref<DeckCardView>& view : Views())
        view->BodyAnimation().Play("Refresh", PlayMode::Play, RefreshDelay(index++));
    // The index now equals the number of views. With eleven of them, five per row, the overlay
    // stays another 0.13 seconds.
    co_await Seconds(RefreshDelay(index));
}

}
