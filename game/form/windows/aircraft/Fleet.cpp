// Our aircraft, one on each page, and behind them a page that leads to the shop.
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/text/Balloon.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/aircraft/AircraftPage.h"
#include "game/form/windows/aircraft/Dealings.h"
#include "game/form/windows/shared/Answers.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form::fleet {
namespace {

using namespace travel;
using aircraft_page::kDealButton;
using aircraft_page::kNameButton;

int32_t Pages(const SubForm& w) {
    // The extra page is the one for the shop. With three aircraft there are four pages, and
    // without any the shop's is the only one.
    return w.apdat_->GetAirplanesNum() + 1;
}

// Null on the last page.
Ref<Airplane> ShownAircraft(const SubForm& w) {
    // The list needs a name of its own, because EntryAt returns a pointer to one of its entries.
    // The aircraft is copied out before the list goes.
    const auto fleet = w.apdat_->GetAirplanes();
    const Ref<Airplane>* plane = EntryAt(fleet, w.page_);
    return plane ? *plane : nullptr;
}

bool IsDealerOpen() {
    // One model on sale is enough. The same test also decides whether the player may sell.
    return AirplaneData::data().FirstWhere([](const AirplaneData& model) { return model.sale_; }) != nullptr;
}

bool AreHangarsFull(AppData& app) {
    return app.GetAirplanesNum() >= app.GetAirplaneMax();
}

void OpenShop(SubForm& w) {
    // The first obstacle found is the only one reported: no dealer yet, then full hangars, then a
    // delivery still under way.
    if (!IsDealerOpen()) return Refuse(w, w.LT(u"まだ購入出来ません"));
    if (AreHangarsFull(*w.apdat_)) return AppData::ExecEvent(data::EventData::ID_LACK_HANGAR);
    if (AppData::IsPurchasePending()) return Refuse(w, w.LT(u"飛行機を配達中です"));
    PushAndPassOn(w, New<SubForm>(SubForm::TYPE_PLANE_SHOP));
}

void Decide(SubForm& w, const Ref<Airplane>& plane) {
    // No aircraft means the last page, where a press leads to the shop whatever select_ says.
    if (!plane) return OpenShop(w);
    if (w.select_ == kNameButton) return dealings::Rename(w, plane);
    // Renaming is dealt with above this test, so it works even before the dealer opens.
    if (!IsDealerOpen()) return Refuse(w, w.LT(u"まだ売却出来ません"));
    dealings::Purchase(w, plane);
}

void Update(SubForm& w) {
    // The page turns first, so that the aircraft, the selection and a press below all belong to
    // the new page.
    TurnWithArrows(w.page_, Pages(w));
    const Ref<Airplane> plane = ShownAircraft(w);
    w.ScrollControl(aircraft_page::kButtons, aircraft_page::kButtons);
    // The shop's page has no name to select. This has to follow ScrollControl, which could
    // otherwise leave the selection on a button that isn't drawn, with the purchase button not
    // highlighted.
    if (!plane) w.select_ = kDealButton;

    if (Selects()) return Decide(w, plane);
    if (Soft::HOSOKU) return aircraft_page::Follow(w, w.apdat_->GetAirplaneObject(plane));
    if (Soft::MODORU) w.Close();
}

void DrawHangar(const SubForm& w, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kBlush = Graphics::GetColorOfRGB(255, 200, 200);
    const auto place = aircraft_page::PicturePlace(window);
    const bool isFull = AreHangarsFull(*w.apdat_);
    {
        // The block limits the scale and the tint to the hangar, so the balloon below keeps its
        // own size and colour.
        const auto small = pushed::Scale(g, 0.6f);
        const auto tint = pushed::BlendMode(g, Graphics::BLEND_LIGHT, kBlush, isFull);
        R::Chip::Hangar()->DrawAnchor(g, place.X, place.Y + 16, 0, kStanding);
    }
    if (!isFull) return;
    // The balloon moves up and down by 1 every ten frames: frames 0 to 9 give an offset of 32,
    // frames 10 to 19 give 33, and then it starts again.
    const int32_t bob = velto::teskel::ui::IApplication::TotalFrames() / 10 % 2;
    ui::Fukidashi::Show(g, place.X, place.Y, 32 + bob, w.LT(u"格納庫不足"), velto::teskel::ui::Balloon::Red,
                        velto::framework::world::objects::BalloonStyle::Normal, 0);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window =
        Window::Draw2(&g, w.LT(u"飛行機の情報"),
                      {.wider = aircraft_page::kWider, .taller = -14, .page = w.page_, .pages = Pages(w)});
    if (const Ref<Airplane> plane = ShownAircraft(w))
        return aircraft_page::DrawOurs(w, g, window, {plane, w.apdat_->GetAirplaneObject(plane)});
    const bool isActive = w.select_ == kDealButton;
    DrawHangar(w, g, window);
    // The empty subject gives dashes, and the null below gives captions without values, so the
    // layout stays the same as on the aircraft's pages.
    aircraft_page::DrawFlight(g, window, {});
    aircraft_page::DrawFigures(g, window, nullptr);
    g.SetColor(kInk);
    window.DrawCommand(w.LT(u"購入する"), kMiddle, window.Footer.Y, 10, isActive, isActive,
                       w.Tv(GameView::VALUE_SELECT, kDealButton));
}

void ChooseSoftKeys(const SubForm& w, SoftKeys keys) {
    // The shop's page has nothing that the camera could follow.
    if (ShownAircraft(w)) keys.left = Soft::HOSOKU.Id;
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = [](SubForm& w) { w.select_ = kDealButton; },
                                    .update = Update,
                                    .draw = Draw,
                                    .softKeys = ChooseSoftKeys};

}  // namespace tarnwick::form::fleet
