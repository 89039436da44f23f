// Texts as pictures: the device paints them with the letters of the player's language.
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::native {

using ui::Font;
using ui::Image;
using ui::UiThread;

// Outlines are traced, so they are round in every quality.
Ref<Image> VeltoPlugin::MakeFontTextureBold(const String& text, int32_t color, int32_t size,
                                            int32_t outlineWidth, int32_t /*outlineQuality*/) {
    // Font, image and painter are used on the UI thread, and the call hands back the finished
    // image, so the captures by reference stay valid until the lambda is done.
    return UiThread::RunOnUiThread([&]() -> Ref<Image> {
        const host::TextStyle style{.font = Font::GetFont(), .size = size, .color = host::FromArgb(color)};
        const host::TextPicture picture = host::Text::Paint(text.View(), style, outlineWidth);
        // A picture without pixels ends here, before an image is created, so callers must expect
        // null and not an image of size zero.
        if (picture.argb.empty()) return nullptr;
        const Ref<Image> image = Image::CreateImage(picture.width, picture.height, Image::Format::ARGB32);
        image->SetName(u"text");
        image->SetARGBPixels(0, 0, picture.width, picture.height, Array<int32_t>::Of(picture.argb));
        return image;
    });
}

// Uses the same font and size as the painting above, but knows no outline width: for a text
// painted with an outline, the caller has to allow for that room itself.
type::SizeF VeltoPlugin::GetFontTextureSize(const String& text, int32_t size) {
    return UiThread::RunOnUiThread([&] {
        const host::TextSize measured =
            host::Text::Measure(text.View(), {.font = Font::GetFont(), .size = size});
        return type::SizeF(measured.width, measured.height);
    });
}

}  // namespace tarnwick::velto::teskel::native
