// Items are taken apart for research points: the choice of one, whose result is 1 when the work has begun,
// and the end of the work on item_.
#include "game/data/items/ItemData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/research/Research.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"

namespace tarnwick::form {

using namespace research;
using data::ItemData;
using ui::AppDraw;
using ui::GUtil;

namespace {

// Two windows share this scale. The first lists the items that can be taken apart; Begin records
// the job, gives it to the laboratories, takes one piece from the stock and closes with 1. The
// second plays a scene timed by loopCounter_: Update changes text and sound at set frames while
// Draw reads the same frames to swap the item for the points. The points themselves are added in
// Finish, not when the text announces them.
constexpr float kPointScale = 0.67f;

}  // namespace

namespace analysis_choice {
namespace {

constexpr RowStyle kRows{.rows = SubForm::SHOW_ITEM_H, .top = 7, .takesTwoTaps = true, .keepsInk = true};

struct State {
    Ints items;  // the rows
};

void Prepare(SubForm&, State& state) {
    // A copy, so that dropping the items out of stock leaves the shared list whole. That list
    // holds what can be analysed, while apdat_->analyzeItems_ holds the jobs.
    std::vector<ItemData*> items = ItemData::analyzeItems_;
    std::erase_if(items, [](const ItemData* item) { return item->GetStock() < 1; });
    state.items = SortedIds(items);
}

void Begin(SubForm& w, ItemData& item) {
    // The job is the item's id followed by a zero: item 12 gives {12, 0}. The list of jobs and the
    // laboratories are given the same one.
    const auto job = Array<int32_t>::Of({item.id_, 0});
    w.apdat_->analyzeItems_.push_back(job);
    w.apdat_->SetLaboResearch(map::building::LaboTypes::Analyze, job);
    // Prepare listed only items with at least one piece, so there is one to take.
    item.SubStock(1);
    TellBegun(u"『<co=60,100,200><0></co>』の分解を開始しました", item.name_);
    w.Close(1);
}

void Update(SubForm& w, State& state) {
    w.ScrollControl(state.items.Length(), kRows.rows);
    // Chosen can give null, for instance with nothing to list. Returning here keeps the back key
    // from closing the window a second time in the same frame.
    if (const int32_t* id = Chosen(w, state.items); id && Selects()) return Begin(w, ItemData::Get(*id));
    if (Soft::MODORU) w.Close();
}

void DrawRow(Graphics& g, const velto::teskel::type::Rect& area, int32_t y, const ItemData& item) {
    AppDraw::DrawIcon(g, area.X, y - 1, item.icon_);
    // The name may reach to 80 before the right edge, which leaves 30 for the points that end at
    // 50 before it.
    DrawFitted(g, item.name_, area.X + 20, y + 2, area.Width - 100, kFromLeft, kInk);
    GUtil::DrawNumPoint(g, item.analyzePoint_, area.Right() - 50, y + 2, kFromRight, false, kPointScale,
                        kPointScale);
    g.DrawString(Pieces(item.GetStock()), area.Right(), y + 2, kFromRight, kInk);
}

void Draw(const SubForm& w, const State& state, Graphics& g) {
    w.BeginWindow(g);
    // Ends the window however the function is left. It is declared first, so it runs after the row
    // font has been put back.
    const Finally end([&] { w.EndWindow(); });
    const WindowInfo window = Window::Draw2(&g, u"アイテムの分解", {.wider = SubForm::Jp() ? 0 : 12});
    const auto& area = window.Area;
    DrawPointsCaption(g, u"獲得ﾎﾟｲﾝﾄ", area.Right() - 50, window.Header.Y);
    DrawCaption(g, u"所有", area.Right(), window.Header.Y, kFromRight);
    DrawFootnote(g, window, u"分解するアイテムを選びましょう");
    const auto small = pushed::FontSize(g, kRowFont);
    DrawRows(w, g, window, kRows, state.items.Length(),
             [&](const Row& row) { DrawRow(g, area, row.y, ItemData::Get(state.items[row.index])); });
    DrawRule(g, window, area.Bottom() - 10);
    if (const int32_t* id = Chosen(w, state.items))
        DrawExplanation(g, ItemData::Get(*id).GetExplain(), window.Box.Left + 5, area.Bottom() - 9,
                        window.Box.Width() - 10, 18);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = WithState<Prepare>,
                                    .update = WithState<Update>,
                                    .draw = WithState<Draw>,
                                    .rows = RowsOf<&State::items>,
                                    .spendsAtOnce = true};

}  // namespace analysis_choice

namespace analysis_result {
namespace {

using namespace notice;

// The order matters: the item is still seen for four frames after the explosion begins at 30, and
// the points take its place at 34. sinceBang is negative before kBang, so what uses it as a frame
// or a time has to wait.
constexpr int32_t kBang = 30, kGone = 34, kCheer = 40, kGot = 45;  // frames

void Prepare(SubForm& w) {
    // The page starts without text and gets its message in Update at the bang.
    w.SetEvent(SubForm::EVENT_ANALYZE, u"")->PushOffset = velto::teskel::type::Point::Null;
}

void Update(SubForm& w) {
    constexpr int32_t kLines = 3;
    // Tested for equality so that text and sound come once, on the very frame.
    if (w.loopCounter_ == kBang) {
        PageOf(w).SetText(SubForm::LT(u"<co=3c64c8>研究ポイント</co>を<co=3c64c8><0></co>\n手に入れました!!",
                                      w.item_->analyzePoint_),
                          kLines);
        PageOf(w).PushOffset = {};
        AppData::PlaySe(R::Sound::BOMB);
    }
    if (w.loopCounter_ == kCheer) AppData::PlayJingle(R::Sound::SUCCESS);
    // Closing is possible from frame 31 on, so the player cannot dismiss the window before the
    // message is set.
    if (w.loopCounter_ > kBang) CloseOnceRead(w);
}

void Finish(SubForm& w) {
    // Paid when the window finishes, so the total does not change during the scene.
    AppData::AddPoint(w.item_->analyzePoint_);
}

void DrawItem(const SubForm& w, Graphics& g, int32_t x, int32_t y) {
    AppDraw::DrawIcon(g, x - 8, y - 7, w.item_->icon_);
    // Brightens the icon by adding it to itself for two frames out of four: 2 and 3, then 6 and 7.
    if (w.loopCounter_ / 2 % 2 == 1) {
        const auto flash = pushed::RenderMode(g, Graphics::OP_ADD, 32, 255);
        AppDraw::DrawIcon(g, x - 8, y - 7, w.item_->icon_);
    }
    if (w.loopCounter_ >= kBang) return;
    // The offset changes between 12 and 11 every four frames, which makes the words bob.
    Say(g, x, y, 12 - w.loopCounter_ / 4 % 2, SubForm::LT(u"分解中"));
}

void Draw(const SubForm& w, Graphics& g) {
    const Rect& stage = Stage(w);
    const int32_t x = stage.Center().X, y = stage.Bottom() - 31, sinceBang = w.loopCounter_ - kBang;
    DrawBox(w, g);
    if (w.loopCounter_ < kGone) {
        DrawItem(w, g, x, y);
    } else {
        GUtil::DrawNumPoint(g, w.item_->analyzePoint_, x, y - ui::Util::Easing2(0, 20, 15, sinceBang, 80),
                            kCentred, true, kPointScale, kPointScale);
    }
    if (w.loopCounter_ >= kGot) R::Com::Get()->DrawAnchor(g, x, y - 26, 0, kAround);
    // Limited to the frames that the effect has, from 0 to its length less one.
    if (sinceBang >= 0 && sinceBang < R::Effect::Explosion()->Length())
        R::Effect::Explosion()->Draw(g, x, y, sinceBang, -1);
    // The first frame is held until the jingle, then the animation loops. It does not begin at its
    // start: with a length of 8, frame 40 shows 10 mod 8 = 2.
    R::Event::MiniHappy()->Draw(g, stage.X, stage.Y,
                                w.loopCounter_ < kCheer ? 0 : Mod(sinceBang, R::Event::MiniHappy()->Length()),
                                -1);
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw, .finish = Finish};

}  // namespace analysis_result
}  // namespace tarnwick::form
