#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <poll.h>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

// HTTP/1.1 for the servers that stand in for the game's own on this machine. It listens on loopback only.
namespace Server {

struct HttpRequest {
    std::string Method;
    std::string Path;   // decoded
    std::string Query;  // as sent, without its question mark
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;

    // By name in any case; empty when it is missing.
    std::string_view Header(std::string_view name) const;
};

struct HttpAnswer {
    int Status = 200;
    std::string Body;
    std::string File;  // the file at this path is sent instead of the body
    std::vector<std::pair<std::string, std::string>> Headers;

    // What bad servers and bad lines do.
    double Delay = 0;  // seconds, by the game's clock
    enum class Trouble { None, Hang, Close, CloseInTheMiddle, Rubbish };
    Trouble Trouble = Trouble::None;
};

// A socket that listens on a free port of loopback, until a server takes it over.
struct Listener {
    // On this very port, if that is free.
    static Listener Open(int wishedPort = 0);
    int Socket = -1;
    int Port() const;
};

class HttpServer {
  public:
    explicit HttpServer(Listener listener = Listener::Open());
    ~HttpServer();

    int Port() const { return _port; }
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }

    // Who answers at a path or, when that ends with a slash, at all below it. The longest path decides.
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;
    void Handle(const std::string& path, Handler handler);

    // Where this gives an answer, no handler is asked.
    void Instead(std::function<std::optional<HttpAnswer>(const HttpRequest&)> instead);
    // Changes any answer before it is sent: for trouble on command.
    void Spoil(std::function<void(const HttpRequest&, HttpAnswer&)> spoil);

    // Runs on a thread of its own. Without this call, the steps of a loop run by hand carry it.
    void Start();

    // Takes and answers what is there, without waiting.
    void Pass();
    // For whoever waits for other things as well. False when an answer is due soon.
    bool AddTo(std::vector<pollfd>& polled) const;

    // Clients keep theirs open between two requests.
    size_t Connections() const { return _connections.size(); }

    // Games send a few hundred bytes, and open a dozen connections at most.
    static constexpr size_t LongestHeader = 64 << 10, LongestBody = 4 << 20, MostConnections = 256;

  private:
    class Connection;

    void Live();
    void Accept();
    HttpAnswer Answer(const HttpRequest& request);

    const int _listener;
    const int _port;
    int _wake = -1;
    std::vector<std::unique_ptr<Connection>> _connections;

    std::mutex _lock;
    std::map<std::string, Handler> _handlers;
    std::function<std::optional<HttpAnswer>(const HttpRequest&)> _instead;
    std::function<void(const HttpRequest&, HttpAnswer&)> _spoil;

    std::thread _thread;
    std::atomic<bool> _ending = false;
};

// Answers with the files below a folder: Handle("/content/", FilesOf("/content/", folder)).
HttpServer::Handler FilesOf(std::string path, std::string folder);

}
