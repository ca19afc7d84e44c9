#pragma once

#include <string>
#include <vector>

#include "assets/catalog/ResourceLocatorInfo.h"
#include "assets/operations/AsyncOperation.h"
#include "platform/core/Routine.h"

namespace Foundation {

// Which catalogs are loaded: that of the game itself, and that of the content server.
ENUM(InitializationMode, (None, 0), (Default, 1), (BuiltInOnly, 2));

// Reads the settings document and loads the catalogs that it names. Only then can anything be loaded by key.
class InitializationOperation final : public AsyncOperationBase<InitializationMode> {
  public:
    InitializationOperation(std::string settingsPath, InitializationMode mode, bool isOffline);

    InitializationMode Mode() const { return _mode; }
    bool IsOffline() const { return _isOffline; }
    std::string DebugName() const override;

    // Ends it without a word, since another one has begun.
    void Supersede();

  private:
    void Execute() override;
    void OnComplete() override;
    Routine<> Load();
    void FailWith(const std::string& warning, const std::string& error, std::exception_ptr inner = nullptr);

    const std::string _settingsPath;
    const InitializationMode _mode;
    const bool _isOffline;
    bool _endsDiagnostics = false;
    TaskSlot _loading;
};

}
