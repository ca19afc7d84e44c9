#pragma once

#include "platform/core/Each.h"

// A record lists its fields once, in the order in which they travel:
//
//     struct Weapon {
//         int64_t Id = 0;
//         int64_t Level = 0;
//         FIELDS(Id, Level);
//     };
//
// EachField(weapon, visit) then calls visit("Id", weapon.Id), visit("Level", weapon.Level); every codec
// is such a visitor. Where a base has fields, FIELDS_AFTER(Base, Level) puts those first: a plain FIELDS
// would hide them. A private field's underscore is not part of its name: _level is "level". AS(Level, "lv")
// in the list gives a field another name than its own.
#define FIELDS(...) FIELDS_LIST(, __VA_ARGS__)
#define FIELDS_AFTER(Base, ...) \
    FIELDS_LIST(::Platform::FieldAccess::VisitBase<Base>(self, visit);, __VA_ARGS__)

#define AS(field, name) (field, name)

// Inlined, so that what a codec holds stays in registers from field to field.
#define FIELDS_LIST(first, ...)                                                       \
    template <class Self, class Visitor>                                              \
    [[gnu::always_inline]] static void VisitFields([[maybe_unused]] Self& self,       \
                                                   [[maybe_unused]] Visitor& visit) { \
        first EACH(FIELDS_VISIT, __VA_ARGS__)                                         \
    }                                                                                 \
    friend struct ::Platform::FieldAccess

// Picks the form for a plain field or, where AS has left a pair, for that.
#define FIELDS_VISIT(item) FIELDS_SECOND(FIELDS_PAIR item, FIELDS_VISIT_PLAIN)(item)
#define FIELDS_SECOND(...) FIELDS_SECOND_OF(__VA_ARGS__, )
#define FIELDS_SECOND_OF(first, second, ...) second
#define FIELDS_PAIR(...) , FIELDS_VISIT_PAIR
#define FIELDS_VISIT_PLAIN(field) visit(&#field[#field[0] == '_'], self.field);
#define FIELDS_VISIT_PAIR(pair) FIELDS_VISIT_AS pair
#define FIELDS_VISIT_AS(field, name) visit(name, self.field);

namespace Platform {

// Reaches the list wherever in its class it stands.
struct FieldAccess {
    template <class Record, class Visitor>
    [[gnu::always_inline]] static auto Visit(Record& record, Visitor& visit)
        -> decltype(Record::VisitFields(record, visit)) {
        Record::VisitFields(record, visit);
    }

    template <class Base, class Visitor>
    static void VisitBase(Base& record, Visitor& visit) {
        Base::VisitFields(record, visit);
    }
    template <class Base, class Visitor>
    static void VisitBase(const Base& record, Visitor& visit) {
        Base::VisitFields(record, visit);
    }
};

template <class Record, class Visitor>
[[gnu::always_inline]] inline void EachField(Record& record, Visitor&& visit) {
    FieldAccess::Visit(record, visit);
}

template <class T>
concept HasFields = requires(T& record, void (*visit)(...)) { FieldAccess::Visit(record, visit); };

}
