/*
 * Makes readable text of types and exceptions: names are demangled, and an exception is thrown
 * again here to find its dynamic type, whose short name then goes before its message.
 */
#include "platform/core/Error.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace Platform {

std::string TypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> full(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return full ? full.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
    const std::string name = TypeName(type);
    // Colons inside template arguments belong to the arguments.
    const size_t colon = name.substr(0, name.find('<')).rfind(':');
    // For a::B<c::D> the search sees only a::B, so the result is B<c::D>.
    return colon == std::string::npos ? name : name.substr(colon + 1);
}

std::string Describe(const std::exception_ptr& error) {
    if (!error) return "no error";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        return ShortTypeName(typeid(e)) + ": " + e.what();
    } catch (...) {
        return "something that is no exception was thrown";
    }
}

}
