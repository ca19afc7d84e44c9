/*
 * Tries out the items of a pack by reading them, and gathers what goes wrong as lines of text.
 * Items come in through Add; CheckAll or CheckChanged then picks which to read. A reader gets the
 * checker itself as its source of other assets, so Read and Find call each other down through
 * everything an item names. On the way each item's uses, libraries and mentions are noted, from
 * which a later CheckChanged tells what is stale. Mentions are compared at the end, once
 * everything could be read.
 */
#include "tools/pack/Checker.h"

#include <algorithm>

#include "data/masterdata/MasterDataFile.h"
#include "data/sound/SoundConfig.h"
#include "platform/core/GiveBack.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "tools/pack/JsonLine.h"
#include "tools/pack/Marks.h"
#include "tools/pack/Mentions.h"
#include "tools/pack/Program.h"
#include "tools/pack/Screens.h"

namespace Pack {

using namespace Platform;

namespace {

// Needs no graphics device, whose start would take longer than the whole check.
struct UnseenTexture : Texture {
    UnseenTexture() : Texture(Empty{}, 2, 2) {}
};

void NoteLibrary(Item& item, const void* address) {
    const std::string library = Program::LibraryAt(address);
    if (!library.empty() && !std::ranges::count(item.Libraries, library)) item.Libraries.push_back(library);
}

void NoteLibraries(Item& item, const SceneObject& object) {
    for (const Component* component : object.Components()) NoteLibrary(item, component->Type().authored);
    for (const SceneObject* child : object.Children()) NoteLibraries(item, *child);
}

// A scene is read as the template that it is.
const AssetType* TypeOf(const Item& item) {
    return AssetType::ByName(item.Type == "Scene" ? "Template" : item.Type);
}

}

void Checker::Add(Item& item) {
    // Resources and the others have addresses of their own, so one of each may share a name.
    // Within a group the first item keeps the address, and a second is reported and not checked.
    // Only pointers are kept: the items must outlive the checker's work.
    auto& known = item.In->When == Group::Resources ? _resources : _others;
    const auto [other, isNew] = known.emplace(item.Name, &item);
    if (!isNew) Report(item, "its address \"" + item.Name + "\" is that of " + other->second->Path + " too");
}

// Its rows only, without what they name.
std::shared_ptr<Data::MasterDataTable> Checker::ReadMaster() const {
    // Null if there is no such item or it can't be read; nothing is reported here.
    const auto item = _others.find(Data::MasterDataTable::AssetName);
    if (item == _others.end()) return nullptr;
    const auto read = Data::ReadMasterData(item->second->Bytes());
    return read ? read->Master : nullptr;
}

std::vector<Item*> Checker::Items() const {
    std::vector<Item*> all;
    for (const auto* items : {&_resources, &_others})
        for (const auto& [address, item] : *items) all.push_back(item);
    return all;
}

void Checker::CheckAll() { Check(Items()); }

void Checker::CheckChanged(const std::set<std::string>& libraries) {
    const auto master = _others.find(Data::MasterDataTable::AssetName);
    // Any template may name one of its texts.
    if (master != _others.end() && master->second->IsNew) return CheckAll();
    std::vector<Item*> items = Items();
    // Shared by all the calls, so that an item used by many is judged once.
    std::map<const Item*, bool> known;
    std::erase_if(items, [&](const Item* item) { return !IsStale(*item, libraries, known); });
    Check(items);
}

bool Checker::IsStale(const Item& item, const std::set<std::string>& libraries,
                      std::map<const Item*, bool>& known) const {
    // Entered as false before its uses are followed, which ends the walk when items name each
    // other.
    const auto [answer, isFirst] = known.emplace(&item, false);
    if (!isFirst) return answer->second;
    const auto hasChanged = [&](const std::string& library) { return libraries.contains(library); };
    const auto isStale = [&](const std::string& address) {
        const Item* const used = Find(item, address);
        // A resource of the same address may have come out from behind what is gone.
        const bool isGone = _former.contains(address) && !_others.contains(address);
        return !used || isGone || IsStale(*used, libraries, known);
    };
    return answer->second = item.IsNew || !TypeOf(item) || std::ranges::any_of(item.Libraries, hasChanged) ||
                            std::ranges::any_of(item.Uses, isStale);
}

void Checker::Check(const std::vector<Item*>& items) {
    std::ranges::move(MarksOfNothing(), std::back_inserter(_errors));
    // Templates name texts and other rows by their ids.
    const auto master = items.empty() ? nullptr : ReadMaster();
    Data::MasterDataTable::Set(master);
    // The table is set for the whole program, so it is taken back however this function is left.
    const GiveBack forget([] { Data::MasterDataTable::Set(nullptr); });
    const MarkChecker marks(master.get());
    for (Item* item : items) Check(*item, marks);
    // What could not be read offers nothing.
    if (!_errors.empty()) return;
    // Not just the items checked now: an unchanged one may mention what a changed one no longer
    // offers.
    const std::vector<Item*> all = Items();
    _errors = CheckMentions({all.begin(), all.end()});
}

void Checker::Check(Item& item, const MarkChecker& marks) {
    const AssetType* const type = TypeOf(item);
    if (!type) return Report(item, "there is no class of assets \"" + item.Type + "\"");
    const bool isMaster = *type->info == typeid(Data::MasterDataTable);
    // Raw items are not read, nor those with no reader, maker or known uses, except the master
    // data.
    if (item.In->IsRaw || !(type->read || item.make || !item.Uses.empty() || isMaster)) return;
    const std::shared_ptr<void> asset = Read(item);
    if (!asset) return;
    if (type->read) std::ranges::move(marks.Check(item), std::back_inserter(_errors));

    // Notes of the last check are dropped only after a successful read; Uses was already renewed
    // by Read.
    item.Seeks = item.Offers = {};
    item.Libraries.clear();
    NoteLibrary(item, type->info);
    if (*type->info == typeid(SceneObject)) {
        // The pointer has lost its type, and the comparison just made is what allows the cast.
        auto& top = *static_cast<SceneObject*>(asset.get());
        NoteLibraries(item, top);
        std::ranges::move(CheckScreen(item, top), std::back_inserter(_errors));
    } else if (*type->info == typeid(Tovanel::Sound::SoundConfig)) {
        for (const auto& sound : static_cast<Tovanel::Sound::SoundConfig*>(asset.get())->UISoundDefs)
            item.Offers.push_back({Sought::Sound, sound.Name});
    } else if (isMaster) {
        NoteMentions(item, *static_cast<Data::MasterDataTable*>(asset.get()));
    }
}

// Resources see only each other. Others look among themselves first and then among the resources.
// What is built in can't use what is not: such an address gives null, even if a resource has it
// too.
Item* Checker::Find(const Item& from, const std::string& address) const {
    const auto resource = _resources.find(address);
    if (from.In->When == Group::Resources) return resource == _resources.end() ? nullptr : resource->second;
    const auto other = _others.find(address);
    if (other == _others.end()) return resource == _resources.end() ? nullptr : resource->second;
    const bool isThere = from.In->When != Group::BuiltIn || other->second->In->When == Group::BuiltIn;
    return isThere ? other->second : nullptr;
}

std::shared_ptr<void> Checker::Find(const std::type_info& type, const std::string& address) {
    // Readers call this while Read is at work, so the last item on the stack is the one that asks.
    Item& from = *_beingRead.back();
    Item* const item = Find(from, address);
    if (!item) return nullptr;
    if (std::ranges::find(from.Uses, address) == from.Uses.end()) from.Uses.push_back(address);
    const std::shared_ptr<void> asset = Read(*item);
    // The cause has been reported where it arose; from here on the asking item's own errors would
    // only echo it.
    if (!asset) _spoiled.insert(&from);
    return AssetAs(type, *AssetType::ByName(item->Type)->info, asset);
}

// Failures are remembered as null too, so each item is read, and its error reported, once.
std::shared_ptr<void> Checker::Read(Item& item) {
    const auto known = _read.find(&item);
    if (known != _read.end()) return known->second;
    if (std::ranges::find(_beingRead, &item) != _beingRead.end()) {
        // Reported before it is marked as spoiled, since Report is silent about spoiled items.
        Report(item, "it names itself, by way of " + _beingRead.back()->Path);
        _spoiled.insert(&item);
        return nullptr;
    }
    const AssetType* const type = TypeOf(item);
    if (!type) return nullptr;
    // Nobody looks at pictures and meshes here.
    if (*type->info == typeid(Texture))
        return _read[&item] = std::shared_ptr<Texture>(std::make_shared<UnseenTexture>());
    if (*type->info == typeid(Mesh)) return _read[&item] = std::make_shared<Mesh>();

    // Has to be matched by the pop below on every way out, which is why whatever is thrown is
    // caught in between.
    _beingRead.push_back(&item);
    std::shared_ptr<void> asset;
    try {
        // Filled again by Find during the read.
        item.Uses.clear();
        if (type->read) {
            auto read = type->read(item.Name, item.Bytes(), *this);
            if (read) {
                asset = std::move(*read);
            } else {
                Report(item, read.Error());
            }
        } else if (item.make) {
            asset = item.make(*this);
        } else {
            auto decoded = type->decode(item.Name, item.Bytes());
            if (decoded) {
                // Decoding gives a function; only when it is called with the checker are the named
                // assets looked up.
                asset = (*decoded)(*this);
            } else {
                Report(item, decoded.Error());
            }
        }
    } catch (...) {
        Report(item, Describe(std::current_exception()));
    }
    _beingRead.pop_back();
    return _read[&item] = asset;
}

void Checker::Report(const Item& item, const std::string& error) {
    if (_spoiled.contains(&item)) return;
    // A reader's error may begin with the item's name and a comma. That part is cut off and the
    // rest goes to WithLine along with the bytes; other errors just get the path in front.
    const std::string reader = item.Name + ", ";
    _errors.push_back(error.starts_with(reader)
                          ? WithLine(item.Path, item.Bytes(), error.substr(reader.size()))
                          : item.Path + ": " + error);
}

}
