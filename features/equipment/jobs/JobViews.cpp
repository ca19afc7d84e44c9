/*
 * Shows the focused job in three views that are fed through SetInformation: a banner that changes
 * places with the one before, an overview with level and experience, and details with weapon,
 * gauges and weapon classes. The banner view also turns a flick into NextJob or PreviousJob and
 * leaves the choice of the job to the listeners.
 */
#include "features/equipment/jobs/JobViews.h"

#include "platform/frame/Clock.h"
#include "platform/scene/Template.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/UiText.h"
#include "ui/widgets/Wire.h"
#include "ui/widgets/helpers/UIFlickOperation.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

COMPONENT(JobBanner);
COMPONENT(JobBannerController);
COMPONENT(JobOverviewController);
COMPONENT(JobDetailController);

// At the last level.
constexpr int32_t NoValueText = 10000010;

void JobBannerController::OnCreated() {
    Wire(_nextButton, Bind<&JobBannerController::OnTapNextButton>(this));
    Wire(_previousButton, Bind<&JobBannerController::OnTapPreviousButton>(this));
}

void JobBannerController::Initialize(const JobModel& model) {
    if (!_currentBanner) _currentBanner = Instantiate(_jobBannerTemplate, _bannerHolder.Get());
    _currentBanner->SetInformation(model);
    _currentBanner->Object().SetSiblingIndex(_bannerHolder->ChildCount() - 1);
    // The heights are read only once the layout has set them.
    AfterLayout(Bind<&JobBannerController::OnSizeChanged>(this));
}

// A single job has no reel below it: on a tall screen there is more room than its picture fills.
void JobBannerController::OnSizeChanged() {
    const float height = Need(Object().Get<Rectangle>()).Height();
    for (const auto& banner : {_currentBanner, _oldBanner}) {
        if (!banner) continue;
        const float own = Need(banner->Object().Get<Rectangle>()).Height();
        // Grows to fill the height but does not shrink: 900 of room for a banner of 600 gives 1.5,
        // while 400 of room leaves it at 1.
        banner->Object().SetLocalScale(glm::vec3(std::max(height / own, 1.0f)));
    }
}

void JobBannerController::OfferOthers(bool areThere) {
    for (const auto& button : {_nextButton, _previousButton}) button->Object().SetActive(areThere);
}

void JobBannerController::SetInformation(IJobChangeOperator*, const JobModel& model, bool fromLeft) {
    // Two banners take turns: the shown one becomes the old one, and the other is filled anew, or
    // made at the first change. Initialize must have run before, or there is no old banner to give
    // way.
    std::swap(_currentBanner, _oldBanner);
    Initialize(model);
    _oldBanner->GiveWayTo(*_currentBanner, fromLeft);
}

void JobBannerController::OnPointerDown(PointerEvent& event) {
    // A later press replaces the touch, so only the latest one can become a flick.
    _touchId = event.Id;
    _pressedTime = Clock::RealTime();
}

void JobBannerController::OnPointerUp(PointerEvent& event) {
    if (event.Id != _touchId || Clock::RealTime() - _pressedTime > _receptionTime) return;
    const float way = event.Position.x - event.PressPosition.x;
    // The test for 0 matters where the reception distance is 0: a plain tap would otherwise raise
    // NextJob.
    if (way == 0 || std::abs(way) < UIFlickOperation::CentimeterToPixel(_receptionDistance)) return;
    (way > 0 ? PreviousJob : NextJob).Raise(this);
}

void JobOverviewController::SetInformation(IJobChangeOperator*, const JobModel& model, bool) {
    _jobIcon->Setup(model.Assets->JobIcon.Shared());
    _rollType->Setup(model.Assets->RollTypeIcon.Shared());
    _jobName->SetText(model.Name);
    _level->SetText(std::to_string(model.Level));
    // NextExp is 0 at the last level, where a fixed text replaces the number.
    _nextExpText->SetText(model.NextExp > 0 ? Format("{0:N0}", model.RemainingExp())
                                            : UiText::Format(UiTextType::UiCommonText, NoValueText));
    _expGauge->RunTo(model.ExpRatio());
}

void JobDetailController::OnCreated() {
    Wire(_weaponButton, WhileAlive(*this, [this] { OnClickWeaponCard.Raise(); }));
}

void JobDetailController::SetInformation(IJobChangeOperator*, const JobModel& model, bool) {
    _descriptionText->SetText(model.Description);
    _weaponCard->Object().SetActive(model.MainWeapon != nullptr);
    if (model.MainWeapon) _weaponCard->SetupCard(model.MainWeapon->MasterWeaponId());
    _statusGauges->SetGaugeParameter(model.StatusParameter);
    ShowClasses(model.EquippableMainWeaponClasses);
}

void JobDetailController::ShowClasses(const std::vector<Types::WeaponClass>& classes) {
    SceneObject& row = *_mainWeaponClasses;
    // Icons are reused: the row only grows, and those beyond the classes are hidden. If 5 icons
    // exist and 3 classes come, the last two turn inactive.
    row.SetActive(!classes.empty());
    while (size_t(row.ChildCount()) < classes.size()) Instantiate(*_weaponClassIconTemplate, &row);
    const CardModelBuilder& cards = Need(CardModelBuilder::Get());
    for (size_t index = 0; SceneObject* const icon : row.Children()) {
        icon->SetActive(index < classes.size());
        if (index < classes.size())
            Need(Need(icon->ChildByName("Icon")).Get<Image>())
                .SetSprite(cards.GetWeaponClassSprite(classes[index]).Icon.Shared());
        ++index;
    }
}

}
