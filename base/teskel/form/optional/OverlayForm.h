// What the forms of this folder share that lie over the game: they let it be seen, and close by the right
// soft key.
#pragma once

#include "base/teskel/form/LibraryFormBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::form {

class OverlayForm : public LibraryFormBase {
public:
    using LibraryFormBase::LibraryFormBase;

    bool IsFilledScreen() const override { return false; }
    bool IsShowLowerForm() const override { return true; }
    bool ProcessBackKey() override { return true; }  // Update acts on the key
    bool Init() override {
        LibraryFormBase::Init();
        SetSoftLabel(u"", kBack);
        return true;
    }

protected:
    using Graphics = ui::Graphics;
    static constexpr char16_t kBack[] = u"戻る";
    static constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    static constexpr int32_t kDark = Graphics::GetColorOfRGB(30, 30, 30);

    static bool Selects() { return ui::Canvas::GetInstance().CheckKeyPulse(ui::Canvas::KEY_SELECT); }
    static bool GoesBack() { return IsPushSoftLabel(kBack, ui::Canvas::KEY_BACK); }
    // The second key goes one further and the first one back. After the last of `count` comes the first.
    static int32_t Stepped(int32_t index, int32_t count, int32_t backKey, int32_t onKey) {
        ui::Canvas& canvas = ui::Canvas::GetInstance();
        const int32_t step = int32_t{canvas.CheckKeyRepeat(onKey)} - int32_t{canvas.CheckKeyRepeat(backKey)};
        return step == 0 || count < 1 ? index : (index + step + count) % count;
    }

    static void Darken(Graphics& g, int32_t alpha) {
        const type::SizeF view = ViewSize(g);
        g.FillRect(0, 0, view.Width, view.Height, Graphics::GetColorOfRGB(0, 0, 0, alpha));
    }
};

}  // namespace tarnwick::velto::teskel::form
