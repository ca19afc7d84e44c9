/*
 * Turns events on missions, drops and harvests into toasts that stack up, the newest in the lowest
 * place. The handlers queue what ToastFor makes of an event, and one coroutine takes the queue
 * toast by toast, moving the older ones up before each. A toast keeps its own time and destroys
 * itself, so the controller's references to it may be dead and are checked before use. While
 * something greater is shown the whole group fades out, new toasts wait, and the texts change to
 * their late form once nobody can see it.
 */
#include <deque>

#include "features/notices/Toasts.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasAnimations.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Plate.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/widgets/Announcement.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

namespace {

using namespace Events;
using namespace Foundation;

// Distances are units of the canvas, the rest seconds. The lists go by the enumerations of ToasterInfo.
struct ToasterViewSettings {
    struct BackgroundStyleInfo {
        Shades Fill, Edge;
        FIELDS(Fill, Edge);
    };
    struct BalloonStyleInfo {
        FontStyle FontStyles = FontStyle::Normal;
        Color TextColor;
        int32_t TextId = -1;  // none: no balloon
        FIELDS(FontStyles, TextColor, TextId);
    };

    // Counts the toast that is about to appear: with 3, two older ones stay beside it.
    int32_t maxViewCount = 3;
    float viewHeight = 60, viewHideLocalX = -100;
    // The two named speeds are durations in seconds as well: a greater value makes the movement
    // slower.
    float viewHideSpeed = 0.2414f, viewShowDuration = 3, viewShowInterval = 0.5f, viewSortSpeed = 0.5f;
    std::vector<BackgroundStyleInfo> backgroundStyles;
    std::vector<BalloonStyleInfo> balloonStyles;
    std::vector<Asset<Sprite>> categorySprites;
    FIELDS(maxViewCount, viewHeight, viewHideLocalX, viewHideSpeed, viewShowDuration, viewShowInterval,
           viewSortSpeed, backgroundStyles, balloonStyles, categorySprites);
};

// Behind greater news, or below a window.
bool AreOutOfPlace() {
    // There may be no blocker at all; then the announcements alone decide.
    const UIBlocker* const blocker = UIBlocker::Get();
    return Announcement::IsAnyShown() || (blocker && blocker->IsShown());
}

// One toast. It goes by itself when its time is over, or when it is pushed out.
class ToasterView final : public Component {
  public:
    void Show(const ToasterViewSettings& settings, const ToasterInfo& info) {
        // Kept as a pointer for the later movements, so the settings must outlive the toast.
        _settings = &settings;
        // The lists need an entry for each value of their enumeration that occurs: at() throws if
        // one is too short.
        const auto& background = settings.backgroundStyles.at(size_t(info.Background));
        const auto& balloon = settings.balloonStyles.at(size_t(info.Balloon));
        _background->SetFill(background.Fill);
        _background->SetEdge(background.Edge);
        _categoryImage->SetSprite(settings.categorySprites.at(size_t(info.Kind)).Shared());
        _lateDescription = info.LateDescription;
        Describe(info.Description);
        _balloonText->Object().SetActive(balloon.TextId >= 0);
        _balloonText->SetText(UiText::Format(UiTextType::UiToasterText, balloon.TextId, info.CurrentProgress,
                                             info.NecessaryProgress));
        _balloonText->SetStyle(balloon.FontStyles);
        _balloonText->SetColor(balloon.TextColor);
        _animation->Show();
        Start(Last(settings.viewShowDuration));
    }

    // The controller calls this each frame while the group is invisible, so it must bear
    // repetition.
    void TellLate() { Describe(_lateDescription); }

    // Replaces only an earlier rise. A toast that is leaving sideways goes on leaving.
    void Sort(float toY) {
        _sortTweener.Kill();
        _sortTweener = Move(1, toY, _settings->viewSortSpeed).Ease(Ease::InSine);
    }

    void Hide() {
        // Both the toast's own time and the controller can ask for this. The second call must do
        // nothing, or the object would be destroyed twice.
        if (std::exchange(_isHiding, true)) return;
        AnimateAlpha(*_canvasGroup, 0, _settings->viewHideSpeed);
        // The fading takes equally long, so the toast is gone from sight when it is destroyed.
        Move(0, _settings->viewHideLocalX, _settings->viewHideSpeed).OnComplete([this] {
            Destroy(&Object());
        });
    }

    FIELDS(_background, _categoryImage, _descriptionText, _balloonText, _canvasGroup, _animation,
           _maxTextWidth);

  private:
    void Describe(const std::string& description) {
        _descriptionText->SetText(description);
        // The width follows the text up to the limit: with 640, a text that prefers 500 gets 500,
        // and one that prefers 900 gets 640.
        _descriptionText->GetRectangle().SetWidth(
            std::min(_descriptionText->PreferredWidth(), _maxTextWidth));
    }

    // Its time stands still while it can't be seen, for so long that it is still news then.
    Routine<> Last(double seconds) {
        // Twice the time is the limit, seen or not. With 3 seconds, a toast seen for 1, covered
        // for 4 and seen for 1 more goes after 6, though it has been visible for only 2.
        const double latest = Clock::GameTime() + 2 * seconds;
        for (; seconds > 0 && Clock::GameTime() < latest; co_await NextFrame()) {
            if (!AreOutOfPlace()) seconds -= Clock::GameDelta();
        }
        Hide();
    }

    // Along one axis, so that it can rise and leave at once.
    ValueAnimation<float> Move(int axis, float to, double seconds) {
        Rectangle& rectangle = _background->GetRectangle();
        // Reads the other coordinate afresh at each step. A position remembered from the start
        // would undo what a movement along the other axis has done meanwhile.
        const auto set = [&rectangle, axis](float value) {
            glm::vec2 position = rectangle.AnchoredPosition();
            position[axis] = value;
            rectangle.SetAnchoredPosition(position);
        };
        return Animate([&rectangle, axis] { return rectangle.AnchoredPosition()[axis]; }, set, to, seconds)
            .Target(this);
    }

    Ref<Plate> _background;
    Ref<Image> _categoryImage;
    Ref<TextElement> _descriptionText, _balloonText;
    Ref<CanvasGroup> _canvasGroup;
    Ref<UIAnimation> _animation;
    float _maxTextWidth = 640;

    const ToasterViewSettings* _settings = nullptr;  // of the controller above it
    std::string _lateDescription;
    Animation _sortTweener;
    // Is not set back: a toast is destroyed after use, and each message gets a new one.
    bool _isHiding = false;
};

// A stack of short messages on missions and on what was picked up, in the order of their events. It makes
// room for whatever is announced meanwhile.
class ToasterViewController final : public UIBehaviour, public IUpdatableBehaviour {
    using Self = ToasterViewController;

  public:
    // Each subscription here needs its counterpart in OnEnd, with the same handler.
    void OnStart() override {
        EventBus::Subscribe<MissionProgressUpdateEvent>(
            Bind<&Self::OnEvent<MissionProgressUpdateEvent>>(this));
        EventBus::Subscribe<MissionClearEvent>(Bind<&Self::OnEvent<MissionClearEvent>>(this));
        EventBus::Subscribe<ConsumeDropItemCompleteEvent>(
            Bind<&Self::OnEvent<ConsumeDropItemCompleteEvent>>(this));
        EventBus::Subscribe<PlayerObtainHarvestItemEvent>(Bind<&Self::OnHarvest>(this));
    }

    void OnEnd() override {
        EventBus::Unsubscribe<MissionProgressUpdateEvent>(
            Bind<&Self::OnEvent<MissionProgressUpdateEvent>>(this));
        EventBus::Unsubscribe<MissionClearEvent>(Bind<&Self::OnEvent<MissionClearEvent>>(this));
        EventBus::Unsubscribe<ConsumeDropItemCompleteEvent>(
            Bind<&Self::OnEvent<ConsumeDropItemCompleteEvent>>(this));
        EventBus::Unsubscribe<PlayerObtainHarvestItemEvent>(Bind<&Self::OnHarvest>(this));
    }

    void OnUpdate() override {
        // A full fade takes 0.15 seconds of unscaled time, whatever the game's speed. A frame of
        // 0.015 seconds changes the alpha by 0.1.
        const float step = float(Clock::UnscaledDelta() / FadeSeconds);
        _group->SetAlpha(std::clamp(_group->Alpha() + (AreOutOfPlace() ? -step : step), 0.0f, 1.0f));
        // Only at zero are the texts exchanged, so that nobody sees them change. Toasts still
        // waiting get their late text too, as their news will be older when they appear.
        if (_group->Alpha() > 0) return;
        for (ToasterInfo& toast : _pendings) toast.Description = toast.LateDescription;
        for (const Ref<ToasterView>& toast : _toasterInstances)
            if (toast) toast->TellLate();
    }

    FIELDS_AFTER(UIBehaviour, _settings, _toasterViewPrefab, _toasterRoot, _group);

  private:
    // The type of the event chooses the ToastFor that is called. No toast comes back for an event
    // that is not worth one, and the queue stays as it was.
    template <class TEvent>
    bool OnEvent(TEvent& event) {
        if (auto toast = ToastFor(event)) {
            _pendings.push_back(std::move(*toast));
            // A running coroutine finds the new toast by itself. It still runs during the pause
            // after the last toast, so the interval is kept for late arrivals too.
            if (!_updateHandler.Running()) _updateHandler.Start(*this, ShowPendings());
        }
        return true;
    }

    // One event can carry several materials, and each gets its own toast. They are no events
    // themselves, but OnEvent takes whatever has a ToastFor.
    bool OnHarvest(PlayerObtainHarvestItemEvent& event) {
        for (HarvestObtainedFoodMaterialInfo& material : event.FoodMaterialInfos) OnEvent(material);
        return true;
    }

    Routine<> ShowPendings() {
        while (!_pendings.empty()) {
            // Checked before each toast, so that a window opened halfway through the queue holds
            // back the rest.
            co_await Until([] { return !AreOutOfPlace(); });
            MakeRoom();
            ToasterView& toast = *Instantiate(_toasterViewPrefab, _toasterRoot.Get());
            toast.Show(_settings, _pendings.front());
            // Only after Show, which reads the front by reference.
            _pendings.pop_front();
            _toasterInstances.emplace_front(toast);
            co_await Seconds(_settings.viewShowInterval);
        }
    }

    void MakeRoom() {
        // Toasts that went by themselves leave dead references. They must go first, or they would
        // take up places and be called below.
        std::erase_if(_toasterInstances, [](const Ref<ToasterView>& toast) { return !toast; });
        int32_t place = 0;
        for (const Ref<ToasterView>& toast : _toasterInstances) {
            // The lowest place is left free for the new toast. With a height of 60 and a count of
            // 3, the newest goes to 60, the next to 120, and the third is pushed out.
            if (++place < _settings.maxViewCount) {
                toast->Sort(_settings.viewHeight * float(place));
            } else {
                toast->Hide();
            }
        }
    }

    static constexpr double FadeSeconds = 0.15;

    ToasterViewSettings _settings;
    Asset<ToasterView> _toasterViewPrefab;
    Ref<SceneObject> _toasterRoot;
    Ref<CanvasGroup> _group;

    std::deque<ToasterInfo> _pendings;
    std::deque<Ref<ToasterView>> _toasterInstances;  // the newest first
    RoutineSlot _updateHandler;
};

// For whoever works on the toasts' look: posts one sample event each time its trigger is set.
// Nothing uses it yet.
class ToasterViewTester final : public Component {
  public:
    ENUM(SampleKind, (MissionProgress, 0), (MissionClear, 1), (DropItem, 2), (Harvest, 3));

    bool trigger = false, isNew = false, isLevelUp = false;
    SampleKind kind = SampleKind::MissionProgress;
    Types::ItemCategory category = Types::ItemCategory::FoodMaterial;
    int32_t masterId = 1, amount = 1, total = 3;
    FIELDS(trigger, isNew, isLevelUp, kind, category, masterId, amount, total);

    void OnUpdate() override {
        // Taking the trigger back at once makes it one event for each time it is set.
        if (!std::exchange(trigger, false)) return;
        switch (kind) {
            case SampleKind::MissionProgress:
                // Shows nothing if amount equals total, since ToastFor leaves that step to the
                // mission's clearing.
                return EventBus::Post(MissionProgressUpdateEvent{masterId, amount, total});
            case SampleKind::MissionClear:
                return EventBus::Post(MissionClearEvent{masterId});
            case SampleKind::DropItem:
                return EventBus::Post(
                    ConsumeDropItemCompleteEvent{isLevelUp, isNew, amount, total, category, masterId});
            case SampleKind::Harvest:
                return EventBus::Post(PlayerObtainHarvestItemEvent{{{isNew, amount, masterId, total}}});
        }
    }
};

COMPONENT(ToasterView);
COMPONENT(ToasterViewController);
COMPONENT(ToasterViewTester);

}

}
