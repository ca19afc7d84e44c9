#pragma once

#include <istream>
#include <optional>
#include <string>

namespace Foundation::inline IO {

// Reads a text line by line, without white space around a line, empty lines and those that begin with #. A
// line that ends with a single backslash goes on with the next. Nothing uses it yet.
class LineReader {
  public:
    explicit LineReader(std::istream& reader) : _reader(reader) {}

    // None at the end.
    std::optional<std::string> ReadLine();

  private:
    std::istream& _reader;
};

}
