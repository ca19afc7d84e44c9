/*
 * Writes results and error names as text for the log, and logs every LinkException as it is made,
 * whether or not somebody catches it.
 */
#include "account/sdk/LinkResults.h"

#include "account/sdk/LinkSystem.h"
#include "platform/core/Format.h"

namespace QuelorLink {

using namespace Platform;

std::string LinkResultBase::ToString() const {
    // The type of the whole object, so LinkLoginResult and not this base.
    const std::string name = ShortTypeName(typeid(*this));
    if (IsSuccess()) return Format("[{0} success]", name);
    return Format("[{0} {1} {2} {3}]", name, CodeName(), _cause ? _cause->ToString() : "", Detail());
}

std::string CodeNameOf(std::string errorName) {
    for (char& c : errorName) {
        if (c == '/') c = '_';
        if (c >= 'a' && c <= 'z') c = char(c - 'a' + 'A');
    }
    return errorName;
}

LinkException::LinkException(const std::string& message, std::exception_ptr inner)
    : Error(message, std::move(inner)) {
    LinkSystem::Log(message);
}

}
