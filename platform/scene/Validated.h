#pragma once

#include <string>

namespace Platform {

// A component whose authored fields must fit a rule of its own. The build refuses content
// that breaks it.
class Validated {
  public:
    // What is wrong with it on the object of this name; empty where nothing is.
    virtual std::string Validate(const std::string& name) const = 0;

  protected:
    ~Validated() = default;
};

}
