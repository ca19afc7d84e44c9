#pragma once

#include <exception>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Platform {

// A programming error, thrown at the call that made it. Operations that may fail give a value instead.
class Error : public std::runtime_error {
  public:
    explicit Error(const std::string& message, std::exception_ptr inner = nullptr)
        : std::runtime_error(message), _inner(std::move(inner)) {}

    std::exception_ptr Inner() const { return _inner; }

  private:
    std::exception_ptr _inner;
};

class ArgumentError : public Error {
  public:
    explicit ArgumentError(const std::string& message, std::string argument = {},
                           std::exception_ptr inner = nullptr)
        : Error(message, std::move(inner)), _argument(std::move(argument)) {}

    const std::string& Argument() const { return _argument; }

  private:
    std::string _argument;
};

class ArgumentNull : public ArgumentError {
  public:
    explicit ArgumentNull(const std::string& argument)
        : ArgumentError("Value cannot be null: " + argument, argument) {}
};

class ArgumentOutOfRange : public ArgumentError {
  public:
    explicit ArgumentOutOfRange(const std::string& argument, const std::string& message = "Out of range")
        : ArgumentError(message + ": " + argument, argument) {}
};

class InvalidOperation : public Error {
  public:
    using Error::Error;
};

class NullReference : public Error {
  public:
    using Error::Error;
};

// A branch that the rules of the code exclude.
class Unreachable : public Error {
  public:
    using Error::Error;
};

std::string TypeName(const std::type_info& type);
// Without its namespaces, as logs show it.
std::string ShortTypeName(const std::type_info& type);

// What an exception says, with its short type name in front; of anything else that was thrown, that.
std::string Describe(const std::exception_ptr& error);

// The error if it is exactly a T: callers tell failures apart by exact type.
template <class T>
const T* ErrorAs(const std::exception_ptr& error) {
    if (!error) return nullptr;
    try {
        std::rethrow_exception(error);
    } catch (const T& found) {
        return typeid(found) == typeid(T) ? &found : nullptr;
    } catch (...) {
        return nullptr;
    }
}

template <class T>
T& Need(T* pointer) {
    if (!pointer) throw NullReference("There is no " + ShortTypeName(typeid(T)));
    return *pointer;
}
template <class T>
T& Need(std::optional<T>& value) {
    return Need(value ? &*value : nullptr);
}
template <class T>
const T& Need(const std::optional<T>& value) {
    return Need(value ? &*value : nullptr);
}
template <class Pointer>
auto& Need(const Pointer& pointer) {
    return Need(pointer.get());
}

}
