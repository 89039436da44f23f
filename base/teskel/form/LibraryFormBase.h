// What the library's own forms share: they count their updates, keep one selection (of a button or a row),
// and let touch areas choose it and press keys.
#pragma once

#include "base/teskel/form/FormBase.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/SizeF.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::form {

class LibraryFormBase : public FormBase {
public:
    using FormBase::FormBase;

    bool Init() override;
    bool Update() override;
    void Draw(ui::Graphics& g) override;
    bool Finish() override;

    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;

protected:
    // ---- Touch areas, by what they are
    static constexpr int32_t ID_DLGCMD = 2;  // a button
    static constexpr int32_t ID_ARROW = 18;
    static constexpr int32_t ID_SWITCH = 31;
    // ---- Settings that they carry: the kind in the upper 16 bits, an index or a value in the lower
    static constexpr int32_t VALUE_KEY = 0x10000;
    static constexpr int32_t VALUE_SELECT = 0x20000;
    static constexpr int32_t VALUE_SELMENU = 0x30000;
    static constexpr int32_t VALUE_BOOL = 0x50000;
    static int32_t Tv(int32_t type, int32_t value) { return type | (value & 0xFFFF); }
    static int32_t Join(int32_t type, int32_t value);  // `type` may also be the bare number of the kind

    using TouchEvent = surface::TouchEvent;
    using TouchComponent = surface::TouchComponent;
    using TouchOption = Ref<surface::TouchOption>;
    using Accessor = surface::TouchValueAccessor;

    // False when the event is used up.
    virtual bool OnTouchEvent(const TouchEvent& e);
    void OnTouchArrow(int32_t type, int32_t value, const TouchEvent& e);
    void OnTouchDlgCmd(int32_t type, int32_t value, const TouchEvent& e);
    static int32_t GetKey(const TouchComponent& c, int32_t defaultKey);

    // Write the setting that a value names, and those that the touched area adds. Without an accessor they
    // mean the top form.
    static Ref<FormBase> GetTouchValueAccessor();
    static void Set(int32_t value, const TouchComponent* c);
    static void Set(int32_t type, int32_t value, const TouchComponent* c);
    static void Set(Accessor& va, int32_t value, const TouchComponent* c);
    static void Set(Accessor& va, int32_t type, int32_t value, const TouchComponent* c);
    static int32_t Get(int32_t type);
    static int32_t Get(Accessor& va, int32_t type) { return va.GetTouchValue(type & ~0xFFFF, 0); }

    // Register a touch area on the surface that is being drawn. Forms below the top one register nothing.
    static void AddTouch(int32_t id, float x, float y, float width, float height, int32_t value,
                         TouchOption option);
    // Relative to where `g` draws.
    static void AddTouch(const ui::Graphics& g, int32_t id, float x, float y, float width, float height,
                         int32_t value, TouchOption option);
    static void AddTouch(int32_t id, float x, float y, float width, float height, TouchOption option) {
        AddTouch(id, x, y, width, height, 0, std::move(option));
    }
    static void AddTouch(const ui::Graphics& g, int32_t id, float x, float y, float width, float height,
                         TouchOption option) {
        AddTouch(g, id, x, y, width, height, 0, std::move(option));
    }
    static void AddTouch(int32_t id, TouchOption option);  // the whole screen
    static type::SizeF ScreenSize();                       // in units of the design
    static type::SizeF ViewSize(const ui::Graphics& g);    // the same of the part that `g` fills

    // Draws an empty window in the middle of the part of the screen that `g` fills, and returns its corner.
    static type::PointF DrawWindow(ui::Graphics& g, const String& title, int32_t width, int32_t height,
                                   bool darken);
    static constexpr int32_t kInk = static_cast<int32_t>(0xFF2C150A);  // of what is written in it
    static void DrawButton(ui::Graphics& g, const String& caption, float x, float y, int32_t width,
                           bool chosen);

    // A text in the player's language, see Language.
    static String LT(const String& text, const String& arg = nullptr) {
        return util::Language::LT(text, arg);
    }
    static String LT(const String& text, int64_t arg) { return util::Language::LT(text, arg); }

    // Whether the key was just pressed, or the soft key that shows this caption.
    static bool IsPushSoftLabel(const String& softlabel, int32_t key);

    int32_t update_ = 0;  // updates and paints since Init
    int32_t draw_ = 0;
    int32_t select_ = 0;
    surface::SurfaceBase* view_ = nullptr;  // the game's view, once there is one
};

}  // namespace tarnwick::velto::teskel::form
