// The panels below the top bar, on the left: the request that is under way, and beside it the investment that
// ends first. A tap on one opens it.
#include "base/teskel/surface/TouchOption.h"
#include "framework/form/FormManager.h"
#include "framework/util/GraphicsUtil.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Titles.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameFormBase.h"
#include "game/form/SubForm.h"
#include "game/form/overlays/Kit.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form {
namespace {

using namespace overlays;
using data::QuestData;
using Types = QuestData::Types;
using velto::teskel::surface::TouchEvent;
using velto::teskel::surface::TouchOption;

// Draws up to two panels that slide in from the left. DrawChallengeQuest asks AppData for the
// request to show and, only if there is one, for the investment beside it; DrawPanel then looks
// each up by id and paints box, picture and texts. The same pass registers the touch area, though
// only in the main state. Releasing the finger there runs Open, which pushes a window onto the
// screen.
constexpr int32_t kTop = 20, kWidth = 90, kHeight = 21;
constexpr int32_t kLastId = 9999;

// Requests of the same kind that are also under way are the further pages of the window.
void Open(GameFormBase& screen, QuestData& quest) {
    // The tapped request is the first page whatever its state, and comparing addresses keeps it
    // from being listed twice.
    std::vector<int32_t> ids{quest.id_};
    for (const QuestData& other : QuestData::data())
        if (&other != &quest && other.type_ == quest.type_ && other.state_ == QuestData::STATE_CHALLENGE)
            ids.push_back(other.id_);
    const auto window = New<SubForm>(SubForm::TYPE_QUEST);
    window->quest_ = &quest;
    window->list1_ = Array<int32_t>::Of(ids);
    screen.Push(window);
}

void DrawPicture(Graphics& g, const QuestData& quest, int32_t x, int32_t count) {
    constexpr int32_t kY = kTop + 2, kW = 20, kH = 17;
    {
        const auto half = pushed::Scale(g, 0.5f);
        R::Game::QuestFace()->Draw(g, x, kY);
    }
    {
        const auto inside = pushed::Clip(g, x, kY, kW, kH);
        quest.DrawImage(g, x, kY, kW, kH, 0.8f, {0, quest.type_ == Types::Invest ? 0 : 1});
    }
    if (count <= 1) return;
    const auto half = pushed::Scale(g, 0.5f);
    velto::framework::util::GraphicsUtil::DrawNumImage(g, R::Com::Num18(), u"c", count, u"", x - 1, kY + kH,
                                                       0, Graphics::ANCHOR_BOTTOM);
}

// A flag stands for the mayor's city, since its name would only fit in tiny letters.
void DrawMayor(Graphics& g, const data::Character& mayor, int32_t x) {
    constexpr int32_t kFlagWidth = 11;
    {
        const auto small = pushed::Scale(g, 0.6f);
        R::Com::CityIcon()->Draw(g, x + 4, kTop + 2, data::CityData::Get(mayor.city_).icon_, -1);
    }
    g.DrawText(NameBesideFlag(mayor), x + 4 + kFlagWidth, kTop + 3, 57 - kFlagWidth, kFromLeft);
}

// Names in French and German are long, and take two lines.
void DrawGuest(Graphics& g, const data::Character& guest, int32_t x) {
    // A mayor whose city is -1 falls through to the plain name, because DrawMayor uses that number
    // to look up the flag.
    if (guest.Check(data::Character::FLAG_MAYOR) && guest.city_ != -1) return DrawMayor(g, guest, x);
    constexpr int32_t kOneLine = 39;
    const String& name = guest.name_;
    if (travel::HasLongWords() && g.StringWidth(name) > kOneLine) {
        g.DrawText(AppData::GetInsertTopSpaceNewLine(Wording::LT(name), 0), x + 7, kTop + 1, 57, kFromLeft);
    } else {
        g.DrawText(name, x + 7, kTop + 3, 57, kFromLeft);
    }
}

String Heading(const QuestData& quest) {
    const bool travels = quest.type_ == Types::Invite || quest.type_ == Types::Tour;
    if (!travels) return quest.GetName();
    // The type is tested first so that Tour() is asked only of a tour. An invitation therefore
    // keeps the caption for the expected arrival date, and a tour shows it until its progress
    // leaves None.
    const bool underWay =
        quest.type_ == Types::Tour && quest.Tour().progress_ != data::TourData::ProgressStates::None;
    return underWay ? quest.Tour().name_ : String(u"到着予定日");
}

void DrawTexts(Graphics& g, const QuestData& quest, int32_t x) {
    const auto small = pushed::FontSize(g, 7);
    // With human_ set, an invitation says that the guest is staying instead of giving its
    // progress, and shows his name in place of the heading.
    const bool guestIsHere = quest.type_ == Types::Invite && quest.human_;
    g.SetColor(kInk);
    g.DrawText(guestIsHere ? String(u"滞在中") : quest.GetProgressText(), x + 2, kTop + 12, 61, kFromRight);
    g.SetColor(60, 100, 200);
    if (guestIsHere) return DrawGuest(g, quest.Guest(), x);
    g.DrawText(Heading(quest), x + 4, kTop + 3, 56, kFromLeft);

    if (quest.type_ != Types::Invest || quest.GetProgress().Complete) return;
    // Both times are counted from the start: an investment from 1000 to 3000 is 500 of 2000
    // through at 1500.
    const int64_t begin = quest.beginInvestTime_;
    const int64_t percent =
        Graph::Easing(int64_t{0}, int64_t{100}, quest.endInvestTime_ - begin, S::Gametime() - begin, 0);
    const auto flat = pushed::Transform(g, velto::teskel::ui::Matrix::Scale(1, 0.5f, 0, 0));
    ui::AppDraw::DrawGauge(g, x + 6, kTop + 13, 26, percent, 0);
}

// `count` is the number of requests that the panel stands for.
void DrawPanel(GameFormBase& screen, Graphics& g, int32_t id, int32_t place, int32_t count) {
    if (id == -1 || id > kLastId) return;
    QuestData& quest = QuestData::Get(id);
    // The panel starts just outside the screen at -90 and reaches its place in 5 frames. Place 0
    // ends at x = 2 and place 91 at x = 93, which leaves a gap of 1 after the first panel.
    const int32_t x = Graph::Easing(-kWidth, place + 2, 5, S::ChallengeQuestFrame(), 80);
    R::Com::Questbox()->Draw(g, x, kTop);
    DrawPicture(g, quest, x + 3, count);
    DrawTexts(g, quest, x + 23);
    if (screen.view_->CheckTouch(GameView::ID_QUEST, id)) {
        const auto pressed = pushed::RenderMode(g, Graphics::OP_ADD, 128, 128);
        R::Com::Questbox()->Draw(g, x, kTop);
    }
    if (!screen.IsMainState()) return;
    // The handler runs later than this drawing, so it holds its own reference to the form and
    // checks on release whether the form is on top.
    const auto onTouch = [form = RefTo(&screen), &quest](const TouchEvent& e) {
        if (e.type == TouchEvent::TYPE_UP && form->IsTop()) Open(*form, quest);
    };
    GameView::AddTouch(&g, GameView::ID_QUEST, x, kTop, kWidth, kHeight, id,
                       TouchOption::Create()->OnTouchEvent(onTouch));
}

}  // namespace

void GameFormBase::DrawChallengeQuest(Graphics& g) {
    const auto isMainMenu = [](const SubForm& window) { return window.type_ == SubForm::TYPE_MAIN_MENU; };
    if (formMan_->FindFromTop<SubForm>(isMainMenu)) return;
    if (const int32_t shown = AppData::GetShowChallengeQuestId(); shown != -1) {
        DrawPanel(*this, g, shown, 0, 0);
        // The next call fills in count, so it has to be finished before DrawPanel is given the
        // number.
        int32_t count = 0;
        const int32_t investment = AppData::GetChallengeInvestQuestId(count, shown);
        DrawPanel(*this, g, investment, kWidth + 1, count);
    }
    // These counters advance once per draw, and stand still while the main menu is open because of
    // the return above.
    if (S::EntryGuidebook() != -1) S::SetGuidebookFrame(S::GuidebookFrame() + 1);
    if (S::Advertise() != -1) S::SetAdvertiseFrame(S::AdvertiseFrame() + 1);
}

}  // namespace tarnwick::form
