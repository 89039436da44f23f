/*
 * Shows the high scores for points and for money on two pages, with a picture under the heading.
 * Init picks one customer at random from the current game, and that one stays for as long as the
 * form is open. Update turns the pages and advances the frame counter, from which Draw takes the
 * poses of the walking customer and the speech bubble. Without a score above 0 the picture stays
 * still and nobody appears.
 */
#include "game/form/RankForm.h"

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/text/Language.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/form/windows/WindowKind.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::form {

using data::Character;
using velto::teskel::util::Language;

namespace {

constexpr int32_t kMoneyPage = 1, kPages = 2;

// Collects the ids of ordinary customers already met, leaving out special ones, and draws one of
// them. Gives -1 if there is none.
int32_t AnyKnownCustomer(const savedata::TakeData& take) {
    std::vector<int32_t> known;
    for (const Character& chara : Character::data()) {
        // The saved array may be shorter than the list of characters; an id beyond its end counts
        // as not met.
        const bool met = chara.id_ < take.charas_.Length() && take.charas_[chara.id_];
        if (met && chara.Check(chara.FLAG_CUSTOMER) && !chara.Check(chara.FLAG_SPECIAL))
            known.push_back(chara.id_);
    }
    return known.empty() ? -1
                         : known[velto::framework::util::VfUtil::Random(static_cast<int32_t>(known.size()))];
}

}  // namespace

const TypeInfo& RankForm::Type() {
    static const TypeInfo type = TypeInfo::Class<RankForm>(u"form.RankForm", &VfFormBase::Type());
    return type;
}

const RankForm::Settings* RankForm::GetSetting() const {
    static const Settings settings = Settings().State(STATE_TOP, Soft::NONE, Soft::MODORU);
    return &settings;
}

bool RankForm::Init() {
    MyFormBase::Init();
    // Needs apdat_, which MyFormBase::Init has just set.
    chara_ = AnyKnownCustomer(*apdat_->take_);
    ChangeState(STATE_TOP);
    if (!R::Event::Resource()) R::Event::Load();
    return true;
}

bool RankForm::Update() {
    // Wraps to 0 before the sum can overflow: the highest value kept is INT32_MAX - 1.
    frame_ = (frame_ + 1) % INT32_MAX;
    if (Repeats(Canvas::KEY_LEFT) || Repeats(Canvas::KEY_RIGHT)) {
        // With two pages, left and right do the same: 0 becomes 1, and 1 becomes 0.
        page_ = 1 - page_;
    } else if (Soft::MODORU) {
        Pop();
    }
    return true;
}

void RankForm::Draw(Graphics& g) {
    constexpr int32_t kNavy = Graphics::GetColorOfRGB(0, 0, 60),
                      kCopper = Graphics::GetColorOfRGB(200, 100, 60);
    const auto origin = velto::teskel::ui::pushed::Origin(g, 0, 13, true);
    const bool money = page_ == kMoneyPage;
    const int64_t score = money ? AppData::GetMoneyHighScore() : AppData::GetHighScore();
    const WindowInfo window = Window::Draw2(&g, u"ハイスコア",
                                            {.wider = -14,
                                             .taller = -24,
                                             .header = 4,
                                             .footer = 21,
                                             .flags = Window::Flags::HideBox,
                                             .page = page_,
                                             .pages = kPages});
    g.DrawString(money ? LT(u"<0>年までの最高資金", AppData::ENDING_YEAR) : LT(u"最高クリアポイント"),
                 kMiddle, window.Header.Y - 3, Graphics::ANCHOR_CENTER, kHeadingBlue);
    DrawPicture(g, window.Box.Center(), window.Box.Top, score > 0);

    const int32_t y = window.Footer.Y;
    // German groups thousands with a dot, as in 12.345, where the others get 12,345. Only the
    // points use it; YEN words the money by itself.
    const char16_t separator = Language::GetLanguage() == Language::Languages::German ? u'.' : u',';
    g.DrawString(money ? S::System::strMoneyHighscoreName() : S::System::strHighscoreName(), kMiddle, y,
                 Graphics::ANCHOR_CENTER, kNavy);
    if (Jp()) g.DrawString(u"ﾊｲｽｺｱ", 58, y + 20, Graphics::ANCHOR_DEFAULT, kHeadingBlue);
    g.DrawString(money ? YEN(score) : UNI(u"P", score, separator), 186, y + 20, Graphics::ANCHOR_RIGHT,
                 kCopper);
}

void RankForm::DrawPicture(Graphics& g, int32_t middle, int32_t top, bool cheering) const {
    const auto size = R::Event::Bg()->GetBRect();
    const int32_t left = middle - size.Width / 2, ground = top + size.Height - 4;
    // The bounds may begin away from the set's origin, so their offset is taken off again. With X
    // = 10, Width = 100 and middle = 120, left is 70 and x is 60, and the picture's edge falls on
    // 60 + 10 = 70.
    const int32_t x = left - size.X, y = top - size.Y;  // the origin of both sets
    R::Event::Bg()->Draw(g, x, y, 0, -1);
    // Without a score only frame 0 is drawn.
    cheering ? R::Event::MiniHappy()->Draw(g, x, y) : R::Event::MiniHappy()->Draw(g, x, y, 0, -1);
    g.DrawRect2(left - 1, top - 1, size.Width + 2, size.Height + 2, Graphics::BLACK);
    // Also keeps the -1 of "no customer" from reaching Character::Get.
    if (!cheering || chara_ == -1) return;
    ui::AppDraw::DrawChara(g, kMiddle, ground, R::Body::WALK_D,
                           ui::BodySet::GetFrame(R::Body::WALK_D, frame_), Character::Get(chara_));
    ui::Fukidashi::Show(g, kMiddle, ground, 30, ui::Fukidashi::MANZOKU5, frame_);
}

}  // namespace tarnwick::form
