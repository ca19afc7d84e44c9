/*
 * Serves HTTP over non-blocking sockets, carried either by a thread of its own or by the steps of
 * a loop run by hand. Pass accepts new clients and moves each Connection on through reading,
 * waiting and sending. A whole request goes to Answer, which picks the handler, and comes back as
 * an HttpAnswer that Prepare turns into bytes, sound or spoiled. The handlers are guarded by
 * _lock; the connections have no lock and belong to whoever calls Pass.
 */
#include "server/HttpServer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <limits>
#include <linux/sockios.h>
#include <poll.h>
#include <strings.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <sys/sendfile.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/core/ParseNumber.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "platform/system/Sockets.h"
#include "platform/system/Url.h"
#include "platform/system/WebByHand.h"

namespace Server {

using namespace Platform;

namespace {

// By hand, a connection carries so much in a step and no less: a download takes the same steps every time.
constexpr size_t BytesOfAStep = 2 << 20;
// For a client that takes nothing.
constexpr int MillisecondsToDeliver = 5000;

// Those that the loop carries when it is stepped by hand.
std::vector<HttpServer*> s_httpServersByHand;
const Loop::Turn s_passHttpServers(Stage::ByHand, [] {
    // Goes by index, which stays usable if a server is added to the list during a pass.
    for (size_t i = 0; i < s_httpServersByHand.size(); ++i) s_httpServersByHand[i]->Pass();
});

bool SameName(std::string_view a, std::string_view b) {
    // The sizes are compared first: strncasecmp alone would take a mere beginning for the whole
    // name.
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

std::string_view TakeLine(std::string_view& text) {
    const size_t end = text.find("\r\n");
    const std::string_view line = text.substr(0, end);
    // The last line may lack its line break; then all that is left is the line, and the text ends
    // up empty.
    text.remove_prefix(end == text.npos ? text.size() : end + 2);
    return line;
}

// The first line and the headers, up to and without the empty line.
bool ReadHead(std::string_view head, HttpRequest& request) {
    const std::string_view first = TakeLine(head);
    // The target lies between the first and the last space. In "GET /a?b HTTP/1.1" these are at 3
    // and 8, which leaves "/a?b". If both are the same space, a part is missing.
    const size_t method = first.find(' '), target = first.rfind(' ');
    if (method == first.npos || method == target || !first.substr(target + 1).starts_with("HTTP/1."))
        return false;
    request.Method = first.substr(0, method);
    const std::string_view whole = first.substr(method + 1, target - method - 1);
    const size_t question = whole.find('?');
    // Split from the query before decoding, so that an encoded question mark stays part of the
    // path.
    request.Path = PercentDecode(whole.substr(0, question));
    if (question != whole.npos) request.Query = whole.substr(question + 1);
    while (!head.empty()) {
        const std::string_view line = TakeLine(head);
        const size_t colon = line.find(':');
        if (colon == line.npos) return false;
        const size_t value = line.find_first_not_of(" \t", colon + 1);
        request.Headers.emplace_back(line.substr(0, colon), value == line.npos ? "" : line.substr(value));
    }
    // Targets in other forms, such as a whole URL, are refused with 400.
    return request.Path.starts_with('/');
}

// A page of another site can make a browser ask here, under that site's name or on its behalf.
bool IsFromHere(const HttpRequest& request) {
    const std::string_view host = request.Header("Host"), origin = request.Header("Origin");
    const std::string_view name = host.substr(0, host.find(':'));
    return (name.empty() || name == "127.0.0.1" || name == "localhost") &&
           (origin.empty() || origin == "http://" + std::string(host));
}

}

std::string_view HttpRequest::Header(std::string_view name) const {
    for (const auto& [key, value] : Headers) {
        // The first of several headers with one name counts. The view points into the request and
        // must not outlive it.
        if (SameName(key, name)) return value;
    }
    return {};
}

// One client: reads a request, answers it, reads the next.
class HttpServer::Connection {
  public:
    // Takes the socket over and closes it at the end.
    Connection(HttpServer& server, int socket) : _server(server), _socket(socket) {
        Sockets::SendAtOnce(socket);
    }
    ~Connection() {
        close(_socket);
        // Still open when the connection ends in the middle of a file, or while it hangs.
        if (_file >= 0) close(_file);
    }

    // Goes on as far as it can; false when it is over.
    bool Pass() {
        // Renewed at each pass: 2 MiB by hand, no limit on a thread.
        _allowed = IsByHand() ? BytesOfAStep : std::numeric_limits<size_t>::max();
        // The steps stand in the order in which an answer goes through them, so one without delay
        // is read, prepared and sent in a single round. A round that ends in the step it began
        // with has nothing more to do for now.
        while (true) {
            const Step before = _step;
            bool goesOn = true;
            if (_step == Step::Read) goesOn = Read();
            if (_step == Step::Wait && Clock::RealTime() >= _sendAt) _step = Step::Send;
            if (_step == Step::Send) goesOn = Send();
            if (_step == Step::Wait || _step == Step::Hang) goesOn = IsThere();
            if (!goesOn) return false;
            if (_step == before) return true;
        }
    }

    pollfd Poll() const {
        // While an answer waits or hangs, only the client's leaving matters. POLLIN would wake the
        // poll again and again for bytes that nobody reads yet.
        const short events = _step == Step::Read ? POLLIN : _step == Step::Send ? POLLOUT : POLLRDHUP;
        return {_socket, events, 0};
    }
    bool Waits() const { return _step == Step::Wait; }
    bool IsIdle() const { return _step == Step::Read; }

  private:
    enum class Step { Read, Wait, Send, Hang };

    // Start sets _wake, so a server with its own thread is not carried by hand even where the loop
    // is.
    bool IsByHand() const { return Loop::ByHand() && _server._wake < 0; }

    bool Read() {
        Sockets::Acknowledge(_socket);
        char bytes[65536];
        // Looks at what is left from before first: one recv can bring the end of one request and
        // the start of the next.
        while (!TakeRequest()) {
            const ssize_t size = recv(_socket, bytes, sizeof bytes, 0);
            // Nothing more to read for now is no end; a size of zero is, as the client has closed
            // its side.
            if (size < 0) return errno == EAGAIN || errno == EINTR;
            if (size == 0) return false;
            _in.append(bytes, size);
        }
        return true;
    }

    // Answers the request at the front of what was read, once it is whole.
    bool TakeRequest() {
        // True means that an answer is prepared, be it a refusal; false asks for more bytes.
        const size_t headSize = _in.find("\r\n\r\n");
        if (headSize == _in.npos) {
            if (_in.size() <= LongestHeader) return false;
            return Refuse(431);
        }
        HttpRequest request;
        if (!ReadHead(std::string_view(_in).substr(0, headSize), request)) return Refuse(400);
        // The end of a body is found by Content-Length alone, so other ways of sending one are
        // refused.
        if (!request.Header("Transfer-Encoding").empty()) return Refuse(411);
        const std::string_view told = request.Header("Content-Length");
        const auto stated = Platform::ParseNumber<size_t>(told);
        if (!told.empty() && !stated) return Refuse(400);
        const size_t length = stated.value_or(0);
        if (length > LongestBody) return Refuse(413);
        const size_t bodyAt = headSize + 4;
        // Nothing is taken from _in before the body is whole; the head is simply read again next
        // time. With a head of 40 bytes and a length of 10, the body starts at 44 and 54 bytes are
        // needed.
        if (_in.size() - bodyAt < length) return false;
        request.Body = _in.substr(bodyAt, length);
        // What follows belongs to the next request and stays.
        _in.erase(0, bodyAt + length);
        _keep = !SameName(request.Header("Connection"), "close");
        Prepare(_server.Answer(request));
        return true;
    }

    bool Refuse(int status) {
        // Where the next request would begin is unknown after a refusal, so the rest is dropped
        // and the connection ends once the answer is out.
        _keep = false;
        _in.clear();
        Prepare({.Status = status});
        return true;
    }

    void Prepare(HttpAnswer answer) {
        using enum HttpAnswer::Trouble;
        _sendAt = Clock::RealTime() + answer.Delay;
        // An answer without delay goes through Wait as well: Pass finds its time reached and sends
        // it in the same round. Hang has no way on and lasts until the client leaves.
        _step = answer.Trouble == Hang ? Step::Hang : Step::Wait;
        _sent = 0;
        _fileLeft = 0;
        // Comes before the head is written, since it settles the length and may turn the status
        // into 404.
        if (!answer.File.empty()) OpenFile(answer);
        const size_t length = answer.Body.size() + _fileLeft;
        _out = "HTTP/1.1 " + std::to_string(answer.Status) +
               " \r\nContent-Length: " + std::to_string(length) + "\r\n";
        for (const auto& [name, value] : answer.Headers) _out += name + ": " + value + "\r\n";
        if (!_keep) _out += "Connection: close\r\n";
        _out += "\r\n";
        if (answer.Trouble == None) {
            _out += answer.Body;
            return;
        }
        // From here on the answer is broken. The head has already promised the full length and
        // says nothing of closing: a file of 1000 bytes is announced as 1000, and CloseInTheMiddle
        // ends it after 500.
        _keep = false;
        _fileLeft /= 2;
        _out += answer.Body.substr(0, answer.Body.size() / 2);
        // Replaces the head along with the body. Close leaves nothing to send at all, so Send ends
        // the connection at once.
        if (answer.Trouble == Rubbish) _out = "\x16\x03 no HTTP \xff\r\n\r\n";
        if (answer.Trouble != CloseInTheMiddle) _fileLeft = 0;
        if (answer.Trouble == Close) _out.clear();
    }

    void OpenFile(HttpAnswer& answer) {
        _file = open(answer.File.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat info;
        // A folder can be opened for reading too, hence the test for a regular file. Whatever was
        // opened is closed by Send or the destructor.
        if (_file >= 0 && fstat(_file, &info) == 0 && S_ISREG(info.st_mode)) {
            answer.Body.clear();
            _fileLeft = info.st_size;
        } else {
            answer.Status = 404;
        }
    }

    bool Send() {
        while (_sent < _out.size() || _fileLeft > 0) {
            // The share of this step is used up; the rest goes out in the next pass.
            if (_allowed == 0) {
                Deliver();
                return true;
            }
            if (SendSome()) continue;
            if (errno != EAGAIN && errno != EINTR) return false;
            // The socket is full. By hand, Deliver may make room, and sending goes on; on a thread
            // it returns false at once, and the poll tells when there is room.
            if (!Deliver()) return true;
        }
        Deliver();
        if (_file >= 0) close(std::exchange(_file, -1));
        _step = Step::Read;
        // False after a refusal, a broken answer or a client's "Connection: close"; the server
        // then drops the connection, which closes the socket.
        return _keep;
    }

    // False, and errno says why, when nothing went out.
    bool SendSome() {
        // The file follows once head and body are out. Without an offset of its own, sendfile goes
        // on from where the last call stopped. MSG_MORE lets the end of the head share a packet
        // with the start of the file.
        const bool isFile = _sent == _out.size();
        const size_t most = std::min(isFile ? _fileLeft : _out.size() - _sent, _allowed);
        const ssize_t size =
            isFile ? sendfile(_socket, _file, nullptr, most)
                   : send(_socket, _out.data() + _sent, most, MSG_NOSIGNAL | (_fileLeft > 0 ? MSG_MORE : 0));
        // The file has become shorter than its announced length. A size of zero sets no errno, and
        // an old EAGAIN would make Send try again.
        if (size == 0) errno = ENODATA;
        if (size <= 0) return false;
        _allowed -= size;
        if (isFile) {
            _fileLeft -= size;
        } else {
            _sent += size;
        }
        return true;
    }

    // By hand, the game's clock stands still until the game has all that was sent. False if it has not.
    bool Deliver() const {
        if (!IsByHand()) return false;
        // Each round waits up to a millisecond, so this gives up after about five seconds. The
        // unsent bytes are counted before Carry, so even the round that finds none has carried
        // once more.
        for (int waited = 0; waited < MillisecondsToDeliver; ++waited) {
            int unsent = 0;
            ioctl(_socket, SIOCOUTQNSD, &unsent);
            const bool isAwaited = Web::Carry();
            if (unsent == 0) return true;
            pollfd hungUp{_socket, POLLRDHUP, 0};
            if (!isAwaited || poll(&hungUp, 1, 1) > 0) break;
        }
        return false;
    }

    bool IsThere() const {
        char byte;
        // Only a closed connection gives zero; no data gives -1 and counts as there. Peeking
        // leaves the byte for the next Read.
        return recv(_socket, &byte, 1, MSG_PEEK) != 0;
    }

    HttpServer& _server;
    const int _socket;
    Step _step = Step::Read;
    std::string _in, _out;
    size_t _sent = 0, _allowed = 0;
    int _file = -1;
    size_t _fileLeft = 0;
    double _sendAt = 0;
    bool _keep = true;
};

Listener Listener::Open(int wishedPort) {
    const Listener listener{socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)};
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(wishedPort));
    // Connections of servers that have died linger on their port.
    const int reuse = 1;
    setsockopt(listener.Socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    if (bind(listener.Socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 &&
        listen(listener.Socket, 1024) == 0)
        return listener;
    // Taken before close, which may change errno.
    const std::string why = std::strerror(errno);
    close(listener.Socket);
    // A taken port is no failure: Open(8080) then settles for any free port, so callers must ask
    // Port() for the real one. Only when that fails too does it throw.
    if (wishedPort) return Open();
    throw InvalidOperation("Cannot listen on loopback: " + why);
}

int Listener::Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    // The system chooses the port when 0 was wished for, and only the socket knows which.
    getsockname(Socket, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

HttpServer::HttpServer(Listener listener) : _listener(listener.Socket), _port(listener.Port()) {
    // Sending a file to somebody who has left would end the program: that call has no flag against it.
    std::signal(SIGPIPE, SIG_IGN);
    s_httpServersByHand.push_back(this);
}

HttpServer::~HttpServer() {
    // Set before the wake-up, so that the thread finds it when its poll returns. Nobody reads the
    // event, so a poll that begins after the write returns at once as well.
    _ending = true;
    if (_thread.joinable()) {
        eventfd_write(_wake, 1);
        // The thread uses the sockets closed below, so it has to be over first.
        _thread.join();
    }
    std::erase(s_httpServersByHand, this);
    close(_listener);
    if (_wake >= 0) close(_wake);
}

void HttpServer::Handle(const std::string& path, Handler handler) {
    const std::lock_guard hold(_lock);
    // A second handler for the same path replaces the first.
    _handlers[path] = std::move(handler);
}

void HttpServer::Instead(std::function<std::optional<HttpAnswer>(const HttpRequest&)> instead) {
    const std::lock_guard hold(_lock);
    _instead = std::move(instead);
}

void HttpServer::Spoil(std::function<void(const HttpRequest&, HttpAnswer&)> spoil) {
    const std::lock_guard hold(_lock);
    _spoil = std::move(spoil);
}

void HttpServer::Start() {
    // Leaves the loop's list before the thread begins; otherwise both would pass the same
    // connections.
    std::erase(s_httpServersByHand, this);
    _wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    _thread = std::thread([this] { Live(); });
}

void HttpServer::Live() {
    std::vector<pollfd> all;
    while (!_ending) {
        all.assign(1, {_wake, POLLIN, 0});
        const bool canWait = AddTo(all);
        // No socket tells when a delayed answer is due, so while one waits the poll looks up every
        // 5 milliseconds.
        poll(all.data(), all.size(), canWait ? -1 : 5);
        Pass();
    }
}

bool HttpServer::AddTo(std::vector<pollfd>& polled) const {
    polled.push_back({_listener, POLLIN, 0});
    for (const auto& connection : _connections) polled.push_back(connection->Poll());
    return std::ranges::none_of(_connections, &Connection::Waits);
}

void HttpServer::Pass() {
    Accept();
    std::erase_if(_connections, [](const auto& connection) { return !connection->Pass(); });
}

void HttpServer::Accept() {
    int socket;
    while ((socket = accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0) {
        _connections.push_back(std::make_unique<Connection>(*this, socket));
        // The one that has been there longest without asking for anything makes room.
        if (_connections.size() > MostConnections)
            _connections.erase(std::ranges::find_if(_connections, &Connection::IsIdle));
    }
}

HttpAnswer HttpServer::Answer(const HttpRequest& request) {
    if (!IsFromHere(request)) return {.Status = 403};
    // Held while the handler runs, too: a handler must not call Handle, Instead or Spoil, which
    // take the same lock.
    const std::lock_guard hold(_lock);
    // Such an answer goes out as it is, without passing through _spoil.
    if (auto instead = _instead ? _instead(request) : std::nullopt) return *instead;
    const Handler* found = nullptr;
    size_t length = 0;
    for (const auto& [path, handler] : _handlers) {
        const bool fits = path.ends_with('/') ? request.Path.starts_with(path) : request.Path == path;
        // A longer path wins whatever the order of registration: /a/b/ beats /a/ for /a/b/c.
        if (!fits || path.size() < length) continue;
        found = &handler;
        length = path.size();
    }
    HttpAnswer answer{.Status = 404, .Body = "Nothing at " + request.Path};
    try {
        if (found) answer = (*found)(request);
    } catch (...) {
        // What a handler throws ends here as a 500, so it can't end the thread or the loop's step.
        Log::Exception(std::current_exception(), "Answering " + request.Path);
        answer = {.Status = 500};
    }
    if (_spoil) _spoil(request, answer);
    return answer;
}

HttpServer::Handler FilesOf(std::string path, std::string folder) {
    return [path = std::move(path), folder = std::move(folder)](const HttpRequest& request) -> HttpAnswer {
        std::string file = folder;
        // The request's path must begin with the path given here, as Handle sees to when both get
        // the same one.
        std::string_view rest = std::string_view(request.Path).substr(path.size());
        while (!rest.empty()) {
            const std::string_view step = rest.substr(0, rest.find('/'));
            // Each part between slashes is tested by itself, so no part can lead elsewhere by its
            // name. For "a/b.bin" the parts are "a" and "b.bin".
            if (!Files::IsPlainName(step)) return {.Status = 404};
            file += '/';
            file += step;
            // The last part has no slash after it, hence the smaller of the two sizes.
            rest.remove_prefix(std::min(rest.size(), step.size() + 1));
        }
        return {.File = file};
    };
}

}
