// The surface on which all forms are drawn. While a form draws, it registers what can be touched here, by
// kind; in the next update the view turns a touch into what the kind stands for: a key, or a value that is
// written to the form. So a form needs no touch code for a list, a button or a scroll bar:
//
//     VfGameView::AddTouch(&g, VfGameView::ID_LIST, x, y, w, h, VfGameView::VALUE_SELECT | row);
//     void SetTouchValue(int32_t type, int32_t value) override { if (type == VALUE_SELECT) row_ = value; }
//
// The kinds are in GameViewKinds.def, their answers in GameViewTouch.cpp, the way from a rectangle to an area
// in GameViewAreas.cpp, and what is drawn in GameViewControls.cpp and GameViewPaint.cpp. UI thread only.
#pragma once

#include "base/TypeInfo.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/ui/text/Font.h"
#include "framework/surface/VfSurfaceBase.h"
#include "framework/surface/VfTouchEffect.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::framework::surface {

class VfGameView : public VfSurfaceBase<VfGameView> {
public:
    using FormBase = teskel::form::FormBase;
    using Graphics = teskel::ui::Graphics;
    using Seb = teskel::ui::Seb;
    using TouchComponent = teskel::surface::TouchComponent;
    using TouchEvent = teskel::surface::TouchEvent;
    using TouchOption = teskel::surface::TouchOption;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static VfGameView* GetInstance() { return instance_; }  // null before the surfaces are set up
    static VfGameView& Instance();                          // an error then
    static void Load();

    VfGameView();
    ~VfGameView() override;

    // ---- Kinds
#define TOUCH_KIND(NAME, id, ...) static constexpr int32_t NAME = id;
#include "framework/surface/GameViewKinds.def"

    // ---- Values: a type in the upper 16 bits, a number in the lower. What a type means is up to the form.
    static constexpr int32_t VALUE_KEY = 1 << 16, VALUE_SELECT = 2 << 16, VALUE_SELECT2 = 3 << 16;
    static constexpr int32_t VALUE_SELECT3 = 4 << 16, VALUE_SCROLL = 5 << 16, VALUE_CATEGORY = 6 << 16;
    static constexpr int32_t VALUE_QUALITY = 7 << 16, VALUE_GAMESPEED = 8 << 16, VALUE_BGM_VOLUME = 9 << 16;
    static constexpr int32_t VALUE_SE_VOLUME = 10 << 16, VALUE_CURRENCY = 11 << 16;
    static constexpr int32_t VALUE_ORIENTATION = 12 << 16, VALUE_PAGE = 13 << 16, VALUE_TAB = 14 << 16;
    static constexpr int32_t VALUE_DUMMY = 15 << 16;  // no framework form hears of it

    // A value without a type is the number of a key's bit.
    static constexpr int32_t KEYID_0 = 0, KEYID_1 = 1, KEYID_2 = 2, KEYID_3 = 3, KEYID_4 = 4, KEYID_5 = 5;
    static constexpr int32_t KEYID_6 = 6, KEYID_7 = 7, KEYID_8 = 8, KEYID_9 = 9;
    static constexpr int32_t KEYID_ASTERISK = 10, KEYID_POUND = 11;
    static constexpr int32_t KEYID_LEFT = 16, KEYID_UP = 17, KEYID_RIGHT = 18, KEYID_DOWN = 19,
                             KEYID_SELECT = 20;
    static constexpr int32_t KEYID_SOFT1 = 21, KEYID_SOFT2 = 22, KEYID_SOFT3 = 23, KEYID_SOFT4 = 24;
    static constexpr int32_t KEYID_USER1 = 25, KEYID_USER2 = 26, KEYID_USER3 = 27, KEYID_USER4 = 28;
    static constexpr int32_t KEYID_USER5 = 29, KEYID_USER6 = 30;

    static constexpr int32_t TypeOf(int32_t value) {
        return value & ~0xFFFF;
    }
    static constexpr int32_t NumberOf(int32_t value) {
        return static_cast<int16_t>(value);
    }
    // The type as a value, or as its upper half alone.
    static constexpr int32_t Join(int32_t type, int32_t v) {
        return (type == NumberOf(type) ? type << 16 : TypeOf(type)) | (v & 0xFFFF);
    }

    // The current component is asked first, then the accessor: the topmost form that is alive. With the value
    // of an area go the further ones of its option.
    static Ref<FormBase> GetTouchValueAccessor();
    static int32_t Get(int32_t type);
    static int32_t Get(const Ref<FormBase>& accessor, int32_t type);
    static void Set(int32_t value, const TouchComponent& c) {
        Set(TypeOf(value), NumberOf(value), c);
    }
    static void Set(int32_t type, int32_t value, const TouchComponent& c);
    static void Set(const Ref<FormBase>& accessor, int32_t value, const TouchComponent& c) {
        Set(accessor, TypeOf(value), NumberOf(value), c);
    }
    static void Set(const Ref<FormBase>& accessor, int32_t type, int32_t value, const TouchComponent& c);
    static int32_t GetKey(const TouchComponent& c, int32_t defaultKey);  // the option's key, else the default

    // ---- Areas, while forms draw. Null when nothing was registered. Without a context, positions are units
    // of the view and nothing is drawn.
    static Area AddTouch(Graphics* g, int32_t id, float x, float y, float w, float h, int32_t value,
                         Option opt = nullptr);
    // An area over nearly the whole view.
    static Area AddTouch(int32_t id, int32_t value, Option opt = nullptr);
    static Area AddTouch(int32_t id, Option opt = nullptr) {
        return AddTouch(id, 0, opt);
    }
    // Draws the part of the image at u, v too.
    static Area AddTouch(Graphics* g, int32_t id, const Ref<teskel::ui::Image>& img, float x, float y,
                         int32_t u, int32_t v, float w, float h, int32_t value, Option opt = nullptr);
    // Where a frame of a sprite set lies. The kinds of arrows draw their arrow, and `frame` is its direction.
    static Area AddTouch(Graphics* g, int32_t id, float x, float y, const Ref<Seb>& seb, int32_t frame,
                         int32_t value, Option opt = nullptr);
    static Area AddTouch(Graphics* g, int32_t id, float x, float y, int32_t value, Option opt = nullptr) {
        return AddTouch(g, id, x, y, Ref<Seb>(), 0, value, opt);
    }

    // ---- Controls that draw and register themselves. Arrows point to Dir::LEFT or Dir::RIGHT.
    static void DrawArrow(Graphics& g, int32_t x, int32_t y, int32_t dir, int32_t value, bool animation,
                          int32_t anchor);
    // Half of the view turns the page. The value may be -1, the handler empty.
    static void DrawPageArrow(Graphics& g, int32_t x, int32_t y, int32_t dir, int32_t value, bool animation,
                              int32_t anchor, std::function<void(const TouchEvent&)> onTouchMethod = {});
    static void DrawPlusButton(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t anchor,
                               Option opt = nullptr);
    static void DrawMinusButton(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t anchor,
                                Option opt = nullptr);
    // From 0 to `max`; `value` is the type that it reads and writes.
    static void DrawTrackBar(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t value, int32_t max,
                             int32_t anchor, Option opt = nullptr);
    struct Thumb {
        int32_t Top, Height;
    };
    // Only the picture; the kinds ID_VSCROLLBAR and ID_VSCROLLBAR2 (`type`) draw it for themselves.
    static Thumb DrawVerticalScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                    int32_t maximum, int32_t largeChange, bool touch, bool type);

    // ---- The mark: an area with FLAG_MARKER is chosen by a first tap and confirmed by a second
    static void SetMarker(int32_t id, int32_t value);
    static void ClearMarker();
    static bool CheckMarker(int32_t id, int32_t value) {
        return CheckMarker(TouchComponent::GetKey(id, value));
    }
    static bool CheckMarker(int64_t key);
    static bool DoMarker(const TouchComponent& com);  // false when this tap has only marked it
    static void DrawMarker(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height);

    // Marks are painted after all forms. Positions include the context's origin.
    enum class Paints { AreaMark, ListMark };
    void AddDelayPaintBuffer(const Graphics& g, Paints kind, const teskel::type::Rect& rect);

    static inline int32_t TOUCH_RECT_COLOR = static_cast<int32_t>(0xFFEF9A16);  // of frames that blink

    // ---- Effects. The sprite set may be null for a kind that a game draws itself.
    static Ref<VfTouchEffect> AddEffect(int32_t id, int32_t x, int32_t y, const Ref<Seb>& seb, int32_t frame,
                                        const TouchComponent* c);
    static void AddArrowEffect(const TouchComponent& arrow, bool pointsLeft, bool movesLeft);

    // ---- As a surface
    void Draw(Graphics& g) override;
    void EndTouchRegist(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& e) override;
    bool IsGameSurface() const override {
        return true;
    }
    void RotateClear() override {
        ClearMarker();
    }
    using SurfaceBase::OnKeyDown;
    void OnKeyDown(int32_t) override {
        ClearMarker();
    }

private:
    friend class VfSurfaceBase<VfGameView>;
    class Answer;
    using RectF = teskel::type::RectF;

    static TouchKinds BuiltInKinds();

    Area _addTouch(Graphics* g, int32_t id, RectF rect, int32_t value, Option opt);
    struct Edges;
    void AdjustForKind(Edges& edges, int32_t id, int32_t value, Option& opt);
    void KeepOffCommands(Edges& button, bool lower) const;
    void CompleteScrollList();

    static int32_t GetShown(int32_t type);  // for the form that is drawing, even if a window lies over it
    void DrawControl(Graphics& g, int32_t id, RectF& rect, int32_t value, const Option& opt);
    void DrawScrollBar(Graphics& g, int32_t id, RectF& rect, int32_t value, TouchOption& opt);
    void PaintFlags(Graphics& g, int32_t id, const RectF& rect, int32_t value, const TouchOption& opt);
    void DrawDelayed(Graphics& g);
    void DrawForms(Graphics& g);
    void DrawTouchCross(Graphics& g) const;
    void DrawFrameRate(Graphics& g) const;

    static inline VfGameView* instance_ = nullptr;

    teskel::ui::Font font_;  // that forms begin with

    int64_t markComponentKey_ = -1;
    std::weak_ptr<Object> markComponentCom_;  // its owner; empty for the form
    int32_t markComponentFrame_ = 0;

    struct DelayedPaint {
        Paints kind;
        teskel::type::Rect rect;
        float scale;
    };
    std::vector<DelayedPaint> delayPaintBuffer_;

    bool addScrollMargin_ = false;  // the last scroll bar wants the rows of its list wider
    int32_t loopFrame_ = 0;         // paints, for what blinks
    int64_t PagePressTime_ = 0;     // when a page arrow was last pressed

    int64_t confirmTime_ = 0;            // when something was last chosen by touch
    std::weak_ptr<Object> confirmForm_;  // and on which form
};

}  // namespace tarnwick::velto::framework::surface
