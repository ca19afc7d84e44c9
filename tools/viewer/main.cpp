#include <cstdio>

#include "foundation/FieldMarks.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/pictures/PictureFile.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "tools/viewer/Viewer.h"

using namespace Platform;

namespace {

constexpr char s_usage[] = R"(usage: tools/look [--tall] [--show NAME]... TEMPLATE... [PICTURE.png]
  TEMPLATE     an address, or the path of a .json file; several make a sheet
  --tall       2400 high, not 1920
  --show NAME  switches the objects of this name on
  PICTURE.png  where it goes, instead of build/look.png
or: tools/look --fields CLASS
  the fields and calls of a class with marks, and what these say
)";

int Fail(const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    return 1;
}

int PrintFields(const std::string& className) {
    using namespace Foundation::FieldMarks;
    const MarkedClass* const marked = MarkedClass::ByName(className);
    if (!marked) return Fail("No class of this name has marks: " + className);
    const auto print = [&](const std::string& title, std::string_view member) {
        std::printf("%s", title.c_str());
        for (const Mark& mark : marked->Marks)
            if (mark.Field == member) std::printf("  %s", ToText(mark).c_str());
        std::puts("");
    };
    print(marked->Name, "");
    for (const auto& member : marked->Members()) print("    " + member.Name, member.Name);
    return 0;
}

}

int main(int count, char** arguments) {
    std::vector<std::string> names, shown;
    std::string file = "build/look.png";
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--tall") {
            Device::SetScreen({.Height = 2400});
        } else if (argument == "--fields" && i + 1 < count) {
            return PrintFields(arguments[i + 1]);
        } else if (argument == "--show" && i + 1 < count) {
            shown.emplace_back(arguments[++i]);
        } else if (argument.starts_with('-')) {
            return Fail(s_usage);
        } else if (argument.ends_with(".png")) {
            file = argument;
        } else {
            names.push_back(argument);
        }
    }
    if (names.empty()) return Fail(s_usage);

    Viewer::Content content;
    std::vector<Picture> pictures;
    for (const std::string& name : names) {
        const auto original = content.Template(name);
        if (!original) return Fail(original.Error());
        SceneObject& canvas = Viewer::Show(**original, shown);
        Graphics::DrawFrame();
        pictures.push_back(Graphics::ReadPixels(PixelFormat::Rgb));
        std::fputs(Sight::Tree().c_str(), stdout);
        Destroy(&canvas);
        Loop::Step(0);
    }
    const Result<> written = WritePng(file, pictures.size() == 1 ? pictures[0] : Viewer::SheetOf(pictures));
    if (!written) return Fail(written.Error());
    std::printf("%s\n", file.c_str());
    Loop::Quit();
}
