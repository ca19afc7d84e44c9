/*
 * Fingerprints the running program, so that packed content can tell whether the code it was
 * checked against has changed. Running sorts the executable and its loaded libraries into a common
 * ground, hashed into one stamp, and upper libraries, each with a stamp of its own. LibraryAt
 * sorts an address by the same file name rule, so its answer can be matched with the names in
 * Upper.
 */
#include "tools/pack/Program.h"

#include <dlfcn.h>
#include <link.h>
#include <sys/stat.h>

#include "platform/scene/ComponentType.h"

namespace Pack {

namespace {

std::string UpperNameOf(std::string_view path) {
    const std::string_view name = path.substr(path.rfind('/') + 1);
    for (const char* folder : {"libworld_", "libfeatures_", "libapp_"})
        if (name.starts_with(folder)) return std::string(name);
    return "";
}

std::string Shortened(const std::string& stamp) { return std::to_string(std::hash<std::string>()(stamp)); }

}

std::string StampOf(const std::string& path) {
    // Where stat fails, the zeros stay, so a library without a file behind its name still gets a
    // steady stamp.
    struct stat info{};
    stat(path.c_str(), &info);
    return path + ' ' + std::to_string(info.st_size) + ' ' + std::to_string(info.st_mtim.tv_sec) + '.' +
           std::to_string(info.st_mtim.tv_nsec) + '\n';
}

Program Program::Running() {
    Program program{StampOf("/proc/self/exe"), {}};
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void* to) {
            Program& program = *static_cast<Program*>(to);
            const std::string name = UpperNameOf(library->dlpi_name), stamp = StampOf(library->dlpi_name);
            if (name.empty()) {
                program.Ground += stamp;
            } else {
                program.Upper.push_back({name, Shortened(stamp)});
            }
            return 0;
        },
        &program);
    // A class that comes or goes changes what a name means, in any template.
    for (const Platform::ComponentType* type : Platform::ComponentType::All())
        if (type->authored) program.Ground += type->info->name();
    // Comes last, since libraries and type names are appended to the unhashed text up to here.
    program.Ground = Shortened(program.Ground);
    return program;
}

std::string Program::LibraryAt(const void* address) {
    dl_find_object found;
    const bool isFound = _dl_find_object(const_cast<void*>(address), &found) == 0;
    return isFound ? UpperNameOf(found.dlfo_link_map->l_name) : "";
}

}
