#include "app/session/AccountAgent.h"
#include "data/events/Notices.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "features/social/characters/CharacterBarMiniView.h"
#include "features/social/characters/KnownCharacters.h"
#include "platform/core/Waits.h"
#include "platform/frame/Random.h"
#include "platform/scene/Calls.h"
#include "platform/system/Json.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/overlays/BriefBlock.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/UITextReference.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/CharacterProfileCacheMediator.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/social/RecommendedCharacterMediator.h"
#include "world/mediators/units/AreaCharactersMediator.h"

// The information panel's tab of friends: its pages are nodes, reached from a hub.
namespace Tovanel::UI {

namespace {

using App::AccountAgent;
using World::Receiver;

enum class PageType { Friend, Group, Area };

constexpr int32_t AreaUpdatedNotification = 210000000;

// A page with a list of players, which it reads again after each window that may have changed it.
class FriendContentState : public UIBehaviour {
  public:
    void TransitionToHub() { Transition(_toHub); }
    // The tab has been away.
    void OnReceiveReEnableNotify() { Reload(); }

    void OnCreated() override { WireWindow(_catalogButton, "CharacterCatalogUI"); }
    void OnStart() final { Reload(); }

    FIELDS_AFTER(UIBehaviour, _toHub, _gridView, AS(_goZeroContentsText, "zeroContents"), _catalogButton);

  protected:
    virtual void Reload() = 0;

    Routine<> Await(RoutineHandle loading) {
        co_await All(BlockBriefly(loading), BusyWhileSeen(_gridView->Object(), loading),
                     World::InTime(loading));
    }

    void WireWindow(const Ref<UIButton>& button, std::string key) {
        WireRoutine(button, [this, key] { return Visit(key, {}); });
    }

    void ShowModels(CharacterList models) {
        _models = std::move(models);
        ScrollListExt::Initialize(*_gridView, int32_t(_models.size()),
                                  Bind<&FriendContentState::OnGetItemByIndex>(this));
    }

    Ref<StaggeredGridView> _gridView;
    Ref<SceneObject> _goZeroContentsText;

  private:
    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        if (size_t(index) >= _models.size()) return nullptr;
        VirtualRow* const row = list.NewRow("CharacterBarMini");
        CharacterBarMiniView& bar = Need(row->Object().Get<CharacterBarMiniView>());
        bar.Setup(*_models[size_t(index)]);
        bar.OnClickAction = Bind<&FriendContentState::OnClickItem>(this);
        return row;
    }

    void OnClickItem(const SimpleProfilePlus& src) {
        // Whoever will stand there has not come.
        if (!src.Simple.CharacterId) return Reload();
        Start(Visit("CharacterProfileUI", src.Simple.CharacterId));
    }

    Routine<> Visit(std::string key, std::any order) {
        co_await OpenWindow(key, this, order);
        Reload();
    }

    UITransitionDestination _toHub;
    Ref<UIButton> _catalogButton;
    CharacterList _models;
};

// Whom the player follows, below one of the recommended.
class FriendState final : public FriendContentState {
  public:
    void OnCreated() override {
        FriendContentState::OnCreated();
        WireWindow(_ngListButton, "NgCharacterListUI");
    }

    void OnEnd() override { Unregister(_recommending, _following, _blocked, _area); }

    FIELDS_AFTER(FriendContentState, AS(_infoAreaText, "followCount"), _ngListButton);

  private:
    void Reload() override {
        // The page may have been left since it began.
        if (_setup.Running()) return Listen();
        if (AccountAgent::Get().IsTutorialCompleted()) _setup.Start(*this, Setup());
    }

    Routine<> Setup() {
        co_await Until(AccountAgent::HasCharacterInfo);
        Listen();
        co_await Await(_loading.Start(*this, Load()));
    }

    void Listen() {
        Register(_recommending, _following, _blocked, _area);
        _following.Hear(&World::FollowingCharacterMediator::NotifyFollowingList,
                        Bind<&FriendState::OnFollowsChange>(this));
        _blocked.Hear(&World::NgCharacterMediator::NotifyNgCharacterList, [this](const auto&) { Reload(); });
        // Else it would contradict what they bear over their heads.
        _area.Hear(&World::AreaCharactersMediator::NotifyCharacterUpdated, [this] {
            if (_gridView->Object().IsActiveInHierarchy()) Renew();
        });
    }

    Routine<> Load() {
        _recommendation.Start(*this, Recommend());
        // Asked for anew, "none" is not known.
        _goZeroContentsText->SetActive(false);
        if (_follows.empty()) _infoAreaText->SetText("");
        const auto followed = co_await Ask(_following->RequestFollowingList);
        if (!followed) co_return Events::NotifyNotLoaded();
        const auto& [profiles, most] = *followed;
        ShowFollows(profiles, most);
    }

    // Without a word or a wait: what has changed is told as news.
    void Renew() {
        if (!_follows.empty()) _following->RequestFollowingList({}, {});
        if (!_recommendation.Running()) _recommendation.Start(*this, RenewRecommended());
    }

    // Nobody waits for one, but a row is kept for him: pushed down when he comes, somebody else would be
    // under the player's finger.
    Routine<> Recommend() {
        _recommended.clear();
        auto asked = Ask(_recommending->RequestRecommendedSimpleProfiles).Within(World::AnswerSeconds);
        if (!asked.Ready()) ShowRecommended({});
        const auto recommended = co_await std::move(asked);
        if (recommended && !recommended->empty())
            co_return ShowRecommended((*recommended)[size_t(Random::Range(0, int32_t(recommended->size())))]);
        _recommended.clear();
        ShowRows();
    }

    // The same one, as he is now.
    Routine<> RenewRecommended() {
        if (_recommended.empty() || !_recommended.front()->Simple.CharacterId) co_return;
        Receiver<World::CharacterProfileCacheMediator> cache;
        cache.Register();
        const auto profiles =
            co_await Ask(cache->RequestSimpleProfileQuietly, GroupUtility::IdsOf(_recommended));
        if (!profiles || profiles->empty()) co_return;
        if (ToJson(profiles->front()) != ToJson(_recommended.front()->Simple))
            ShowRecommended(profiles->front());
    }

    void ShowRecommended(const Types::SimpleProfile& profile) {
        _recommended = {
            std::make_shared<SimpleProfilePlus>(SimpleProfilePlus{profile, /*TagRecommend*/ true})};
        ShowRows();
    }

    // He may follow somebody from elsewhere, as after a quest. Then another is recommended too.
    void OnFollowsChange(const std::vector<Types::SimpleProfile>& profiles, int64_t most) {
        const std::vector<int64_t> before = GroupUtility::IdsOf(_follows);
        ShowFollows(profiles, most);
        if (GroupUtility::IdsOf(_follows) != before) Reload();
    }

    void ShowFollows(const std::vector<Types::SimpleProfile>& profiles, int64_t most) {
        _follows = ListOf(profiles);
        _goZeroContentsText->SetActive(_follows.empty());
        _infoAreaText->Format(_follows.size(), most);
        ShowRows();
    }

    void ShowRows() {
        CharacterList models = _recommended;
        models.insert(models.end(), _follows.begin(), _follows.end());
        ShowModels(std::move(models));
    }

    Ref<UITextReferenceBind> _infoAreaText;
    Ref<UIButton> _ngListButton;
    Receiver<World::RecommendedCharacterMediator> _recommending;
    Receiver<World::FollowingCharacterMediator> _following;
    Receiver<World::NgCharacterMediator> _blocked;
    Receiver<World::AreaCharactersMediator> _area;
    // As they were last told, and at most one who is recommended or will be.
    CharacterList _follows, _recommended;
    RoutineSlot _setup, _loading, _recommendation;
};

// The others in the player's area.
class AreaState final : public FriendContentState {
  public:
    void OnCreated() override {
        FriendContentState::OnCreated();
        Wire(_updateButton, [this] { _setup.Start(*this, Setup(AreaUpdatedNotification)); });
    }

    FIELDS_AFTER(FriendContentState, _updateButton);

  private:
    void Reload() override {
        // For good, or the page would later open with those of a former place.
        _area.Register();
        _area.Hear(&World::AreaCharactersMediator::NotifyTeleportComplete,
                   [this] { _setup.Start(*this, Arrive()); });
        _setup.Start(*this, Setup({}));
    }

    Routine<> Setup(std::optional<int32_t> notification) {
        co_await Await(_loading.Start(*this, Load(notification)));
    }

    // Those who were near are elsewhere now. Nobody waits for the others, so touches go on.
    Routine<> Arrive() {
        _loading.Stop();
        _goZeroContentsText->SetActive(false);
        ShowModels({});
        co_await Until([this] {
            return IsEnable() && _gridView->Object().IsActiveInHierarchy() &&
                   GeneralInformationAdjuster::IsPageInView();
        });
        co_await World::InTime(_loading.Start(*this, Load({}, /*isQuiet*/ true)));
    }

    Routine<> Load(std::optional<int32_t> notification, bool isQuiet = false) {
        Receiver<World::CharacterProfileCacheMediator> cache;
        cache.Register();
        std::vector<int64_t> ids = AreaCharacterIds();
        std::erase(ids, AccountAgent::CurrentCharacterId());
        // Asked for anew, "none" is not known.
        _goZeroContentsText->SetActive(false);
        const auto& request = isQuiet ? cache->RequestSimpleProfileQuietly : cache->RequestSimpleProfile;
        const auto profiles = co_await Ask(request, ids);
        if (!profiles) co_return Events::NotifyNotLoaded();
        _goZeroContentsText->SetActive(ids.empty());
        ShowModels(ListOf(*profiles));
        if (notification) Events::SimpleNotificationEvent::Post(*notification);
    }

    Ref<UIButton> _updateButton;
    Receiver<World::AreaCharactersMediator> _area;
    RoutineSlot _setup, _loading;
};

// Leads on to the page that is chosen. For one without a node the graph waits here.
class FriendHubState final : public UIBehaviour {
  public:
    void OnStart() override { Start(RequestTransition()); }

    void TransitionTo(PageType type) {
        if (IsEnable() && !HasTransitionProcess()) Transition(_to.at(size_t(type)));
    }

    FIELDS_AFTER(UIBehaviour, _to);

  private:
    Routine<> RequestTransition();

    std::vector<UITransitionDestination> _to;  // by PageType
};

// The row of buttons that chooses the page.
class FriendStationaryState final : public UIBehaviour {
  public:
    PageType Page() const { return _pageType; }

    void OnReceiveNodeEnableNotify() {
        if (std::exchange(_nodeEnable, true)) return;
        if (auto* const page = GetCurrentNodeUIBehaviour<FriendContentState>())
            page->OnReceiveReEnableNotify();
    }
    void OnReceiveNodeDisableNotify() { _nodeEnable = false; }

    void OnCreated() override {
        _radioGroup->OnSelect += [this](RadioButton&, int32_t index) { ChangeViewTo(PageType(index)); };
    }

    FIELDS_AFTER(UIBehaviour, _radioGroup, AS(_pageGroup, "pages"));
    CALLS(OnReceiveNodeEnableNotify, OnReceiveNodeDisableNotify);

  private:
    void ChangeViewTo(PageType pageType) {
        _pageType = pageType;
        for (const auto& page : _pageGroup) page->SetActive(page == _pageGroup.at(size_t(pageType)));
        if (auto* const page = GetCurrentNodeUIBehaviour<FriendContentState>())
            return page->TransitionToHub();
        if (auto* const hub = GetCurrentNodeUIBehaviour<FriendHubState>()) hub->TransitionTo(pageType);
    }

    Ref<RadioGroup> _radioGroup;
    std::vector<Ref<SceneObject>> _pageGroup;  // by PageType
    PageType _pageType = PageType::Friend;
    bool _nodeEnable = true;
};

Routine<> FriendHubState::RequestTransition() {
    co_await NextFrame();
    TransitionTo(Need(FindUIBehaviour<FriendStationaryState>()).Page());
}

COMPONENT(FriendState);
COMPONENT(AreaState);
COMPONENT(FriendHubState);
COMPONENT(FriendStationaryState);

}

}
