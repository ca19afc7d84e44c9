#include "features/chat/talk_tab/ChatStreamState.h"
#include "features/social/DescriptionOrders.h"
#include "ui/cards/RecordExtensions.h"

namespace Tovanel::UI {

namespace {

using World::TalkType;

constexpr int64_t Minute = 60'000;

// The stream of a channel that has one room only.
template <TalkType Channel>
class PublicChatStream : public ChatStreamState {
  public:
    PublicChatStream() { _talkValue = {Channel}; }

    void Cleanup() override {
        ChatStreamState::Cleanup();
        _talkValue = {Channel};
    }
    void OnStart() override {
        ChatStreamState::OnStart();
        _setup.Start(*this, SetupRoutine({Channel}));
    }
    void OnEnd() override {
        StopFollowing();
        ChatStreamState::OnEnd();
    }
};

struct AreaChatStreamBehaviour final : PublicChatStream<TalkType::Area> {};

// Posts that look for members pass through it too, but do not stay.
class WorldChatStreamBehaviour final : public PublicChatStream<TalkType::World> {
  public:
    // Nothing uses it yet.
    void OnClickCloseButton() { TransitionToHub(); }
    CALLS(OnClickCloseButton);

  private:
    void OnVisible(bool visible) override {
        if (!visible) DropPostsOlderThan(Minute);
    }
};

// The posts that look for members, for a player without a party. It leads on as soon as there is one.
class PartyOfferListState final : public PublicChatStream<TalkType::Recruitment>,
                                  public IPartyDescriptionOrderGet {
  public:
    PartyDescriptionOrder GetPartyDescriptionOrder() override { return {}; }

    void OnCreated() override {
        PublicChatStream::OnCreated();
        Wire(_backButton, Bind<&PartyOfferListState::OnClickBack>(this));
    }
    void OnStart() override {
        using Parties = World::PartyCacheMediator;
        _parties.Register();
        for (const auto joined : {&Parties::NotifyPartyAccept, &Parties::NotifyPartyCreate})
            _parties.Hear(joined, Bind<&PartyOfferListState::OnJoined>(this));
        _search.Start(*this, OfferToCreate());
        PublicChatStream::OnStart();
    }
    void OnEnd() override {
        _parties.Unregister();
        PublicChatStream::OnEnd();
    }

    FIELDS_AFTER(ChatStreamState, AS(_backButton, "back"), AS(_createButton, "create"));

  private:
    // Only to who is known to have no party.
    Routine<> OfferToCreate() {
        _createButton->Object().SetActive(false);
        const auto party = co_await Ask(_parties->RequestPartyMyAffiliation);
        _createButton->Object().SetActive(party && !*party);
    }

    void OnVisible(bool visible) override {
        if (!visible) DropPostsOlderThan(30 * Minute);
    }
    void OnJoined(const Types::PartyGroup& party) { Tab().ChangeViewTo(PartyGroupExt::TalkValue(&party)); }
    void OnClickBack() {
        DropPostsOlderThan(30 * Minute);
        Cleanup();
        Tab().ChangeViewTo(std::nullopt);
    }

    Ref<UIButton> _backButton, _createButton;
    World::Receiver<World::PartyCacheMediator> _parties;
    RoutineSlot _search;
};

COMPONENT(AreaChatStreamBehaviour);
COMPONENT(WorldChatStreamBehaviour);
COMPONENT(PartyOfferListState);

}

}
