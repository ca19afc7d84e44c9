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

// Why a card can't be played now is of no use later.
bool IsOfTheMoment(int32_t id) { return id / 10000 == 8000; }

// Shows the short notifications that anybody posts: the newest lowest, three at a time, and none is dropped.
// They make room for greater news in their place, and come again where nobody can have read them.
class SimpleNotificationController final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    void OnStart() override {
        _activeViews.clear();
        _viewCache.clear();
        _parentTransform->DestroyChildren();
        // One more for the one that is being pushed out.
        for (size_t i = 0; i <= MaxNotificationCount; ++i) {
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
        if (!Announcement::IsAnyInTheBannersPlace()) return ShowMessage();
        for (const View& view : _activeViews | std::views::reverse) {
            if (view->IsHided()) continue;
            const SimpleNotification& notification = view->Notification();
            if (!view->CanHaveBeenRead() && !IsOfTheMoment(notification.Id))
                _notifications.push_front(notification);
            view->Hide(false);
        }
    }

    FIELDS_AFTER(UIBehaviour, AS(_viewTemplate, "view"), _parentTransform);

  private:
    using View = Ref<SimpleNotificationView>;

    bool OnReceiveMessage(SimpleNotificationEvent& event) {
        const auto* const masterData = Data::MasterDataTable::Get();
        const int32_t id = event.MasterNotificationId;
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
        if (_notifications.empty() || _viewCache.empty() || oneAppears ||
            Announcement::IsAnyInTheBannersPlace())
            return;
        if (_activeViews.size() >= MaxNotificationCount) _activeViews.front()->Hide(true);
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

    // The oldest first.
    std::vector<View> _activeViews, _viewCache;
    std::deque<SimpleNotification> _notifications;
};

COMPONENT(SimpleNotificationController);

}

}
