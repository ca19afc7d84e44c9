#pragma once

#include <optional>
#include <string>
#include <utility>

#include "platform/core/Error.h"

namespace Platform {

// Why an operation failed, in words for the log or the player.
struct Failure {
    std::string Text;
};

// What an operation that can fail gives back: its value, or why there is none.
template <class T = void>
class [[nodiscard]] Result {
  public:
    Result(T value) : _value(std::move(value)) {}
    Result(Failure failure) : _error(std::move(failure.Text)) {}

    explicit operator bool() const { return _value.has_value(); }
    const std::string& Error() const { return _error; }

    T& operator*() & { return Value(); }
    // A value of its own, which a range-for over it needs.
    T operator*() && { return std::move(Value()); }
    T* operator->() { return &Value(); }
    const T& operator*() const& { return Value(); }
    const T* operator->() const { return &Value(); }

  private:
    const T& Value() const {
        if (!_value) throw InvalidOperation("Used the value of what failed: " + _error);
        return *_value;
    }
    T& Value() { return const_cast<T&>(std::as_const(*this).Value()); }

    std::optional<T> _value;
    std::string _error;
};

template <>
class [[nodiscard]] Result<void> {
  public:
    Result() = default;
    Result(Failure failure) : _failed(true), _error(std::move(failure.Text)) {}

    explicit operator bool() const { return !_failed; }
    const std::string& Error() const { return _error; }

  private:
    bool _failed = false;
    std::string _error;
};

}
