#pragma once

#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "data/savedata/SaveData.h"
#include "foundation/Singleton.h"
#include "platform/core/Routine.h"

namespace Data {

// The kinds of saved data, of which there is one object each for the whole run. Asked for before it has been
// loaded, a kind is empty.
class SaveDataManager : public Foundation::Singleton<SaveDataManager> {
  public:
    // None, and a line in the log, for what is no kind.
    template <class T>
    T* TryGet() {
        return static_cast<T*>(Find(typeid(T), "Missing SaveData<{0}>"));
    }
    template <class T>
    void Load() {
        if (SaveData* const found = Find(typeid(T), "Failed to load SaveData<{0}>")) found->Load();
    }
    template <class T>
    void Reset() {
        if (SaveData* const found = Find(typeid(T), {})) found->ResetData();
    }

    // For the character that has just been chosen, one kind a frame.
    Platform::Routine<> LoadAll();

  private:
    friend Singleton;
    SaveDataManager();
    ~SaveDataManager() = default;

    SaveData* Find(const std::type_info& type, std::string_view complaint) const;

    // In the order in which they are loaded.
    std::vector<std::pair<std::type_index, std::unique_ptr<SaveData>>> _saveDataTable;
};

}
