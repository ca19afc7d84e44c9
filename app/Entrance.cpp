/*
 * Runs the whole way into the game as one endless coroutine and starts over after a failure or a
 * lost connection. Run calls Enter, which goes through server lookup, content, connection and
 * character in that order and stops at the first failure. Each step reports through Tell, whose
 * OnChanged event lets a screen follow along. Callbacks only set flags such as _lost and
 * _tryAgain, and Run waits on these.
 */
#include "app/Entrance.h"

#include <random>

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Sounds.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundManager.h"
#include "data/sound/SoundOptions.h"
#include "foundation/Hashing.h"
#include "network/BuildInformation.h"
#include "network/GameTime.h"
#include "network/SystemEvents.h"
#include "network/http/DestinationPointInformation.h"
#include "network/http/WebApi.h"
#include "network/tcp/ChatConnectAgent.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Request.h"
#include "platform/core/Waits.h"
#include "platform/system/Preferences.h"

namespace App {

using namespace Network;
using namespace Platform;

namespace {

// Bounds the wait in Connect for the former link to close, measured in real time.
constexpr double LongestAnswer = 30;  // seconds
constexpr int32_t TitleTrack = 990000000;

// What this device is known by to the account server.
std::string LinkToken() {
    // The token is made once from 16 random bytes and saved at once, so later starts and both
    // agents in Connect get the same one.
    constexpr const char* key = "Entrance.LinkToken";
    std::string token = Preferences::GetText(key, "");
    if (token.empty()) {
        std::random_device chance;
        uint8_t bytes[16];
        for (uint8_t& byte : bytes) byte = uint8_t(chance());
        token = Foundation::ToHashString(bytes);
        Preferences::SetText(key, token);
        Preferences::Save();
    }
    return token;
}

}

void Entrance::OnStart() { Start(Run()); }

// Both fields are set before the event, so listeners read the new state. As failed defaults to
// false, the next progress message clears an earlier failure.
void Entrance::Tell(std::string message, bool failed) {
    _message = std::move(message);
    _failed = failed;
    OnChanged.RaiseSafely();
}

Routine<> Entrance::Run() {
    for (;;) {
        _lost = false;
        // This failure stands if Enter throws, because the assignment below then never happens.
        Outcome outcome = Failure{"エラーが発生しました。"};
        try {
            outcome = co_await Enter();
        } catch (...) {
            Log::Exception(std::current_exception(), "Entering the game");
        }
        if (outcome) {
            // Set before Tell, so that listeners to OnChanged already find IsInside true.
            _inside = true;
            Tell(_characterName + "、ようこそ！");
            co_await Until([this] { return _lost; });
            _inside = false;
            Tell("サーバーとの接続が切れました。", true);
        } else {
            _inside = false;
            Tell(outcome.Error(), true);
        }
        // Cleared just before the wait, so a TryAgain called earlier, while the game was still
        // loading or running, does not count.
        _tryAgain = false;
        co_await Until([this] { return _tryAgain; });
    }
}

Routine<Result<>> Entrance::Enter() {
    if (const Outcome found = co_await FindServers(); !found) co_return found;
    if (const Outcome loaded = co_await LoadContent(); !loaded) co_return loaded;
    if (const Outcome connected = co_await Connect(); !connected) co_return connected;
    if (const Outcome chosen = co_await ChooseCharacter(); !chosen) co_return chosen;
    // Raised only once the character is selected and its saves are loaded.
    SystemEvents::Get().OnLoggedIn.Raise(_characterId);
    GameTime::Get(true)->StartSynchronization(std::make_shared<GameServerClockSynchronizer>());
    // It goes on by itself, and the field can be played without it.
    Need(ChatConnectAgent::Get()).StartConnect({});
    co_return Result<>();
}

Routine<Result<>> Entrance::FindServers() {
    Tell("サーバーを探しています…");
    const BuildInformation build = BuildInformation::Load();
    auto& information = DestinationPointInformation::Get();
    information.Initialize(build.ServiceHost, build.StoreType, build.VersionHash);
    // The addresses of the API and the asset bundles are read from this object afterwards, so this
    // request has to succeed first.
    if (!co_await information.RequestDestinationPoint())
        co_return Failure{"サーバーに接続できませんでした。"};
    const auto api = Url::Parse(information.ApiServerUrl());
    if (!api) co_return Failure{"サーバーの案内が正しくありません。"};
    WebApi::Get().SetHost(*api);

    const MaintenanceResult status = co_await information.RequestMaintenanceState();
    switch (status.State) {
        case StateType::Operational:
            co_return Result<>();
        case StateType::End:
            co_return Failure{"サービスは終了しました。ありがとうございました。"};
        case StateType::NetworkError:
            co_return Failure{"サービスの状態を確認できませんでした。"};
        case StateType::UnderMaintenance:
            break;
    }
    // Reached for maintenance, and for a state that has no case above. The server's own text goes
    // before the built-in one.
    co_return Failure{status.Message.empty() ? "ただいまメンテナンス中です。" : status.Message};
}

Routine<Result<>> Entrance::LoadContent() {
    namespace Assets = Foundation::AssetSystem;
    // Five tries with two seconds between them, so at most four pauses before giving up.
    constexpr int tries = 5;
    for (int attempt = 1;; ++attempt) {
        Tell("データを読み込んでいます…");
        Assets::SetRemoteLoadPath(DestinationPointInformation::Get().AssetbundleUrl());
        const auto start = Assets::InitializeAsync(Foundation::InitializationMode::Default, attempt > 1);
        co_await start;
        bool complete = start.Status() == Foundation::AsyncOperationStatus::Succeeded;
        if (complete) {
            auto download = Assets::DownloadResourcesAsync(
                Assets::UpdateableResourcesKey, 4,
                WhileAlive(*this, [this](float part, int64_t bytes, int64_t) {
                    // A part of 0.456 with 12345678 bytes shows as 45% and 12.3 MB; the percentage
                    // is cut off, not rounded.
                    Tell(Format("データをダウンロードしています… {0}%（{1:F1} MB）", int(part * 100),
                                double(bytes) / 1e6));
                }));
            co_await download;
            complete = download.Status() == Foundation::AsyncOperationStatus::Succeeded;
            // The status is read before the handle is given up.
            download.Release();
        }
        if (complete) break;
        if (attempt == tries) co_return Failure{"データを読み込めませんでした。通信環境を確認してください。"};
        // What has come so far is kept, so that the next try goes on from there.
        Tell("通信が途切れました。続きから読み込みます…");
        co_await RealSeconds(2);
    }
    // After a lost connection Run comes through here again, and tables already loaded are kept.
    if (!Data::MasterDataTable::IsLoaded()) {
        auto master = Data::MasterDataTable::Initialize();
        co_await master;
    }
    // Loaded ahead of the LoadAll in ChooseCharacter, since the volumes are reset with the options
    // before a character is known.
    Data::SaveDataManager::Get().Load<Data::OptionSaveData>();
    const Data::MasterDataTable* const tables = Data::MasterDataTable::Get();
    if (!tables) co_return Failure{"ゲームのデータを読めませんでした。"};
    auto& sounds = Need(Tovanel::Sound::SoundManager::Get(true));
    Tovanel::Sound::ResetAllCategoryVolumesWithOptions(sounds);
    sounds.PlayMusic(tables->MusicTrackTable->Find(TitleTrack), -1);
    co_return Result<>();
}

Routine<Result<>> Entrance::Connect() {
    Tell("ゲームサーバーに接続しています…");
    // Agents from an earlier round are used again.
    if (!ConnectAgent::HasInstance()) ConnectAgent::Create();
    if (!ChatConnectAgent::HasInstance()) ChatConnectAgent::Create();
    ConnectAgent& agent = Need(ConnectAgent::Get());
    agent.SetLinkSessionToken(LinkToken());
    Need(ChatConnectAgent::Get()).SetLinkSessionToken(LinkToken());
    // A former link is put away first.
    _lostLink.End();
    // Our own subscription has ended by now, so this disconnect does not set _lost.
    agent.Disconnect();
    const double latest = Clock::RealTime() + LongestAnswer;
    // When the time runs out, the connection is tried all the same.
    co_await Until([&] { return agent.IsNoConnectionState() || Clock::RealTime() > latest; });
    bool connected = false;
    // The callback writes to a local of this coroutine, which stays alive while it is awaited.
    // Without a call it remains false and counts as a failure.
    co_await agent.StartConnect([&](bool success) { connected = success; });
    // Cleared before listening, so only a loss of the new link counts. One that comes during
    // ChooseCharacter stays noted, and Run's wait then ends at once.
    _lost = false;
    _lostLink = agent.OnDisconnected.Add([this] { _lost = true; });
    if (!connected) co_return Failure{"ゲームサーバーに接続できませんでした。"};
    co_return Result<>();
}

Routine<Result<>> Entrance::ChooseCharacter() {
    Tell("キャラクターを準備しています…");
    auto& login = GameServer::Instance().LoginProtocol();
    // The session token comes from the agent, so Connect has to run before this step.
    const std::string token = Need(ConnectAgent::Get()).SessionToken();
    auto listed = co_await login.SendCharacterListRequest(token, BuildInformation::Load().GetStoreType());
    // Two kinds of failure are told apart here: no answer at all, and an answer with a refusing
    // code.
    if (!listed) co_return Failure{"キャラクターの一覧が届きませんでした。"};
    if (listed.Value() != Types::CharacterListResultCode::Success)
        co_return Failure{"このアカウントでは遊べません。"};

    // The first character listed is taken; 0 stands for none and leads to creating one.
    int64_t id = listed.Value<1>().empty() ? 0 : listed.Value<1>().front().CharacterId;
    if (!id) {
        auto created = co_await login.SendCharacterCreateRequest("たびびと", Types::Race::Man, {});
        if (!created || created.Value() != 0) co_return Failure{"キャラクターを作れませんでした。"};
        id = created.Value<1>();
    }

    // Subscribed before the select request, so that a notification sent along with its answer is
    // not missed. Run greets the player with this name.
    _information = login.OnCharacterInfoNotification.Add(
        [this](int64_t, const std::string& name, const auto&...) { _characterName = name; });
    auto selected = co_await login.SendCharacterSelectRequest(id);
    if (!selected) co_return Failure{"キャラクターを選べませんでした。"};
    if (selected.Value() != 0)
        co_return Failure{selected.Value<1>().value_or("キャラクターを選べませんでした。")};
    _characterId = id;
    // Bound before LoadAll, so that the saves are looked up with the chosen character's id. The
    // lambda reads the member, so a later choice is followed too.
    _savedFor = Data::SaveData::CurrentCharacterId.Bind([this] { return _characterId; });
    co_await Data::SaveDataManager::Get().LoadAll();
    co_return Result<>();
}

}
