// Everything that can be touched, on one screen with the pad below it: a list with its scroll bar, page
// arrows, a track bar, buttons, a window that reports back, a question and a name to type. The screen has no
// touch code of its own: the view turns each touch into a key or a value. What happens is printed.
#include <algorithm>

#include "base/teskel/panel/FepPanel.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/surface/VfGameView.h"
#include "tools/demo/Demonstrations.h"
#include "tools/demo/FormsDemo.h"

namespace tarnwick::demo {
namespace {

namespace panel = velto::teskel::panel;
using velto::common::cfg::Config;
using velto::framework::form::FormManager;
using velto::framework::form::FormStyles;
using velto::framework::form::VfFormBase;
using velto::framework::surface::VfGamePad;
using velto::framework::ui::VfSoftLabel;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Dir;
using velto::teskel::type::Rect;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Dialog;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::OpaqueColor;
using View = velto::framework::surface::VfGameView;

constexpr int32_t kSky = OpaqueColor(0xBFE0F0), kPaper = OpaqueColor(0xFFF8E8), kInk = OpaqueColor(0x283048);
constexpr int32_t kChosen = OpaqueColor(0xFFD870);
constexpr int32_t kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
// The controls are laid out in a square of this side. DeparturesForm moves the origin to the
// square's corner first, so the coordinates in its drawing methods count from there and not from
// the view's corner.
constexpr int32_t kSide = 240;

void DrawPlate(Graphics& g, const Rect& box, int32_t color) {
    g.FillRect(box.X, box.Y, box.Width, box.Height, color);
    g.DrawRect2(box.X, box.Y, box.Width, box.Height, kInk);
}

// The picture and its touch area come from the same box, so they cannot drift apart. The kind and
// value given here decide what a touch reports; the key handling in the forms knows nothing of the
// box.
void DrawButton(Graphics& g, const Rect& box, const String& caption, bool chosen, int32_t kind,
                int32_t value) {
    DrawPlate(g, box, chosen ? kChosen : kPaper);
    g.DrawString(caption, box.Center().X, box.Center().Y, kMiddle, kInk);
    View::AddTouch(&g, kind, box.X, box.Y, box.Width, box.Height, value);
}

// Its result is 0 for yes, 1 for no, and -1 when the player went back.
class BoardingForm : public VfFormBase {
public:
    explicit BoardingForm(String flight) : VfFormBase(FormStyles::Dialog), flight_(std::move(flight)) {}

    bool Update() override {
        // Either arrow flips the choice, because 1 - choice_ turns 0 into 1 and 1 into 0. A third
        // answer would need other arithmetic here.
        if (canvas_().CheckKeyPulse(Canvas::KEY_LEFT) || canvas_().CheckKeyPulse(Canvas::KEY_RIGHT))
            choice_ = 1 - choice_;
        // This is asked before the soft key, so if both arrive in one frame the answer counts and
        // not the going back.
        if (canvas_().CheckKeyPulse(Canvas::KEY_SELECT)) return Pop(choice_);
        return VfSoftLabel::MODORU ? Pop() : true;
    }

    void Draw(Graphics& g) override {
        DrawPlate(g, {30, 80, 180, 80}, kPaper);
        g.DrawString(u"Board " + flight_ + u"?", kSide / 2, 102, kMiddle, kInk);
        DrawButton(g, {50, 126, 60, 22}, u"はい", choice_ == 0, View::ID_DLGCMD, View::VALUE_SELECT | 0);
        DrawButton(g, {130, 126, 60, 22}, u"いいえ", choice_ == 1, View::ID_DLGCMD, View::VALUE_SELECT | 1);
    }

    // The type can be ignored because both buttons register VALUE_SELECT. Their values, 0 and 1,
    // are the choice itself, and also the result that Update hands to Pop.
    void SetTouchValue(int32_t, int32_t value) override { choice_ = value; }

private:
    void OnUpdateSoftLabel(int32_t&, int32_t& right, int32_t&) override { right = VfSoftLabel::MODORU.Id; }

    const String flight_;
    int32_t choice_ = 0;
};

// The panel keeps a reference to the caller's string and not a copy, so that string has to outlive
// the panel. DeparturesForm passes its own field, which is how the new name reaches the head of
// the screen.
class NamePanel : public panel::FepPanel {
public:
    explicit NamePanel(String& name) : name_(name) {
        constexpr int32_t kLongest = 14;
        Add(New<panel::Label>(u"Name of the airport"));
        Add(New<panel::TextBox>(name, kLongest, 1, panel::TextBox::DISPLAY_ANY));
        Add(New<panel::Button>(u"決定"));
        Add(New<panel::Button>(u"戻る"));
        text_->SetMaxLength(kLongest);
    }

    // Only btn1_ takes over the text. Any other component leaves the name as it was, and the line
    // printed afterwards then shows the old one.
    void ComponentAction(const Ref<panel::Component>& pressed, int32_t, int32_t) override {
        if (pressed == btn1_) name_ = text_->GetText();
        Tell(u"name " + name_);
    }

private:
    String& name_;
};

// The state is the page, from 0 to 2, while focus_, row_, top_ and volume_ hold what the controls
// show. Touches and keys change these values through the same SetTouchValue, so the limits on them
// are set by the callers and the printing happens in one place. Select then acts on whatever has
// the focus.
class DeparturesForm : public VfFormBase {
public:
    DeparturesForm() : VfFormBase(FormStyles::Title) { ChangeState(0); }

    // Each page shows other soft keys.
    const Settings* GetSetting() const override {
        // Built once and shared by all instances, so the pointer returned stays valid after the
        // call.
        static const Settings settings = Settings()
                                             .State(Id(0), VfSoftLabel::SITE, VfSoftLabel::SYURYOU)
                                             .State(Id(1), VfSoftLabel::KETTEI, VfSoftLabel::MODORU)
                                             .State(Id(2), VfSoftLabel::NONE, VfSoftLabel::MODORU);
        return &settings;
    }

    bool Update() override {
        Canvas& canvas = canvas_();
        if (canvas.CheckKeyRepeat(Canvas::KEY_UP)) MoveCursor(-1);
        if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) MoveCursor(1);
        // Adding kPages before the remainder keeps the number from going negative: from page 0 it
        // gives (0 + 3 - 1) % 3 = 2, the last page.
        if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) ChangeState((state_ + kPages - 1) % kPages);
        if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) ChangeState((state_ + 1) % kPages);
        if (canvas.CheckKeyPulse(Canvas::KEY_SELECT) || VfSoftLabel::KETTEI) Activate();
        if (VfSoftLabel::SITE) Tell(u"site");
        if (VfSoftLabel::HELP) Tell(u"help");
        if (VfSoftLabel::MODORU) ChangeState(0);
        if (VfSoftLabel::SYURYOU) FormManager::GetInstance().ShowTerminationDialog();
        return true;
    }

    void Draw(Graphics& g) override {
        View& view = View::Instance();
        g.FillRect(0, 0, view.GetGameWidth() + 1, view.GetGameHeight() + 1, kSky);
        view.BeginWindow(g);
        // Centres the square: in a view 300 wide the origin moves by (300 - 240) / 2 = 30. The
        // origin is popped before EndWindow, in the reverse order of the two openings.
        g.PushOrigin((view.GetGameWidth() - kSide) / 2, (view.GetGameHeight() - kSide) / 2);
        DrawHead(g);
        DrawList(g);
        DrawControls(g);
        g.PopOrigin();
        view.EndWindow();
    }

    int32_t GetTouchValue(int32_t type, int32_t) override { return ValueOf(type); }
    void SetTouchValue(int32_t type, int32_t value) override {
        // This stands before the early return below, since choosing the row that is already chosen
        // must still bring the focus back to the list.
        if (type == View::VALUE_SELECT) focus_ = kList;
        // The exchange stores the new value and yields the old one, so nothing is printed when a
        // control reports the value it already had.
        if (std::exchange(ValueOf(type), value) == value) return;
        if (type == View::VALUE_SCROLL) Tell(u"top " + String::Of(top_));
        if (type == View::VALUE_BGM_VOLUME) Tell(u"volume " + String::Of(volume_));
    }

private:
    // These numbers travel in the touch values of the buttons and come back as focus_. From kAsk
    // on, their order must match the captions in DrawControls.
    enum Focus : int32_t { kList, kLess, kMore, kAsk, kName, kPad, kDebug };
    static constexpr int32_t kPages = 3, kRows = 20, kVisibleRows = 6, kLoudest = 8;
    static constexpr int32_t kMarkedPage = 2;  // here a first tap only marks a row

    // One reference serves both reading and writing. Any type not named here ends at focus_, which
    // is what the buttons with VALUE_SELECT2 rely on; a new kind of value needs its own line
    // before the last.
    int32_t& ValueOf(int32_t type) {
        if (type == View::VALUE_SELECT) return row_;
        if (type == View::VALUE_SCROLL) return top_;
        return type == View::VALUE_BGM_VOLUME ? volume_ : focus_;
    }
    // Page 0, row 5 gives 100 * (0 + 1) + 5, so "TW 105". With 20 rows to a page the numbers of
    // different pages do not meet.
    String Flight(int32_t row) const { return u"TW " + String::Of(100 * (state_ + 1) + row); }

    void OnChangeState(int32_t) override { Tell(u"page " + String::Of(state_ + 1)); }
    // The settings name two keys for each state, so the third is set here, and only for the second
    // page, whose state is 1.
    void OnUpdateSoftLabel(int32_t&, int32_t&, int32_t& third) override {
        if (state_ == 1) third = VfSoftLabel::HELP.Id;
    }

    // The row has to be set first, because the limits for top_ are taken from the new row_. With
    // row_ 5 and top_ 0, one step down gives row 6 and clamps top_ to between 1 and 6, so the list
    // scrolls by one. While the row stays in sight top_ does not change, and the last row, 19,
    // needs a top_ of at least 14.
    void MoveCursor(int32_t rows) {
        SetTouchValue(View::VALUE_SELECT, std::clamp(row_ + rows, 0, kRows - 1));
        SetTouchValue(View::VALUE_SCROLL, std::clamp(top_, row_ - kVisibleRows + 1, row_));
    }

    void Activate() {
        if (focus_ == kList)
            Push(New<BoardingForm>(Flight(row_)), [this](VfFormBase& child) {
                // row_ is read again when the child reports, not remembered from the moment of the
                // push.
                Tell(u"board " + Flight(row_) + u": " + String::Of(child.result_));
            });
        // Going through SetTouchValue prints the new volume. At 0 or kLoudest the clamp returns
        // the old value, and so nothing is printed.
        if (focus_ == kLess || focus_ == kMore)
            SetTouchValue(View::VALUE_BGM_VOLUME,
                          std::clamp(volume_ + (focus_ == kMore ? 1 : -1), 0, kLoudest));
        if (focus_ == kAsk) Ask();
        if (focus_ == kName) New<NamePanel>(name_)->Start();
        if (focus_ == kPad) NextPadStyle();
        // The assignment runs from right to left: DEBUG is inverted and SHOW_FPS takes the result,
        // so the two agree afterwards even if they differed before.
        if (focus_ == kDebug) Config::SHOW_FPS = Config::DEBUG = !Config::DEBUG;
    }

    static void Ask() {
        // One branch must be a String for the two to share a type, as the literals "yes" and "no"
        // are arrays of different lengths.
        Dialog::Ask(u"確認", u"Close the runway?", [](bool yes) { Tell(yes ? String(u"yes") : u"no"); });
    }

    static void NextPadStyle() {
        using Styles = VfGamePad::Styles;
        // A reference, so that the assignment below changes the shared default style. It goes from
        // Plain to Tiny to Hide and back to Plain.
        Styles& style = VfGamePad::DefaultStyle;
        style = style == Styles::Plain ? Styles::Tiny : style == Styles::Tiny ? Styles::Hide : Styles::Plain;
    }

    void DrawHead(Graphics& g) const {
        DrawPlate(g, {10, 4, 220, 22}, kInk);
        g.DrawString(name_ + u"  " + String::Of(state_ + 1) + u"/" + String::Of(kPages), kSide / 2, 15,
                     kMiddle, kPaper);
        View::DrawArrow(g, 24, 15, Dir::LEFT, View::VALUE_DUMMY, true, kMiddle);
        View::DrawArrow(g, 216, 15, Dir::RIGHT, View::VALUE_DUMMY, true, kMiddle);
    }

    void DrawList(Graphics& g) const {
        constexpr Rect kBox{10, 38, 208, 108};
        // 108 / 6 gives 18 without a remainder. Another height or number of rows should divide
        // evenly too, or a strip below the last row stays empty and cannot be touched.
        constexpr int32_t kRowHeight = kBox.Height / kVisibleRows;
        DrawPlate(g, {kBox.X - 1, kBox.Y - 1, kBox.Width + 2, kBox.Height + 2}, kPaper);
        for (int32_t row = top_; row < top_ + kVisibleRows; row++) {
            const int32_t y = kBox.Y + (row - top_) * kRowHeight;
            if (row == row_) g.FillRect(kBox.X, y, kBox.Width, kRowHeight, kChosen);
            g.DrawString(Flight(row), kBox.X + 6, y + kRowHeight / 2, Graphics::ANCHOR_MIDDLE, kInk);
            // The touch carries the row's number in the whole list, not its place on the screen,
            // so it needs no correction after scrolling.
            View::AddTouch(&g, View::ID_SLIST, kBox.X, y, kBox.Width, kRowHeight, View::VALUE_SELECT | row,
                           TouchOption::Create(state_ == kMarkedPage ? TouchOption::FLAG_MARKER : 0));
        }
        // The bar begins 4 beyond the list, at 222, and ends at 230, level with the right edge of
        // the plate at the top.
        const Rect bar{kBox.Right() + 4, kBox.Y, 8, kBox.Height};
        View::AddTouch(&g, View::ID_SCROLLBG, bar.X, bar.Y, bar.Width, bar.Height, 0);
        View::AddTouch(&g, View::ID_VSCROLLBAR, bar.X, bar.Y, bar.Width, bar.Height, View::VALUE_SCROLL,
                       TouchOption::Create(Array<int32_t>::Of({kRows, kVisibleRows, View::VALUE_SELECT})));
    }

    void DrawControls(Graphics& g) const {
        constexpr int32_t kBarY = 168;
        // A touch here moves the focus to kLess; the volume itself changes in Activate.
        View::DrawMinusButton(g, 22, kBarY, View::VALUE_SELECT2 | kLess, kMiddle);
        View::DrawTrackBar(g, kSide / 2, kBarY, 140, View::VALUE_BGM_VOLUME, kLoudest, kMiddle);
        View::DrawPlusButton(g, 218, kBarY, View::VALUE_SELECT2 | kMore, kMiddle);
        int32_t button = kAsk;
        // The captions are matched to Focus by counting up from kAsk, so a new button needs its
        // place in both lists. The boxes begin at 10, 66, 122 and 178, and the last one ends at
        // 230, which leaves no room for a fifth.
        for (const String& caption : {String(u"Ask"), String(u"Name"), String(u"Pad"), String(u"Debug")}) {
            DrawButton(g, {10 + 56 * (button - kAsk), 182, 52, 19}, caption, focus_ == button,
                       View::ID_BUTTON, View::VALUE_SELECT2 | button);
            button++;
        }
    }

    String name_ = u"Tarnwick";
    int32_t focus_ = kList;
    int32_t row_ = 0, top_ = 0;
    int32_t volume_ = kLoudest / 2;
};

}  // namespace

std::shared_ptr<host::Application> MakeInputDemo() {
    return FormsDemo::Make<DeparturesForm>();
}

}  // namespace tarnwick::demo
