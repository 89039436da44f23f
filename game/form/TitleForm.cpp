/*
 * Shows the title screen and starts the loading of a saved game. Init resets the counters and
 * StartScene makes the offscreen picture of the scene; from then on Update advances frame_, from
 * which the height of the eye, the logo and the first showing of the menu follow, and Draw lays
 * logo, mascots and menu over the scene. Update goes to UpdateHidden or UpdateShown, depending on
 * showMenu_. A save chosen in SaveForm is loaded by Run on a worker thread, and as long as th_ is
 * set Update stands still, the menu is gone and a loading box is drawn. Finish gives back what
 * Init took.
 */
#include "game/form/TitleForm.h"

#include "base/common/cfg/Config.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/GraphicsFont.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfTitleFormEngine.h"
#include "framework/system/form/LanguageForm.h"
#include "framework/util/GraphicsUtil.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/people/Character.h"
#include "game/form/Announcer.h"
#include "game/form/GameForm.h"
#include "game/form/RankForm.h"
#include "game/form/SaveForm.h"
#include "game/form/SubForm.h"
#include "game/savedata/SaveManager.h"
#include "game/surface/GamePad.h"
#include "game/surface/GameView.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "host/Seed.h"
#include "host/input/Input.h"

namespace tarnwick::form {

using data::Character;
using surface::GameView;
using ui::AppDraw;
using velto::common::cfg::Config;
using velto::framework::form::engine::VfTitleFormEngine;
using velto::framework::ui::VfSoftLabel;
using velto::framework::util::GraphicsUtil;
using velto::teskel::graph::Graph;
using velto::teskel::graphics::Offscreen;
using velto::teskel::m3d4::util3d::FastMath;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Rect;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::IApplication;
using velto::teskel::ui::Image;
using velto::teskel::ui::Matrix;
using velto::teskel::util::Language;
namespace pushed = velto::teskel::ui::pushed;

namespace {

// The opening, in frames.
constexpr int32_t kLogoBegins = 20, kLogoBobs = 50, kSettled = 60, kFirstMascot = 80, kOpeningOver = 100;
// Counted in frame_, which a key or touch on the hidden menu sets to 100, so the shine then pauses
// for 40 frames.
constexpr int32_t kLogoShines = 140;
constexpr int32_t kFirstAltitude = 280;
constexpr int32_t kMascotHeight = 40;  // beyond the edges of the view it is out of sight

// Indexed by MENU_START and MENU_RANKING. DrawMenu uses the same index for the picture's parts and
// for the touch value, so the order must agree in all of them.
constexpr std::u16string_view MENUNAMES[TitleForm::MENU_END] = {u"スタート", u"ハイスコア"};

// Captions with colours and outlines, which other languages need. Japanese has pictures for them.
void OrderDecoratedCaptions() {
    using velto::teskel::util::GraphicsFont;
    GraphicsFont::Create(
        New<GraphicsFont::Data>(u"gameclear", u"GAME CLEAR！", 30, 2, u"41,255,122|182,255,128|248,255,231",
                                u"-80,80", String(), u"10,79,57"),
        false);
    GraphicsFont::Create(New<GraphicsFont::Data>(u"port_pop", u"空港人気", 12, 0, u"102,248,250|239,249,198",
                                                 String(), u"110,143,172", u"70,108,140"),
                         false);
}

}  // namespace

const TypeInfo& TitleForm::Type() {
    static const TypeInfo type = TypeInfo::Class<TitleForm>(u"form.TitleForm", &VfFormBase::Type());
    return type;
}

// random_ is declared ahead of scene_, which is built from it, so it is already seeded by then.
TitleForm::TitleForm() : PagedForm(FormStyles::Title, MENU_START), random_(host::Seed::NextForShow()) {}
TitleForm::~TitleForm() = default;

const TitleForm::Settings* TitleForm::GetSetting() const {
    // Update asks for these same two labels, and OnUpdateSoftLabel takes them away when they can't
    // be used.
    static const Settings settings = Settings().State(STATE_MENU, VfSoftLabel::SITE, VfSoftLabel::SYURYOU);
    return &settings;
}

bool TitleForm::Init() {
    MyFormBase::Init();
    canvas_().SetBackground(Graphics::WHITE);
    // Finish disposes of these pictures, so a later visit to the title has to load them again.
    if (!R::Title::Resource()) R::Title::Load();
    ChangeState(STATE_MENU);
    frame_ = shineFrame_ = alphaMenu_ = 0;
    altitude_ = kFirstAltitude;
    showMenu_ = false;
    showTitle_ = true;
    veltoList_.clear();

    apdat_->ApplySoundLevels();
    apdat_->PlayBgm(R::Sound::TITLE);
    S::System::SetTitleCount(S::System::TitleCount() + 1);
    // Has to follow the raising of the count, or the saved data would hold the old one.
    apdat_->SaveSystem();
    // The scene is rendered from altitude_ and frame_, so both are reset before this.
    StartScene();
    if (!Jp()) OrderDecoratedCaptions();
    IApplication::SetScreenLimit(true);
    return true;
}

void TitleForm::StartScene() {
    constexpr int32_t kDensity = 2;
    // Captures the bare this, so the offscreen must not outlive the form; Finish disposes of it.
    const auto render = [this](Graphics& g, Offscreen& target) {
        target.Clear(Graphics::WHITE);
        scene_.Render(g, {view_->GetGameWidth(), view_->GetGameHeight()}, altitude_, frame_);
        return true;
    };
    // Asks the view for its size at each call instead of keeping the size of the moment when the
    // offscreen was made.
    const auto layout = [this] {
        return Offscreen::Layout{view_->GetGameWidth(), view_->GetGameHeight(), Image::Format::RGB24,
                                 Image::Filter::Point};
    };
    // Lets Init run again on the same form without leaving the former offscreen behind.
    if (offscreen_) offscreen_->Dispose();
    offscreen_ = Offscreen::CreateOffscreen(render, nullptr, layout, 0, kDensity);
    scene_.Begin();
}

bool TitleForm::Finish() {
    // Undoes the limit that Init set.
    IApplication::SetScreenLimit(false);
    if (const auto offscreen = std::exchange(offscreen_, nullptr)) offscreen->Dispose();
    R::Title::Dispose();
    return true;
}

// ---- The frame

bool TitleForm::Update() {
    // While the worker loads, no input is read, so a second load can't be started. Draw still runs
    // and shows the loading box.
    if (th_) return true;
    frame_++;
    altitude_ = Graph::Easing(kFirstAltitude, 0, kSettled, frame_, 90);
    scene_.UpdateObjects();
    UpdateComponents();
    // Noted before the menu is handled, because waking may move frame_ past 80. Woken at frame 30,
    // it jumps to 100 within this update; the test below still sees the crossing, and the first
    // mascot comes at once. Without waking, it comes at frame 80.
    const bool wasBeforeMascot = frame_ <= kFirstMascot;
    if (!showMenu_) {
        UpdateHidden();
    } else if (!UpdateShown()) {
        return true;
    }

    // The forms are removed in the callback, so nothing is closed before the player has answered
    // yes.
    if (VfSoftLabel::SYURYOU) return Ask(u"ゲームを終了します", kYes, [this] { formMan_->RemoveAllForms(); });
    if (VfSoftLabel::SITE) canvas_().OpenBrowser(Config::URL_SITE);

    if (wasBeforeMascot && frame_ >= kFirstMascot && veltoList_.empty())
        AddDoreveva(view_->GetGameWidth() / 2 + 80, 0, 50);
    UpdateMascots();
    return true;
}

// Returns false if the player chose an entry. The globe for the languages is to the right of the others.
bool TitleForm::UpdateShown() {
    constexpr int32_t kFadeOfFrame = 65;
    const bool input = canvas_().IsAnyInput();
    R::Com::FingerL()->Frame();
    // Without input the menu fades in over four frames: 65, 130, 195, 255. alphaMenu_ isn't set
    // back when the menu hides, so later showings begin at full strength.
    alphaMenu_ = input ? 255 : std::min(alphaMenu_ + kFadeOfFrame, 255);
    if (input || IsMouseMoving()) hideMenuWait_ = HIDE_MENU_WAIT;
    // If the menu comes by itself at frame 60 and nothing is touched, the 100 frames run out at
    // frame 160.
    if (--hideMenuWait_ == 0) showMenu_ = showTitle_ = false;

    // MENU_END is added so that the remainder can't be negative: up from entry 0 gives (0 + 2 - 1)
    // % 2 = 1, the last one.
    if (canvas_().CheckKeyRepeat(Canvas::KEY_UP)) select_ = (select_ + MENU_END - 1) % MENU_END;
    if (canvas_().CheckKeyRepeat(Canvas::KEY_DOWN)) select_ = (select_ + 1) % MENU_END;
    if (canvas_().CheckKeyPulse(Canvas::KEY_RIGHT) && Language::IsLanguageSwitch()) {
        formMan_->Push(New<velto::framework::system::form::LanguageForm>());
        return false;
    }
    if (!canvas_().CheckKeyPulse(Canvas::KEY_SELECT)) return true;
    if (select_ == MENU_START) OpenSaves();
    if (select_ == MENU_RANKING) Push(New<RankForm>());
    return false;
}

// Whoever moves the mouse looks for the menu. In the opening, it comes by itself.
bool TitleForm::IsMouseMoving() {
    const host::Point at = host::Input::Current().MouseAt();
    // The exchange stands first so that mouse_ follows the pointer through the opening as well. If
    // frame_ were tested first, a movement made earlier would count as new at frame 61.
    return std::exchange(mouse_, at) != at && frame_ > kSettled;
}

void TitleForm::UpdateHidden() {
    // So that the touch that shows the menu doesn't also choose from it.
    constexpr int32_t kGuardMillis = 300;
    const bool woken = canvas_().IsAnyInput();
    // Three things bring the menu back: input, the end of the opening at frame 60, and a movement
    // of the mouse. The last two leave here after setting the flags and let frame_ run on; only
    // input goes on to cut the opening short.
    if (!woken && frame_ != kSettled && !IsMouseMoving()) return;
    showMenu_ = showTitle_ = true;
    hideMenuWait_ = HIDE_MENU_WAIT;
    if (!woken) return;
    // Update has already worked out altitude_ from the old frame_, so without this the scene would
    // be shown once more from the old height.
    altitude_ = 0;
    alphaMenu_ = 255;
    // This may also set the count back, say from 500. As 100 is past kSettled, the menu's own
    // showing at frame 60 isn't repeated.
    frame_ = kOpeningOver;
    canvas_().SetInputGuard(kGuardMillis);
}

void TitleForm::AddDoreveva(float x, int32_t dir, int32_t scale) {
    // Starts just out of sight above the view. A scale of 50 becomes a drift of 0.5 per frame.
    veltoList_.push_back({x, -kMascotHeight, dir, scale / 100.0f});
    // Touches on the logo are ignored until UpdateMascots has run twice.
    veltoWait_ = 2;
}

void TitleForm::UpdateMascots() {
    constexpr int32_t kDegreesOfSway = 5, kFall = 2;
    for (VeltoObject& mascot : veltoList_) {
        // At 5 degrees per frame a full swing takes 72 frames and cancels itself out, so in the
        // long run speed_ alone moves the mascot sideways.
        const float sway = FastMath::Sin(mascot.frame_++ * kDegreesOfSway % 360);
        mascot.x_ += sway + (mascot.dir_ == 0 ? -mascot.speed_ : mascot.speed_);
        mascot.y_ += kFall;
    }
    // Only the lower edge counts. In a view 240 high a mascot falls from -40 to 280, which at 2
    // per frame takes 160 frames, and it is kept until then even if it drifts out at the side.
    std::erase_if(veltoList_, [&](const VeltoObject& mascot) {
        return mascot.y_ >= view_->GetGameHeight() + kMascotHeight;
    });
    if (veltoWait_ > 0) veltoWait_--;
}

void TitleForm::OnTouchLogo(const TouchEvent& event) {
    constexpr int32_t kMargin = 40;
    if (event.type != TouchEvent::TYPE_DOWN || veltoWait_ > 0) return;
    // Keeps 40 free at both sides: a view 240 wide gives 40 to 199. NextInt needs a positive
    // bound, so the view must be wider than 80.
    const int32_t x = kMargin + random_.NextInt(view_->GetGameWidth() - 2 * kMargin);
    // Drawn in a statement of its own, like x, since C++ doesn't fix the order in which arguments
    // are evaluated, and the same seed should give the same mascots.
    const int32_t dir = random_.NextInt(2);
    AddDoreveva(x, dir, random_.NextInt(100));
}

void TitleForm::OnUpdateSoftLabel(int32_t& left, int32_t& right) {
    // During loading both labels go; the left one also goes when there is no site to open.
    if (th_ || !HasSite()) left = VfSoftLabel::NONE.Id;
    if (th_) right = VfSoftLabel::NONE.Id;
}

// ---- Going on with a game

void TitleForm::OpenSaves() {
    Push(New<SaveForm>(), [this](VfFormBase& closed) {
        // Any other result leaves the player on the title.
        if (closed.result_ != SaveForm::kContinue) return;
        // The worker reads the slot, so it must be stored before the thread starts. The cast
        // relies on the closed form being the SaveForm pushed here.
        saveSlot_ = static_cast<SaveForm&>(closed).SaveSlot();
        ThreadStart(THMODE_CONTINUE);
    });
}

void TitleForm::ThreadStart(int32_t mode) {
    thMode_ = mode;
    // Set before the thread starts. If it came after, a quick worker could clear it first, and the
    // title would stay in its loading state for good.
    th_ = true;
    // self holds a reference to the form until Run has returned.
    java::lang::JThread([self = RefTo(this)] { self->Run(); }).Start();
}

void TitleForm::Run() {
    // Stands outside the try block, so th_ is cleared last, after success and failure alike, and
    // Update then goes on.
    const Finally done([&] { th_ = false; });
    try {
        if (thMode_ == THMODE_CONTINUE) ContinueGame();
    } catch (const std::exception& error) {
        velto::teskel::util::Log::Survived(u"loading a game", error);
        const String text =
            LT(u"ゲームの読み込みに失敗しました") + u"\n" + savedata::SaveManager::ReasonOf(error);
        IApplication::RunOnUiThread([&] { ShowUnasked(SubForm::MakeDialog(text)); });
    }
}

void TitleForm::ContinueGame() {
    // If this throws, the line below isn't reached: the title stays the current form and Run
    // reports the reason.
    ui::AppData::LoadGame(saveSlot_);
    formMan_->ChangeCurrentForm(apdat_->frmGame_);
}

// ---- The picture

void TitleForm::Draw(Graphics& g) {
    // Counts paints, not updates, and keeps its value while frame_ is below 140.
    if (frame_ >= kLogoShines) shineFrame_++;
    // offscreen_ exists from StartScene until Finish, so Draw must be called between the two. Its
    // picture may still be null, and then nothing is laid down.
    if (const Ref<Image>& scene = offscreen_->GetImage()) g.DrawImage(scene, 0, 0);
    if (showTitle_) DrawLogo(g);
    if (!showMenu_) GameView::AddTouch(GameView::ID_DLGCMD, 0);
    for (const VeltoObject& mascot : veltoList_)
        R::Title::Velto()->Draw(g, mascot.x_, mascot.y_, mascot.dir_, -1);
    // DrawMenu also registers the touch areas, so skipping it during loading or below another form
    // keeps the entries from being touched.
    if (showMenu_ && !th_ && IsActive()) DrawMenu(g);
    DrawComponents(g);
    if (th_) DrawLoading(g);
    if (Config::DEBUG && Config::SHOW_DEBUG && !Config::PTW && !formMan_->IsPause()) DrawVersion(g);
}

void TitleForm::DrawMenu(Graphics& g) const {
    constexpr int32_t kCentred = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE, kLogoHeight = 144,
                      kPitch = 29;
    const Rect menu = R::Title::Menu()->GetBRect();
    const int32_t x = view_->GetGameWidth() / 2, height = view_->GetGameHeight();
    // Normally three quarters down. In the overlap style the menu must also clear the logo and
    // stay 5 above the bottom: with a height of 240 and a menu 60 high, 180 is raised to 20 + 144
    // + 30 = 194, and 205 is the limit. If there isn't room for both, the bottom limit wins.
    int32_t y = height * 75 / 100;
    if (pad_->IsOverlapStyle())
        y = std::min(std::max(y, height / 12 + kLogoHeight + menu.Height / 2), height - menu.Height / 2 - 5);
    {
        // Lasts to the end of the block, so the language button below it doesn't fade.
        const auto fading = pushed::Opacity(g, alphaMenu_);
        R::Title::Menu()->DrawAnchor(g, x, y, select_, kCentred);
        for (int32_t entry = 0; entry < MENU_END; entry++) {
            g.DrawString(String(MENUNAMES[entry]), x + 8, y - 16 + kPitch * entry, kCentred, Graphics::WHITE);
            // The button's place is relative to the picture's upper left corner, while the picture
            // is drawn around its centre; hence half the menu's size is subtracted for the touch
            // area.
            const auto button = R::Title::Menu()->GetSprite(entry, 0);
            GameView::AddTouch(&g, GameView::ID_DLGSEL, x - menu.Width / 2 + button.X,
                               y - menu.Height / 2 + button.Y, button.W, button.H,
                               Tv(GameView::VALUE_SELECT, entry),
                               TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT));
        }
    }
    GetEngine<VfTitleFormEngine>()->DrawLanguageButtonIfNeeded(g,
                                                               Graphics::ANCHOR_TOP | Graphics::ANCHOR_RIGHT);
}

void TitleForm::DrawLoading(Graphics& g) const {
    constexpr float kWide = 0.9f, kHigh = 0.8f;
    const Rect box = R::Com::LoadBox()->GetBRect();
    // The width after shrinking, from which the box is centred: a box 200 wide becomes 180 and
    // begins at 30 in a view 240 wide.
    const float width = box.Width * kWide;
    const int32_t x = ToInt(view_->GetGameWidth() / 2 - width / 2);
    const int32_t y = ToInt(view_->GetGameHeight() * 60 / 100 - box.Height * kHigh / 2);
    {
        // Applies to the box alone; the text and the two figures are drawn after the block, at
        // full size.
        const auto smaller = pushed::Transform(g, Matrix::Scale(kWide, kHigh, 0, 0));
        R::Com::LoadBox()->Draw(g, x, y);
    }
    // The dark text lies one pixel below the light one drawn over it and serves as its shadow.
    g.SetColor(63, 20, 120);
    g.DrawText(u"読み込み中", x + 30, y + 17, width - 60, Graphics::ANCHOR_CENTER);
    g.SetColor(240, 240, 240);
    g.DrawText(u"読み込み中", x + 30, y + 16, width - 60, Graphics::ANCHOR_CENTER);

    // Takes the application's frame count, because frame_ stands still during loading and the
    // figures would freeze.
    const int32_t step = ui::BodySet::GetFrame(R::Body::WALK_R, IApplication::TotalFrames());
    AppDraw::DrawChara(g, x + 16, y + 30, R::Body::WALK_R, step, Character::Get(Character::ID_GORREL));
    AppDraw::DrawChara(g, x + width - 16, y + 30, R::Body::WALK_R, step,
                       Character::Get(Character::ID_CUSTOMER_DOREVEVA));
}

void TitleForm::DrawVersion(Graphics& g) const {
    const int32_t version = Config::APPLI_VERSION;
    g.SetColor(Graphics::RED);
    // The last two digits follow the point and are padded: 105 is shown as 1.05.
    g.DrawString(u"ver [" + String::Of(version / 100) + u"." + Format(version % 100, 2, u'0') + u"]", 2, 2);
    g.DrawString(u"DEBUG MODE", view_->GetGameWidth() - 2, 2, Graphics::ANCHOR_RIGHT);
}

void TitleForm::DrawLogo(Graphics& g) {
    constexpr int32_t kFramesOfBob = 20, kAboveSubtitle = 130, kBlankEdge = 20, kFramesOfShine = 100,
                      kAllLayers = -1;
    constexpr float kScale = 0.5f;
    // Rises from 0 to 255 over 40 frames, from frame 20 to frame 60.
    const int32_t strength = Graph::Easing(0, 255, kSettled - kLogoBegins, frame_ - kLogoBegins, 0);
    if (strength == 0) return;
    // From frame 50 the logo moves up by one pixel for every second stretch of 20 frames: 0 at
    // frames 50 to 69, 1 at 70 to 89. Earlier frames are kept out because the division could give
    // -1.
    const int32_t bob = frame_ < kLogoBobs ? 0 : (frame_ - kLogoBobs) / kFramesOfBob % 2;
    const int32_t x = view_->GetGameWidth() / 2, y = view_->GetGameHeight() / 12 - bob;
    {
        const auto fading = pushed::Opacity(g, strength);
        {
            const auto smaller = pushed::Scale(g, kScale);
            GraphicsUtil::DrawShine(g, x, y, R::Title::Title_(), 0, 1, kFramesOfShine, 1, shineFrame_,
                                    kAllLayers);
        }
        VfTitleFormEngine::DrawSubtitlesIfNeeded(g, x, y + kAboveSubtitle);
    }
    // The logo takes touches only at full strength.
    if (strength < 255) return;
    const Rect logo = R::Title::Title_()->GetBRect();
    const auto option = TouchOption::Create(TouchOption::FLAG_MIN_PRIORITY)->Margin(0, 0, 0, 0);
    // The logo is drawn at half size, so a quarter of its width lies left of x. A picture 400 wide
    // covers 200, and without 20 at each side 160 can be touched.
    GameView::AddTouch(&g, GameView::ID_DLGSEL, x - logo.Width / 4 + kBlankEdge, y,
                       logo.Width / 2 - 2 * kBlankEdge, logo.Height / 2, GameView::VALUE_DUMMY,
                       option->OnTouchEvent([this](const TouchEvent& event) { OnTouchLogo(event); }));
}

}  // namespace tarnwick::form
