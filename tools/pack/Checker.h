#pragma once

#include <map>
#include <set>
#include <string>
#include <typeinfo>
#include <vector>

#include "data/masterdata/MasterDataTable.h"
#include "platform/scene/Asset.h"
#include "tools/pack/Item.h"

namespace Pack {

class MarkChecker;

// Reads every asset that names others as the game does, which finds what is wrong in it and what it names.
class Checker : public Platform::AssetFinder {
  public:
    void Add(Item& item);
    // An address that there was the last time, outside the resources.
    void AddFormer(const std::string& address) { _former.insert(address); }
    // Reads what is new, holds a class of one of these libraries, or stands on something that does.
    void CheckChanged(const std::set<std::string>& libraries);
    void CheckAll();

    const std::vector<std::string>& Errors() const { return _errors; }
    // None when the asset may not name it.
    Item* Find(const Item& from, const std::string& address) const;

  private:
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override;
    bool IsStrict() const override { return true; }
    std::vector<Item*> Items() const;
    bool IsStale(const Item& item, const std::set<std::string>& libraries,
                 std::map<const Item*, bool>& known) const;
    void Check(const std::vector<Item*>& items);
    void Check(Item& item, const MarkChecker& marks);
    std::shared_ptr<Data::MasterDataTable> ReadMaster() const;
    std::shared_ptr<void> Read(Item& item);
    void Report(const Item& item, const std::string& error);

    std::map<std::string, Item*> _resources, _others;
    std::set<std::string> _former;
    std::map<const Item*, std::shared_ptr<void>> _read;
    std::vector<Item*> _beingRead;
    std::set<const Item*> _spoiled;  // by the fault of what they name, which is reported there
    std::vector<std::string> _errors;
};

}
