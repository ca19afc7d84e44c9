/*
 * Keeps downloaded bundles on disk by name and hash, and fetches those that are not there. A
 * request with a place in the cache first tries the copy there; without one, or when it cannot be
 * opened, the bundle is downloaded to a temporary file, checked and opened on a worker, and then
 * renamed into its place. One shared state carries a request through these steps and is what the
 * handles given to callers point to.
 */
#include "platform/system/BundleCache.h"

#include <csignal>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <unistd.h>
#include <utility>
#include <zlib.h>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/core/ParseNumber.h"
#include "platform/core/Words.h"
#include "platform/frame/Workers.h"
#include "platform/system/BundleFile.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"

namespace Platform {

namespace {

// Where a version is kept; empty for what has no place in the cache.
std::string PlaceOf(std::string_view name, std::string_view hash) {
    // The hash enters the path in lower case, so both spellings of a version lead to one copy.
    const auto version = BundleCache::HashOf(hash);
    if (!version || !Files::IsPlainName(name)) return {};
    return BundleCache::Folder() + "/" + std::string(name) + "/" + *version + "/bundle";
}

// Each file there begins with the number of its game. One that runs beside this one still needs its own.
void RemoveWhatKilledGamesLeft(const std::string& folder) {
    const auto files = Files::List(folder);
    if (!files) return;
    for (const Files::Entry& file : *files) {
        const auto game = ParseNumber<pid_t>(std::string_view(file.Name).substr(0, file.Name.find('-')));
        // Signal 0 is not delivered; it only tests whether the process exists. A file with this
        // process's own number counts as a leftover of an earlier process that had the same one.
        const bool runs = game && *game != getpid() && kill(*game, 0) == 0;
        if (!runs) (void)Files::Remove(folder + "/" + file.Name);
    }
}

// A file for a download that has no place yet.
std::string WaitingRoom() {
    const std::string folder = Folders::Cache() + "/Loading";
    static std::string s_swept;
    // The exchange notes the folder as swept and yields the one before, so calls with an unchanged
    // folder skip the sweep.
    if (std::exchange(s_swept, folder) != folder) RemoveWhatKilledGamesLeft(folder);
    static int64_t s_last = 0;
    return folder + "/" + std::to_string(getpid()) + "-" + std::to_string(++s_last) + ".new";
}

}

std::string BundleCache::Folder() { return Folders::Cache() + "/Bundles"; }

std::string BundleCache::NameOf(std::string_view url) {
    // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole text is taken.
    // "packs/menu.v2.bundle" gives "menu.v2".
    const std::string_view last = url.substr(url.rfind('/') + 1);
    return std::string(last.substr(0, last.rfind('.')));
}

std::optional<std::string> BundleCache::HashOf(std::string_view text) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string hash = LowerAscii(text);
    const bool isHash = hash.size() == 32 && hash.find_first_not_of(digits) == hash.npos;
    // Zero stands for "no hash".
    if (!isHash || hash.find_first_not_of('0') == hash.npos) return std::nullopt;
    return hash;
}

bool BundleCache::Has(std::string_view name, std::string_view hash) {
    return Files::Exists(PlaceOf(name, hash));
}

std::vector<std::string> BundleCache::Versions(std::string_view name) {
    std::vector<std::string> versions;
    if (!Files::IsPlainName(name)) return versions;
    auto entries = Files::List(Folder() + "/" + std::string(name));
    if (!entries) return versions;
    for (const auto& entry : *entries) {
        // Other things may lie in the folder; an entry counts only when its name is a valid hash
        // and the bundle is in it.
        if (Has(name, entry.Name)) versions.push_back(entry.Name);
    }
    return versions;
}

void BundleCache::Clear() {
    if (const auto cleared = Files::RemoveTree(Folder()); !cleared) Log::Warning(cleared.Error());
}

namespace {

Result<std::shared_ptr<const BundleFile>> OpenChecked(const std::string& path, uint32_t crc) {
    // A checksum of 0 means that none was given, and the file is opened unchecked.
    if (crc != 0) {
        std::ifstream file(path, std::ios::binary);
        std::vector<char> piece(256 << 10);
        uLong found = 0;
        // The last, shorter piece sets the stream's fail state, so the loop goes by gcount
        // instead: 600 KiB are summed as 256, 256 and 88. A file that cannot be read sums to 0 and
        // so counts as damaged.
        while (file.read(piece.data(), std::ssize(piece)), file.gcount() > 0)
            found = crc32(found, reinterpret_cast<const Bytef*>(piece.data()), uInt(file.gcount()));
        if (found != crc) return Failure{path + " is damaged"};
    }
    return BundleFile::Open(path);
}

}

// The course of one request: Open for a copy in the cache, or Load, Check and Store for a
// download, and Finish at the end of either. Each pending callback holds a shared pointer to the
// state, so the request goes on even when the caller has dropped its handle. The state must
// therefore belong to a shared_ptr before a step is started.
struct WebBundle::State : std::enable_shared_from_this<State> {
    WebRequest request;
    std::string place;  // in the cache, or empty
    uint32_t crc = 0;
    Delegate<void(const WebBundle&)> whenDone;
    WebCall call;
    std::shared_ptr<const BundleFile> bundle;
    std::string error;
    bool done = false;

    void Load() {
        request.File = WaitingRoom();
        call = Web::Send(request, [self = shared_from_this()](const WebCall& answer) {
            if (answer.Error().empty()) {
                self->Check();
            } else {
                self->Finish(nullptr, answer.Error());
            }
        });
    }

    void Open() {
        Workers::Run([place = place, crc = crc] { return OpenChecked(place, crc); },
                     [self = shared_from_this()](auto result) {
                         // Cancelled meanwhile: neither an answer nor a new download is wanted.
                         if (self->done) return;
                         auto opened = std::move(result.Value());
                         if (opened) return self->Finish(std::move(*opened), {});
                         Log::Warning("Loading a bundle anew. " + opened.Error());
                         // The bad copy stays until the new download is renamed over it.
                         self->Load();
                     });
    }

    void Check() {
        Workers::Run([file = request.File, crc = crc] { return OpenChecked(file, crc); },
                     [self = shared_from_this()](auto result) { self->Store(std::move(result.Value())); });
    }

    // Runs after the check, also for a request cancelled during it: a good download is still kept
    // for next time, but nobody is told. If the file cannot be moved into its place even at the
    // second try, the request fails although the bundle could be opened.
    void Store(Result<std::shared_ptr<const BundleFile>> opened) {
        std::string failure = opened.Error();
        if (opened && !place.empty() && !Keep()) {
            // What is no file, or no folder, in its way there. All of the cache can be loaded again.
            (void)Files::RemoveTree(BundleCache::Folder() + "/" + BundleCache::NameOf(request.Url));
            if (!Keep()) failure = "Cannot keep " + place + ": " + std::strerror(errno);
        }
        // After a successful rename nothing is left under the temporary name. A bundle without a
        // place loses its name here but stays readable, because the open descriptor keeps the
        // file's data until it is closed.
        if (place.empty() || !failure.empty()) (void)Files::Remove(request.File);
        if (!done) Finish(failure.empty() ? std::move(*opened) : nullptr, std::move(failure));
    }

    bool Keep() const {
        (void)Files::MakeFolder(place.substr(0, place.rfind('/')));
        // A rename replaces an older copy in one step, so no half-written bundle is seen under the
        // final name.
        return std::rename(request.File.c_str(), place.c_str()) == 0;
    }

    void Finish(std::shared_ptr<const BundleFile> loaded, std::string failure) {
        // The results are set before the callback runs, so that it can already take the bundle or
        // read the error.
        done = true;
        bundle = std::move(loaded);
        error = std::move(failure);
        TakeOut(whenDone)(WebBundle(shared_from_this()));
    }
};

bool WebBundle::Done() const { return Need(_state).done; }
const std::string& WebBundle::Error() const { return Need(_state).error; }
const std::string& WebBundle::Url() const { return Need(_state).request.Url; }

float WebBundle::Progress() const {
    if (Done()) return 1;
    // There is no call while a copy from the cache is being opened, which counts as 0.
    return _state->call ? _state->call.Progress() : 0;
}

void WebBundle::Cancel() {
    // A finished request keeps its result; cancelling changes nothing then.
    if (Done()) return;
    _state->done = true;
    _state->error = "Cancelled";
    // Dropping the callback also releases whatever it holds.
    _state->whenDone = {};
    if (_state->call) _state->call.Cancel();
}

std::shared_ptr<const BundleFile> WebBundle::Take() { return std::exchange(Need(_state).bundle, nullptr); }

WebBundle Web::GetBundle(WebRequest request, std::string_view hash, Delegate<void(const WebBundle&)> whenDone,
                         uint32_t crc) {
    auto state = std::make_shared<WebBundle::State>();
    state->crc = crc;
    // The place needs the URL, so it is worked out before the request is moved away.
    state->place = PlaceOf(BundleCache::NameOf(request.Url), hash);
    state->request = std::move(request);
    state->whenDone = std::move(whenDone);
    if (Files::Exists(state->place)) {
        state->Open();
    } else {
        state->Load();
    }
    return WebBundle(std::move(state));
}

}
