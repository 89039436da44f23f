// The sheets with windows: frames, menus, dialogs, talks, the manual and the entry of a name.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/VeltoEngine.h"
#include "framework/component/ConfettiComponent.h"
#include "framework/component/EventDialogComponent.h"
#include "framework/component/MessageDialogComponent.h"
#include "framework/component/NewsDialogComponent.h"
#include "framework/component/VfMenuComponent.h"
#include "framework/form/engine/VfManualFormEngine.h"
#include "framework/form/engine/VfTalkFormEngine.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/form/SubForm.h"
#include "game/form/engine/NoticeFormEngine.h"
#include "game/panel/MainPanel.h"
#include "game/ui/DataPack.h"
#include "tools/demo/InGame.h"
#include "tools/demo/kit/Sheet.h"

namespace tarnwick::demo::kit {
namespace {

using namespace velto::framework::component;
using velto::framework::ui::Window;
using velto::framework::ui::WindowInfo;
using velto::teskel::ui::Canvas;
using View = velto::framework::surface::VfGameView;

// Serves both the news and the long message, so they can be compared with the same text. Adjacent
// literals are joined by the compiler, even in the middle of a closing tag; a change to the line
// breaks must leave the tags whole after joining.
String LongText() {
    return Say(
        u"港町に小さな空港ができました。朝は漁師が、昼は商人が、夜は旅人がやって来ます。<co=3C64C8>売店</"
        u"co>や"
        u"<co=3C64C8>ベンチ</co>を置くと、お客さんは喜びます。人気が上がると新しい航空会社が訪れ、"
        u"遠い町への路線が開きます。霧の日は飛行機が遅れるので、待合室を広くしておきましょう。",
        u"A small airport has opened by the harbour. Fishermen come in the morning, traders at noon and "
        u"travellers at night. <co=3C64C8>Shops</co> and <co=3C64C8>benches</co> keep them happy. As word "
        u"gets "
        u"round, new airlines call and routes to distant towns open. Fog delays flights, so leave room to "
        u"wait.");
}

// Rows and buttons on the first page, boxes on the second.
class WindowSheet : public Sheet {
public:
    WindowSheet() : Sheet(FormStyles::Dialog) {}

private:
    // Choices 0 to 3 are the rows, and 4, the number after them, is the button in the footer.
    static constexpr int32_t kPages = 2, kRows = 4, kButton = kRows;

    // A touch sends back the number that was joined to VALUE_SELECT when the row or button was
    // drawn, so it needs no conversion.
    void SetTouchValue(int32_t, int32_t value) override { choice_ = value; }

    void Step() override {
        // With two pages, left and right do the same. A third page would need a step with a
        // direction here.
        if (Pressed(Canvas::KEY_LEFT) || Pressed(Canvas::KEY_RIGHT)) page_ = 1 - page_;
        // Runs in a ring over rows and button. Adding 5 first keeps the sum from going negative:
        // up from row 0 gives (0 + 5 - 1) % 5 = 4, the button, and down from there gives 10 % 5 =
        // 0.
        choice_ =
            (choice_ + kButton + 1 + Pressed(Canvas::KEY_DOWN) - Pressed(Canvas::KEY_UP)) % (kButton + 1);
        if (Pressed(Canvas::KEY_SELECT)) Tell(u"row " + String::Of(choice_));
    }

    void Paint(Graphics& g) override {
        // The window returns its header, area and footer, and everything below is placed relative
        // to these.
        const WindowInfo w =
            Window::Draw2(&g, Say(u"時刻表", u"Timetable"), {.footer = 6, .page = page_, .pages = kPages});
        g.DrawString(Say(u"今日の出発便", u"Leaving today"), w.Header.X, w.Header.Y, Graphics::ANCHOR_CENTER,
                     Window::WindowTextColor());
        w.DrawCommand(Say(u"決定", u"Confirm"), w.Footer.X, w.Footer.Y + 3, 10, choice_ == kButton, true,
                      View::VALUE_SELECT | kButton);
        page_ == 0 ? PaintRows(w) : PaintBoxes(w);
    }

    void PaintRows(const WindowInfo& w) const {
        for (int32_t row = 0; row < kRows; row++) {
            w.SetTextColor(row == choice_);
            w.DrawSelectBox(u"TW " + String::Of(101 + row), w.Area.X + 10, w.Area.Y + 22 * row,
                            w.Area.Width - 20, row == choice_, true, View::VALUE_SELECT | row);
        }
    }

    static void PaintBoxes(const WindowInfo& w) {
        const int32_t x = w.Area.X, y = w.Area.Y;
        // The last point lies outside the box: here 10 below its lower edge, and in the next call
        // 10 to the left of its left edge. So the two show a tip in different directions.
        w.DrawTalk(x, y, 80, 40, {x + 20, y + 50});
        w.DrawTalk(x + 100, y, 80, 40, {x + 90, y + 20});
        w.DrawBox(x, y + 60, 180, 40);
    }

    int32_t page_ = 0, choice_ = 0;
};

// The game's own entries open windows of a running game, so these are others.
class Menu : public VfMenuComponent {
public:
    explicit Menu(Styles style) : VfMenuComponent(u"menu", style) {
        // Static, as MenuSheet makes a new Menu for each style and the entries are to be
        // registered once. Shop and Bench are registered without the number that the other three
        // get.
        static const Id build = Regist(Say(u"建てる", u"Build"), 1, nullptr),
                        info = Regist(Say(u"調べる", u"Info"), 3, nullptr);
        static const Id shop = Regist(Say(u"売店", u"Shop"), nullptr),
                        bench = Regist(Say(u"ベンチ", u"Bench"), nullptr);
        static const Id next = Regist(Say(u"次の形", u"Next"), 4, nullptr);
        AddMenu(build, true);
        // Shop and Bench go under Build, so the menu has a second level to open.
        AddMenu(build, shop, true);
        AddMenu(build, bench, true);
        // Added as not enabled, to show the gray text.
        AddMenu(info, false);
        AddMenu(next, true);
    }

private:
    void OnDrawMenuItem(Graphics& g, int32_t x, int32_t y, int32_t, int32_t, MenuItem& item,
                        const Rect& textRect, Styles style, MenuStates) override {
        // The Command style has text alone. Elsewhere -1 means that the entry has no picture.
        const bool icon = item.Icon != -1 && style != Styles::Command;
        if (icon) R::Com::MenuIcon()->Draw(g, x + 3, y + 3, item.Icon, -1);
        // An entry without a picture does not return here, so even in the Icon style it can be
        // told by its text.
        if (icon && style == Styles::Icon) return;  // there is no room for more
        // Moves the text clear of the picture but keeps its right edge. With x = 10 and a text
        // area from 20 to 90, the text starts at 33 and has a width of 57.
        const int32_t left = icon ? std::max(textRect.X, x + 23) : textRect.X;
        g.SetColor(item.Enable ? Window::TextColor() : Graphics::GRAY);
        g.DrawText(item.name_, left, textRect.Y, textRect.Right() - left, Graphics::ANCHOR_CENTER);
    }
};

// Each choice brings the next style.
class MenuSheet : public Sheet {
    // The first call finds no menu and makes one with style 0. Later calls wait until an item is
    // decided, then remove the old menu and make the next.
    void Step() override {
        constexpr int32_t kStyles = 4;
        if (menu_ && !menu_->DecidedItem) return;
        if (menu_) {
            // shown_ was already raised when the open menu was made, so this prints the number of
            // the style that comes next: 1 after the first menu, and 0 after the fourth.
            Tell(u"style " + String::Of(shown_ % kStyles));
            menu_->Dispose();
        }
        // Called on the class, since the selection outlasts a single menu and would carry over
        // into the next one.
        Menu::ForgetSelection();
        menu_ = AddComponent(New<Menu>(static_cast<Menu::Styles>(shown_++ % kStyles)));
    }

    Ref<Menu> menu_;
    int32_t shown_ = 0;
};

// Asks a question or shows a text, depending on whether there are buttons. The answer travels from
// the dialog through Pop into result_, which Finish prints.
class MessageSheet : public Sheet {
public:
    MessageSheet(String text, std::vector<String> buttons)
        : Sheet(FormStyles::Dialog), text_(std::move(text)), buttons_(std::move(buttons)) {}

private:
    bool Init() override {
        AddComponent(dialog_)->SetText(text_, buttons_);
        return true;
    }
    void Step() override {
        // The index is -1 until something is decided, so that value cannot stand for an answer.
        if (dialog_->DecidedIndex != -1) Pop(dialog_->DecidedIndex);
    }
    bool Finish() override {
        // Printing here and not in Step also covers closing by the back key, which pops without an
        // index.
        Tell(u"answer " + String::Of(result_));
        return true;
    }

    const String text_;
    const std::vector<String> buttons_;
    const Ref<MessageDialogComponent> dialog_ = New<MessageDialogComponent>(u"dialog");
};

class NewsSheet : public Sheet {
public:
    NewsSheet() : Sheet(FormStyles::Dialog) {}

private:
    bool Init() override {
        AddComponent(news_)->SetText(LongText());
        return true;
    }
    void Step() override {
        // The dialog knows when its text has been read to the end; the sheet just closes after it.
        if (news_->IsFinished()) Pop();
    }

    const Ref<NewsDialogComponent> news_ = New<NewsDialogComponent>(u"news");
};

// Good news, bad news, and a small celebration with confetti.
class EventSheet : public Sheet {
public:
    EventSheet() : Sheet(FormStyles::Dialog) {}

private:
    using Styles = EventDialogComponent::CharaStyles;

    void OnUpdateSoftLabel(int32_t&, int32_t&) override {}  // the dialog takes all keys

    bool Init() override {
        AddComponent(event_);
        AddComponent(confetti_);
        Show(0, R::Event::Chara0(), Styles::LargeHappy,
             Say(u"初めての飛行機が<br>到着しました！", u"The very first flight<br>has landed!"));
        return true;
    }

    // One dialog is used for all three events, so Init has to set it up afresh before the people
    // and text are put in. Picture 0 is the good news and brings the sound; with another picture
    // there is none.
    void Show(int32_t picture, const Ref<velto::teskel::ui::Seb>& charas, Styles style, const String& text) {
        event_->Init(R::Event::Bg(), picture, picture == 0 ? R::Sound::Success() : nullptr);
        event_->SetChara(charas, style);
        event_->SetText(text);
    }

    void Step() override {
        const auto& picture = event_->BackGroundArea;
        // Keeps the confetti over the picture at each step. It stands before the return below, so
        // it also runs while the dialog is still open.
        confetti_->SetPosition(picture.X, picture.Y, picture.Width, picture.Height);
        if (!event_->IsFinished()) return;
        // page_ counts the finished events: 1 brings the storm, 2 the celebration, and 3 closes
        // the sheet. As this sheet has no back label, that is its way out.
        if (++page_ == 1) {
            Show(1, R::Event::Chara1(), Styles::LargeSad,
                 Say(u"嵐で全便欠航です…", u"The storm has grounded<br>every flight..."));
        } else if (page_ == 2) {
            Show(0, R::Event::MiniHappy(), Styles::Play, Say(u"空が晴れました！", u"The sky has cleared!"));
            confetti_->MakeConfettis();
        } else {
            Pop();
        }
    }

    const Ref<EventDialogComponent> event_ = New<EventDialogComponent>(u"event");
    const Ref<ConfettiComponent> confetti_ = New<ConfettiComponent>(u"confetti");
    int32_t page_ = 0;
};

class NameSheet : public Sheet {
    bool Init() override {
        // The sheet keeps no reference to the panel. The callback holds a bare pointer to the
        // sheet, so the sheet must still exist when the name arrives; it closes itself there,
        // after printing.
        New<panel::MainPanel>(Say(u"空港の名前", u"Name of the airport"), u"Tarnwick")
            ->Show(canvas_(), [this](const String& name) {
                // A null name means that none was given, and is sorted out before Replace is
                // called. Backspace characters are removed from the name before it is printed.
                Tell(name.IsNull() ? String(u"no name") : u"name " + name.Replace(u"\b", nullptr));
                Pop();
            });
        return true;
    }
};

}  // namespace

Ref<Form> OpenWindow() {
    return New<WindowSheet>();
}

Ref<Form> OpenMenus() {
    return New<MenuSheet>();
}

Ref<Form> OpenQuestion() {
    return New<MessageSheet>(Say(u"この売店を取り壊しますか？", u"Tear this shop down?"),
                             std::vector<String>{u"はい", u"いいえ"});
}

Ref<Form> OpenLongMessage() {
    // Without buttons, the same sheet shows a plain message.
    return New<MessageSheet>(LongText(), std::vector<String>());
}

Ref<Form> OpenNews() {
    return New<NewsSheet>();
}

Ref<Form> OpenEvents() {
    return New<EventSheet>();
}

// A plain Form and not a Sheet, as the talk engine does the work here. The form is returned with
// its engine and text already set.
Ref<Form> OpenTalk() {
    const auto form = New<Form>(FormStyles::Dialog);
    const auto talk = form->SetEngine(velto::framework::VeltoEngine::Types::FormEngine::Talk.Create());
    talk->Title = Say(u"朝の打ち合わせ", u"Morning meeting");
    // The last argument fills the place marked <0>, so the first line speaks of 12 flights. The
    // second line changes the speaker with a tag that takes an id, which is why it uses id_ and
    // not the place 1.
    talk->SetText(
        ui::DataPack::Make(Somebody(0)),
        Array<String>::Of({
            Say(u"おはようございます。<br>今日は<co=3C64C8><0></co>便が来ますよ。",
                u"Good morning! We expect <co=3C64C8><0></co> flights today."),
            u"<chr2," + String::Of(Somebody(1).id_) + u">" +
                Say(u"そんなに？<br>ベンチが足りるかなあ。", u"That many? I hope we have enough benches."),
            Say(u"足りなければ作りましょう！", u"If not, we'll build some more!"),
        }),
        u"12");
    return form;
}

Ref<Form> OpenGift() {
    StartGame();  // to take the money
    const auto form = New<Form>(FormStyles::Dialog);
    form->SetEngine(New<form::engine::NoticeFormEngine>())->SetItem(u"gold_500", 500);
    return form;
}

Ref<Form> OpenMainMenu() {
    // The game's own menu form follows, so a game must have been started before it is made.
    StartGame();
    return New<form::SubForm>(form::SubForm::TYPE_MAIN_MENU);
}

Ref<Form> OpenManual() {
    // The engine supplies the pages. The bare Sheet paints nothing of its own, as its Step and
    // Paint are empty, but sets the back label.
    const auto form = New<Sheet>(FormStyles::Dialog);
    const String first =
        Say(u"<co=3C64C8>はじめに</co><br>施設を建てて、お客さんを迎えましょう。",
            u"<co=3C64C8>Getting started</co><br>Build facilities and welcome your passengers.");
    form->SetEngine(New<velto::framework::form::engine::VfManualFormEngine>(Array<String>::Of({first, u""})));
    return form;
}

Ref<Form> OpenNameEntry() {
    return New<NameSheet>();
}

}  // namespace tarnwick::demo::kit
