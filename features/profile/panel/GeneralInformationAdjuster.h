#pragma once

#include <optional>

#include "platform/motion/Animation.h"
#include "platform/scene/Singletons.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Tovanel::UI {

using namespace Platform;

struct BackKeyEvent;

// The handle of the information panel: a drag sets the panel's height, a double tap collapses or expands it.
class GeneralInformationAdjuster final : public SingletonComponent<GeneralInformationAdjuster>,
                                         public TakesPointerDown,
                                         public TakesBeginDrag,
                                         public TakesDrag,
                                         public TakesEndDrag {
  public:
    // The edge of its parent from which the panel hangs; its pivot is there.
    ENUM(Anchor, (Top, 0), (Bottom, 1));

    // More of the panel shows than before.
    Event<> Opened;

    // As a double tap does.
    void AutoResize();
    // Draws out a panel that is no taller than it was at first.
    void OpenForReading();
    // As a tap on the tab that is being read does.
    void OpenOrPushBack();
    // By the player, who then reads it.
    bool IsDrawnOut() const { return _target->Height() > _restHeight; }
    // Whether the player sees more of it than its tabs: it may be collapsed, or behind a menu or a skit. One
    // that unfolds is seen once it has: a tap on a tab also changes the page.
    static bool IsPageInView();
    // For a time, after which it is as tall as before, unless the player has left it open.
    void PutAway();
    void BringBack();
    // Puts it away at once, before it has been seen.
    void StartCollapsed();

    void OnCreated() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    FIELDS(_anchor, AS(_minAnchorHeight, "minHeight"), _openHeight, AS(_maxAnchorHeight, "maxHeight"),
           _readingHeight, _target, AS(_easeType, "ease"));

  private:
    static constexpr double DoubleClickTime = 0.3, ResizeSeconds = 0.3;

    struct Drag {
        int64_t PointerId;
        float BeginY, OriginRectHeight;
    };

    bool OnBackKey(BackKeyEvent& key);
    // False unless it is drawn out.
    bool PushBack();
    float YOf(const PointerEvent& event) const;
    void ResizeTo(float height);

    Anchor _anchor = Anchor::Top;
    // Nothing rests between the least height and the open one, where a row would be cut in half.
    float _minAnchorHeight = 0, _openHeight = 0, _maxAnchorHeight = 0, _readingHeight = 0;
    Ref<Rectangle> _target;
    Ease _easeType = Ease::OutCubic;

    float _originHeight = 0, _nextDoubleClickHeight = 0;
    float _restHeight = 0;    // where the player finds it here
    float _formerHeight = 0;  // before it was put away
    std::optional<double> _lastClickTime;
    std::optional<Drag> _drag;
    Animation _tweenerOpenClose;
    bool _unfolds = false;  // the latest of them, from the tabs alone
};

}
