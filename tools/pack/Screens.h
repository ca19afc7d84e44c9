#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "tools/pack/Item.h"

namespace Platform {
class Component;
class JsonValue;
class SceneObject;
}

namespace Tovanel::UI {
struct Door;
}

namespace Pack {

// Checks what a screen names and looks for only when the player goes there: its nodes, the classes of its
// edges, the windows behind its doors, and the roots of the manager's table.
class Screens {
  public:
    // The top is null for a template that could not be read, which has been told of.
    void Add(const Item& item, Platform::SceneObject* top);
    // What is wrong, each with its file and line.
    std::vector<std::string> CheckAll();

  private:
    struct Template {
        const Item* Source;
        Platform::SceneObject* Top;
        // It is for others to stand on, who may add nodes.
        bool IsOpen;
    };
    // The names of a runner's nodes and doors; empty outside of any runner.
    using Nodes = std::vector<std::string>;

    void NoteWrittenFields(const Platform::JsonValue& json);
    template <class T>
    std::vector<const T*> WrittenFields(Platform::Component& component);

    void Check(Platform::SceneObject& object, Nodes nodes);
    void CheckDoor(const Tovanel::UI::Door& door, const Nodes& nodes);
    void CheckNode(const std::string& name, const Nodes& nodes);
    void CheckEdgeClass(const std::string& name);
    template <class Runner>
    void CheckAddress(const std::string& address, std::string_view kind, const std::string& written);
    // `written` is sought in the file, for the line.
    void Fail(const std::string& written, const std::string& what);

    std::map<std::string, Template> _templates;  // by address
    // By the class's name without its namespaces. A class gives a field only to who knows its name, and one
    // that no template writes names nothing.
    std::map<std::string, std::set<std::string>> _writtenFields;
    const Template* _checked = nullptr;
    std::vector<std::string> _errors;
};

}
