/*
 * Turns folders of sources into bundles, raw files, catalogs and settings, and does again only
 * what changed since the last run. Run sorts the sources into packages, takes over what the state
 * file shows to be unchanged, converts the rest on several threads, checks how the items use each
 * other, and then writes. Packages are written before catalogs, which need their sizes and hashes,
 * and the state comes last, because its time decides whether the output is still as it was left.
 * Errors in sources are gathered and returned, while failures to read or write outside the
 * conversion are thrown.
 */
#include "tools/pack/Packer.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <filesystem>
#include <map>
#include <openssl/sha.h>
#include <set>
#include <thread>

#include "assets/AssetSystem.h"
#include "foundation/bytes/Hashing.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tools/pack/CatalogWriter.h"
#include "tools/pack/Checker.h"
#include "tools/pack/JsonLine.h"
#include "tools/pack/Kinds.h"
#include "tools/pack/Program.h"

namespace Pack {

using namespace Foundation;

namespace {

// Picked by the number of the Group, so the order here has to be that of its values.
constexpr const char* GroupFolders[] = {"resources", "built-in", "start-up", "later"};
constexpr const char* ResourcesPackage = "Resources";

// What was packed the last time.
struct State {
    Program Code;
    std::vector<Package> Packages;
    FIELDS(Code, Packages);
};

// One source on its way to items. If made is filled before the conversion, the items were taken
// over from the last run; an empty error means that nothing failed.
struct Job {
    Source source;
    const Kind* kind = nullptr;
    // Points into the packages of the Packer, a map whose entries stay in place while others are
    // added.
    Package* package = nullptr;
    std::string stamp;
    std::vector<Item> made;
    std::string error;
};

std::string DigestOf(std::string_view bytes) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), digest.data());
    return ToHashString(std::span(digest).first(16));
}

uint32_t CrcOf(std::string_view bytes) {
    return CRC32::GetCrc32(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

// File names travel in URLs.
std::string PlainName(std::string_view name) {
    // A slash becomes "_", so a "_" of the name itself has to be written as its number: "a
    // b/c_d.png" becomes "a~32~b_c~95~d.png".
    std::string plain;
    for (const char c : name) {
        // No two names become the same.
        const bool isPlain = std::isalnum(uint8_t(c)) || c == '-' || c == '.';
        plain += isPlain ? std::string(1, c) : c == '/' ? "_" : "~" + std::to_string(uint8_t(c)) + "~";
    }
    return plain;
}

std::string Read(const std::string& path) {
    auto bytes = Files::ReadAll(path);
    if (!bytes) throw Error(bytes.Error());
    return std::move(*bytes);
}

void RefuseDoubledMembers(const std::string& file) {
    const std::string text = Read(file);
    const std::optional<WrittenName> doubled = DoubledMember(text);
    // What is no JSON at all is told of by its reader.
    if (doubled && JsonText(text).Error().empty())
        throw Error(file + ':' + std::to_string(doubled->Line) + ": \"" + doubled->Name +
                    "\" is written twice");
}

template <class F>
void ForEachAtOnce(std::vector<Job>& jobs, F f) {
    // Hands out each index once, whichever thread asks. It is declared before the threads, so that
    // they are joined, at the end of the function, before it goes away. An exception that left f
    // would end the program, so f has to catch its own.
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    // No more threads than jobs: with 8 cores and 3 jobs there are 3, and without jobs none.
    // hardware_concurrency may answer 0, which counts as 1.
    while (threads.size() <
           std::min<size_t>(std::max(std::thread::hardware_concurrency(), 1u), jobs.size())) {
        threads.emplace_back([&] {
            for (size_t at = next++; at < jobs.size(); at = next++) f(jobs[at]);
        });
    }
}

// Serves for one Run, since jobs, packages and errors pile up in its members and are partly moved
// out on the way.
class Packer {
  public:
    explicit Packer(std::string out) : _out(std::move(out)), _platform(Device::PlatformName()) {}
    std::vector<std::string> Run(const std::vector<std::string>& folders);

  private:
    void FindSources(const std::string& folder);
    void AddFile(Group group, const std::string& folder, const std::string& name);
    bool TakeFormer(std::vector<Package> former);
    static void Convert(Job& job);
    void Check(const Program& former);
    void WritePackages();
    void WriteCatalogs();
    void RemoveOthers() const;

    std::string FolderOf(Group group) const {
        if (group == Group::Resources) return _out + "/content";
        return _out + (group == Group::BuiltIn ? "/content/" : "/content-server/") + _platform;
    }
    std::string PathOf(const Package& package) const { return FolderOf(package.When) + '/' + package.File; }
    std::string StateFile() const { return _out + "/packed.json"; }
    bool IsAsLeft(const std::string& path) const;
    void Write(const std::string& path, std::string_view bytes);

    std::vector<const Package*> NeededBy(const Item& item) const;
    void AddNeeded(const Item& item, std::set<const Item*>& seen, std::vector<const Package*>& needed) const;
    std::string CatalogOf(bool isBuiltIn) const;
    std::array<std::string, 4> CatalogFiles() const;

    const std::string _out, _platform;
    const Program _program = Program::Running();
    std::map<std::string, Package> _packages;  // by name
    std::map<std::string, Job> _jobs;          // by path
    Checker _checker;
    // Paths that belong to this run's output, also where the file was left untouched; RemoveOthers
    // deletes the rest.
    std::set<std::string> _written;
    std::vector<std::string> _errors;
};

std::vector<std::string> Packer::Run(const std::vector<std::string>& folders) {
    State former;
    // Without a state file, former stays empty and everything counts as new.
    if (auto text = Files::ReadAll(StateFile())) FromJson(*text, former);
    for (const std::string& folder : folders) FindSources(folder);
    if (!_errors.empty()) return _errors;
    const bool isSame = TakeFormer(std::move(former.Packages));
    if (isSame && former.Code == _program) return _errors;

    std::vector<Job> jobs;
    for (auto& [path, job] : _jobs) {
        // Jobs of packages that were taken over stay behind, for their items came along with the
        // package.
        if (job.package->IsNew) jobs.push_back(std::move(job));
    }
    ForEachAtOnce(jobs, &Packer::Convert);
    for (Job& job : jobs) {
        if (!job.error.empty()) _errors.push_back(job.error);
        // Done after the threads have ended and in the order of the paths, so the order of items
        // in a package does not hang on which thread was faster.
        std::ranges::move(job.made, std::back_inserter(job.package->Items));
    }
    // What could not be converted would be missed by all that name it.
    if (_errors.empty()) Check(former.Code);
    // Nothing has been written up to here, so after an error the output and the state of the last
    // run still stand.
    if (!_errors.empty()) return _errors;

    const auto isNew = [](const auto& named) { return named.second.IsNew; };
    // The check may have marked further packages as new. If it did not, and only upper libraries
    // of the program changed, the output stays and just the state is written anew.
    if (!isSame || former.Code.Ground != _program.Ground || std::ranges::any_of(_packages, isNew)) {
        WritePackages();
        WriteCatalogs();
        RemoveOthers();
    }
    former = {_program, {}};
    for (auto& [name, package] : _packages) former.Packages.push_back(std::move(package));
    // Also when it is the same, for its time counts.
    if (const auto written = Files::WriteAll(StateFile(), ToJson(former)); !written)
        throw Error(written.Error());
    return _errors;
}

void Packer::FindSources(const std::string& folder) {
    for (size_t group = 0; group < std::size(GroupFolders); ++group) {
        const std::string part = folder + '/' + GroupFolders[group];
        if (!Files::FolderExists(part)) continue;
        auto files = Files::ListAll(part);
        if (!files) throw Error(files.Error());
        for (const Files::Entry& file : *files) AddFile(Group(group), part, file.Name);
    }
}

void Packer::AddFile(Group group, const std::string& folder, const std::string& name) {
    // A folder may be one thing.
    std::string unit = name;
    const Kind* kind = nullptr;
    // Tries the folders from the outside in, with their slash: for "a/b/c.json" first "a/", then
    // "a/b/". If "a/b/" has a kind, the unit is "a/b" and c.json is one of its files. The name of
    // the file itself is asked only when no folder has a kind.
    for (size_t end = name.find('/'); end != name.npos && !kind; end = name.find('/', end + 1)) {
        kind = KindOf(name.substr(0, end + 1));
        if (kind) unit = name.substr(0, end);
    }
    if (!kind) kind = KindOf(name);
    const std::string path = folder + '/' + unit, file = folder + '/' + name;
    if (!kind) {
        _errors.push_back(file + ": nothing is known to be made of such a file");
        return;
    }

    Job& job = _jobs[path];
    job.source.Files.push_back(file);
    // The first file of a unit settles its kind, address and package; further files only add
    // themselves and their stamps.
    if (!job.package) {
        const size_t slash = unit.rfind('/');
        // In the group "start-up", the unit "ui/shop/a.png" belongs to "start-up/ui/shop", and
        // "a.png" to "start-up". The source folder is not part of the name, so equal places in
        // several source folders share one package.
        const std::string place =
            GroupFolders[size_t(group)] + (slash == unit.npos ? "" : '/' + unit.substr(0, slash));
        const std::string package = kind->IsRaw()               ? path
                                    : group == Group::Resources ? ResourcesPackage
                                                                : place;
        job.kind = kind;
        job.source.Path = path;
        job.source.Address = kind->AddressOf(unit);
        if (group == Group::Resources) {
            // Asked for without an ending.
            const size_t ending = job.source.Address.find('.', slash == unit.npos ? 0 : slash);
            // The dot is looked for after the last slash of the unit, so a dot in a folder's name
            // cuts nothing off. Without a dot, ending is npos and the minimum leaves the address
            // whole.
            job.source.Address.resize(std::min(ending, job.source.Address.size()));
        }
        job.package = &_packages[package];
        job.package->Name = package;
        job.package->When = group;
        job.package->IsRaw = kind->IsRaw();
        job.package->File = PlainName(package) + ".bundle";
    }
    // Raising the Version of a kind makes its files convert again, as does a change of the
    // program's Ground for kinds that follow the code.
    const std::string stamp =
        StampOf(file) + std::to_string(kind->Version) + (kind->FollowsCode ? _program.Ground : "") + '\n';
    // Each file is folded into the digest of those before it, so one changed file changes the
    // stamp of its whole unit. The stamp of the package stays plain text until TakeFormer digests
    // it.
    job.stamp = DigestOf(job.stamp + stamp);
    job.package->Stamp += stamp;
}

// What is newer than the state comes from a run that was broken off, and is not what the state says.
bool Packer::IsAsLeft(const std::string& path) const {
    std::error_code missing;
    const auto written = std::filesystem::last_write_time(path, missing);
    // If the state file is missing, last_write_time gives the least time there is, and the answer
    // is no.
    return !missing && written <= std::filesystem::last_write_time(StateFile(), missing);
}

// What has not changed is taken over; true when that is all.
bool Packer::TakeFormer(std::vector<Package> former) {
    // Has to come before the packages are gone through, since that moves items out of former.
    for (const Package& package : former) {
        if (package.Name == ResourcesPackage) continue;
        for (const Item& item : package.Items) _checker.AddFormer(item.Name);
    }
    size_t same = 0;
    for (auto& [name, package] : _packages) {
        package.Stamp = DigestOf(package.Stamp);
        package.IsNew = true;
        const auto known = std::ranges::find(former, name, &Package::Name);
        if (known == former.end()) continue;
        known->When = package.When;
        known->IsRaw = package.IsRaw;
        // Built from the former File, because the name of a raw package holds a hash of its old
        // bytes. Both get the path, for known may take the place of package just below.
        known->FormerPath = package.FormerPath = PathOf(*known);
        if (!IsAsLeft(known->FormerPath)) continue;
        if (known->Stamp == package.Stamp) {
            package = std::move(*known);
            ++same;
            continue;
        }
        // Its other files need not be converted again.
        for (Item& item : known->Items) {
            // All items of one source bear its path and stamp, so they come over together or not
            // at all. Convert then finds made filled and leaves the job alone.
            const auto job = _jobs.find(item.Path);
            if (job != _jobs.end() && job->second.stamp == item.Stamp)
                job->second.made.push_back(std::move(item));
        }
    }
    const auto catalogs = CatalogFiles();
    // The second comparison notices packages that are gone: with 6 before and 5 now, all 5 may be
    // the same, yet the catalogs still list the sixth.
    return same == _packages.size() && same == former.size() &&
           std::ranges::all_of(catalogs, [&](const std::string& file) { return IsAsLeft(file); });
}

// On any thread.
void Packer::Convert(Job& job) {
    if (!job.made.empty()) return;
    const Source& source = job.source;
    try {
        for (const std::string& file : source.Files)
            if (file.ends_with(".json")) RefuseDoubledMembers(file);
        std::vector<BundleItem> made;
        // A kind without a converter is packed as it is, under its address.
        if (job.kind->Convert) {
            auto converted = job.kind->Convert(source);
            if (!converted) throw Error(converted.Error());
            made = std::move(*converted);
        } else {
            made.push_back({source.Address, job.kind->Type, Read(source.Path)});
        }
        for (BundleItem& from : made) {
            Item& item = job.made.emplace_back();
            item.Name = std::move(from.Name);
            item.Type = std::move(from.Type);
            item.Path = source.Path;
            item.Stamp = job.stamp;
            item.IsNew = true;
            item.bytes = std::move(from.Bytes);
            const AssetType* const type = AssetType::ByName(item.Type);
            if (!type || !type->decode) continue;
            // Decoding here lets a broken asset fail while packing, with its path in the error.
            auto decoded = type->decode(item.Name, item.bytes);
            if (!decoded) throw Error(decoded.Error());
            // Pictures name nothing, and take much memory.
            if (*type->info != typeid(Texture)) item.make = std::move(*decoded);
        }
    } catch (const std::exception& error) {
        job.error = error.what();
        // Errors that already begin with the path, such as those with a line number, are not given
        // it twice.
        if (!job.error.starts_with(source.Path)) job.error = source.Path + ": " + job.error;
    }
}

void Packer::Check(const Program& former) {
    const auto usesOf = [](const Package& package) {
        std::vector<std::vector<std::string>> all;
        for (const Item& item : package.Items) all.push_back(item.Uses);
        return all;
    };
    std::vector<std::pair<Package*, std::vector<std::vector<std::string>>>> before;
    for (auto& [name, package] : _packages) {
        // Copies the uses before the check, which gets the items to change, so that the last line
        // can compare.
        before.emplace_back(&package, usesOf(package));
        for (Item& item : package.Items) {
            // Set only now, when the items have come to rest in their packages.
            item.In = &package;
            _checker.Add(item);
        }
    }
    // Libraries of the last run that this program no longer has in the same form.
    std::set<std::string> changed;
    for (const Program::Library& library : former.Upper)
        if (!std::ranges::count(_program.Upper, library)) changed.insert(library.Name);
    if (former.Ground == _program.Ground) {
        _checker.CheckChanged(changed);
    } else {
        _checker.CheckAll();
    }
    _errors = _checker.Errors();
    // Uses are written into the bundle, so a package whose uses came out differently is written
    // again even if none of its sources changed.
    for (const auto& [package, uses] : before) package->IsNew = package->IsNew || uses != usesOf(*package);
}

void Packer::Write(const std::string& path, std::string_view bytes) {
    // Noted before the comparison, or RemoveOthers would delete a file that was left alone because
    // it is the same.
    _written.insert(path);
    const auto former = Files::ReadAll(path);
    if (former && *former == bytes) return;
    if (const auto written = Files::WriteAll(path, bytes); !written) throw Error(written.Error());
}

void Packer::WritePackages() {
    for (auto& [name, package] : _packages) {
        if (package.IsNew) {
            std::string bytes;
            if (package.IsRaw) {
                // The game never asks again for a name that it has.
                bytes = std::move(package.Items[0].bytes);
                const std::string file = name.substr(name.rfind('/') + 1),
                                  hash = DigestOf(bytes).substr(0, 8);
                // The hash goes before the ending: "film.mp4" becomes "film-", eight characters of
                // the digest, and ".mp4". Changed bytes thus get a new name.
                const size_t ending = file.rfind('.');
                package.File = PlainName(file.substr(0, ending)) + '-' + hash + file.substr(ending);
                Write(PathOf(package), bytes);
            } else {
                std::vector<BundleItem> items;
                for (const Item& item : package.Items) {
                    items.push_back({item.Name, item.Type, item.Bytes(), item.Uses});
                }
                const auto written = WriteBundle(PathOf(package), items);
                if (!written) throw Error(written.Error());
                // Read back, so that size, checksum and hash are those of the file as it lies on
                // the disk.
                bytes = Read(PathOf(package));
            }
            package.Size = int64_t(bytes.size());
            package.Crc = CrcOf(bytes);
            package.Hash = DigestOf(bytes);
        }
        // Also for packages that were taken over and not written.
        _written.insert(PathOf(package));
    }
}

// Must run after packages and catalogs have noted their paths. What else lies in the two folders
// goes, output for other platforms included; the state file lies outside them. A file that cannot
// be removed is passed over.
void Packer::RemoveOthers() const {
    for (const char* folder : {"/content", "/content-server"}) {
        auto files = Files::ListAll(_out + folder);
        if (!files) continue;
        for (const Files::Entry& file : *files) {
            // Compared as text, so it has to be spelled just as FolderOf and PathOf spell it.
            const std::string path = _out + folder + '/' + file.Name;
            if (!_written.contains(path)) (void)Files::Remove(path);
        }
    }
}

void Packer::AddNeeded(const Item& item, std::set<const Item*>& seen,
                       std::vector<const Package*>& needed) const {
    // Stops at items already visited, so items that use each other in a circle do not recurse
    // forever.
    if (!seen.insert(&item).second) return;
    const bool isKnown = std::ranges::find(needed, item.In) != needed.end();
    // Packages of the resources are not listed, but what their items use is still followed.
    if (item.In->When != Group::Resources && !isKnown) needed.push_back(item.In);
    for (const std::string& address : item.Uses) AddNeeded(*_checker.Find(item, address), seen, needed);
}

// Its own first.
std::vector<const Package*> Packer::NeededBy(const Item& item) const {
    std::set<const Item*> seen;
    std::vector<const Package*> needed;
    AddNeeded(item, seen, needed);
    return needed;
}

std::string Packer::CatalogOf(bool isBuiltIn) const {
    std::vector<CatalogEntry> entries;
    std::map<std::string, std::vector<std::string>> lists;
    std::set<const Package*> listed;
    // Raw files are asked for by the name of their item, bundles by their file.
    const auto keyOf = [](const Package& package) {
        return package.IsRaw ? package.Items[0].Name : package.File;
    };
    const auto addPackage = [&](const Package& package) {
        // A package that many items need gets one entry. It may be of another group: a built-in
        // package needed by a later item also stands in the remote catalog, with a local path.
        if (!listed.insert(&package).second) return;
        RequestOptions options{
            .Size = package.Size, .Crc = package.Crc, .Hash = package.Hash, .RetryCount = 3};
        CatalogEntry entry{.Key = keyOf(package), .LoadPath = package.File};
        entry.LoadPath.insert(0, package.When == Group::BuiltIn ? "local://" : "remote://");
        entry.Provider = package.IsRaw ? "UnbundledAssetProvider" : "AssetBundleProvider";
        entry.Type = package.IsRaw ? Kind::RawFile : "AssetBundleResource";
        if (package.IsRaw) {
            entry.Data = UnbundledAssetRequestOptions{options};
        } else {
            entry.Data = AssetBundleRequestOptions{options};
        }
        entries.push_back(std::move(entry));
    };

    const std::string groupKeys[] = {"", "", AssetSystem::UpdateableResourcesKey,
                                     AssetSystem::RemoteResourcesKey};
    for (const auto& [name, package] : _packages) {
        if (package.When == Group::Resources || (package.When == Group::BuiltIn) != isBuiltIn) continue;
        addPackage(package);
        // The reference stays good while lists grows below, since a map does not move its entries.
        std::vector<std::string>& ofGroup = lists["files of " + groupKeys[size_t(package.When)]];
        ofGroup.push_back(keyOf(package));
        for (const Item& item : package.Items) {
            // The entry of the raw package already bears the item's name.
            if (package.IsRaw) continue;
            CatalogEntry entry{.Key = item.Name, .LoadPath = item.Name, .Provider = "BundledAssetProvider"};
            entry.Type = item.Type;
            std::string hashes;
            std::vector<std::string> files;
            for (const Package* needed : NeededBy(item)) {
                addPackage(*needed);
                files.push_back(keyOf(*needed));
                hashes += needed->Hash;
                entry.DependenciesKey += (entry.DependenciesKey.empty() ? "" : "+") + needed->File;
                if (std::ranges::find(ofGroup, files.back()) == ofGroup.end())
                    ofGroup.push_back(files.back());
            }
            // Taken over the hashes of all needed packages, so a change in one of them shows here.
            // Values above the range of int32_t wrap around: 4294967295 becomes -1.
            entry.DependenciesHash = int32_t(CrcOf(hashes));
            // An item that needs a.bundle and b.bundle has the key "a.bundle+b.bundle", which
            // needs a list. With one package the key is that bundle's own entry.
            if (files.size() > 1) lists[entry.DependenciesKey] = std::move(files);
            entries.push_back(std::move(entry));
        }
    }
    for (const std::string& key : groupKeys) {
        // The group keys stand only in the remote catalog. Each leads to its list by the name
        // "files of " and the key, spelled as above.
        if (key.empty() || isBuiltIn) continue;
        entries.push_back(
            {.Key = key, .LoadPath = key, .Provider = "NullProvider", .DependenciesKey = "files of " + key});
    }
    std::vector<CatalogList> sorted;
    for (auto& [key, files] : lists) sorted.push_back({key, std::move(files)});
    return WriteCatalog(entries, sorted);
}

std::array<std::string, 4> Packer::CatalogFiles() const {
    const std::string builtIn = FolderOf(Group::BuiltIn), remote = FolderOf(Group::Later);
    // WriteCatalogs takes these apart by position, so the order counts.
    return {builtIn + "/Settings.json", builtIn + "/Catalog_BuiltIn.json", remote + "/Catalog_Bundled.json",
            remote + "/Catalog_Bundled.hash"};
}

void Packer::WriteCatalogs() {
    const auto [settingsFile, builtInFile, remoteFile, hashFile] = CatalogFiles();
    // Made once, so that the hash file holds the digest of the very bytes that are written.
    const std::string remote = CatalogOf(false);
    Write(settingsFile, WriteSettings("1.0.0"));
    Write(builtInFile, CatalogOf(true));
    Write(remoteFile, remote);
    Write(hashFile, DigestOf(remote));
}

}

// An empty answer means that the content in out is up to date.
std::vector<std::string> PackContent(const std::vector<std::string>& folders, const std::string& out) {
    return Packer(out).Run(folders);
}

}
