/*
 * Draws the experience material's card and the level gauge. Each Setup of the gauge turns its
 * numbers into a level, an optional remainder and four optional fills, and Show alone writes them
 * to the screen. The card keeps the stack it was given, so its amount can be rewritten without a
 * new Setup.
 */
#include "features/equipment/buildup/BuildupViews.h"

#include <algorithm>

#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(ExperienceCardView);
COMPONENT(LvExpView);

namespace {

// From 0 to 1: 30 of 120 gives 0.25, and 150 of 120 stays at 1. A requirement below 1 counts as
// full, which also avoids a division by zero.
float Rate(int64_t experience, int64_t required) {
    return required < 1 ? 1 : std::clamp(float(double(experience) / double(required)), 0.0f, 1.0f);
}

float Rate(const LvExpView::Prediction& entry) { return Rate(entry.Experience, entry.RequiredExperience); }

// One piece raises one level at most, so a weapon may hold more than its level asks for.
int64_t Remaining(int64_t experience, int64_t required) {
    return std::max<int64_t>(required - experience, 0);
}

}

void ExperienceCardView::Setup(std::optional<Types::ExperienceMaterial> stack) {
    _model = stack;
    Object().SetActive(stack.has_value());
    if (!stack) return;
    const auto masterId = int32_t(stack->MasterExperienceMaterialId);
    if (const auto face = CardFace::Of(Types::ItemCategory::ExperienceMaterial, masterId)) SetFace(*face);
    UpdateAmountView();
}

void ExperienceCardView::UpdateAmountView() {
    if (!_model) return;
    // The action takes over the whole text, its visibility included; the plain way hides a
    // negative amount.
    if (AmountTextAction) return AmountTextAction(*_textAmount, *_model);
    _textAmount->SetText(std::to_string(_model->Amount));
    _textAmount->SetEnabled(_model->Amount >= 0);
}

void LvExpView::SetupAsMaxLevel(int32_t level) { Show(level, std::nullopt, {{{}, {}, {}, 1.0f}}); }

void LvExpView::Setup(int32_t level, int64_t experience, int64_t required) {
    Show(level, Remaining(experience, required), {Rate(experience, required)});
}

void LvExpView::Setup(int32_t currentLevel, const Prediction& before, const Prediction& after) {
    if (after.IsMaxLevel) return SetupAsMaxLevel(after.Level);
    // Within the level, 30 and then 70 of 100 fill the first layer to 0.7 and the second to 0.3.
    // Once a level is passed, the third is full and the fourth shows the rate in the new level.
    const bool staysInLevel = before.Level == currentLevel && after.Level == currentLevel;
    Show(after.Level, Remaining(after.Experience, after.RequiredExperience),
         staysInLevel ? Fills{Rate(after), Rate(before)} : Fills{{{}, {}, 1.0f, Rate(after)}});
}

void LvExpView::Show(int32_t level, std::optional<int64_t> remaining, const Fills& fills) {
    _textLv->SetText(std::to_string(level));
    _textExp->SetText(remaining ? Format("{0:N0}", *remaining) : "");
    // An empty remainder is neither above 0 nor equal to it, so exactly one of the three objects
    // shows for any remainder from 0 up or none.
    _expRoot->SetActive(remaining > 0);
    _expDueLabel->SetActive(remaining == 0);
    _expMaxLabel->SetActive(!remaining);
    for (size_t i = 0; i < fills.size(); ++i) {
        // An absent fill and a fill of 0 both hide the layer. The scene must supply at least four
        // layers, or at() throws.
        _layers.at(i)->Object().SetActive(fills[i] > 0);
        _layers[i]->SetAnchorMax({fills[i].value_or(0), 1});
    }
}

}
