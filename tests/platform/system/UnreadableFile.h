#pragma once

#include <filesystem>
#include <string>

// As long as this lasts nobody can read the file, though it is there.
class UnreadableFile {
  public:
    explicit UnreadableFile(std::string path) : _path(std::move(path)) {
        std::filesystem::rename(_path, _path + ".away");
        std::filesystem::create_symlink("/proc/self/mem", _path);
    }
    UnreadableFile(const UnreadableFile&) = delete;
    ~UnreadableFile() { std::filesystem::rename(_path + ".away", _path); }

  private:
    const std::string _path;
};
