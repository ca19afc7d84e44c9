#include <deque>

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

// Shows the short notifications that anybody posts: the newest lowest, three at a time, and none is dropped.
// They make room for greater news in their place.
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
        for (const View& view : _activeViews) {
            if (view->IsHided()) continue;
            // What has been read need not come again afterwards.
            std::erase(_messages, view->Message());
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
            std::string message = Format(row->Message, event.FormatParameter);
            // Who hammers on a card is told once more, not for half a minute.
            if (std::ranges::find(_messages, message) == _messages.end())
                _messages.push_back(std::move(message));
            ShowMessage();
        } else {
            Log::Error(Format("Not found MasterSimpleNotificationId : {0}", id));
        }
        return true;
    }

    void ShowMessage() {
        const bool oneAppears =
            std::ranges::any_of(_activeViews, [](const View& view) { return view->IsShow(); });
        if (_messages.empty() || _viewCache.empty() || oneAppears || Announcement::IsAnyInTheBannersPlace())
            return;
        if (_activeViews.size() >= MaxNotificationCount) _activeViews.front()->Hide(true);
        for (const View& older : _activeViews) older->Move();

        const View view = _activeViews.emplace_back(_viewCache.back());
        _viewCache.pop_back();
        view->Setup(std::move(_messages.front()));
        _messages.pop_front();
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
    std::deque<std::string> _messages;
};

COMPONENT(SimpleNotificationController);

}

}
