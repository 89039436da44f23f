// Printed matter: an article of the newspaper, in text_, and the flyer of the next special sale.
#include "framework/component/NewsDialogComponent.h"
#include "framework/ui/VfFukidashi.h"
#include "game/S.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/NewsData.h"
#include "game/form/Announcer.h"
#include "game/form/windows/WindowKind.h"
#include "game/game/Parts.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"

namespace tarnwick::form {

using velto::framework::component::NewsDialogComponent;

Ref<SubForm> SubForm::MakeNews(int32_t newsId, const String& arg) {
    const auto window = New<SubForm>(TYPE_NEWS);
    window->text_ = LT(data::NewsData::Get(newsId).text_, arg);
    return window;
}

namespace {

NewsDialogComponent& Print(SubForm& w, const String& title, const String& text) {
    const auto paper = w.AddComponent(New<NewsDialogComponent>(u"news"));
    paper->Title = title;
    paper->SetText(text);
    return *paper;
}

void CloseWhenRead(SubForm& w) {
    if (w.GetComponent<NewsDialogComponent>()->IsFinished() || Soft::MODORU) w.Close();
}

}  // namespace

namespace news {
namespace {

// A message announces the newspaper. It lies on the paper and is read first. A script that opened the paper
// waits until the paper itself is closed, so that nobody talks about an article before the player has seen
// it.
void Announce(SubForm& w) {
    const auto announcement = SubForm::MakeDialog(SubForm::LT(u"あおぞら新聞最新号\nが発行されました"));
    w.dialog_ = announcement;
    ShowUnasked(announcement);
}

void Prepare(SubForm& w) {
    constexpr int32_t kMasthead = 9;
    Print(w, u"あおぞら新聞", w.text_).HeaderSize += kMasthead;
}

// The announcement comes in the first update and not in Prepare, because another window may have opened over
// the paper in the same step.
void Update(SubForm& w) {
    if (std::exchange(w.mode_, 0) == SubForm::kUnannounced) return Announce(w);
    CloseWhenRead(w);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo& page = w.GetComponent<NewsDialogComponent>()->WindowInfo;
    const auto masthead = R::Com::News()->GetSprite(0, 0);
    g.DrawScaledImage(R::Com::News()->GetImage(masthead.TexId), page.Left + 3, page.Box.Top - masthead.H - 1,
                      page.Width() - 6, masthead.H, masthead.U, masthead.V, masthead.W, masthead.H);

    const auto today = AppData::GetGameCalendar();
    const String date = String::Of(today.Year()) + u"\t" + SubForm::Format(today.Month(), 2);
    const auto small = pushed::FontSize(g, kRowFont);
    g.DrawString(SubForm::LT(u"<0>年<1>月号", date), page.Box.Right - 31, page.Header.Y - 7, kFromRight,
                 kInk);
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw};

}  // namespace news

namespace flyer {
namespace {

String Advertisement(const ui::DataPack& offer) {
    const String price = u"\t" + SubForm::YEN(offer.Argi[0]);
    if (const auto item = offer.Get<data::ItemData>())
        return SubForm::LT(item->flyerMessage_, item->name_ + price);
    const auto parts = offer.Get<game::Parts>();
    return SubForm::LT(parts->Data()->flyerMessage_, parts->GetName() + price);
}

void Prepare(SubForm& w) {
    const String indent = SubForm::Jp() ? String(u"\u3000") : String(u"");
    String text = SubForm::LT(u"　ポンモ商会がおくる、ドキドキの特別販売商品は…\n\n");
    for (const Ref<ui::DataPack>& offer : w.apdat_->specialSales_)
        text = text + indent + Advertisement(*offer) + u"\n";
    text = text + SubForm::LT(
                      u"　どちらも限定１つとなっております。この機会にお買い求めください。\n　それでは"
                      u"開催日をお楽しみに!!");
    Print(w, u"ちらし", text);
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_FLYER);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo& page = w.GetComponent<NewsDialogComponent>()->WindowInfo;
    const auto day = AppData::GetGameCalendar(S::SpecialsaleTime());
    ui::AppDraw::DrawResident(g, page.Box.Left + 10, page.Header.Y + 13, R::Resident::BUSTUP, 0,
                              data::Character::Get(data::Character::ID_POMMO));
    g.SetColor(kInk);
    velto::framework::ui::VfFukidashi::ShowSideFukidashi(
        g, page.Box.Left + 24, page.Header.Y - 1, page.Box.Width() - 34,
        SubForm::LT(u"<0>年<1>月に開催します", String::Of(day.Year()) + u"\t" + String::Of(day.Month())));
    TakeAnyTap();
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = CloseWhenRead, .draw = Draw};

}  // namespace flyer
}  // namespace tarnwick::form
