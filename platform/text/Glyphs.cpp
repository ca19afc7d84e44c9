/*
 * Keeps one picture for each distinct wish and hands out its place on a shared page. Find answers
 * from the store, draws at once while the frame's effort lasts, and otherwise leaves an order.
 * SendOrders passes the orders to workers, and their results go through Put into the same store
 * before OnArrived is raised. When a page is full, TakePage finds an old one that nobody holds or
 * adds another. All of this state lives in the one Store behind Kept, which has no lock.
 */
#include "platform/text/Glyphs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>
#include <vector>

#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/text/DistanceField.h"
#include "platform/text/GlyphPage.h"

namespace Platform::Glyphs {

Event<> OnArrived;

namespace {

struct Key {
    uint32_t Face, Glyph, Size, Style;
    bool operator==(const Key&) const = default;
};
struct HashOfKey {
    size_t operator()(const Key& key) const {
        uint64_t hash = (uint64_t(key.Face) << 32 | key.Glyph) * 0x9e3779b97f4a7c15;
        hash = (hash ^ hash >> 29 ^ (uint64_t(key.Size) << 32 | key.Style)) * 0xbf58476d1ce4e5b9;
        return size_t(hash ^ hash >> 32);
    }
};

struct Entry {
    Place Place;
    bool Ready = false;
};

struct Order {
    Key Key;
    Wish Wish;
    std::shared_ptr<const FontFace> Face;
};

// What shares a page. The shadow of a letter from a field reads beside the letter's picture: there is nothing
// but the margin of another field.
enum class Sort { Plain, Field, Coloured };
Sort SortOf(const Wish& wish) {
    return wish.Face->IsColored() ? Sort::Coloured : wish.Kind == Kind::Field ? Sort::Field : Sort::Plain;
}

struct Store {
    std::unordered_map<Key, Entry, HashOfKey> Entries;
    std::vector<std::shared_ptr<GlyphPage>> Pages;
    std::map<Sort, int> CurrentPages;
    std::vector<Order> Orders;
    int64_t Frame = -1;
    int Effort = 0;
};
Store& Kept() {
    static Store s_store;
    return s_store;
}

// Style holds the kind in bits 0 and 1, then bolder, slanted and fitted, the shift from bit 8 and
// the outline from bit 16. Lengths are rounded to 64ths, so a size of 26.5 becomes 1696. For a
// field, what Draw sets itself or does not use is left out, and one picture serves all sizes.
Key KeyOf(const Wish& wish) {
    const uint32_t style =
        uint32_t(wish.Kind) | uint32_t(wish.Form.Bolder) << 2 | uint32_t(wish.Form.Slanted) << 3;
    if (wish.Kind == Kind::Field) return {wish.Face->Number(), wish.Glyph, 0, style};
    return {wish.Face->Number(), wish.Glyph, uint32_t(std::lround(wish.Form.Size * 64)),
            style | uint32_t(wish.Form.Fitted) << 4 | uint32_t(std::lround(wish.Form.Shift * 64)) << 8 |
                uint32_t(std::lround(wish.Outline * 64)) << 16};
}

// Pictures that were wanted a moment ago may be wanted again in the next.
constexpr int64_t c_framesToKeep = 600;

int TakePage(bool isColored) {
    Store& store = Kept();
    int oldest = -1;
    for (int i = 0; i < int(store.Pages.size()); ++i) {
        const auto& page = store.Pages[size_t(i)];
        // The count is 1 when only the store holds the page. A text that keeps the pointer from
        // Page thus keeps its pixels from being replaced, however old they are.
        const bool isFree = page->IsColored() == isColored && page.use_count() == 1 &&
                            page->LastUse < Clock::Frame() - c_framesToKeep;
        if (isFree && (oldest < 0 || page->LastUse < store.Pages[size_t(oldest)]->LastUse)) oldest = i;
    }
    if (oldest < 0) {
        store.Pages.push_back(std::make_shared<GlyphPage>(isColored));
        return int(store.Pages.size()) - 1;
    }
    // Other pictures will soon lie in these places, so their entries go and the next Find treats
    // them as new.
    std::erase_if(store.Entries, [&](const auto& entry) { return entry.second.Place.Page == oldest; });
    store.Pages[size_t(oldest)]->Clear();
    // Plain glyphs and fields both take uncoloured pages, so the page may still be current for
    // another sort, which then has to take one itself.
    for (auto& [sort, page] : store.CurrentPages)
        if (page == oldest) page = -1;
    return oldest;
}

Place Put(GlyphPicture picture, Sort sort) {
    Place place;
    if (picture.Pixels.empty()) return place;
    place.Min = {picture.Left, picture.Top - picture.Height};
    place.Max = {picture.Left + picture.Width, picture.Top};

    Store& store = Kept();
    int& current = store.CurrentPages.try_emplace(sort, -1).first->second;
    int x = 0, y = 0;
    if (current < 0 || !store.Pages[size_t(current)]->Put(picture, x, y)) {
        current = TakePage(sort == Sort::Coloured);
        if (!store.Pages[size_t(current)]->Put(picture, x, y)) {
            Log::Error("A glyph is larger than a page of glyphs");
            return place;
        }
    }
    store.Pages[size_t(current)]->LastUse = Clock::Frame();
    place.Page = current;
    // The first row is the upper one.
    const glm::vec2 corner(x, y), size = place.Max - place.Min;
    // Min is the lower left corner, and rows on the page count downwards, so it gets the larger y:
    // a picture 10 wide and 20 high at (0, 24) goes from (0, 44) to (10, 24), each divided by
    // 1024.
    place.TexMin = (corner + glm::vec2(0, size.y)) / float(GlyphPage::Side);
    place.TexMax = (corner + glm::vec2(size.x, 0)) / float(GlyphPage::Side);
    return place;
}

// Workers get what is left over, a handful at a time, so that all of them have something to do.
void SendOrders() {
    constexpr size_t c_handful = 16;
    std::vector<Order> orders = std::move(Kept().Orders);
    Kept().Orders.clear();
    for (size_t from = 0; from < orders.size(); from += c_handful) {
        auto some = std::make_shared<std::vector<Order>>(
            std::make_move_iterator(orders.begin() + ptrdiff_t(from)),
            std::make_move_iterator(orders.begin() + ptrdiff_t(std::min(from + c_handful, orders.size()))));
        Workers::Run(
            [some] {
                std::vector<GlyphPicture> pictures;
                for (const Order& order : *some) pictures.push_back(Draw(order.Wish));
                return pictures;
            },
            [some](WorkResult<std::vector<GlyphPicture>> pictures) {
                // After a failure the glyphs are stored as ready but empty, so they stay blank and
                // are not ordered again and again.
                if (!pictures) Log::Exception(pictures.Error(), "Drawing glyphs");
                for (size_t i = 0; i < some->size(); ++i) {
                    if (Kept().Entries[(*some)[i].Key].Ready) continue;
                    const Place place = Put(pictures ? std::move(pictures.Value()[i]) : GlyphPicture(),
                                            SortOf((*some)[i].Wish));
                    Kept().Entries[(*some)[i].Key] = {place, true};
                }
                OnArrived.RaiseSafely();
            });
    }
}
const Loop::Turn s_turn(Stage::Draw, &SendOrders);

// How long a picture takes, in plain ones. Some forty pictures are a millisecond.
int EffortOf(Kind kind) { return kind == Kind::Field ? 8 : kind == Kind::Outline ? 3 : 1; }
// Find compares before it adds the cost, so the last picture may go over: seven fields come to 56,
// and the eighth is still drawn, for 64.
constexpr int c_effortInAFrame = 60;

}

namespace {

// A free pixel on each side keeps edges whole and neighbours out when the glyph is shown smoothed.
GlyphPicture Framed(const GlyphPicture& picture) {
    if (picture.Pixels.empty()) return {};
    const size_t width = size_t(picture.Width), height = size_t(picture.Height);
    const size_t pixel = picture.Pixels.size() / (width * height);
    // Left and Top move out with the frame, so the glyph itself stays where it was: 10 by 12 at
    // Left 3 becomes 12 by 14 at Left 2.
    GlyphPicture framed{picture.Width + 2, picture.Height + 2, picture.Left - 1, picture.Top + 1,
                        std::vector<uint8_t>((width + 2) * (height + 2) * pixel)};
    for (size_t row = 0; row < height; ++row)
        std::copy_n(picture.Pixels.data() + row * width * pixel, width * pixel,
                    framed.Pixels.data() + ((row + 1) * (width + 2) + 1) * pixel);
    return framed;
}

}

GlyphPicture Draw(const Wish& wish) {
    GlyphForm form = wish.Form;
    if (wish.Kind == Kind::Field) {
        // These must be the same for all wishes that KeyOf gives one key, or the first to come
        // would decide the picture for the others.
        form.Size = FieldSize;
        form.Shift = 0;
        form.Fitted = false;
    }
    GlyphPicture picture = wish.Face->Draw(wish.Glyph, form);
    if (wish.Kind == Kind::Field) picture = DistanceField(picture, FieldReach);
    if (wish.Kind == Kind::Outline) picture = Widened(picture, wish.Outline);
    return Framed(picture);
}

const Place* Find(const Wish& wish, bool now) {
    Store& store = Kept();
    const Key key = KeyOf(wish);
    const auto found = store.Entries.find(key);
    const bool wanted = found != store.Entries.end();
    if (wanted && found->second.Ready) {
        const Place& place = found->second.Place;
        if (place.Page >= 0) store.Pages[size_t(place.Page)]->LastUse = Clock::Frame();
        return &place;
    }
    // Already ordered, so no second order is made. With `now` it is drawn here, and the worker's
    // picture is dropped when it comes.
    if (wanted && !now) return nullptr;

    if (store.Frame != Clock::Frame()) {
        store.Frame = Clock::Frame();
        store.Effort = 0;
    }
    if (now || store.Effort < c_effortInAFrame) {
        store.Effort += EffortOf(wish.Kind);
        const Place place = Put(Draw(wish), SortOf(wish));
        return &(store.Entries[key] = {place, true}).Place;
    }
    store.Entries.emplace(key, Entry());
    // The wish has only a bare pointer, so the shared one keeps the face alive until the worker is
    // done.
    store.Orders.push_back({key, wish, wish.Face->shared_from_this()});
    return nullptr;
}

std::shared_ptr<Texture> Page(int number) { return Kept().Pages.at(size_t(number)); }

void ResetForTests() {
    Kept() = {};
    OnArrived.Clear();
}

}
