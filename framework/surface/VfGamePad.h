// The keys on the screen: the soft keys on a strip below the view or over its corners, and for those who pull
// it out a full pad with a cross. Touching one presses a key of the canvas, so forms can't tell it from the
// keyboard. The surface manager chooses style and size before each paint. UI thread only.
//
// GamePadSheets.cpp places the keys of each style, GamePadButtons.cpp draws and registers one,
// GamePadTouch.cpp answers it, and GamePadPanel.cpp has what only developers see.
#pragma once

#include <unordered_map>

#include "base/TypeInfo.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/ui/text/Font.h"
#include "framework/surface/KeyModes.h"
#include "framework/surface/VfSurfaceBase.h"

namespace tarnwick::velto::teskel::ui {
class Seb;
}

namespace tarnwick::velto::framework::surface {

class VfGamePad : public VfSurfaceBase<VfGamePad> {
public:
    using Graphics = teskel::ui::Graphics;
    using KeyModes = surface::KeyModes;
    using Point = teskel::type::Point;
    using Rect = teskel::type::Rect;
    using RectF = teskel::type::RectF;
    using Seb = teskel::ui::Seb;
    using TouchEvent = teskel::surface::TouchEvent;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static VfGamePad* GetInstance() { return instance_; }  // null before the surfaces are set up
    static void Load();                                    // its pictures, unless they are there

    VfGamePad();
    ~VfGamePad() override;

    // ---- Style and size
    enum class Styles : int32_t {
        Plain,    // a strip below the view
        Overlap,  // keys over the view's lower corners
        Hide,
        Tiny,  // narrow keys over them
        Full   // with cross, watch and battery
    };
    enum class PlainSize : int32_t { Full, Smart, Mini };

    static constexpr int32_t SIZE_PLAIN_DEFAULT = 67;  // heights, in units
    static inline int32_t SIZE_FULL = 120, SIZE_PLAIN = SIZE_PLAIN_DEFAULT, SIZE_PLAIN_SMART = 48,
                          SIZE_PLAIN_MIN = 45;
    static constexpr float TINY_SCALE = 0.7f;

    static inline Styles DefaultStyle = Styles::Plain;
    static inline bool FullPad = true;  // may be pulled out
    Point Offset;                       // of the strip

    // Set by the surface manager.
    Styles Style = Styles::Plain;
    PlainSize plainSize_ = PlainSize::Full;
    int32_t padHeight_ = 0;
    bool fullPadCapacity_ = false;  // the screen has room for the full pad

    virtual Styles OnUpdateStyle(Styles style) { return style; }  // the last word on the manager's choice
    virtual bool IsOverlapStyle() const { return Style == Styles::Overlap || Style == Styles::Tiny; }

    KeyModes GetKeyMode() const;
    void SetDefaultKeyMode(KeyModes mode) { defaultKeyMode_ = mode; }
    bool IsKeyMode() const { return GetKeyMode() != KeyModes::None; }

    // ---- The player's choice of the full pad, which outlives the run
    static constexpr char16_t PREF_SETTING[] = u"@GAMEPAD_SETTING";
    bool PullFullPad = false;
    void LoadSetting();
    void SaveSetting() const;
    void SetPullPadOffset(int32_t x, int32_t y) { pullPadOffset_ = {x, y}; }
    Rect GetPullPadRect(bool offset) const;  // of the handle; empty when there is none

    // ---- Buttons
#define PAD_BUTTON(NAME, id, ...) static constexpr int32_t NAME = id;
#include "framework/surface/GamePadButtons.def"

    // Null when the key is absent, empty when it is disabled.
    static String GetSoftLabel(int32_t id);
    // Buttons with these captions, separated by commas, vanish or come back.
    void ShowCommand(const String& labels, bool show);
    // Where the soft keys were last drawn; empty for those that were not.
    Rect LeftSoftRect = Rect::Null, RightSoftRect = Rect::Null, MiddleSoftRect = Rect::Null;
    bool TapCursorKey = false;  // a finger holds an arrow of the cross, and may slide to the others

    // Draws a button and registers it. `value` is the key that it presses.
    void AddTouch(Graphics& g, float x, float y, int32_t id, int32_t value, int32_t anchor) { AddTouch(g, x, y, id, value, true, nullptr, anchor); }
    void AddTouch(Graphics& g, float x, float y, int32_t id, int32_t value, bool enable, Option opt,
                  int32_t anchor);
    // Only registers an area, and draws nothing.
    Area AddTouch(int32_t id, const RectF& rect, int32_t value, Option opt);

    // ---- Sprites. They are drawn smaller than they are, and shrink with the soft keys.
    static constexpr float kSpriteScale = 0.667f;
    static void Draw(Graphics& g, float x, float y, Seb& seb, int32_t frame, int32_t anchor, float scale);
    static RectF GetBRect(const Seb& seb, int32_t frame);
    void SetGLRender(bool use) { useGLRender_ = use; }

    struct Cell {
        float Left, Right, Center;
    };
    // One of `max` equal cells, in whole units.
    static Cell GetDivisionArea(float left, float right, float padding, int32_t index, int32_t max);

    // ---- For developers
    enum class PanelStates : int32_t { Hide, Pull, Return, Show };
    static constexpr int32_t DEBUGPANEL_HEIGHT = 22;
    static constexpr int32_t PANELTIMELENGTH = 200;  // milliseconds in which the panel slides

    bool ShowDebug() const { return !hide_; }
    void SetShowDebug(bool show) { hide_ = !show; }
    void ShowDebugPanel() { panelState_ = PanelStates::Show; }
    void CloseDebugPanel() { panelState_ = PanelStates::Hide; }
    int32_t GetOptionPage() const { return optionPage_; }
    void SetOptionPage(int32_t page) { optionPage_ = page; }
    int32_t GetLayoutMode() const { return layoutMode_; }
    static void SetLayoutMode(int32_t mode);  // 1 keeps the view as small as the game allows, 0 ends that
    bool visibleTouchRange_ = false;          // the areas are shown while a finger is down

    // ---- As a surface
    void Draw(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& e) override;
    bool IsGameSurface() const override { return false; }
    void RotateClear() override {}

protected:
    virtual void DrawBackground(Graphics& g, const Rect& rect);
    virtual void Draw(Graphics& g, const Rect& rect);  // the keys, on the strip
    virtual int32_t GetLabelColor(const String& /*label*/) { return 0; }  // 0 leaves the caption's own
    virtual bool IsSoftTouchMinimum() const;  // the soft keys keep clear of a menu above them

    bool useGLRender_ = false;
    KeyModes defaultKeyMode_ = KeyModes::None;

private:
    // ---- GamePadButtons.cpp
    struct Margins {
        int32_t left, right, top, bottom;
    };
    struct Button;
    struct Caption {
        String text;
        int32_t color = 0, tint = 0;  // 0 for none
    };
    static constexpr int32_t kCrossLook = 100;  // from here on, a look is a frame of the full pad
    static constexpr int32_t kInk = static_cast<int32_t>(0xFF1E1E1E);  // of dark captions and outlines
    static int32_t LookOf(int32_t id);
    static bool IsArrow(int32_t id) { return id >= ID_UP && id <= ID_RIGHT; }
    static bool IsWebName(const String& label, bool anyCase);
    static const Caption& ReadCaption(const String& source);
    static int32_t GetButtonLabelColor(int32_t texId);
    bool DrawFace(Graphics& g, const Button& button, bool enable);
    void DrawCaption(Graphics& g, const Button& button, const Caption& caption, bool pressed);
    void DrawControllerHint(Graphics& g, const Button& button) const;
    Margins MarginsOf(int32_t id) const;
    RectF TouchRect(const Button& button) const;
    void Register(Graphics& g, const Button& button, int32_t value, Option opt);
    void AddHideArea(const Rect& rect, int32_t flags);

    // ---- GamePadTouch.cpp
    void OnTouchSite(const TouchEvent& e);
    void OnTouchArrow(const TouchEvent& e);
    void OnTouchHeldKey(const TouchEvent& e);
    void OnTouchSwitch(const TouchEvent& e);
    void AddPressEffect(const teskel::surface::TouchComponent& area);

    // ---- GamePadSheets.cpp
    void DrawAroundView(Graphics& g) const;
    Rect DrawStrip(Graphics& g);
    void DrawPlainKeys(Graphics& g, const Rect& rect);
    void DrawOverlapKeys(Graphics& g, const Rect& rect);
    void DrawTinyKeys(Graphics& g, const Rect& rect);
    void DrawFullKeys(Graphics& g, const Rect& rect);
    static bool ShowsSite();
    void AddSoftKey(Graphics& g, int32_t id, float x, float y);
    bool OffersFullPad() const { return FullPad && fullPadCapacity_; }
    bool ShowsHandle() const;
    static bool IsBootShown();
    static void DrawOutlined(Graphics& g, const String& text, float x, float y, int32_t fontSize,
                             int32_t anchor);
    static void DrawVersion(Graphics& g, float x, float y, int32_t fontSize);
    static void DrawWatch(Graphics& g, float x, float y);
    static void DrawBattery(Graphics& g, float x, float y);

    // ---- GamePadPanel.cpp
    void Updated();
    void StepPanel();
    String DeveloperCaption(int32_t id) const;
    void AddDeveloperKey(Graphics& g, int32_t id, float x, float y, int32_t anchor, int32_t flags = 0);
    void DrawDeveloperKeys(Graphics& g, const Rect& strip);
    void DrawPanel(Graphics& g);
    void DrawKeyRow(Graphics& g, const Rect& strip);
    void DrawFullPadKeys(Graphics& g, const Rect& strip);
    void DrawBuildTime(Graphics& g, const Rect& strip) const;
    void DrawInformation(Graphics& g) const;

    static inline VfGamePad* instance_ = nullptr;

    teskel::ui::Font font_;
    Point pullPadOffset_;
    std::unordered_map<String, bool> commandVisibility_;
    std::array<bool, 4> TapCursorState{};  // of the arrows, from ID_UP on: the key is down
    int64_t webTouchBegin_ = 0;            // since when the site's key is held

    static constexpr int32_t optionPageMax_ = 3;
    int32_t optionPage_ = 0;
    int32_t layoutMode_ = 0;
    bool hide_ = false;  // the developer's keys
    int64_t hideOnTime_ = 0;
    bool infomation_ = false;  // the top form's type and state are shown
    PanelStates panelState_ = PanelStates::Hide;
    int64_t panelBeginTime_ = 0;
    bool onDebugKey_ = false, mouseDown_ = false;  // the panel's key went down in this frame, and in the last
};

}  // namespace tarnwick::velto::framework::surface
