/*
 * Makes a window from nothing but the fields of a component class and checks that it can be used
 * and how it looks. The template for the window also brings the template for its list rows, which
 * the test hands to the list before filling it. A click on the close button and a comparison with
 * a stored picture then go through the finished screen.
 */
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/VirtualList.h"
#include "tests/Pictures.h"
#include "tests/platform/ui/CanvasFixture.h"

namespace Platform {
namespace {

class FruitRow : public Component {
  public:
    Ref<PlainText> name;
    Ref<PlainButton> eat;
    FIELDS(name, eat);
};
COMPONENT(FruitRow);

class FruitWindow : public Component {
  public:
    Ref<RichText> title;
    Ref<Graphic> picture;
    Ref<Slider> amount;
    Ref<Toggle> onlyRipe;
    Ref<FruitRow> favourite;
    Ref<VirtualList> fruits;
    // Starts with two entries, so there are two tabs to make and not an empty list.
    std::vector<Ref<PlainButton>> tabs{2};
    Ref<PlainButton> close;
    Asset<FruitRow> row;
    FIELDS(title, picture, amount, onlyRipe, favourite, fruits, tabs, close, row);
};
COMPONENT(FruitWindow);

class PlainLook : public CanvasTest {
  protected:
    PlainLook() : CanvasTest({.Width = 540, .Height = 960}) {}
};

TEST_F(PlainLook, AScreenThatNobodyHasDrawnCanBeUsed) {
    FruitWindow& window = *Instantiate(PlainTemplateOf<FruitWindow>(), &canvas->Object());
    // Shares ownership with the row asset but points to its scene object, which is what the list
    // takes. The object therefore lives as long as the list holds this pointer.
    const std::shared_ptr<SceneObject> row(window.row.Shared(), &window.row->Object());
    window.fruits->templates.emplace_back(row);
    window.fruits->Init(30, [](VirtualList& list, int index) {
        VirtualRow* const row = list.NewRow(0);
        row->Object().Get<FruitRow>()->name->SetText("りんご " + std::to_string(index));
        return row;
    });
    int clicks = 0;
    const Subscription closed = window.close->OnClick.Add([&] { ++clicks; });
    Step(3);
    // The middle between two opposite corners is the centre of the button, wherever the layout has
    // put it.
    const auto corners = window.close->Object().Get<Rectangle>()->WorldCorners();
    Input::Release(Input::Press((corners[0] + corners[2]) * 0.5f));
    Step(5);
    EXPECT_EQ(clicks, 1);
    Draw();
    Step(2);
    ExpectPicture(Draw(), "plain-screen");
}

}
}
