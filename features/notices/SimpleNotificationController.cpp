#include <algorithm>
#include <deque>
#include <ranges>

#include "data/events/DialogEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Texts.h"
#include "features/notices/SimpleNotificationView.h"
#include "foundation/EventBus.h"
#include "platform/core/Log.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/Announcement.h"

namespace Tovanel::UI {

namespace {

using Events::SimpleNotificationEvent;

constexpr size_t MaxNotificationCount = 3;

// Why a card can't be played, or a fight not be joined.
bool IsOfTheFight(int32_t id) { return id / 1000000 == 80; }

// Shows the short notifications that anybody posts: the newest lowest, three at a time, and none is dropped.
// They make room for greater news in their place, and come again where nobody can have read them.
// Those of the fight have one of their own, which shows the latest alone: the others are of no use by then.
class SimpleNotificationController final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void OnStart() override {
        _activeViews.clear();
        _viewCache.clear();
        _parentTransform->DestroyChildren();
        // One more for the one that is being pushed out.
        for (size_t i = 0; i <= MostAtOnce(); ++i) {
            SimpleNotificationView& view = *Instantiate(_viewTemplate, _parentTransform.Get());
            view.Initialize(WhileAlive(*this, [this](SimpleNotificationView&) { ShowMessage(); }),
                            Bind<&SimpleNotificationController::OnHideView>(this));
            _viewCache.emplace_back(view);
        }
        Foundation::EventBus::Subscribe<SimpleNotificationEvent>(
            Bind<&SimpleNotificationController::OnReceiveMessage>(this));
    }

    void OnEnd() override {
        Foundation::EventBus::Unsubscribe<SimpleNotificationEvent>(
            Bind<&SimpleNotificationController::OnReceiveMessage>(this));
    }

    void OnUpdate() override {
        if (!IsCovered()) return ShowMessage();
        for (const View& view : _activeViews | std::views::reverse) {
            if (view->IsHided()) continue;
            if (!view->CanHaveBeenRead()) _notifications.push_front(view->Notification());
            view->Hide(false);
        }
    }

    FIELDS_AFTER(UIBehaviour, AS(_viewTemplate, "view"), _parentTransform, _ofTheFight);

  private:
    using View = Ref<SimpleNotificationView>;

    size_t MostAtOnce() const { return _ofTheFight ? 1 : MaxNotificationCount; }
    bool IsCovered() const { return !_ofTheFight && Announcement::IsAnyInTheBannersPlace(); }

    bool OnReceiveMessage(SimpleNotificationEvent& event) {
        const auto* const masterData = Data::MasterDataTable::Get();
        const int32_t id = event.MasterNotificationId;
        if (IsOfTheFight(id) != _ofTheFight) return true;
        if (const auto* row = masterData ? masterData->ExcelSimpleNotificationTable->Find(id) : nullptr) {
            Tell({id, Format(row->Message, event.FormatParameter)});
        } else {
            Log::Error(Format("Not found MasterSimpleNotificationId : {0}", id));
        }
        return true;
    }

    // Who hammers on a card is told once, for as long as he does, and who hammers on two is told of each.
    // Only the latest is not told again: what stands above it may no longer be true.
    void Tell(const SimpleNotification& notification) {
        if (_ofTheFight) _notifications.clear();
        std::erase(_notifications, notification);
        _notifications.push_back(notification);
        const auto views = _activeViews | std::views::reverse;
        const auto latest = std::ranges::find_if_not(views, [](const View& view) { return view->IsHided(); });
        if (latest != views.end() && (*latest)->Notification() == _notifications.front()) {
            _notifications.pop_front();
            (*latest)->Nod();
        }
        ShowMessage();
    }

    void ShowMessage() {
        const bool oneAppears =
            std::ranges::any_of(_activeViews, [](const View& view) { return view->IsShow(); });
        if (_notifications.empty() || _viewCache.empty() || oneAppears || IsCovered()) return;
        if (_activeViews.size() >= MostAtOnce()) _activeViews.front()->Hide(true);
        for (const View& older : _activeViews) older->Move();

        const View view = _activeViews.emplace_back(_viewCache.back());
        _viewCache.pop_back();
        view->Setup(std::move(_notifications.front()));
        _notifications.pop_front();
        view->Show();
    }

    void OnHideView(SimpleNotificationView& view) {
        std::erase(_activeViews, View(view));
        _viewCache.emplace_back(view);
        ShowMessage();
    }

    Asset<SimpleNotificationView> _viewTemplate;
    Ref<SceneObject> _parentTransform;
    bool _ofTheFight = false;

    // The oldest first.
    std::vector<View> _activeViews, _viewCache;
    std::deque<SimpleNotification> _notifications;
};

COMPONENT(SimpleNotificationController);

}

}
