#pragma once

#include "network/records/Schedules.h"
#include "platform/text/TextElement.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

// How long it is still open, or when it opens. None where that is not to be told, or it never opens again.
std::optional<std::string> ScheduleBadgeText(const std::optional<Types::EventSchedule>& schedule);

inline bool IsStopped(const Types::ContentStop& stop) {
    return stop.ContentStopState != Types::ContentStopState::Opened;
}

// The banner of a shop or a gacha, which follows the clock: ui/shop/offers/Banner.
class OfferBanner : public Component {
  public:
    void OnCreated() override;
    void OnUpdate() override { BuildLayout(); }

    FIELDS(_viewBanner, _textName, _imageSuspend, _imageDisable, _button, _badge, _textTimeLeft);

  protected:
    void Show(const std::string& name, const std::string& picture,
              const std::optional<Types::EventSchedule>& schedule, const Types::ContentStop& stop);
    virtual void OnClick() = 0;

  private:
    void BuildLayout();

    Ref<AssetRawImage> _viewBanner;
    Ref<TextElement> _textName, _textTimeLeft;
    Ref<SceneObject> _imageSuspend, _imageDisable, _badge;
    Ref<UIButton> _button;

    std::optional<Types::EventSchedule> _schedule;
    bool _isStopped = false;
};

}
