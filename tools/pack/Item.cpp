/*
 * Gives the bytes of an asset: those of a new one as they are, the others from the former bundle
 * of its package, which is opened at the first request and kept for the package's other items.
 * Failures are thrown as Error.
 */
#include "tools/pack/Item.h"

namespace Pack {

using namespace Platform;

const std::string& Item::Bytes() const {
    if (IsNew || !bytes.empty()) return bytes;
    if (!In->former) {
        auto bundle = BundleFile::Open(In->FormerPath);
        if (!bundle) throw Error(bundle.Error());
        In->former = std::move(*bundle);
    }
    const BundleFile::Entry* const entry = In->former->Find(Name);
    auto read = entry ? In->former->Read(*entry) : Failure{Name + " is missing"};
    if (!read) throw Error(read.Error());
    return bytes = std::move(*read);
}

}
