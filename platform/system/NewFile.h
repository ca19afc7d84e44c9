#pragma once

#include <string>
#include <string_view>

#include "platform/core/Result.h"

namespace Platform {

// A file in the making: it stands beside its place until Finish() puts it there whole.
// Dropped unfinished, it is gone.
class NewFile {
  public:
    enum class Readers { Everybody, Owner };
    enum class When { Soon, OnReturn };

    // All of it at once.
    static Result<> WriteAll(const std::string& path, std::string_view bytes, Readers readers,
                             When onDisk = When::Soon);

    static Result<NewFile> Make(const std::string& path, Readers readers = Readers::Everybody);
    NewFile(NewFile&& other) noexcept;
    ~NewFile();

    // Takes the room for so many bytes, which makes writing them quicker. False where the disk has it not, or
    // can't do that.
    bool Reserve(int64_t bytes);
    Result<> Write(std::string_view bytes);
    Result<> Finish(When onDisk = When::Soon);

  private:
    NewFile(std::string path, std::string beside, int file)
        : _path(std::move(path)), _beside(std::move(beside)), _file(file) {}

    std::string _path;
    std::string _beside;
    int _file = -1;
};

// Removes what killed processes left unfinished in a folder.
void RemoveUnfinished(const std::string& folder);

}
