/*
 * Checks that servers started beside the game are shared by folder, and that games wanting the
 * same data folder each get their own. The first test asks a started server for its status over a
 * plain socket, which needs only the port of the returned address.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "platform/system/Url.h"
#include "server/Beside.h"
#include "tests/platform/system/TemporaryFolder.h"

namespace {

// Reads until the server closes the connection, which "Connection: close" asks for; without it the
// loop could wait forever. A full buffer ends it too, so an answer is cut at 4096 bytes.
std::string Get(const std::string& url) {
    const int client = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(Platform::Url::Parse(url)->Port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    const std::string request = "GET /status HTTP/1.1\r\nConnection: close\r\n\r\n";
    EXPECT_EQ(write(client, request.data(), request.size()), ssize_t(request.size()));
    std::string answer(4096, 0);
    size_t size = 0;
    for (ssize_t got; (got = read(client, &answer[size], answer.size() - size)) > 0;) size += size_t(got);
    close(client);
    answer.resize(size);
    return answer;
}

}

TEST(StartBeside, StartsTheServersOnceForAllGamesOfAFolder) {
    const TemporaryFolder folder;
    const auto first = Server::StartBeside(folder.Path + "/a", "");
    ASSERT_TRUE(first) << first.Error();
    EXPECT_TRUE(Get(*first).ends_with(R"({"status":"operational","message":""})")) << Get(*first);
    EXPECT_EQ(*Server::StartBeside(folder.Path + "/a", ""), *first);
    EXPECT_NE(*Server::StartBeside(folder.Path + "/b", ""), *first);
    EXPECT_FALSE(Server::StartBeside("/proc/nowhere", ""));
}

TEST(ClaimFolder, GivesEveryGameItsOwn) {
    const TemporaryFolder folder;
    const std::string wanted = folder.Path + "/data";
    EXPECT_EQ(Server::ClaimFolder(wanted), wanted);
    EXPECT_EQ(Server::ClaimFolder(wanted), wanted + "-2");
    EXPECT_EQ(Server::ClaimFolder(wanted), wanted + "-3");
    EXPECT_EQ(Server::ClaimFolder(wanted, 6), wanted + "-6") << "the player who was asked for";
    // Claims last through the test, so the order of calls matters: with 1, 2, 3 and 6 taken,
    // asking for 2 yields the lowest free number, 4.
    EXPECT_EQ(Server::ClaimFolder(wanted, 2), wanted + "-4") << "but nobody who plays already";
}
