// The last step to a fair: fair_ and its guests (list1_, with -1 for an empty place) at a glance. Agreeing
// pays for the request quest_, even on credit, and the fair opens the next morning.
#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/shared/Lines.h"
#include "game/form/windows/shared/ModelPicture.h"
#include "game/game/events/Fair.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::fair_plan {
namespace {

using main::GameCalender;

// Builds the fair from the window's choices, stores it in apdat_, where the result window finds
// it, then pays and starts the request.
void Announce(SubForm& w) {
    const auto fair = New<game::Fair>();
    fair->fairId_ = w.fair_->id_;
    fair->customers_.assign(w.list1_.begin(), w.list1_.end());
    // Empty places matter to the cards here but not to the fair: 5, -1, 9 becomes 5, 9, and the
    // result window divides its width by that count.
    std::erase(fair->customers_, -1);
    fair->beginTime_ = AppData::GetGameCalendar().At(0) + GameCalender::TIME_MONTH;
    w.apdat_->fair_ = fair;
    // A cost below 0 counts as 0; subtracting it would add money.
    w.apdat_->SubMoney(std::max(w.quest_->GetCost(), 0), AppData::REPORT_QUEST);
    w.quest_->Start();
    AppData::PlaySe(R::Sound::RESEARCH);
    // The 1 tells agreement from going back, which closes without a value.
    w.Close(1);
}

void Update(SubForm& w) {
    if (Selects()) return Announce(w);
    if (Soft::MODORU) w.Close();
}

void DrawFacility(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const data::ChipModel& model = data::ChipModel::Get(w.fair_->facility_);
    // The picture ends at 66 below the top of the area, 4 above the cards that begin at 70.
    DrawModelWithin(g, model, model.frame_, {window.Area.X, window.Area.Y - 5, window.Area.Width, 71});
}

void DrawGuests(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t top = window.Area.Y + 70;
    const auto font = pushed::FontSize(g, 9);
    for (int32_t place = 0; place < w.list1_.Length(); place++) {
        const auto panel = velto::framework::util::VfUtil::GetDivisionArea(window.Area.X, window.Area.Right(),
                                                                           6, place, w.list1_.Length());
        // The card is drawn before the guest is looked up, so an empty place shows as an empty
        // card. It ends 8 above the bottom of the box, and the guest stands 4 above its lower
        // edge.
        DrawCard(g, panel.Left, top, panel.Width(), window.Box.Bottom - top - 8);
        const data::Character* guest = data::Character::Find(w.list1_[place]);
        if (!guest) continue;
        ui::AppDraw::DrawChara(g, panel.Center(), window.Box.Bottom - 12, R::Body::STAND_R, 0, *guest);
        g.SetColor(kInk);
        g.DrawText(guest->name_, panel.Left + 2, top + 4, panel.Width() - 4, kAround);
    }
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"フェアの開催計画");
    g.DrawString(w.fair_->name_, kMiddle, window.Header.Y, kAround, kHeadingBlue);
    DrawFacility(w, g, window);
    DrawGuests(w, g, window);
    g.SetColor(Graphics::BLACK);
    window.DrawCommand(u"この内容で開催する", kMiddle, window.Footer.Y);
}

}  // namespace

// The cost is taken while this window is still open, in Announce, and not by whoever opened it.
extern constexpr WindowKind kWindow{.update = Update, .draw = Draw, .spendsAtOnce = true};

}  // namespace tarnwick::form::fair_plan
