#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

#include "foundation/EnumInfo.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"

// What tools may know of a class and its fields beyond their types. Marks stand beside the class, in the
// FieldMarks.cpp of its folder. Only the tools are built with these, so the game pays nothing:
//
//     const Marked<World::ThirdPersonCamera> s_thirdPersonCamera{{"fieldOfViewRange", MinMax{1, 179}}};
//
// A field goes by its name in the class's own list, one of a record in it, or in a list of them, by
// "record.field". The packer refuses marks of what is not there, and what is authored against a MasterId, a
// ClampedValue, a MinMax, a VectorRange, an EnumField or an ArrayElelmentNameByEnum; a warning is printed
// where its field is set. All the others are for people to read: tools/look --fields CLASS.
namespace Foundation::FieldMarks {

struct NoSettings {
    FIELDS();
};
struct CustomEditClass : NoSettings {};      // of a class: it is too much for a plain list of fields
struct SavePlaymodeChanges : NoSettings {};  // of a class: what is tried out in play is worth keeping
struct DisabledField : NoSettings {};        // to be read, and not written
struct EnumMask : NoSettings {};             // of flags
struct EulerAngles : NoSettings {};          // of a rotation, which is written in degrees
struct NoLabel : NoSettings {};              // says what it is without its name
struct SortingLayer : NoSettings {};         // of a number: the id of a sorting layer
struct HideBehaviour : NoSettings {};        // of a class: no menu offers it. Nothing uses it yet.

// Of a class: where it stands in a menu of what screens are made of.
struct AddBehaviourMenuBase {
    std::string_view MenuName;
    FIELDS(MenuName);
};
struct AddUIBehaviourMenu : AddBehaviourMenuBase {};
struct AddUITransitionBehaviourMenu : AddBehaviourMenuBase {};

// Of a list that has an element for each member of an enumeration, in their order. Spelled so.
struct ArrayElelmentNameByEnum {
    std::vector<std::string> Names;
    FIELDS(Names);

    template <Enumeration T>
    explicit ArrayElelmentNameByEnum(T) : Names(EnumInfo::GetEnumData<T>().Names) {}
};

// Of a call: a button that runs it.
struct Button {
    std::string_view Name;
    bool RequirePlaymode = false;
    FIELDS(Name, RequirePlaymode);
};

struct ClampedValue {
    struct Value {
        int32_t Int;
        float Float;
    };
    Value MinValue, MaxValue;
    FIELDS(MinValue, MaxValue);

    constexpr ClampedValue(float min, float max) : MinValue{int32_t(min), min}, MaxValue{int32_t(max), max} {}
};

// Nothing uses it yet.
struct Display {
    std::string_view Name;
    FIELDS(Name);
};

// Of a text that names a member of an enumeration.
struct EnumField {
    std::vector<std::string> Names, Choices;  // Chest, Body/Chest
    FIELDS(Choices);

    template <Enumeration T>
    explicit EnumField(T) : Names(EnumInfo::GetEnumData<T>().Names) {
        for (size_t i = 0; i < Names.size(); ++i) {
            const std::string& shown = EnumInfo::GetEnumData<T>().DisplayNames[i];
            Choices.push_back(shown.substr(0, shown.find('/') + 1) + Names[i]);
        }
    }
};

// A section begins here.
struct FoldoutHeader {
    std::string_view Title;
    FIELDS(Title);
};

// Of numbers, or of texts such as "10_002_0003": the IDs of rows of this master table, or of one of its lists
// ("ShopTable.shopGroupItems"), or what stands in a column of it ("RandomQuestLotTable.items.LotId") or of a
// list in its rows. What is below 1 names none.
struct MasterId {
    std::string_view Table;
    FIELDS(Table);
};

struct Message {
    ENUM(MessageType, (None, 0), (Info, 1), (Warning, 2), (Error, 3));

    std::string_view Text;
    MessageType Type{};
    FIELDS(Text, Type);
};

// Of two numbers: the lower and the upper bound of what may be, both within the limits.
struct MinMax {
    float MinLimit = 0, MaxLimit = 0;
    FIELDS(MinLimit, MaxLimit);
};

// Of a field: the call that follows a change of it.
struct OnChangedField {
    std::string_view FunctionName;
    FIELDS(FunctionName);
};

struct ReorderableListOptions {
    std::string_view Title;
    float LabelWidth = -1;  // the usual one
    bool Indices = false, Foldout = true, Draggable = false, Separator = false, Disabled = false,
         Expanded = true;
    FIELDS(Title, LabelWidth, Indices, Foldout, Draggable, Separator, Disabled, Expanded);
};

// Of a vector.
struct VectorRange {
    float Left = 0, Right = 0;
    std::vector<std::string_view> Labels;
    FIELDS(Left, Right, Labels);
};

struct Mark {
    using Kind =
        std::variant<AddUIBehaviourMenu, AddUITransitionBehaviourMenu, ArrayElelmentNameByEnum, Button,
                     ClampedValue, CustomEditClass, DisabledField, Display, EnumField, EnumMask, EulerAngles,
                     FoldoutHeader, HideBehaviour, MasterId, Message, MinMax, NoLabel, OnChangedField,
                     ReorderableListOptions, SortingLayer, VectorRange, SavePlaymodeChanges>;

    std::string_view Field;  // none is the class itself
    Kind Is;

    template <class T>
        requires std::is_constructible_v<Kind, T>
    Mark(T ofClass) : Is(std::move(ofClass)) {}
    Mark(std::string_view field, Kind is) : Field(field), Is(std::move(is)) {}
};
// MinMax {"MinLimit":1,"MaxLimit":179}
std::string ToText(const Mark& mark);

// A class with marks, and all that can have one: its fields, those of records in them, and its calls.
struct MarkedClass {
    struct Member {
        std::string Name;
        const std::type_info* Type;  // void of a call
    };

    const std::type_info* Type;  // null of one that only its .cpp file knows
    std::string Name;
    std::vector<Mark> Marks;
    std::function<std::vector<Member>()> Members;

    static std::vector<MarkedClass>& All();
    // As templates name it; null where it has no marks.
    static const MarkedClass* ByName(std::string_view name);
};

template <class T>
concept HoldsRecords = HasFields<typename T::value_type>;

template <class T>
class Marked {
  public:
    Marked(std::initializer_list<Mark> marks) {
        MarkedClass::All().push_back({&typeid(T), TypeName(typeid(T)), marks, &Members});
    }

  private:
    using Member = MarkedClass::Member;

    static std::vector<Member> Members() {
        std::vector<Member> all;
        if constexpr (std::is_abstract_v<T>) {
            return all;
        } else if constexpr (std::is_base_of_v<Component, T>) {
            const std::shared_ptr<SceneObject> object = MakeTemplate("");
            AddFields(*object->Add<T>(), "", all);
        } else {
            T record;
            AddFields(record, "", all);
        }
        if constexpr (requires(void (*visit)(...)) { T::template VisitCalls<T>(visit); }) {
            auto add = [&](const char* name, auto) { all.push_back({name, &typeid(void)}); };
            T::template VisitCalls<T>(add);
        }
        return all;
    }

    template <class R>
    static void AddFields(R& record, const std::string& above, std::vector<Member>& to) {
        EachField(record, [&]<class F>(const char* name, F& field) {
            to.push_back({above + name, &typeid(F)});
            if constexpr (HasFields<F>) {
                AddFields(field, above + name + '.', to);
            } else if constexpr (HoldsRecords<F>) {
                typename F::value_type element{};
                AddFields(element, above + name + '.', to);
            }
        });
    }
};

// A component that only its .cpp file knows, by the name that it has in templates. Tools know no more of it
// than the marked fields.
//
//     const MarkedByName s_helpViewController("HelpViewController", {{"masterHelpUrlId",
//     MasterId{"HelpTable"}}});
struct MarkedByName {
    MarkedByName(std::string name, std::initializer_list<Mark> marks);
};

}
