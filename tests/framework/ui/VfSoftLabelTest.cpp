/*
 * Checks that captions have fixed ids and that pushing a caption presses the key it is currently
 * shown on. The screen assigns captions to keys by their place in its list, and the update handler
 * then asks for captions, not for keys.
 */
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::ui {
namespace {

using testing::ElementsAre;
using VfSoftLabelTest = ScreenFixture;

TEST_F(VfSoftLabelTest, TheConstantsAreWhatRegisteringInTheirOrderGives) {
// Turns each entry of the included list into one registration, compared with the id that the entry
// states.
#define SOFT_LABEL(NAME, id, caption) EXPECT_EQ(VfSoftLabel::Regist(caption).Id, id) << #NAME;
#include "framework/ui/SoftLabels.def"
    const SoftButton& added = VfSoftLabel::Regist(u"Tower");
    EXPECT_GT(added.Id, VfSoftLabel::HELP.Id);
    EXPECT_EQ(&VfSoftLabel::Get(added.Id), &added);
    EXPECT_THROW(VfSoftLabel::Get(-2), ArgumentException);
    EXPECT_THROW(VfSoftLabel::Get(1000), ArgumentException);
}

TEST_F(VfSoftLabelTest, ACaptionIsPushedByWhicheverKeyShowsIt) {
    screen->captions = {VfSoftLabel::HAI.Id, VfSoftLabel::IIE.Id, VfSoftLabel::HELP.Id};
    std::string heard;
    screen->onUpdate = [&] {
        if (VfSoftLabel::SAVE || VfSoftLabel::IsPushSoftLabel(VfSoftLabel::SAVE.Id, Canvas::KEY_SELECT))
            heard += "save ";
        if (VfSoftLabel::IsPushSoftLabel(VfSoftLabel::HAI.Id, Canvas::KEY_SELECT)) heard += "yes ";
        if (VfSoftLabel::IIE) heard += "no ";
        if (VfSoftLabel::HELP) heard += "help ";
    };
    Frames();
    // SAVE isn't among the captions on the screen, so pushing it presses no key and leaves no
    // trace in what is heard.
    for (const SoftButton& button : {VfSoftLabel::HELP, VfSoftLabel::SAVE, VfSoftLabel::IIE}) {
        button.Push();
        Frames(2);
    }
    // HAI is first in the list and so sits on the select key, which the keyboard reaches as well.
    Play("key Return");
    EXPECT_EQ(heard, "help no yes ");
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_SOFT3, Canvas::KEY_SOFT2, Canvas::KEY_SELECT));
    EXPECT_TRUE(VfSoftLabel::EMPTY.IsShow());
    EXPECT_FALSE(VfSoftLabel::NONE.IsShow());
}

}  // namespace
}  // namespace tarnwick::velto::framework::ui
