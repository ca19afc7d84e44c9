/*
 * Draws a weapon card from its model, or a silhouette when the player does not own it. Each full
 * SetupCard keeps one order: first the fields for the cost correction, then the model, whose setup
 * redraws the card and its cost, then the level, and last ShowOwned. ShowOwned has to be last
 * because it covers parts that the redraw has just set. Views for the anima are kept and reused
 * from one setup to the next.
 */
#include "ui/cards/WeaponCardView.h"

#include "platform/core/Log.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(AnimaView);
COMPONENT(WeaponCardViewBase);
COMPONENT(WeaponCardView);

namespace {

CardModelBuilder& Builder() { return Need(CardModelBuilder::Get()); }

}

void AnimaView::ShowAll(SceneObject& root, std::span<const Data::Anima> animas,
                        std::vector<Ref<AnimaView>>& views, const Delegate<void(AnimaView&)>& created) {
    // All views are hidden first and then taken again one by one, so those left over from a longer
    // list stay hidden. Counts of 2 and 1 take the views 0 to 2.
    UsualUtility::HideAll(views);
    size_t index = 0;
    for (const Data::Anima& anima : animas) {
        for (int32_t i = 0; i < anima.Count; ++i) {
            // Has to be read before the next statement, which may add a view and moves the index
            // on. It keeps `created` to one call for each new view.
            const bool isNew = index == views.size();
            AnimaView& view =
                UsualUtility::RecycleInstantiate(views, index++, Builder().AnimaViewTemplate(), root);
            if (isNew) created(view);
            view.Setup(anima.Element);
            view.SetIsEnable(anima.Element != Types::Element::Normal);
        }
    }
}

void AnimaView::Setup(Types::Element element) {
    _element = element;
    // Normal looks up no symbol, so a reused view keeps its former sprite, and ShowAll passes
    // false to SetIsEnable for it.
    if (element != Types::Element::Normal)
        _animaImage->SetSprite(Builder().GetElementVisualInfo(element).SmallSymbol.Shared());
}

void WeaponCardViewBase::SetupCardModel(int32_t masterWeaponId) {
    std::shared_ptr<WeaponCardModel> model = Builder().GetWeaponCardModel(masterWeaponId);
    if (!model) return Log::Error(Format("weapon's data is broken. masterWeaponId<{0}>", masterWeaponId));
    SetupCardModel(std::move(model));
}

void WeaponCardViewBase::SetupCardModel(std::shared_ptr<WeaponCardModel> model) {
    // A null model changes nothing here, and the model set before stays.
    if (!model) return;
    // Stored before the two calls below, since both read the model from the field.
    _cardModel = std::move(model);
    UpdateView();
    ShowIcon();
}

void WeaponCardViewBase::ShowIcon() {
    if (!_cardModel) return HideIcon();
    SetIcon(_cardModel->WeaponIconPath());
}

void WeaponCardViewBase::UpdateView() {
    if (!_cardModel) return HideIcon();
    const WeaponCardModel::CardVisualData& visual = _cardModel->Visual;
    _costFrame->SetSprite(visual.EpCostFrame);
    _requireAnimaFrame->SetSprite(visual.AnimaFrame);
    SetVisual({visual.CardBackground, visual.CardFrame, visual.Category});
    // The cost and the anima are read from the model without another check, so they rely on the
    // one at the top.
    UpdateCost();
    UpdateAnima(*_requireAnimaRoot, _cardModel->RequireAnimas(), _requireAnimaInstances);
}

void WeaponCardViewBase::UpdateCost() { _costText->SetText(std::to_string(_cardModel->FatalSkillCost())); }

void WeaponCardViewBase::UpdateAnima(SceneObject& root, std::span<const Data::Anima> animas,
                                     std::vector<Ref<AnimaView>>& views) {
    // An entry with the count 0 draws no view, so a list of nothing but such entries hides the
    // whole area.
    _requireAnimaParent->SetActive(
        std::ranges::any_of(animas, [](const Data::Anima& anima) { return anima.Count > 0; }));
    AnimaView::ShowAll(root, animas, views, Bind<&WeaponCardViewBase::OnCreateAnimaView>(this));
}

void WeaponCardView::SetupCard(int32_t masterWeaponId) {
    // The speciality and the correction of an earlier setup stay in their fields, and this flag
    // alone keeps them out of the cost.
    _showReduceEpCost = false;
    SetupCardModel(masterWeaponId);
    SetupLevel(0);
    ShowOwned(true);
}

void WeaponCardView::SetupCard(std::shared_ptr<WeaponCardModel> model) {
    SetupCard(std::move(model), 0, true);
}

void WeaponCardView::SetupCard(std::shared_ptr<WeaponCardModel> model, int32_t level, bool isOwned) {
    _showReduceEpCost = false;
    SetupCardModel(std::move(model));
    // A card that is not owned passes 0, which hides its level.
    SetupLevel(isOwned ? level : 0);
    ShowOwned(isOwned);
}

void WeaponCardView::SetupCard(std::shared_ptr<WeaponCardModel> model, int32_t level, bool isSpecialityWeapon,
                               int32_t costCorrection) {
    // These three are set before the model because its setup already draws the cost from them.
    _showReduceEpCost = true;
    _isSpecialityWeapon = isSpecialityWeapon;
    _costCorrection = costCorrection;
    SetupCardModel(std::move(model));
    SetupLevel(level);
    ShowOwned(true);
}

void WeaponCardView::SetupLevel(int32_t level) {
    _levelParent->SetActive(level >= 1);
    if (level >= 1) _levelText->SetText(std::to_string(level));
}

void WeaponCardView::UpdateCost() {
    const bool isCorrected = _showReduceEpCost && (_isSpecialityWeapon || _costCorrection != 0);
    int32_t cost = _cardModel->FatalSkillCost();
    // A speciality weapon costs 0 whatever the correction. Otherwise the correction is added and
    // the sum stops at 0: a cost of 3 with -5 gives 0, and with 1 gives 4.
    if (isCorrected) cost = _isSpecialityWeapon ? 0 : std::max(0, cost + _costCorrection);
    ShowCost(cost, isCorrected);
}

void WeaponCardViewBase::ShowCost(int32_t cost, bool isCorrected) {
    _costText->SetText(std::to_string(cost));
    const UIPreloadResources& fonts = Need(UIPreloadResources::Get());
    _costText->SetFont(fonts.FontStandard_D_SDF.Shared());
    // The green material marks any corrected cost, also one that was raised.
    _costText->SetMaterial(
        (isCorrected ? fonts.FontStandard_D_SDF_GreenMaterial : fonts.FontStandard_D_SDF_DefaultMaterial)
            .Shared());
}

void WeaponCardView::ShowOwned(bool isOwned) {
    SetSilhouette(!isOwned);
    _unknownMark->SetEnabled(!isOwned);
    _costFrame->SetEnabled(isOwned);
    _costText->SetEnabled(isOwned);
    _category->SetEnabled(isOwned);
    // An owned card keeps the background and frame that UpdateView has set. Nothing here brings
    // them back after a silhouette, so the model has to be set up again first.
    if (isOwned) return;
    const UnknownCardSprite& unknown = Builder().GetUnknownCardSprite();
    SetBackground(unknown.Background.Shared());
    SetFrame(unknown.Frame.Shared());
    // UpdateAnima may have just shown this area, so it is hidden again.
    _requireAnimaParent->SetActive(false);
}

}
