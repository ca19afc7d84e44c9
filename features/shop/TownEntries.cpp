/*
 * Makes the buttons in the field that lead to the shop or the gacha. A click asks for the player's
 * scenario summaries and turns them into a row of the mention table; that row and the seal on the
 * content decide between opening the menu and having the guide speak. A sign on the same object
 * reads the menu type from its entry and lays a lock over the button while that content is sealed.
 */
#include "features/shop/TownEntries.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/events/DialogEvents.h"
#include "features/menus/contents/FieldView.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "world/camera/HudCamera.h"
#include "world/mediators/Asking.h"
#include "world/mediators/menus/MentionInvokeMediator.h"
#include "world/mediators/quests/QuestGroupSummaryMediator.h"

namespace Tovanel::UI {

using App::AccountAgent;

size_t MenuEntry::ProgressIndex(std::span<const MentionParam> table,
                                std::span<const Types::QuestGroupSummary> summaries) {
    // Runs from the back, so the furthest chapter wins: rows 10, 20, 30 with summaries for 10 and
    // 20 give 1. Testing before the decrement lets the unsigned index stop at 0.
    for (size_t i = table.size(); i-- > 0;)
        if (std::ranges::count(summaries, table[i].questGroupId,
                               &Types::QuestGroupSummary::MasterQuestGroupId))
            return i;
    // The same value as a match in the first row, and also what an empty table gives, so callers
    // must check it against the size.
    return 0;
}

std::optional<Events::ContentType> MenuEntry::ToContentType(World::MenuType menuType) {
    if (menuType == World::MenuType::Shop) return Events::ContentType::ShopMenu;
    if (menuType == World::MenuType::Gacha) return Events::ContentType::GachaMenu;
    return std::nullopt;
}

void MenuEntry::OnCreated() { WireRoutine(*this, _button, Bind<&MenuEntry::OnClick>(this)); }

Routine<> MenuEntry::OnClick() {
    const std::optional<size_t> index = co_await RequestProgressIndex();
    // No index means that the summaries did not arrive, which is not the same as index 0.
    if (!index) co_return;
    if (IsGachable(*index)) co_return Open();
    // An empty table gets here with index 0 when the content is sealed, and then there is no
    // mention to show.
    if (*index >= _tableMentionParam.size()) co_return;
    World::Receiver<World::MentionInvokeMediator> guide;
    guide.Register();
    guide->RequestMentionInvokeShowHandler(_tableMentionParam[*index].mentionId);
}

Routine<std::optional<size_t>> MenuEntry::RequestProgressIndex() {
    const Waiting waiting;
    World::Receiver<World::QuestGroupSummaryMediator> quests;
    quests.Register();
    const auto summaries =
        co_await World::Loaded(Ask(quests->RequestQuestGroupSummaries, Types::QuestGroupCategory::Scenario));
    co_return summaries ? std::optional(ProgressIndex(_tableMentionParam, *summaries)) : std::nullopt;
}

// A row with a mention keeps the menu shut whatever the seal says. Mention 0, or no row at all,
// leaves the decision to the seal.
bool MenuEntry::IsGachable(size_t index) const {
    if (index < _tableMentionParam.size() && _tableMentionParam[index].mentionId != 0) return false;
    const std::optional<Events::ContentType> content = ToContentType(MenuType());
    return content && !AccountAgent::IsContentSealed(*content);
}

void MenuEntry::Open() const {
    PlayUISound(MenuType() == World::MenuType::Shop ? "OpenShopMenu" : "OpenGachaMenu");
    if (auto* field = Need(UIManager::Get()).GetUIBehaviour<FieldView>("ContentsUI"))
        field->OpenByMenuType(MenuType());
}

namespace {

class CallMenuType final : public MenuEntry {
  public:
    World::MenuType MenuType() const override { return _menuType; }

    FIELDS_AFTER(MenuEntry, _menuType);

  private:
    World::MenuType _menuType = World::MenuType::Shop;
};
COMPONENT(CallMenuType);

class CallGacha final : public MenuEntry {
  public:
    World::MenuType MenuType() const override { return World::MenuType::Gacha; }
};
COMPONENT(CallGacha);

// The sign in the town that carries such a button. While its menu is sealed a lock covers that, and tells
// what the menu's own card would.
class TownSign final : public Component {
  public:
    void OnCreated() override {
        Wire(_lock, WhileAlive(*this, [this] {
                 // Asked at the click, so the notice gives the reason that holds at that moment.
                 const App::ContentStop stop = AccountAgent::IsContentStop(Content());
                 Events::SimpleNotificationEvent::Post(stop.SimpleNotificationId, stop.FormatParameter);
             }));
    }
    void OnStart() override { Start(World::UseHudCamera(_canvas)); }
    // Read again on each update, so the lock follows a change of the seal without being told.
    void OnUpdate() override { _lock->Object().SetActive(AccountAgent::IsContentSealed(Content())); }

    FIELDS(_canvas, _lock);

  private:
    Events::ContentType Content() const {
        // Needs a MenuEntry on the same object, and one for the shop or the gacha: for another
        // menu the optional is empty and value() throws.
        return MenuEntry::ToContentType(Need(Object().Get<MenuEntry>()).MenuType()).value();
    }

    Ref<Canvas> _canvas;
    Ref<UIButton> _lock;
};
COMPONENT(TownSign);

}

}
