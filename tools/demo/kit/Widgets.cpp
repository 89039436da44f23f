// The sheets with what lies over a screen: popups, toasts, the tutorial's finger, buttons and strips.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/Component.h"
#include "framework/component/BackButtonComponent.h"
#include "framework/component/ButtonComponent.h"
#include "framework/component/LabelComponent.h"
#include "framework/component/ToastComponent.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"
#include "game/R.h"
#include "game/component/PopupMessage.h"
#include "game/component/PopupPanel.h"
#include "game/data/people/Character.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"
#include "tools/demo/kit/Sheet.h"

namespace tarnwick::demo::kit {
namespace {

using namespace velto::framework::component;
using component::PopupMessage;
using R::Framework::Component;
using velto::framework::ui::Window;
using velto::teskel::ui::Canvas;
using View = velto::framework::surface::VfGameView;

// The select key, or a touch, brings one popup of each kind and a toast of each colour.
class PopupSheet : public Sheet {
    bool Init() override {
        // Takes any further arguments and ignores them, as visibility is all that has to be set.
        // It is in place before the component joins the sheet and can be drawn.
        popup_->PreDraw = [](UIComponent& popups, auto&&...) { popups.SetVisible(true); };  // without a game
        AddComponent(popup_);
        // Fills the sheet at once, so there is something to see before the first key.
        Announce();
        return true;
    }
    bool Finish() override {
        // Called on the class and not on popup_: the messages are shared, and would otherwise
        // still be there after this sheet has closed.
        PopupMessage::ClearAll();
        return true;
    }

    // Adds a whole new set at each call, without waiting for the earlier one to go. The popups go
    // to popup_, while the toasts are attached to the sheet itself.
    void Announce() {
        // Goes by place in the table, so 0, 1 and 2 find people even where ids are skipped.
        const auto who = [](int32_t place) { return ui::DataPack::Make(Somebody(place)); };
        const auto options = [](auto... numbers) { return Array<int32_t>::Of({numbers...}); };
        popup_->Add(Say(u"新しい便が到着しました", u"A new flight has landed"), who(0));
        popup_->Add(PopupMessage::ID_LVUP, Say(u"売店が成長しました", u"The shop has grown"), nullptr,
                    nullptr, nullptr, nullptr, 2);
        popup_->Add(PopupMessage::ID_REPEATER, u"", who(1), nullptr, options(12, 1500), nullptr, 4);
        popup_->Add(PopupMessage::ID_MONEYUP, Say(u"所持金が増えました", u"More to spend"), who(2), nullptr,
                    options(300), nullptr, 6);
        popup_->Add(PopupMessage::ID_DISHUP, Say(u"おにぎり", u"Rice ball"), nullptr, nullptr, options(0),
                    nullptr, 8);
        ToastComponent::Add(*this, Say(u"お金が足りません", u"Not enough money"),
                            ToastComponent::Colors::Red);
        ToastComponent::Add(*this, Say(u"部品を付けました", u"Part fitted"), ToastComponent::Colors::Blue);
        ToastComponent::Add(*this, Say(u"景色を表示", u"Showing the scenery"), ToastComponent::Colors::Aqua);
    }

    void Step() override {
        if (Pressed(Canvas::KEY_SELECT)) Announce();
    }

    void Paint(Graphics& g) override {
        const int32_t width = View::Instance().GetGameWidth();
        // Drawn directly at each paint and not added to popup_, so this hint stays while the
        // others come and go. Starting at 10 and being 20 narrower than the screen, it has equal
        // margins.
        PopupMessage::Show(g, 10, 40, width - 20, PopupMessage::PopupStyles::Float, 6,
                           Say(u"タッチするとお知らせが出ます", u"Touch for more notices"), nullptr);
        guide_.DrawTouchGuide(g, width / 2, 90);
        // Step asks for the select key alone; this entry is what lets a touch bring the notices
        // too.
        View::AddTouch(View::ID_DLGCMD);
    }

    const Ref<PopupMessage> popup_ = New<PopupMessage>();
    ui::TouchGuide guide_;
};

// Mixes two ways of making buttons. The label and the panel are components that live as long as
// the sheet, while the other buttons and the strip are drawn anew at each paint and known by their
// names. Step must ask for a button by exactly the name that Paint gave it.
class ButtonSheet : public Sheet {
    bool Init() override {
        const auto label =
            AddComponent(New<LabelComponent>(u"label", Say(u"ボタンと帯", u"Buttons and strips")));
        // With the centre anchor, 120 is the middle of the text and not its left edge.
        label->SetPosition({120, 14});
        label->Anchor = Graphics::ANCHOR_CENTER;
        label->ForeColor = Graphics::WHITE;
        label->IsShadow = true;

        // Static, so that the models are registered once and opening the sheet again uses the same
        // ones. Their texts therefore stay in the language of the first opening.
        static const std::array models{PopupButtonComponent::Regist(Say(u"移動", u"Move"), 0),
                                       PopupButtonComponent::Regist(Say(u"回転", u"Turn"), 1),
                                       PopupButtonComponent::Regist(Say(u"売却", u"Sell"), 2)};
        for (const int32_t model : models)
            panel_->Add(model)->SetEnable(model != models.back());
        AddComponent(panel_)->Open();
        return true;
    }

    void Step() override {
        using States = PopupButtonComponent::States;
        if (ButtonComponent::CheckPressed(u"panel")) {
            // Every state other than Hide counts as open and leads to Close.
            panel_->State() == States::Hide ? panel_->Open() : panel_->Close();
        }
        if (BackButtonComponent::CheckPressed(u"back")) Pop();
        if (panel_->DecidedButton()) Tell(u"button " + String::Of(panel_->DecidedIndex));
        // Comes after the choice has been read, and clears it. Without this the same choice would
        // be printed again at the next step; placed earlier, it would lose the choice.
        panel_->CancelDecide();
    }

    void Paint(Graphics& g) override {
        constexpr int32_t kNoKey = ButtonComponent::kNoKey;
        const auto pictures = Component::PopupBtn();
        g.SetColor(Graphics::WHITE);
        ButtonComponent::Draw(g, u"panel", 30, 40, pictures, 0, 1, Say(u"開閉", u"Fold"), 1, 0, 0, kNoKey,
                              true, {}, Canvas::KEY_UP);
        // Passes false where the button above passes true, and Step does not ask for its name.
        ButtonComponent::Draw(g, u"off", 95, 40, pictures, 0, -1, Say(u"無効", u"Off"), 1, 0, 0, kNoKey,
                              false);
        BackButtonComponent::Draw(g, u"back", 160, 40, pictures, 2, -1, {g, u"戻る"}, 1, 0);

        // item.Index picks the picture, and onDecided prints the same index, so the output can be
        // matched with the card. The picture is centred: in a card of 44 by 44 it is placed 22
        // from the left and the top.
        const auto paintCard = [](Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h,
                                  SwipeComponent::Item& item) {
            Window::DrawBox(g, x, y, w, h);
            R::Com::CityIcon()->DrawAnchor(g, x + w / 2, y + h / 2, item.Index,
                                           Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
        };
        const auto onDecided = [](SwipeComponent&, SwipeComponent::Item& item) {
            Tell(u"card " + String::Of(item.Index));
            return false;
        };
        // Just the number of cards matters here, as neither callback reads a value.
        const std::array<Value, 10> cards;
        // Ten cards of 44 take at least 440 units, so on a narrower screen there is something to
        // swipe.
        SwipeComponent::Draw(g, u"cards", {0, 110, View::Instance().GetGameWidth(), 50}, 44, 44, 4, cards,
                             paintCard, {}, onDecided, SwipeComponent::Directions::Horizontal);
    }

    const Ref<component::PopupPanel> panel_ = New<component::PopupPanel>(u"rising");
};

}  // namespace

Ref<Form> OpenPopups() {
    return New<PopupSheet>();
}

Ref<Form> OpenButtons() {
    return New<ButtonSheet>();
}

}  // namespace tarnwick::demo::kit
