#include <limits>
#include <map>
#include <ranges>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/savedata/SaveData.h"
#include "features/chat/engines/DirectRooms.h"
#include "features/chat/model/ChatLog.h"
#include "features/chat/model/TalkClock.h"
#include "network/ServerTime.h"
#include "network/engine/Silence.h"
#include "network/tcp/ChatConnectAgent.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/UISound.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/sequencers/TalkSequencer.h"
#include "world/mediators/Asking.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/NgCharacterMediator.h"
#include "world/mediators/talk/GroupTalkMediator.h"
#include "world/mediators/talk/PartyTalkMediator.h"
#include "world/mediators/talk/PublicTalkMediator.h"
#include "world/mediators/talk/TalkAgencyMediator.h"

namespace World {

namespace {

using Types::ChatMessageType;

constexpr int ShownMessages = 100;
constexpr int64_t NoRestriction = std::numeric_limits<int64_t>::min();

// Only the world's talk has a wait, whose end is kept.
int64_t WorldInterval() {
    return int64_t(Data::Master().CommonParametersTable->GetInt("WORLD_TALK_WAIT_TIME")) * 1000;
}
struct WorldWait {
    int64_t Until = NoRestriction;  // Unix milliseconds
    FIELDS(Until);
};
constexpr const char* WorldWaitKey = "NoTalkTime.World";

void KeepWorldWait(int64_t until) {
    Data::StoredRecord<WorldWait> wait(WorldWaitKey);
    wait->Until = until;
    wait.Write();
}

// The one front for all talk: it keeps a log for each room, sends, and has what is said shown in the field.
class TalkAgencyEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        using Self = TalkAgencyEngine;
        _public.NotifyAreaTalk += Bind<&Self::OnReceiveAreaTalkNotify>(this);
        _public.NotifyWorldTalk += Bind<&Self::ReceiveInWorld<Types::ChatMessage>>(this);
        _public.NotifyRecruitmentTalk += Bind<&Self::OnReceiveRecruitmentTalkNotify>(this);
        // A new player hears only what is said in public.
        if (!IsTutorial()) {
            _party.NotifyPartyTalk += Bind<&Self::OnReceiveRoomTalkNotify>(this);
            _group.NotifyGroupTalk += Bind<&Self::OnReceiveRoomTalkNotify>(this);
            _groups.NotifyGroupAccept += WhileAlive(*this, [this](const Types::Group& group) {
                _joinedAt[group.Id] = TalkNow() + ClocksDiffer;
                // Who comes back finds what was said without him in the history.
                _logs.erase({TalkType::Group, group.Id});
            });
            _direct.NotifyDirectTalk += Bind<&Self::OnReceiveDirectTalkNotify>(this);
            _directRooms.RegisterMediators();
            if (Network::ChatConnectAgent::HasInstance()) {
                auto& link = *Network::ChatConnectAgent::Get();
                _isHearing = link.IsConnected();
                link.OnConnected += Bind<&Self::OnConnected>(this);
                link.OnDisconnected += Bind<&Self::OnDisconnected>(this);
            }
        }

        _screens.RequestCurrentTalk = WhileAlive(*this, [this] { return _currentTalk; });
        _screens.RequestSetCurrentTalk = Bind<&Self::OnReceiveSetCurrentTalkRequest>(this);
        _screens.RequestTalkLog = Bind<&Self::OnReceiveTalkLogRequest>(this);
        _screens.RequestTalkHistory = Bind<&Self::OnReceiveTalkHistoryRequest>(this);
        _screens.RequestTalkSendMessage = Bind<&Self::OnReceiveTalkSendMessageRequest>(this);
        _screens.RequestTalkSendStamp = Bind<&Self::OnReceiveTalkSendStampRequest>(this);
        _screens.RequestTalkSendRecruitment = Bind<&Self::OnReceiveTalkSendRecruitmentRequest>(this);
        _screens.RequestTalkRestrictionTime = OnReceiveTalkRestrictionTime;
    }

  private:
    const std::shared_ptr<ChatLog>& GetChatLog(TalkValue room) {
        if (!IsKnown(room.Type)) throw ArgumentError("There is no such type of talk", "room");
        std::shared_ptr<ChatLog>& log = _logs[{room.Type, room.Id}];
        if (!log) log = std::make_shared<ChatLog>(ShownMessages);
        return log;
    }

    // The unread marks hear of it first: a stream that shows it then marks it as read.
    void Record(const ChatSubstance& item) {
        _screens.NotifyTalk.RaiseSafely(item.TalkValue, item);
        GetChatLog(item.TalkValue)->Add(item);
    }

    // Sound and balloon. While it is not known who is blocked, everybody is.
    bool Accept(ChatSubstance item) {
        if (AskNow(_blocked.RequestNgCharacterContains, item.CharacterId).value_or(true)) return false;
        if (item.TalkValue == _currentTalk) Tovanel::UI::PlayUISound("IncomingChatMessage");
        _talkSequencer.Next(this, item);
        return true;
    }

    void Receive(const ChatSubstance& item) {
        Record(item);
        Accept(item);
    }

    // Of a whole batch only one is heard.
    template <class Message>
    void ReceiveInWorld(const std::vector<Message>& messages) {
        std::vector<ChatSubstance> items;
        for (const Message& message : messages)
            Record(items.emplace_back(ChatSubstance::From(message, {TalkType::World})));
        for (const ChatSubstance& item : items)
            if (Accept(item)) break;
    }

    void OnReceiveAreaTalkNotify(const Types::ChatMessage& message) {
        Receive(ChatSubstance::From(message, {TalkType::Area}));
    }

    void OnReceiveRecruitmentTalkNotify(const std::vector<Types::RecruitmentChatMessage>& posts) {
        for (const auto& post : posts) Record(ChatSubstance::From(post, {TalkType::Recruitment}));
        ReceiveInWorld(posts);
    }

    void OnReceiveRoomTalkNotify(int64_t, const ChatSubstance& item) {
        // It may have been fetched with what was missed.
        if (!GetChatLog(item.TalkValue)->Has(item)) Receive(item);
    }

    void OnReceiveDirectTalkNotify(int64_t roomId, const ChatSubstance& item) {
        _directRooms.OnMessageIn(roomId);
        OnReceiveRoomTalkNotify(roomId, item);
    }

    void OnConnected() {
        _isHearing = true;
        _catchingUp.Start(CatchUp());
    }
    // A try to connect that fails ends here too. What has not been caught up with is still to be heard.
    void OnDisconnected() {
        if (std::exchange(_isHearing, false) && !_catchingUp.Running())
            // A link that has died without a word is noticed only after so long.
            _heardUntil = Clock::RealTime() - ixengine::network::connection::LongestSilence;
        _catchingUp.Stop();
    }

    // What was said in private before the chat server could tell of it. The rooms have kept it.
    Routine<> CatchUp() {
        co_await All(CatchUpIn([this] { return Ask(_direct.RequestDirectTalkList, PlayerId()); }),
                     CatchUpIn([this] { return Ask(_groups.RequestGroupTalkList); }));
    }

    template <class Asker>
    Routine<> CatchUpIn(Asker rooms) {
        const auto listed = co_await KeepAsking(rooms);
        if (!listed) co_return;
        const auto heardUntil = TalkNow() - int64_t((Clock::RealTime() - _heardUntil) * 1000);
        std::vector<Routine<>> missed;
        for (const Types::ChatRoom& room : *listed) {
            const auto joined = _joinedAt.find(room.Id);
            const int64_t since =
                joined == _joinedAt.end() ? heardUntil : std::max(heardUntil, joined->second);
            if (room.LastMessagedAt.value_or(0) > since)
                missed.push_back(FetchWhatWasMissed(Tovanel::UI::ChatRoomExt::TalkValue(&room), since));
        }
        co_await All(std::move(missed));
    }

    Routine<> FetchWhatWasMissed(TalkValue room, int64_t since) {
        auto history = co_await KeepAsking([=, this] { return Ask(_screens.RequestTalkHistory, room); });
        if (!history) co_return;
        std::vector<ChatSubstance> missed = std::move(history.Value<1>());
        ChatLog& log = *GetChatLog(room);
        std::erase_if(missed,
                      [&](const ChatSubstance& item) { return item.TimeStamp <= since || log.Has(item); });
        if (missed.empty()) co_return;
        if (room.Type == TalkType::Direct) _directRooms.OnMessageIn(room.Id);
        // The last of them is news enough, unless it is a blocked player's: only between two does that wait
        // until he is let go.
        const auto news = std::ranges::find_if_not(missed | std::views::reverse, [&, this](const auto& item) {
            return room.Type != TalkType::Direct &&
                   AskNow(_blocked.RequestNgCharacterContains, item.CharacterId).value_or(false);
        });
        if (news != missed.rend()) _screens.NotifyTalk.RaiseSafely(room, *news);
        for (const ChatSubstance& item : missed) log.AddMissed(item);
    }

    void OnReceiveSetCurrentTalkRequest(TalkValue room) {
        _currentTalk = room;
        _screens.NotifySetCurrentTalkHandler.RaiseSafely(room);
    }

    void OnReceiveTalkLogRequest(TalkType type, int64_t id, TalkLogResponse answer) {
        answer(GetChatLog({type, id}));
    }

    void OnReceiveTalkHistoryRequest(TalkValue room, TalkHistoryResponse success,
                                     LogicFailedResponse failed) {
        if (room.Type == TalkType::Direct) {
            _direct.RequestDirectTalkHistory(room.Id, success, failed);
        } else if (room.Type == TalkType::Group) {
            _group.RequestGroupTalkHistory(room.Id, success, failed);
        } else {
            success(false, {});
        }
    }

    void OnReceiveTalkSendMessageRequest(TalkValue room, const std::string& message,
                                         TalkSendMessageResponse answer) {
        Send(room, ChatMessageType::Message, Payload::CreateMessageJson(message), answer);
    }

    void OnReceiveTalkSendStampRequest(TalkValue room, int64_t stampId, TalkSendMessageResponse answer) {
        Send(room, ChatMessageType::Stamp, Payload::CreateStampJson(stampId), answer);
    }

    void OnReceiveTalkSendRecruitmentRequest(const std::string& message,
                                             Types::PartyGroupRecruitmentState state,
                                             TalkSendMessageResponse answer) {
        _public.RequestRecruitmentTalk(ChatMessageType::Message, Payload::CreateMessageJson(message), state,
                                       Restricting(answer));
    }

    void Send(TalkValue room, ChatMessageType type, const std::string& json, TalkSendMessageResponse answer) {
        answer = Counting(room, answer);
        switch (room.Type) {
            case TalkType::World:
                return void(_public.RequestWorldTalk(type, json, Restricting(answer)));
            case TalkType::Area:
                return void(_public.RequestAreaTalk(type, json, answer));
            case TalkType::Party:
                return void(_party.RequestPartyTalk(room.Id, type, json, answer));
            case TalkType::Group:
                return void(_group.RequestGroupTalk(room.Id, type, json, answer));
            case TalkType::Direct:
                return void(_direct.RequestDirectTalk(room.Id, type, json, answer));
            // The player has had to leave the room while typing.
            case TalkType::None:
            case TalkType::Recruitment:
                return answer(Types::ChatResult::InvalidState);
        }
    }

    TalkSendMessageResponse Counting(TalkValue room, TalkSendMessageResponse answer) {
        const std::shared_ptr<ChatLog> log = GetChatLog(room);
        ++log->OwnMessages;
        return [log, answer](Types::ChatResult result) {
            if (result != Types::ChatResult::Success) --log->OwnMessages;
            answer(result);
        };
    }

    // The world's wait begins with a post that all have read, and anew with one that came too early.
    TalkSendMessageResponse Restricting(TalkSendMessageResponse answer) {
        return WhileAlive(*this, [this, answer](Types::ChatResult result) {
            using enum Types::ChatResult;
            if (WorldInterval() > 0 && (result == Success || result == WorldChatTimeRestricted)) {
                const int64_t until = App::ServerNow() + WorldInterval();
                KeepWorldWait(until);
                _screens.NotifyChangedRestriction.RaiseSafely(TalkType::World, until);
            }
            answer(result);
        });
    }

    static void OnReceiveTalkRestrictionTime(TalkType type, TalkRestrictionResponce answer) {
        if (type != TalkType::World) return answer(NoRestriction);
        Data::StoredRecord<WorldWait> wait(WorldWaitKey);
        wait.Load();
        // No clock that was once wrong shuts the world for longer than one wait.
        if (const int64_t latest = App::ServerNow() + WorldInterval(); wait->Until > latest)
            KeepWorldWait(wait->Until = latest);
        answer(wait->Until);
    }

    TalkAgencyMediator& _screens = Get<TalkAgencyMediator>();
    PublicTalkMediator& _public = Get<PublicTalkMediator>();
    PartyTalkMediator& _party = Get<PartyTalkMediator>();
    GroupTalkMediator& _group = Get<GroupTalkMediator>();
    GroupCacheMediator& _groups = Get<GroupCacheMediator>();
    DirectTalkMediator& _direct = Get<DirectTalkMediator>();
    NgCharacterMediator& _blocked = Get<NgCharacterMediator>();
    TalkSequencer& _talkSequencer = Get<TalkSequencer>();
    DirectRooms _directRooms{_direct, Get<DirectTalkRoomCacheMediator>()};
    std::map<std::pair<TalkType, int64_t>, std::shared_ptr<ChatLog>> _logs;
    TalkValue _currentTalk;
    bool _isHearing = false;  // of what is said in private
    // In real time: the servers' is not known yet, and the device's clock may be wrong.
    double _heardUntil = Clock::RealTime();
    TaskSlot _catchingUp;
    std::map<int64_t, int64_t> _joinedAt;  // groups of this session
};
ENGINE(TalkAgencyEngine);

}

}
