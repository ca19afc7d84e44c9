/*
 * Loads assets and scenes out of bundles over several frames. Load lists an asset with all it uses
 * as a job and has workers read the parts; Advance then makes them on the main thread, a few
 * milliseconds a frame, and finishes the job. LoadNow does the same at once for one asset. Both
 * end in Make, which keeps the result in the bundle's item, so that a later request gets the same
 * asset. An item's step tells whether it is being read, is read or is being made, and with it the
 * ways of loading keep out of each other's way.
 */
#include "platform/system/AssetLoader.h"

#include <algorithm>
#include <limits>
#include <map>
#include <utility>

#include "platform/core/Guarded.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Template.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"

namespace Platform {

namespace {

// How long the main thread makes assets in one frame.
constexpr double SecondsOfAFrame = 0.004;

// A scene is a template whose children are the scene's top objects.
constexpr const char* SceneType = "Scene";
struct SceneTemplate {
    std::shared_ptr<SceneObject> Top;
};
const RegisterAsset<SceneTemplate> s_scene(SceneType,
                                           [](const std::string& address, std::string_view bytes,
                                              AssetFinder& assets) -> Result<std::shared_ptr<void>> {
                                               auto read = ReadTemplate(address, bytes, assets);
                                               if (!read) return Failure{read.Error()};
                                               return std::shared_ptr<void>(
                                                   std::make_shared<SceneTemplate>(std::move(*read)));
                                           });

const RegisterAsset<std::string> s_text("Text", [](const std::string&, std::string_view bytes, AssetFinder&) {
    return Result<std::shared_ptr<void>>(std::make_shared<std::string>(bytes));
});

class BundledScene : public SceneContent {
  public:
    explicit BundledScene(Later<AnyAsset> load) : _load(std::move(load)) {}
    float Progress() override { return _load.Progress(); }
    bool HasFailed() const override { return _load.Done() && !_load.Result(); }
    // To be called when the load is done and has not failed, as the result is used unchecked.
    void Make() override {
        // Copied as one tree, so that its objects name each other, and then taken out of it.
        SceneObject* const top = Instantiate(*_load.Result().As<SceneTemplate>()->Top);
        // Goes over a copy, because taking a child out changes the list of children.
        for (SceneObject* child : std::vector(top->Children())) child->SetParent(nullptr, Keep::Local);
        Destroy(top);
    }

  private:
    const Later<AnyAsset> _load;
};

std::set<std::string> s_keptTypes;
auto& s_kept = *new std::map<std::pair<std::string, int64_t>, AssetType::Maker>;

// Gives the raw bytes, or, for a type with a decode step, the function which that step returned.
// Make can finish either.
Result<AssetContent> ReadItem(const BundleFile& file, const BundleFile::Entry& entry) {
    AssetType::Maker* const kept =
        s_keptTypes.contains(entry.Type) ? &s_kept[{entry.Name, entry.Length}] : nullptr;
    if (kept && *kept) return AssetContent{{}, *kept};
    auto bytes = file.Read(entry);
    if (!bytes) return Failure{bytes.Error()};
    const AssetType* const type = AssetType::ByName(entry.Type);
    if (!type || !type->decode) return AssetContent{std::move(*bytes), {}};
    auto make = type->decode(entry.Name, std::move(*bytes));
    if (!make) return Failure{make.Error()};
    if (kept) *kept = *make;
    return AssetContent{{}, std::move(*make)};
}

}

// What a type's reader gets to ask for the assets it uses. A request makes the other asset on the
// spot, which may nest, and the search begins in the bundle of the asset being made.
class AssetLoader::Finder : public AssetFinder, public BundlePlace {
  public:
    Finder(Bundle& from, const BundleFile::Entry& entry) : BundlePlace{from._file, entry}, _from(from) {}
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        const Place place = Get().Find(_from, address);
        if (!place.item) return nullptr;
        const AnyAsset& found = Get().Make(*place.bundle, *place.item);
        return found ? AssetAs(type, *found.Type->info, found.Held) : nullptr;
    }

  private:
    Bundle& _from;
};

AssetLoader& AssetLoader::Get() {
    // Never destroyed: bundles may be held by static objects of other files.
    static AssetLoader& loader = *new AssetLoader;
    return loader;
}

void AssetLoader::Open(const std::shared_ptr<Bundle>& bundle) {
    // A bare pointer, so the bundle must be closed before it goes.
    _open.push_back(bundle.get());
    bundle->_sceneSource = Scenes::AddSource(
        [this, held = bundle.get()](const std::string& name) -> std::unique_ptr<SceneContent> {
            const BundleFile::Entry* const entry = held->_file->Find(name);
            if (!entry || entry->Type != SceneType) return nullptr;
            return std::make_unique<BundledScene>(Load(held->shared_from_this(), name));
        });
}

void AssetLoader::Close(Bundle& bundle) {
    // A second call does nothing.
    if (!std::exchange(bundle._isOpen, false)) return;
    std::erase(_open, &bundle);
    Scenes::RemoveSource(bundle._sceneSource);
    // The places of loads under way point to the items.
    for (auto& [name, item] : bundle._items) {
        item.asset = {};
        item.content = {};
    }
}

void AssetLoader::CloseAll() {
    // Close takes the bundle out of _open, hence the copy.
    for (Bundle* bundle : std::vector(_open)) Close(*bundle);
}

// Asks the bundle itself first, then the open ones from the newest to the oldest, then the
// resources. So of equal names the one nearest to the asker wins. The place holds the bundle,
// which keeps the item's address valid.
AssetLoader::Place AssetLoader::Find(Bundle& from, const std::string& name) {
    if (Bundle::Item* item = from.Find(name)) return {from.shared_from_this(), item};
    for (size_t i = _open.size(); i-- > 0;) {
        if (Bundle::Item* item = _open[i]->Find(name)) return {_open[i]->shared_from_this(), item};
    }
    if (const auto& resources = Resources()) {
        if (Bundle::Item* item = resources->Find(name)) return {resources, item};
    }
    return {};
}

void AssetLoader::Collect(const Place& place, std::vector<Place>& parts, std::set<Bundle::Item*>& seen) {
    // Entering the item in the set before going deeper ends circles. What is already made is left
    // out, with all it uses.
    if (!place.item || place.item->asset || !seen.insert(place.item).second) return;
    for (const std::string& name : place.item->entry->Uses) Collect(Find(*place.bundle, name), parts, seen);
    // Added after its parts: if A uses B and C, and B uses C, the order is C, B, A. The asset
    // asked for is thus the last, which Advance relies on.
    parts.push_back(place);
}

void AssetLoader::ReadAhead(const Place& place) {
    if (place.item->asset || place.item->step != Bundle::Item::Unread) return;
    place.item->step = Bundle::Item::BeingRead;
    Workers::Run([file = place.bundle->_file, entry = place.item->entry] { return ReadItem(*file, *entry); },
                 [place](WorkResult<Result<AssetContent>> result) {
                     Bundle::Item& item = *place.item;
                     // LoadNow or a Finder may have made the item meanwhile by reading it itself;
                     // the late result is dropped then.
                     if (item.step != Bundle::Item::BeingRead) return;
                     // What could not be read is tried once more by whoever makes it, and then reported.
                     const bool isRead = result && result.Value() && place.bundle->_isOpen;
                     item.step = isRead ? Bundle::Item::Read : Bundle::Item::Unread;
                     if (isRead) item.content = std::move(*result.Value());
                 });
}

Later<AnyAsset> AssetLoader::Load(std::shared_ptr<Bundle> bundle, const std::string& name) {
    Job job{.startedInFrame = Clock::Frame()};
    std::set<Bundle::Item*> seen;
    if (bundle) {
        if (Bundle::Item* item = bundle->Find(name)) {
            Collect({bundle, item}, job.parts, seen);
            // The asset was made before, so Collect gave nothing. It is listed all the same,
            // because an empty list means that there is no such asset.
            if (job.parts.empty()) job.parts.push_back({bundle, item});
        }
    }
    for (const Place& part : job.parts) ReadAhead(part);
    _jobs.push_back(job);
    return job.later;
}

AnyAsset AssetLoader::LoadNow(Bundle& bundle, const std::string& name) {
    Bundle::Item* const item = bundle.Find(name);
    return item ? Make(bundle, *item) : AnyAsset();
}

// Gives the item's own asset, made if need be, and an empty one after a failure. The error is
// logged here, so callers need only test the result.
const AnyAsset& AssetLoader::Make(Bundle& bundle, Bundle::Item& item) {
    if (item.asset) return item.asset;
    const std::string& name = item.entry->Name;
    const auto fail = [&](const std::string& why) -> const AnyAsset& {
        Log::Error("Cannot load " + name + ": " + why);
        item.step = Bundle::Item::Unread;
        return item.asset;
    };
    // The asset was asked for by something it uses itself. The step stays as it is, since the
    // outer call is still at work and will set it.
    if (item.step == Bundle::Item::BeingMade) {
        Log::Error(name + " names itself");
        return item.asset;
    }
    const AssetType* const type = AssetType::ByName(item.entry->Type);
    if (!type) return fail("there is no kind of asset \"" + item.entry->Type + "\"");

    try {
        // Taken out of the item, so that the bytes are freed once the asset is made.
        AssetContent content = std::exchange(item.content, {});
        // Not read ahead, or without success: it is read here, and the caller waits.
        if (item.step != Bundle::Item::Read) {
            auto read = ReadItem(*bundle._file, *item.entry);
            if (!read) return fail(read.Error());
            content = std::move(*read);
        }
        item.step = Bundle::Item::BeingMade;
        Finder finder(bundle, *item.entry);
        auto made = content.make ? Result(content.make(finder)) : type->read(name, content.bytes, finder);
        if (!made) return fail(made.Error());
        item.asset = {type, std::move(*made), name};
    } catch (...) {
        return fail(Describe(std::current_exception()));
    }
    // That it is made is told by the asset, not by the step. Once the asset is unloaded, the item
    // can be read anew.
    item.step = Bundle::Item::Unread;
    return item.asset;
}

// Makes the parts, as far as the time allows; true when the asset is there, or never will be.
bool AssetLoader::Advance(Job& job, double until) {
    // Nothing is finished in the frame that asked for it, so the caller has time to take hold of
    // the load, even if the asset is there already or there is none.
    if (job.startedInFrame >= Clock::Frame()) return false;
    const bool isClosed = !job.parts.empty() && !job.parts.back().bundle->_isOpen;
    if (job.parts.empty() || isClosed) {
        // An empty list makes the caller finish the job with an empty asset.
        job.parts.clear();
        return true;
    }
    const auto isBeingRead = [](const Place& part) { return part.item->step == Bundle::Item::BeingRead; };
    if (std::ranges::any_of(job.parts, isBeingRead)) return false;
    for (; job.made < job.parts.size(); ++job.made) {
        // Looked at before each part, so a long one may overrun the time. job.made remembers where
        // the next frame goes on.
        if (Clock::RealTime() > until) return false;
        const Place& part = job.parts[job.made];
        if (part.bundle->_isOpen) Make(*part.bundle, *part.item);
        // One more than the parts, so that it stays below 1 until the job is finished: three parts
        // give 0.25, 0.5 and 0.75.
        job.later.SetProgress(float(job.made + 1) / float(job.parts.size() + 1));
    }
    return true;
}

void AssetLoader::Advance() {
    // By hand the clock stands still meanwhile, and everything is made in one frame.
    const double until = Clock::RealTime() + SecondsOfAFrame;
    // Taken out, so that loads asked for while assets are made gather in a fresh list. The
    // unfinished jobs then go in front of these and keep their turn.
    std::vector<Job> jobs = std::exchange(_jobs, {});
    std::vector<Job> done, left;
    for (Job& job : jobs) (Advance(job, until) ? done : left).push_back(std::move(job));
    // Whoever takes an asset, or reads one, may ask for more.
    _jobs.insert(_jobs.begin(), std::move_iterator(left.begin()), std::move_iterator(left.end()));
    // Comes last, when _jobs is whole again, since whoever waits may call Load from here.
    for (const Job& job : done)
        Guarded("Taking a loaded asset",
                [&] { job.later.Finish(job.parts.empty() ? AnyAsset() : job.parts.back().item->asset); });
}

const std::shared_ptr<Bundle>& AssetLoader::Resources() {
    if (_resources) return _resources;
    const std::string path = Folders::Content() + "/Resources.bundle";
    // Absence is not remembered: the next call looks again.
    if (!Files::Exists(path)) return _resources;
    auto file = BundleFile::Open(path);
    if (file) {
        _resources = Bundle::Use(std::move(*file));
        // Out of the open ones, so that Find asks it last and CloseAll passes it over.
        std::erase(_open, _resources.get());
    } else {
        Log::Error(file.Error());
    }
    return _resources;
}

void AssetLoader::Unload(const AnyAsset& asset) {
    // Templates of scene objects stay, and so do assets of other bundles. Only the loader's own
    // hold is dropped; whoever else has the asset keeps it.
    if (!_resources || !asset || *asset.Type->info == typeid(SceneObject)) return;
    for (auto& [name, item] : _resources->_items) {
        if (item.asset.Held == asset.Held) item.asset = {};
    }
}

void AssetLoader::UnloadUnused() {
    std::vector<Bundle*> all = _open;
    if (_resources) all.push_back(_resources.get());
    // What goes may have held others.
    for (bool any = true; any;) {
        any = false;
        for (Bundle* bundle : all) {
            for (auto& [name, item] : bundle->_items) {
                // One means that nobody but the item holds it; an empty item has zero. If a
                // material alone holds a texture besides the loader, the texture counts two until
                // the material goes, and a later pass may be needed to find it.
                if (item.asset.Held.use_count() != 1) continue;
                item.asset = {};
                any = true;
            }
        }
    }
}

void AssetLoader::KeepDecodedForTests(std::set<std::string> types) { s_keptTypes = std::move(types); }

void AssetLoader::ResetForTests() {
    // Jobs are dropped unfinished, and whoever waits for them gets no answer. Content kept for
    // tests stays.
    _jobs.clear();
    CloseAll();
    _resources.reset();
}

namespace {

const Loop::Turn s_advance(Stage::Finished, [] { AssetLoader::Get().Advance(); });

}

}
