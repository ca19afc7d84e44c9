/*
 * Runs the registered work on up to four threads and brings the output folder in line with what
 * was written. Work must be registered before WriteAll, which sets the folder that Write uses.
 * Write notes each path under a lock, and files without a note are removed only if nothing failed.
 */
#include "tools/models/kit/Output.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

namespace Models {

namespace fs = std::filesystem;

namespace {

constexpr unsigned MostThreads = 4;

fs::path s_folder;
std::mutex s_lock;
std::set<fs::path> s_written;

std::vector<std::function<void()>>& AllWork() {
    // Created on first use, so that static Work objects can register whatever the order in which
    // source files are initialized.
    static std::vector<std::function<void()>> all;
    return all;
}

bool Holds(const fs::path& path, const std::string& bytes) {
    std::error_code missing;
    // For a missing file the size is the largest possible number, which matches no content.
    if (fs::file_size(path, missing) != bytes.size()) return false;
    std::string former(bytes.size(), 0);
    return std::ifstream(path, std::ios::binary).read(former.data(), std::streamsize(former.size())) &&
           former == bytes;
}

}

void Write(const std::string& path, const std::string& bytes) {
    const fs::path file = s_folder / path;
    {
        const std::lock_guard lock(s_lock);
        if (!s_written.insert(file).second) throw std::runtime_error(path + " is written twice");
        fs::create_directories(file.parent_path());
    }
    if (Holds(file, bytes)) return;
    if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush))
        throw std::runtime_error("cannot write " + file.string());
}

Work::Work(std::function<void()> write) { AllWork().push_back(std::move(write)); }

bool WriteAll(const std::string& folder) {
    s_folder = folder;
    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    const auto work = [&] {
        for (size_t i = next++; i < AllWork().size(); i = next++) try {
                AllWork()[i]();
            } catch (const std::exception& error) {
                std::fprintf(stderr, "models: %s\n", error.what());
                failed = true;
            }
    };
    std::vector<std::jthread> threads(std::clamp(std::thread::hardware_concurrency(), 1u, MostThreads));
    for (std::jthread& thread : threads) thread = std::jthread(work);
    // Joins the threads, so the results can be read below without the lock.
    threads.clear();
    if (failed) return false;

    // Gathered first, since removing files during the walk could upset the iterator.
    std::vector<fs::path> others;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(s_folder))
        if (entry.is_regular_file() && !s_written.contains(entry.path())) others.push_back(entry.path());
    for (const fs::path& other : others) fs::remove(other);
    return true;
}

}
