#pragma once

#include "features/equipment/jobs/JobModel.h"
#include "features/menus/gauges/StatusGauges.h"
#include "ui/cards/WeaponCardView.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// The large picture of a job, which slides in and out.
class JobBanner final : public ShowHideUIAnimation {
  public:
    void SetInformation(const JobModel& model) { _image->Setup(model.Assets->PreviewTexturePath); }

    FIELDS_AFTER(ShowHideUIAnimation, _image);

  private:
    Ref<AssetImage> _image;
};

// Two banners that take turns. A swipe or an arrow asks for the next job or the one before.
class JobBannerController final : public Component,
                                  public IJobChangeOperator,
                                  public IJobChangeViewer,
                                  public TakesPointerDown,
                                  public TakesPointerUp,
                                  public TakesSizeChange {
  public:
    void Initialize(const JobModel& model);
    void OfferOthers(bool areThere);
    void SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) override;

    void OnCreated() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnSizeChanged() override;

    FIELDS(_bannerHolder, _jobBannerTemplate, _nextButton, _previousButton, _receptionDistance,
           _receptionTime);

  private:
    void OnTapNextButton() { NextJob.Raise(this); }
    void OnTapPreviousButton() { PreviousJob.Raise(this); }

    Ref<SceneObject> _bannerHolder;
    Asset<JobBanner> _jobBannerTemplate;
    Ref<UIButton> _nextButton, _previousButton;
    // A swipe is at least so many centimetres long, in at most so many seconds.
    float _receptionDistance = 10, _receptionTime = 0.5f;

    Ref<JobBanner> _currentBanner, _oldBanner;
    int64_t _touchId = 0;
    double _pressedTime = 0;
};

// Icons, name, level and experience.
class JobOverviewController final : public Component, public IJobChangeViewer {
  public:
    void SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) override;

    FIELDS(_jobIcon, _rollType, _jobName, _level, _nextExpText, _expGauge);

  private:
    Ref<AssetImage> _jobIcon, _rollType;
    Ref<TextElement> _jobName, _level, _nextExpText;
    Ref<Gauge> _expGauge;
};

// Description, main weapon, status gauges and the classes that may be the main weapon.
class JobDetailController final : public Component, public IJobChangeViewer {
  public:
    Event<> OnClickWeaponCard;

    void SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) override;

    void OnCreated() override;
    void OnEnabled() override { _statusGauges->Reset(); }

    FIELDS(_descriptionText, _mainWeaponClasses, _weaponClassIconTemplate, _weaponCard, _weaponButton,
           _statusGauges);

  private:
    void ShowClasses(const std::vector<Types::WeaponClass>& classes);

    Ref<TextElement> _descriptionText;
    Ref<SceneObject> _mainWeaponClasses;
    Asset<SceneObject> _weaponClassIconTemplate;
    Ref<WeaponCardView> _weaponCard;
    Ref<UIButton> _weaponButton;
    Ref<CharacterParameterGaugeController> _statusGauges;
};

}
