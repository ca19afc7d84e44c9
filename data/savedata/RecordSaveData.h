#pragma once

#include <vector>

#include "data/savedata/SaveData.h"
#include "data/savedata/TalkRecords.h"

namespace Data {

// A list that its owner keeps up to date in place, and saves.
template <class Element>
class RecordSaveData : public SaveData {
  public:
    std::vector<Element>& Records() { return *_records; }
    std::string SaveDataKey() const { return _records.Key(); }
    bool IsStored() const { return Platform::Preferences::Has(SaveDataKey()); }
    // On disk once the preferences are saved.
    void Write() { _records.Write(); }
    void Save() {
        Write();
        Platform::Preferences::Save();
    }

    void Load() override { _records.Load(); }
    // What is stored stays until the next Save.
    void ResetData() override { _records->clear(); }

  protected:
    explicit RecordSaveData(const char* key) : _records(key) {}

  private:
    StoredRecord<std::vector<Element>> _records;
};

struct TalkRecordSaveData final : RecordSaveData<TalkRecordElement> {
    TalkRecordSaveData() : RecordSaveData("TalkRecordSaveData@") {}
};
struct ReceivedPartyInvitationRecordSaveData final : RecordSaveData<ReceivedPartyInvitationElement> {
    ReceivedPartyInvitationRecordSaveData() : RecordSaveData("ReceivedPartyInvitationRecordSaveData@") {}
};
struct ReceivedGroupInvitationRecordSaveData final : RecordSaveData<ReceivedGroupInvitationElement> {
    ReceivedGroupInvitationRecordSaveData() : RecordSaveData("ReceivedGroupInvitationRecordSaveData@") {}
};

}
