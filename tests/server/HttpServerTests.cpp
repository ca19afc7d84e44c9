/*
 * Speaks to the HTTP server through plain sockets, so that the tests decide on each byte and on
 * when a client closes. Client and server share one thread: the server gets its turn only through
 * Loop::Step() or Pass(), and a client that blocked while waiting for it would wait forever.
 * Talk() therefore sends and receives without waiting, one step of the loop at a time.
 */
#include <arpa/inet.h>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "platform/frame/Loop.h"
#include "server/HttpServer.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Server;

namespace {

// The system completes a connection to a listening socket by itself, so this can return before the
// server has had a turn. The caller closes the socket.
int Connect(const HttpServer& server) {
    const int client = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(server.Port()));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    EXPECT_EQ(connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    return client;
}

// What the server sends for these bytes, up to its closing the connection.
std::string Talk(HttpServer& server, const std::string& bytes) {
    const int client = Connect(server);
    std::string answer;
    size_t sent = 0;
    // Ends when the server closes, or after 10'000 rounds if it does not, which is why most
    // requests here ask for "Connection: close".
    for (int i = 0; i < 10'000; ++i) {
        if (sent < bytes.size()) {
            // At most 50'000 bytes a round, so the header of 70'000 reaches the server in several
            // parts. MSG_NOSIGNAL turns a write to a closed connection into -1, which is not added
            // to the count, instead of a signal that ends the process.
            const ssize_t size =
                send(client, bytes.data() + sent, std::min<size_t>(bytes.size() - sent, 50'000),
                     MSG_DONTWAIT | MSG_NOSIGNAL);
            if (size > 0) sent += size;
        }
        Platform::Loop::Step(0.01);
        char got[4096];
        const ssize_t size = recv(client, got, sizeof got, MSG_DONTWAIT);
        // 0 means that the server has closed; -1 mostly means that nothing has come yet, and the
        // loop goes on.
        if (size == 0) break;
        if (size > 0) answer.append(got, size);
    }
    close(client);
    return answer;
}

}

TEST(HttpServer, AnswersOneRequestAfterTheOtherOnOneConnection) {
    HttpServer server;
    // The longest matching path wins: /a/b has its own handler, /a/A falls to "/a/", and /c is
    // left to this one.
    server.Handle("/", [](const HttpRequest&) { return HttpAnswer{.Body = "any"}; });
    server.Handle("/a/", [](const HttpRequest& r) {
        return HttpAnswer{.Body = r.Path + "|" + r.Query + "|" + r.Body};
    });
    server.Handle("/a/b", [](const HttpRequest& r) {
        return HttpAnswer{.Status = 201, .Body = std::string(r.Header("x-a")), .Headers = {{"X", "y"}}};
    });
    // All three requests go out together and must be answered in order. In the first, the path is
    // decoded to /a/A while the query keeps its %41, which makes 4 + 1 + 5 + 1 + 2 = 13 bytes. In
    // the second, the header is found whatever its case and loses its leading blanks.
    EXPECT_EQ(Talk(server,
                   "POST /a/%41?q=%41 HTTP/1.1\r\ncontent-length: 2\r\n\r\nhi"
                   "GET /a/b HTTP/1.1\r\nX-A:  v\r\n\r\n"
                   "GET /c HTTP/1.1\r\nConnection: close\r\n\r\n"),
              "HTTP/1.1 200 \r\nContent-Length: 13\r\n\r\n/a/A|q=%41|hi"
              "HTTP/1.1 201 \r\nContent-Length: 1\r\nX: y\r\n\r\nv"
              "HTTP/1.1 200 \r\nContent-Length: 3\r\nConnection: close\r\n\r\nany");
}

TEST(HttpServer, RefusesWhatItCannotTake) {
    HttpServer server;
    const std::pair<std::string, const char*> cases[] = {
        {"rubbish\r\n\r\n", "400"},
        {"GET http://x/ HTTP/1.1\r\n\r\n", "400"},
        {"POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n", "400"},
        {"POST / HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n", "413"},
        {"POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n\r\n", "411"},
        {"GET / HTTP/1.1\r\nX: " + std::string(70'000, 'x'), "431"},
        {"GET / HTTP/1.1\r\nHost: elsewhere.example\r\nConnection: close\r\n\r\n", "403"},
        {"POST / HTTP/1.1\r\nHost: 127.0.0.1:1\r\nOrigin: null\r\nConnection: close\r\n\r\n", "403"},
    };
    // "HTTP/1.1 " has 9 characters, so the status is the 3 after them. No handler is set, so each
    // status comes from the server's own checks.
    for (const auto& [bytes, status] : cases)
        EXPECT_EQ(Talk(server, bytes).substr(9, 3), status) << bytes.substr(0, 80);
}

TEST(HttpServer, AnswersThoughManyHaveCalledAndAskForNothing) {
    HttpServer server;
    server.Handle("/", [](const HttpRequest&) { return HttpAnswer{.Body = "any"}; });
    std::vector<int> idle;
    // No step runs between these calls, so the server meets the whole crowd only when Talk()
    // begins.
    for (size_t i = 0; i < HttpServer::MostConnections + 50; ++i) idle.push_back(Connect(server));
    EXPECT_TRUE(Talk(server, "GET / HTTP/1.1\r\nConnection: close\r\n\r\n").ends_with("any"));
    EXPECT_LE(server.Connections(), HttpServer::MostConnections);
    // Closed only now: earlier, the freed places would make the count above prove nothing.
    for (const int client : idle) close(client);
}

TEST(HttpServer, GivesTheFilesOfAFolderAndNoOthers) {
    const TemporaryFolder folder;
    ASSERT_TRUE(Platform::Files::WriteAll(folder.Path + "/public/a/b", "public"));
    ASSERT_TRUE(Platform::Files::WriteAll(folder.Path + "/secret", "secret"));
    HttpServer server;
    server.Handle("/f/", FilesOf("/f/", folder.Path + "/public"));
    const auto get = [&](const std::string& path) {
        return Talk(server, "GET " + path + " HTTP/1.1\r\nConnection: close\r\n\r\n");
    };
    EXPECT_TRUE(get("/f/a/b").ends_with("\r\n\r\npublic"));
    // Some climb out of the folder, one of them with encoded slashes; others name a folder, a
    // missing file or a path without a handler. All get the same 404.
    for (const char* path :
         {"/f/../secret", "/f/a/..%2f..%2f../secret", "/f//secret", "/f/a", "/f/", "/f/none", "/g"}) {
        EXPECT_TRUE(get(path).starts_with("HTTP/1.1 404")) << path;
    }
}

TEST(HttpServer, OutlivesWhoLeavesInTheMiddleOfAFile) {
    // With the default action, a write to the closed connection that raised the signal would end
    // the whole test program.
    std::signal(SIGPIPE, SIG_DFL);
    const TemporaryFolder folder;
    ASSERT_TRUE(Platform::Files::WriteAll(folder.Path + "/large", std::string(4 << 20, 'x')));
    HttpServer server;
    server.Handle("/f/", FilesOf("/f/", folder.Path));
    const int client = Connect(server);
    const std::string request = "GET /f/large HTTP/1.1\r\n\r\n";
    send(client, request.data(), request.size(), 0);
    // The server has not had a turn yet, so it finds the request and the closing together. Within
    // five passes it has to give the connection up.
    close(client);
    for (int i = 0; i < 5; ++i) server.Pass();
    EXPECT_EQ(server.Connections(), 0u);
}
