/*
 * Looks up the pictures that gachas and articles name among the addresses of two asset catalogues.
 * An unreadable catalogue ends the check at once, while missing pictures are gathered, so that one
 * run names them all.
 */
#include "server/content/Pictures.h"

#include <set>

#include "assets/catalog/ResourceCatalogData.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"
#include "platform/system/Json.h"
#include "platform/system/Url.h"
#include "server/content/Menus.h"
#include "server/content/Reading.h"

namespace Server {

using namespace Platform;

namespace {

// Both catalogues go into one set. If one can't be read the whole fails, since its pictures would
// otherwise be reported as missing.
Result<std::set<std::string>> ReadAddresses() {
    const std::string content = Folders::Content(), platform = Device::PlatformName();
    std::set<std::string> addresses;
    for (const std::string& file : {content + '/' + platform + "/Catalog_BuiltIn.json",
                                    content + "-server/" + platform + "/Catalog_Bundled.json"}) {
        const auto text = Files::ReadAll(file);
        if (!text) return Failure{text.Error()};
        Foundation::ResourceCatalogData catalog;
        FromJson(*text, catalog);
        for (std::string& key : catalog.ReadKeys()) addresses.insert(std::move(key));
    }
    return addresses;
}

}

Result<> CheckPictures(const Menus& menus, const std::string& file) {
    const auto addresses = ReadAddresses();
    if (!addresses) return Failure{addresses.Error()};
    Faults faults;
    // The address must match a key of the catalogues exactly, folder and ending included.
    const auto expect = [&](const char* what, int64_t id, const std::string& address) {
        faults.Expect(addresses->contains(address),
                      Format("{0} {1} has no picture at \"{2}\"", what, id, address));
    };
    const std::string ofGachas = "Assets/Tovanel/UI/Icons/Gacha/";
    for (const Menus::Gacha& gacha : menus.Gachas) {
        expect("gacha", gacha.Id, ofGachas + gacha.Banner);
        for (const int64_t id : gacha.Pickups)
            expect("gacha", gacha.Id, ofGachas + Format("Pickup{0}.png", id));
    }
    for (const Menus::Article& article : menus.News) {
        // An icon that parses as a URL lies outside the catalogues and isn't looked up; another
        // one is taken as a face under icons/people/.
        if (!article.Icon.empty() && !Url::Parse(article.Icon))
            expect("article", article.Id, "icons/people/" + article.Icon);
    }
    if (!faults.Text().empty()) return Failure{file + ":" + faults.Text()};
    return {};
}

}
