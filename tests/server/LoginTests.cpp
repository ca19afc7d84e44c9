/*
 * Follows a player from a link token over HTTP to a session token, and with that over TCP to a
 * character that is created, selected and still there after a restart. The fixture can start the
 * servers anew on the same folder, so only what was saved carries over. Answers come through
 * callbacks that run while StepUntil() steps, and most of them add a word to one text, whose final
 * form proves both their content and their order. The last test sends and checks raw bytes
 * instead.
 */
#include <gmock/gmock.h>
#include <optional>

#include "foundation/Reset.h"
#include "network/http/AccountEndpoints.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/system/Url.h"
#include "platform/system/Web.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tests/server/PlayedGame.h"

using namespace Network;
using namespace Platform;
using namespace Types;
using testing::ElementsAre;

namespace {

class ServersLogin : public testing::Test {
  protected:
    ServersLogin() { Start(); }
    ~ServersLogin() override {
        Web::ResetForTests();
        Foundation::ResetForTests();
    }
    // The former servers are gone before the new ones open the same folder. References into them,
    // such as one to their Accounts, end here too, and the web host has to be set again for the
    // new address.
    void Start() {
        _servers.reset();
        _servers = std::make_unique<Server::Servers>(_folder.Path);
        WebApi::Get().SetHost(*Url::Parse(_servers->Url() + "/api"));
    }
    template <class Endpoint>
    static EndpointResponse<Endpoint> Call(typename Endpoint::Arguments arguments) {
        std::optional<EndpointResponse<Endpoint>> answer;
        EndpointRequest<Endpoint>(arguments).Send([&](const auto& response) { answer = response; });
        StepUntil([&] { return answer.has_value(); });
        // Without an answer in time this gives a default response, so the test goes on to its own
        // expectations instead of failing on an empty optional.
        return answer.value_or(EndpointResponse<Endpoint>());
    }

    // Declared before the servers, so that the folder is destroyed after them.
    TemporaryFolder _folder;
    std::unique_ptr<Server::Servers> _servers;
};

}

TEST_F(ServersLogin, LeadsFromTheLinkTokenToACharacterThatIsThereAgainAfterARestart) {
    EXPECT_EQ(Call<StartupAccountCreate>({"guess"}).ErrorCode(),
              StartupAccountCreate::Error::LinkAccountNotFound);
    Server::Accounts& accounts = _servers->Accounts;
    const std::string link = accounts.NewLink(*accounts.OfDevice(accounts.NewDevice()));
    // The link is known, but no account has been started with it yet: the startup call has to come
    // before the login.
    EXPECT_EQ(Call<LoginSessionTokenCreate>({link}).ErrorCode(),
              LoginSessionTokenCreate::Error::AccountNotFound);
    // Makes the startup call fail until Forget() lifts it. The same link has to work afterwards.
    _servers->Tell("/startup error 3");
    EXPECT_FALSE(Call<StartupAccountCreate>({link}).Succeeded());
    _servers->Forget();
    EXPECT_TRUE(Call<StartupAccountCreate>({link}).Data->Ok) << "a refused call had no effect";

    // Kept outside the loop, as the second round must find the character made in the first. 0
    // stands for none yet.
    int64_t id = 0;
    for (const bool isFirst : {true, false}) {
        const auto answer = Call<LoginSessionTokenCreate>({link});
        ASSERT_TRUE(answer.Succeeded());
        const std::string token = answer.Data->SessionToken;
        // The port is compared with that of the present servers, since each round after the first
        // runs on new ones.
        EXPECT_EQ(answer.Data->Proxy->Port, _servers->Game.Peer.EndPoint().Port);

        PlayedGame game(_servers->Game);
        std::string news;
        game.SessionProtocol().SendAuthenticationRequest(
            token, [&](auto result, const auto&) { news += NameOf(result) + " "; });
        auto& login = game.LoginProtocol();
        login.SendCharacterListRequest(token, StoreType::Debug, [&](auto, const auto& characters) {
            news += std::to_string(characters.size()) + " ";
            if (!characters.empty()) EXPECT_EQ(characters[0].CharacterId, id);
        });
        if (isFirst) {
            login.SendCharacterCreateRequest("リナ", Race::Small, CharacterShape{.HairId = 3},
                                             [&](int64_t result, int64_t created) {
                                                 EXPECT_EQ(result, 0);
                                                 id = created;
                                             });
            // The selection below passes id by value, so it has to be known before that call is
            // made.
            StepUntil([&] { return id != 0; });
        }
        // The handlers are added before the selection is sent, so that none of the messages it
        // sets off is missed.
        const auto begin = login.OnBeginSyncDataNotification.Add([&](int64_t) { news += "begin "; });
        const auto end = login.OnEndSyncDataNotification.Add([&](int64_t) { news += "end"; });
        const auto info = login.OnCharacterInfoNotification.Add(
            [&](int64_t character, const std::string& name, const Avatar& avatar, const Job&,
                const std::string& code) {
                EXPECT_EQ(character, id);
                EXPECT_EQ(avatar.Race, Race::Small);
                EXPECT_EQ(avatar.Shape.HairId, 3);
                EXPECT_EQ(code.size(), 13u);
                news += name + " ";
            });
        login.SendCharacterSelectRequest(
            id, [&](int64_t result, const auto&) { news += std::to_string(result) + " "; });
        StepUntil([&] { return news.ends_with("end"); });
        // In order: the result of the authentication, the number of characters, the result of the
        // selection, then the sync data with the name between its begin and end. Only the number
        // differs, 0 before the creation and 1 after the restart.
        EXPECT_EQ(news, isFirst ? "Success 0 0 begin リナ end" : "Success 1 0 begin リナ end");

        // The link must count as used even for servers that know of it only from the folder.
        Start();
        EXPECT_EQ(Call<StartupAccountCreate>({link}).ErrorCode(),
                  StartupAccountCreate::Error::AlreadyCreatedAccount);
    }
}

TEST_F(ServersLogin, KeepsOutWhoHasNoTokenAndNoRight) {
    PlayedGame game(_servers->Game);
    std::string news;
    game.SessionProtocol().SendAuthenticationRequest(
        "guess", [&](auto result, const auto&) { news += NameOf(result); });
    // Sent without waiting for the refusal of the token. The text shows that both answers come,
    // and in the order of the requests.
    game.LoginProtocol().SendCharacterCreateRequest("リナ", Race::Man, CharacterShape(),
                                                    [&](int64_t result, int64_t id) {
                                                        EXPECT_NE(result, 0);
                                                        EXPECT_EQ(id, 0);
                                                        news += " no character";
                                                    });
    StepUntil([&] { return news.ends_with("character"); });
    EXPECT_EQ(news, "Failure no character");
}

// Both ends read the same tables: here the servers meet bytes that were not made with them.
TEST_F(ServersLogin, SpeaksTheProtocolToTheByte) {
    struct Bytes : ixengine::network::connection::Contract {
        Bytes() : Contract(0xE6AD6AEF) {}
        void Say(std::initializer_list<uint8_t> bytes) {
            // The buffer is exactly as large as the bytes, which go out with nothing added by the
            // protocol classes.
            CircularBuffer payload{int32_t(bytes.size())};
            payload.Push(std::span(bytes.begin(), bytes.size()));
            Send(std::move(payload));
        }
        void ReceiveSendDataMessage(ixengine::network::channel::TransactionData& data) override {
            // Pop() fills the span it is given, so the vector first gets the size of the payload.
            // A later message replaces the former.
            heard.resize(size_t(data.Payload.GetUsedSize()));
            data.Payload.Pop(std::span(heard));
        }
        std::vector<uint8_t> heard;
    } login;
    // Declared after login, so the link that refers to the contract is destroyed before it.
    PlayedChat game(_servers->Game);
    // The request has 4 bytes for the function, then 8 each for its number and the character,
    // lowest byte first: 20 in all.
    game.Link->AddContract("Bytes", login);
    // CharacterSelect, request 5, character 7
    login.Say({0xBC, 0xFA, 0x94, 0x76, 5, 0, 0, 0, 0, 0, 0, 0, 7, 0, 0, 0, 0, 0, 0, 0});
    StepUntil([&] { return !login.heard.empty(); });
    // 4 bytes for the function, 8 for the request, 8 for the code, 1 more, 4 for the length and 45
    // of text make 70. It has to be ASSERT, because the next check reads the first 25 bytes and
    // would run past the end of a shorter answer. Of the text, only the length is fixed.
    ASSERT_EQ(login.heard.size(), 4u + 8 + 8 + 1 + 4 + 45);
    // The answer to it, code 1, with a text of 45 bytes
    EXPECT_THAT(
        std::vector(login.heard.begin(), login.heard.begin() + 25),
        ElementsAre(0xFC, 0x79, 0x51, 0x9C, 5, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 45, 0, 0, 0));
}
