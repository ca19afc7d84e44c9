/*
 * Turns server answers and notifications into changes to one lazily built node of currency bags,
 * and tells listeners the new totals. A reader gets a loaded bag at once; otherwise the caller
 * waits in an asker list while the server is asked, and is answered from the bag once it is
 * filled. Guild coin, ticket and material changes pass through one chronicle, as do their loaded
 * bags, so that a load and a change that overlap are both known to it. Spending requests store the
 * remaining amount first and then hand the answer to the caller. The bought currency differs: its
 * total lives in the purchase store, and the bag is written from the store's update event.
 */
#include <algorithm>

#include "account/PurchaseUtil.h"
#include "app/session/SceneDirector.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/records/RecordConverters.h"
#include "features/belongings/Askers.h"
#include "features/equipment/OwnedWeapons.h"
#include "features/equipment/WeaponGrowth.h"
#include "foundation/Chronicle.h"
#include "network/ServerTime.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/holdings/CurrencyHoldings.h"
#include "world/ecs/sequencers/GuildCoinBagSequencer.h"
#include "world/ecs/sequencers/TicketBagSequencer.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/currency/PlayerGuildCoinBagMediator.h"
#include "world/mediators/currency/PlayerTicketBagMediator.h"
#include "world/mediators/currency/RozizIvuvoBagMediator.h"

namespace World {

namespace {

using namespace Types;
namespace PurchaseUtil = App::PurchaseUtil;

// For the master id of a currency that has none, and the expiry of one that has none.
constexpr int32_t None = -1;

// Keeps guild coins, tickets, experience materials and the bought currency. What costs any of them passes
// through here, so that the holdings are right before the screen has its answer.
class CurrencyBagEngine : public Engine,
                          public Steps<GuildCoinBagUpdateInformation, TicketBagUpdateInformation> {
    using Self = CurrencyBagEngine;

  public:
    using Engine::Engine;

    // Server notifications are joined with +=, next to whatever else listens, while the request
    // delegates are assigned, so this engine is the one that answers them. The balance
    // subscription is not made here but in FollowBalance, once a total is known.
    void RegisterMediators() override {
        _coinServer.NotifyObtainGuildCoin += Bind<&Self::UpdateCoinAmount>(this);
        _ticketServer.NotifyObtainTicket += Bind<&Self::OnReceiveObtainTicketNotify>(this);
        _materialServer.NotifyObtainExperienceMaterial += Bind<&Self::AddOrUpdateExperienceMaterial>(this);
        _balanceServer.NotifyRozizIvuvoUpdateHandler += Bind<&Self::OnReceiveRozizIvuvoUpdateNotify>(this);

        _currencies.RequestPlayerCurrencyItem = Bind<&Self::OnReceiveCurrencyItemRequest>(this);
        _currencies.NotifyPlayerCurrencyExpire = Bind<&Self::OnReceiveCurrencyExpireNotify>(this);
        _coins.RequestGuildCoinBag = Bind<&Self::GetGuildCoinNum>(this);
        _tickets.RequestTicketBag = Bind<&Self::GetTicketBag>(this);
        _materials.RequestExperienceMaterialBag = Bind<&Self::GetExperienceMaterialBag>(this);
        _materials.RequestPredictConsumeExperienceMaterialResult =
            Bind<&Self::OnReceivePredictConsumeExperienceMaterialResultRequest>(this);
        _materials.RequestPlayerConsumeExperienceMaterial =
            Bind<&Self::OnReceivePlayerConsumeExperienceMaterialRequest>(this);
        _paying.RequestGachaDraw = Bind<&Self::OnReceiveGachaDrawRequest>(this);
        _paying.RequestFriendTeleport = Bind<&Self::OnReceiveFriendTeleportRequest>(this);
        _paying.RequestShopContentPurchase = Bind<&Self::OnReceiveShopContentPurchaseRequest>(this);
    }

    // FollowBalance subscribes through free functions of PurchaseUtil, so the subscription is not
    // tied to this engine's life. The method and object bound here must stay the same as there, or
    // the store would keep a callback into an engine that is gone.
    void Dispose() override { PurchaseUtil::UnsubscribeUpdateBalance(Bind<&Self::OnUpdateBalance>(this)); }

    // Each condition reads its own field of info, so the field that matches the condition must be
    // filled. Any other condition changes nothing. All three amounts are totals after the event
    // and not differences, which is what UpdateCoinAmount expects.
    void Step(GuildCoinBagUpdateInformation& info, int condition) override {
        switch (condition) {
            case GuildCoinBagStep::QuestAcceptanceResourceResultUpdate:
                return UpdateCoinAmount(Need(info.QuestAcceptanceResourceResult).Amount);
            case GuildCoinBagStep::QuestContinueResourceResultUpdate:
                return UpdateCoinAmount(Need(info.QuestContinueResourceResult).Amount);
            case GuildCoinBagStep::MissionReward:
                return UpdateCoinAmount(Need(info.ObtainedGuildCoin).AfterGuildCoin);
        }
    }

    void Step(TicketBagUpdateInformation& info, int condition) override {
        // Generic so that it can take either result, as long as it has a MasterId and an Amount.
        // An empty MasterId ends in UpdateTicket without a change.
        const auto update = [this](const auto& left) { UpdateTicket(left.MasterId, left.Amount); };
        switch (condition) {
            case TicketBagStep::QuestAcceptanceResourceResultUpdate:
                return update(Need(info.questAcceptanceResourceResult));
            case TicketBagStep::QuestContinueResourceResultUpdate:
                return update(Need(info.questContinueResourceResult));
        }
    }

  private:
    // Builds the node on first use and keeps it, so later calls give the same bags. Code that must
    // not create bags as a side effect tests _bags itself, as UpdateExpireGuildCoint and the
    // growth prediction do.
    CurrencyRelatedBagNode& Bags() {
        if (!_bags) _bags = _factory.Build(PlayerId());
        return *_bags;
    }

    // Leaves both expiry values at None. UpdateCoinAmount raises the handler itself because it has
    // a revoking amount and an expiry to pass on.
    void Notify(ItemCategory category, int64_t masterId, int64_t num) {
        _currencies.NotifyCurrencyItemHandler.Raise(category, int32_t(masterId), num, None, None);
    }

    // Brings every category to the same answer of amount, next revoking amount and next expiry.
    // Guild coins fill all three; the others send None for the last two. Tickets and materials
    // first make sure that the bag is loaded, then look up the one stack.
    void OnReceiveCurrencyItemRequest(ItemCategory category, int32_t masterId,
                                      PlayerCurrencyItemResponse success, FailedResponse failed) {
        const auto answer = [=](int64_t num) { success(num, None, None); };
        // A null stack means that the player holds none of it, which is an answer of 0 and not a
        // failure.
        const auto answerStack = [=](const auto* stack) { answer(stack ? stack->Amount : 0); };
        switch (category) {
            case ItemCategory::GuildCoin:
                return GetGuildCoinNum(success, failed);
            case ItemCategory::Ticket:
                return GetTicketBag(
                    [=, this](const std::vector<Ticket>&) {
                        // The list that was passed in is ignored: the lookup goes to the bag,
                        // which the load has filled by the time this runs.
                        answerStack(Bags().TicketBag->FindTicket(masterId));
                    },
                    failed);
            case ItemCategory::ExperienceMaterial:
                return GetExperienceMaterialBag(
                    [=, this](const std::vector<ExperienceMaterial>&) {
                        answerStack(Bags().ExperienceMaterialBag->TryGetMaterial(masterId));
                    },
                    failed);
            case ItemCategory::RozizIvuvo:
                return OnReceiveRozizIvuvoBagRequest(answer, failed);
            default:
                Log::Info(Format("Unimplemented : {0}", category));
                // An unknown category still gets an answer, so the caller is not left waiting.
                return answer(0);
        }
    }

    // Guild coins are the one category acted on here. Tickets are accepted without a log line, and
    // anything else is logged.
    void OnReceiveCurrencyExpireNotify(ItemCategory category) {
        if (category == ItemCategory::GuildCoin) return UpdateExpireGuildCoint();
        if (category != ItemCategory::Ticket) Log::Info(Format("Unimplemented : {0}", category));
    }

    void GetGuildCoinNum(GuildCoinBagResponse success, FailedResponse failed) {
        // Reads the bag when it runs and not when it is made, so a caller who had to wait also
        // sees changes that came in meanwhile.
        const auto there = [=, this] {
            const IGuildCoinBagComponent& coins = *Bags().GuildCoinBag;
            success(coins.Num, coins.NextRevokingNum, coins.NextExpireAt);
        };
        // With a loaded bag the caller's success runs before this method returns, so callers can't
        // count on a later answer.
        if (Bags().GuildCoinBag->AlreadySetGuildCoinBag) return there();
        const auto lost = _coinAskers.Add(there, failed);
        // The mark in asked is taken while this lambda is built, before the request goes out.
        // Taken inside the body it would date from the answer, and changes told while the request
        // was under way would look older than the request.
        const auto loaded = [=, this, asked = _news.Ask()](int64_t num, int64_t nextRevokingNum,
                                                           int64_t nextExpireAt) {
            IGuildCoinBagComponent& bag = *Bags().GuildCoinBag;
            // Callers who ask before the first answer each send a request of their own. Once the
            // bag is marked as set, a further answer no longer overwrites it, but the askers are
            // still answered.
            if (!bag.AlreadySetGuildCoinBag)
                _news.Answer(asked, [=, &bag] { bag.SetCoin(num, nextRevokingNum, nextExpireAt); });
            // Must come after the bag is filled, because the waiting callbacks read their values
            // from it.
            _coinAskers.Answer();
        };
        _coinServer.RequestGuildCoinBag(WhileAlive(*this, loaded), lost);
    }

    // Takes the new total, not a difference: with 300 coins and a price of 50, the server's 250 is
    // stored and announced as it is. The change is told to the chronicle even while the bag is not
    // loaded, so a load under way can take account of it.
    void UpdateCoinAmount(int64_t num) {
        IGuildCoinBagComponent& coins = *Bags().GuildCoinBag;
        _news.Tell([=, &coins] { coins.UpdateCoinNum(num); });
        // Raised after the change. The update was given just the number, so the revoking amount
        // and expiry are whatever the bag holds at this point.
        _currencies.NotifyCurrencyItemHandler.Raise(ItemCategory::GuildCoin, None, num, coins.NextRevokingNum,
                                                    coins.NextExpireAt);
    }

    // Tells what should be left; the next who asks gets the server's word.
    void UpdateExpireGuildCoint() {
        // Without bags nothing has been shown that could expire, so none are built for it.
        if (!_bags) return;
        IGuildCoinBagComponent& coins = *_bags->GuildCoinBag;
        // The expiry must lie strictly before the server's time; at the very same instant the
        // coins still count. A bag that is not set is left alone too, since the next request loads
        // it anyway.
        if (!coins.AlreadySetGuildCoinBag || coins.NextExpireAt >= App::ServerNow()) return;
        // Worked out before the refresh below, while the bag's numbers still stand. With 300 coins
        // of which 120 are revoked, 180 are left; with 100 and 120 the result is held at 0. It
        // goes to the listeners and is not written to the bag.
        const int64_t left = std::max<int64_t>(coins.Num - coins.NextRevokingNum, 0);
        _news.Tell([&coins] { coins.RefreshAlreadySetGuildCoinBag(); });
        Notify(ItemCategory::GuildCoin, None, left);
    }

    // Works like GetGuildCoinNum, with askers of its own, and hands out the whole list. Both the
    // direct and the delayed answer read the bag, so they agree on its content.
    void GetTicketBag(TicketBagResponse success, FailedResponse failed) {
        if (Bags().TicketBag->AlreadySetTicketBag) return success(Bags().TicketBag->Tickets);
        const auto lost = _ticketAskers.Add([=, this] { success(Bags().TicketBag->Tickets); }, failed);
        const auto loaded = [=, this, asked = _news.Ask()](const std::vector<Ticket>& tickets) {
            ITicketBagComponent& bag = *Bags().TicketBag;
            if (!bag.AlreadySetTicketBag) _news.Answer(asked, [=, &bag] { bag.SetTickets(tickets); });
            _ticketAskers.Answer();
        };
        _ticketServer.RequestTicketBag(WhileAlive(*this, loaded), lost);
    }

    // Carries a whole ticket record, so it can add a stack that the bag did not have. UpdateTicket
    // has no more than an id and an amount. In both cases the amount is the new total.
    void OnReceiveObtainTicketNotify(const Ticket& ticket) {
        _news.Tell([=, this] { Bags().TicketBag->AddOrUpdateTicket(ticket); });
        Notify(ItemCategory::Ticket, ticket.MasterTicketId, ticket.Amount);
    }

    // Results carry an optional id, and without one there is no telling which stack changed:
    // neither the bag nor the listeners hear of it. The bag gets the full 64-bit id, while Notify
    // narrows it to 32 bits.
    void UpdateTicket(std::optional<int64_t> masterId, int64_t amount) {
        if (!masterId) return;
        _news.Tell([=, this] { Bags().TicketBag->UpdateTicketNum(*masterId, amount); });
        Notify(ItemCategory::Ticket, *masterId, amount);
    }

    void GetExperienceMaterialBag(ExperienceMaterialBagResponse success, FailedResponse failed) {
        const auto there = [=, this] { success(Bags().ExperienceMaterialBag->Materials); };
        if (Bags().ExperienceMaterialBag->AlreadySetMaterialBag) return there();
        const auto lost = _materialAskers.Add(there, failed);
        // The mark is taken before the request, and a bag that is already set is not replaced, for
        // the same reasons as with guild coins.
        const auto loaded = [=, this, asked = _news.Ask()](const std::vector<ExperienceMaterial>& materials) {
            IExperienceMaterialBagComponent& bag = *Bags().ExperienceMaterialBag;
            if (!bag.AlreadySetMaterialBag)
                _news.Answer(asked, [=, &bag] { bag.SetExperienceMaterialList(materials); });
            _materialAskers.Answer();
        };
        _materialServer.RequestExperienceMaterialBag(WhileAlive(*this, loaded), lost);
    }

    // Serves both materials obtained and the remainder after feeding a weapon, so the record must
    // hold the total amount now owned.
    void AddOrUpdateExperienceMaterial(const ExperienceMaterial& material) {
        _news.Tell([=, this] { Bags().ExperienceMaterialBag->AddOrUpdateExperienceMaterial(material); });
        Notify(ItemCategory::ExperienceMaterial, material.MasterExperienceMaterialId, material.Amount);
    }

    // Unlike the other bags there is no asker list and no chronicle: each caller who comes before
    // the bag is set waits on the purchase balance by itself. A missing balance is reported with
    // the code of its result.
    void OnReceiveRozizIvuvoBagRequest(Delegate<void(int64_t num)> success, FailedResponse failed) {
        if (Bags().RozizIvuvoBag->AlreadySetRozizIvuvoBag)
            return success(Bags().RozizIvuvoBag->RozizIvuvoNum);
        PurchaseUtil::GetBalance().WhenDone(
            WhileAlive(*this, [=, this](const PurchaseUtil::BalanceResult& answer) {
                if (!answer.Balance) return failed(int64_t(answer.Result.Code()));
                // Nothing but OnUpdateBalance writes this bag, so reading it on the next line
                // relies on the subscription delivering the current total at once.
                FollowBalance();
                success(Bags().RozizIvuvoBag->RozizIvuvoNum);
            }));
    }

    void OnReceiveRozizIvuvoUpdateNotify(int64_t balance) {
        // The store is set before following it, so a first subscription starts from the new total.
        // If the bag follows already, the store's event is what brings the value here, and
        // FollowBalance does nothing.
        PurchaseUtil::SetTotalPoint(int32_t(balance));
        FollowBalance();
    }

    // The store keeps the total: from the first time that it is known, the bag follows it.
    void FollowBalance() {
        // The set flag doubles as the sign that the subscription exists. Without this test each
        // new balance would subscribe again.
        if (Bags().RozizIvuvoBag->AlreadySetRozizIvuvoBag) return;
        PurchaseUtil::SubscribeUpdateBalance(Bind<&Self::OnUpdateBalance>(this), true);
    }

    // The single place where this bag is written, whatever caused the change, so listeners are
    // told with each update of the store.
    bool OnUpdateBalance(Tovanel::Events::UpdateBalanceEvent& event) {
        Bags().RozizIvuvoBag->SetRozizIvuvo(event.TotalPoint);
        Notify(ItemCategory::RozizIvuvo, None, event.TotalPoint);
        return true;
    }

    // An answer names what is left of the currency that paid. False for what is none.
    bool SetLeft(ItemCategory currency, std::optional<int64_t> masterId, int64_t amount) {
        // Tickets return true even when masterId is empty and nothing was updated: the result says
        // whether the currency is known, not whether a bag changed.
        switch (currency) {
            case ItemCategory::Ticket:
                UpdateTicket(masterId, amount);
                return true;
            case ItemCategory::GuildCoin:
                UpdateCoinAmount(amount);
                return true;
            case ItemCategory::RozizIvuvo:
                // Goes to the store and not to the bag, since the store owns the total. Writing
                // the bag here would leave the two apart.
                PurchaseUtil::SetTotalPoint(int32_t(amount));
                return true;
            default:
                return false;
        }
    }

    void OnReceiveGachaDrawRequest(int64_t gachaId, GachaConsumedItemCategory category,
                                   std::optional<int64_t> masterId, int64_t amount,
                                   GachaDrawResponse response) {
        const auto drawn = [=, this](const std::optional<Gacha>& gacha, GachaResultCode code,
                                     const std::optional<GachaConsumedItem>& left, int64_t effectId) {
            // Without a remainder SetLeft is not called and nothing is logged. The result code
            // plays no part: any remainder that is named gets stored. An unknown currency is
            // logged, and the draw is still reported to the caller.
            if (left && !SetLeft(Data::ToItemCategory(left->GachaConsumedItemCategory), left->MasterId,
                                 left->Amount)) {
                Log::Error(Format("未実装の通貨タイプでガチャが引かれました GachaConsumedItemCategory : {0}",
                                  left->GachaConsumedItemCategory));
            }
            response(gacha, code, left, effectId);
        };
        _payingServer.RequestGachaDraw(gachaId, category, masterId, amount, WhileAlive(*this, drawn));
    }

    void OnReceiveFriendTeleportRequest(int64_t targetCharacterId, TeleportByFriendWarpPattern pattern,
                                        std::optional<int64_t> masterQuestId,
                                        const std::optional<QuestAcceptanceResource>& price,
                                        FriendTeleportResponse response) {
        const auto warped = [=, this](TeleportByFriendWarpResultCode code,
                                      const std::optional<AcceptingQuest>& quest,
                                      const std::optional<QuestAcceptanceResourceResult>& left) {
            using Kind = QuestAcceptanceResourceKind;
            // A missing result is treated as Kind::None, a warp that cost nothing. Every other
            // kind can come only from a result that is there, which is why the cases below may
            // dereference left.
            switch (const Kind kind = left ? left->QuestAcceptanceResourceKind : Kind::None) {
                case Kind::None:
                    break;
                case Kind::Ticket:
                    UpdateTicket(left->MasterId, left->Amount);
                    break;
                case Kind::GuildCoin:
                    UpdateCoinAmount(left->Amount);
                    break;
                default:
                    Log::Error(Format(
                        "未実装の通貨タイプでクエストを受けようとしました QuestAcceptanceResourceKind : {0}",
                        kind));
            }
            response(code, quest, left);
        };
        _payingServer.RequestFriendTeleport(targetCharacterId, pattern, masterQuestId, price,
                                            WhileAlive(*this, warped));
    }

    void OnReceiveShopContentPurchaseRequest(int64_t masterShopContentId, const ShopConsumedResource& price,
                                             ShopContentPurchaseResponse response) {
        // Settles the price through SetLeft as a gacha draw does, and likewise answers the caller
        // even if the currency is unknown, because the server has already decided the purchase.
        const auto bought = [=, this](ShopResultCode code, const std::optional<ShopConsumedResource>& left,
                                      const ShopContent& content) {
            if (left && !SetLeft(Data::ToItemCategory(left->Kind), left->MasterId, left->Amount)) {
                Log::Error(Format(
                    "未実装の通貨タイプでShopContentを購入を要求しました ShopConsumedResource.Kind : {0}",
                    left->Kind));
            }
            response(code, left, content);
        };
        _payingServer.RequestShopContentPurchase(masterShopContentId, price, WhileAlive(*this, bought));
    }

    // Answers on the spot from master data and the bags in memory, without asking the server. Each
    // missing piece is logged and ends in failed, so exactly one of the two callbacks runs.
    void OnReceivePredictConsumeExperienceMaterialResultRequest(
        int32_t masterWeaponId, int32_t masterMaterialId, PredictConsumeExperienceMaterialResult success,
        LogicFailedResponse failed) {
        // May capture by reference because it is called before this method returns and is never
        // stored.
        const auto fail = [&](const std::string& line) {
            Log::Error(line);
            failed();
        };
        const auto* weapons = nodesDB.TryQueryNode<WeaponBagNode>(PlayerId());
        if (!weapons) return fail("Missing weaponBag");
        const auto weapon = weapons->WeaponBag->FindWeapon(masterWeaponId);
        if (!weapon) return fail(Format("Missing weapon<{0}>", masterWeaponId));
        const Data::MasterDataTable& masters = Data::Master();
        const auto& levels = masters.ItemGrowthTypeTable->Find(weapon->WeaponData().GrowthType);
        if (levels.empty()) return fail("Missing growthType " + weapon->WeaponData().GrowthType);
        const auto* material = masters.ExperienceMaterialTable->Find(masterMaterialId);
        if (!material) return fail(Format("Missing experienceMaterial excelData<{0}>", masterMaterialId));

        // Reads _bags directly so that a mere prediction builds nothing. Bags that don't exist yet
        // and a material that is not held both count as an amount of 0.
        const auto* held = _bags ? _bags->ExperienceMaterialBag->TryGetMaterial(masterMaterialId) : nullptr;
        success(PredictGrowth(levels, weapon->Level(), weapon->ExperiencePoint(),
                              material->ObtainedExperiencePoint, held ? held->Amount : 0));
    }

    void OnReceivePlayerConsumeExperienceMaterialRequest(int32_t masterWeaponId, int32_t masterMaterialId,
                                                         const PredictConsumeExperienceResult& expected,
                                                         SuccessConsumeExperienceMaterialResponse success,
                                                         ExperienceConsumeFailedResponse failed) {
        using Code = WeaponExperienceMaterialConsumeResultCode;
        // The weapon bag may not exist, in which case the weapons are skipped, but the material
        // left is stored and the caller answered all the same. Both bags are up to date before
        // success runs.
        const auto grown = [=, this](const std::vector<ObtainedWeapon>& weapons,
                                     const ExperienceMaterial& left) {
            if (const auto* node = nodesDB.TryQueryNode<WeaponBagNode>(PlayerId())) {
                for (const ObtainedWeapon& obtained : weapons)
                    StoreWeapon(*node->WeaponBag, obtained.AfterWeapon);
            }
            AddOrUpdateExperienceMaterial(left);
            success(weapons, left);
        };
        const auto refused = [=](Code code) {
            // Every other code goes back to the caller. On a mismatch neither callback is called,
            // because the error scene takes over.
            if (code != Code::ExpectExperienceMismatch) return failed(code);
            // The bag is stale, and only a new login loads it again.
            App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
        };
        // Sends the predicted experience, level and amount along, so that the server can refuse if
        // its own figures differ from what the player was shown.
        _materialServer.RequestConsumeExperienceMaterial(
            masterWeaponId, expected.Experience, expected.Level, masterMaterialId, expected.ConsumedAmount,
            WhileAlive(*this, grown), WhileAlive(*this, refused));
    }

    // One chronicle serves the guild coin, ticket and material bags. A change to any of them must
    // go through Tell, or a load that was asked for earlier could put the old amount back.
    Foundation::Chronicle _news;
    // One list for each bag, so that the answer for one bag does not release callers who wait for
    // another.
    Askers _coinAskers, _ticketAskers, _materialAskers;
    CurrencyBagFactory& _factory = Get<CurrencyBagFactory>();
    GuildCoinBagMediator& _coinServer = Get<GuildCoinBagMediator>();
    TicketBagMediator& _ticketServer = Get<TicketBagMediator>();
    ExperienceMaterialBagMediator& _materialServer = Get<ExperienceMaterialBagMediator>();
    RozizIvuvoBagMediator& _balanceServer = Get<RozizIvuvoBagMediator>();
    CurrencyOperationMediator& _payingServer = Get<CurrencyOperationMediator>();
    PlayerCurrencyBagMediator& _currencies = Get<PlayerCurrencyBagMediator>();
    PlayerGuildCoinBagMediator& _coins = Get<PlayerGuildCoinBagMediator>();
    PlayerTicketBagMediator& _tickets = Get<PlayerTicketBagMediator>();
    PlayerExperienceMaterialBagMediator& _materials = Get<PlayerExperienceMaterialBagMediator>();
    PlayerCurrencyOperationMediator& _paying = Get<PlayerCurrencyOperationMediator>();
    // Empty until Bags() is first called.
    Ref<CurrencyRelatedBagNode> _bags;
};
ENGINE(CurrencyBagEngine);

}

}
