#include "platform/text/Glyphs.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/core/Log.h"
#include "platform/drawing/Texture.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/text/DistanceField.h"

namespace Platform::Glyphs {

Event<> OnChanged;

namespace {

// Memory costs time when it is first touched: most games need no more than a small sheet for a long while.
constexpr int c_firstSide = 1024, c_laterSide = 2048;

// Sends to the device what has been put on it, once, when it is next drawn.
class SheetTexture final : public Texture {
  public:
    explicit SheetTexture(int side)
        : Texture(Empty(), side, side, PixelFormat::Alpha),
          _side(side),
          _pixels(static_cast<uint8_t*>(std::calloc(size_t(side), size_t(side)))) {
        if (!_pixels) throw std::bad_alloc();
        Allocate(nullptr);
    }

    // False when there is no room left.
    bool Put(const GlyphPicture& picture, int& x, int& y) {
        // A free pixel around each picture keeps neighbours out of smoothed edges.
        const int width = picture.Width + 1;
        const int height = (picture.Height + 1 + 3) / 4 * 4;
        Shelf* best = nullptr;
        for (Shelf& shelf : _shelves) {
            if (shelf.Height >= height && shelf.Height <= height + height / 4 &&
                shelf.Used + width <= _side && (!best || shelf.Height < best->Height))
                best = &shelf;
        }
        if (!best) {
            const int top = _shelves.empty() ? 1 : _shelves.back().Top + _shelves.back().Height;
            if (top + height > _side || 1 + width > _side) return false;
            best = &_shelves.emplace_back(Shelf{top, height, 1});
        }
        x = best->Used;
        y = best->Top;
        best->Used += width;
        for (int row = 0; row < picture.Height; ++row) {
            std::memcpy(_pixels.get() + size_t(y + row) * size_t(_side) + x,
                        picture.Pixels.data() + size_t(row) * size_t(picture.Width), size_t(picture.Width));
        }
        _changedFrom = std::min(_changedFrom, y - 1);
        _changedTo = std::max(_changedTo, y + picture.Height + 1);
        return true;
    }

    uint32_t DeviceName() override {
        // Cleared first: Update asks for the name too.
        const int from = std::exchange(_changedFrom, _side), to = std::exchange(_changedTo, 0);
        if (from < to)
            Update(0, from, _side, to - from,
                   {_pixels.get() + size_t(from) * size_t(_side), size_t(to - from) * size_t(_side)});
        return Texture::DeviceName();
    }

  private:
    struct Shelf {
        int Top, Height, Used;
    };
    struct Free {
        void operator()(uint8_t* pixels) const { std::free(pixels); }
    };
    const int _side;
    std::vector<Shelf> _shelves;
    std::unique_ptr<uint8_t, Free> _pixels;
    int _changedFrom = _side, _changedTo = 0;
};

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

struct Store {
    std::unordered_map<Key, Entry, HashOfKey> Entries;
    std::shared_ptr<SheetTexture> Sheet;
    std::vector<Order> Orders;
    int64_t Frame = -1;
    int Effort = 0;
};
Store& Kept() {
    static Store s_store;
    return s_store;
}

Key KeyOf(const Wish& wish) {
    const uint32_t style =
        uint32_t(wish.Kind) | uint32_t(wish.Form.Bolder) << 2 | uint32_t(wish.Form.Slanted) << 3;
    if (wish.Kind == Kind::Field) return {wish.Face->Number(), wish.Glyph, 0, style};
    return {wish.Face->Number(), wish.Glyph, uint32_t(std::lround(wish.Form.Size * 64)),
            style | uint32_t(wish.Form.Fitted) << 4 | uint32_t(std::lround(wish.Form.Shift * 64)) << 8 |
                uint32_t(std::lround(wish.Outline * 64)) << 16};
}

void BeginSheet() {
    Store& store = Kept();
    store.Entries.clear();
    store.Sheet = std::make_shared<SheetTexture>(store.Sheet ? c_laterSide : c_firstSide);
    PostToMain([] { OnChanged.RaiseSafely(); });
}

const Place* Put(const Key& key, const GlyphPicture& picture) {
    Store& store = Kept();
    Place place;
    if (!picture.Pixels.empty()) {
        int x = 0, y = 0;
        if (!store.Sheet) BeginSheet();
        if (!store.Sheet->Put(picture, x, y)) {
            BeginSheet();
            if (!store.Sheet->Put(picture, x, y))
                Log::Error("A glyph is larger than the sheet of all glyphs");
        }
        place.Min = {picture.Left, picture.Top - picture.Height};
        place.Max = {picture.Left + picture.Width, picture.Top};
        place.TexMin = glm::vec2(x, y + picture.Height) / float(store.Sheet->Width());
        place.TexMax = glm::vec2(x + picture.Width, y) / float(store.Sheet->Width());
    }
    Entry& entry = store.Entries[key];
    entry = {place, true};
    return &entry.Place;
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
                if (!pictures) Log::Exception(pictures.Error(), "Drawing glyphs");
                for (size_t i = 0; i < some->size(); ++i) {
                    const Key& key = (*some)[i].Key;
                    if (!Kept().Entries[key].Ready) Put(key, pictures ? pictures.Value()[i] : GlyphPicture());
                }
                OnChanged.RaiseSafely();
            });
    }
}
const Loop::Turn s_turn(Stage::Draw, &SendOrders);

// How long a picture takes, in plain ones. Some forty pictures are a millisecond.
int EffortOf(Kind kind) { return kind == Kind::Field ? 8 : kind == Kind::Outline ? 3 : 1; }
constexpr int c_effortInAFrame = 100;

}

GlyphPicture Draw(const Wish& wish) {
    GlyphForm form = wish.Form;
    if (wish.Kind == Kind::Field) {
        form.Size = FieldSize;
        form.Shift = 0;
        form.Fitted = false;
    }
    GlyphPicture picture = wish.Face->Draw(wish.Glyph, form);
    if (wish.Kind == Kind::Field) return DistanceField(picture, FieldReach);
    if (wish.Kind == Kind::Outline) return Widened(picture, wish.Outline);
    return picture;
}

const Place* Find(const Wish& wish, bool now) {
    Store& store = Kept();
    const Key key = KeyOf(wish);
    const auto found = store.Entries.find(key);
    const bool ordered = found != store.Entries.end();
    if (ordered && found->second.Ready) return &found->second.Place;
    if (ordered && !now) return nullptr;

    if (store.Frame != Clock::Frame()) {
        store.Frame = Clock::Frame();
        store.Effort = 0;
    }
    if (now || store.Effort < c_effortInAFrame) {
        store.Effort += EffortOf(wish.Kind);
        return Put(key, Draw(wish));
    }
    store.Entries.emplace(key, Entry());
    store.Orders.push_back({key, wish, wish.Face->shared_from_this()});
    return nullptr;
}

std::shared_ptr<Texture> Sheet() {
    if (!Kept().Sheet) BeginSheet();
    return Kept().Sheet;
}

void ResetForTests() {
    Kept() = {};
    OnChanged.Clear();
}

}
