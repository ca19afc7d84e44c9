#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "platform/system/Bundle.h"

namespace Platform {

// Brings the assets of bundles into memory. Workers read them ahead with all that they name; the main thread
// makes them, a few in each frame.
class AssetLoader {
  public:
    static AssetLoader& Get();

    void Open(const std::shared_ptr<Bundle>& bundle);
    void Close(Bundle& bundle);
    void CloseAll();

    Later<AnyAsset> Load(std::shared_ptr<Bundle> bundle, const std::string& name);
    AnyAsset LoadNow(Bundle& bundle, const std::string& name);

    // The built-in one; none where there is no content.
    const std::shared_ptr<Bundle>& Resources();
    void Unload(const AnyAsset& asset);
    void UnloadUnused();

    void Advance();
    // For games that are played by hand, one after another: what has been decoded of these types is not read
    // again, while its name and length stay the same.
    static void KeepDecodedForTests(std::set<std::string> types);
    void ResetForTests();

  private:
    class Finder;

    struct Place {
        std::shared_ptr<Bundle> bundle;
        Bundle::Item* item = nullptr;
    };
    struct Job {
        Later<AnyAsset> later;
        std::vector<Place> parts;  // what it names, then itself
        size_t made = 0;
        int64_t startedInFrame;
    };

    // Where an asset stands that another one of this bundle names.
    Place Find(Bundle& from, const std::string& name);
    void Collect(const Place& place, std::vector<Place>& parts, std::set<Bundle::Item*>& seen);
    void ReadAhead(const Place& place);
    bool Advance(Job& job, double until);
    const AnyAsset& Make(Bundle& bundle, Bundle::Item& item);

    std::vector<Bundle*> _open;
    std::shared_ptr<Bundle> _resources;
    std::vector<Job> _jobs;
};

}
