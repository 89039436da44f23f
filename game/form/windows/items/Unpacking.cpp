// An item of the inventory is opened.
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/text/Language.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/EventData.h"
#include "game/form/windows/items/Inventory.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::inventory {
namespace {

using data::ItemData;
using game::Parts;
using ui::DataPack;
using velto::teskel::type::Rect;
using velto::teskel::util::Language;

// The find appears at 15 and can be taken from 25, which leaves ten frames to see it before a key
// counts.
constexpr int32_t kBurst = 15, kTakeFrom = 25;  // frames

// A pack that holds a part gives no ItemData, so the answer is false for it whatever the id.
bool Is(const DataPack& find, int32_t itemId) {
    const auto item = find.Get<ItemData>();
    return item && item->id_ == itemId;
}

bool IsRare(const DataPack& find) {
    return find.Get<Parts>() || Is(find, ItemData::ID_AUB);
}

// Finds are shown in this order, the best last.
int32_t Order(const Ref<DataPack>& find) {
    // Each kind has its own band of 1000, which stays separate as long as sort_ is below 1000. A
    // seed with sort_ 12 gets 3012 and so follows an ordinary item with sort_ 40, which gets 2040.
    if (const auto parts = find->Get<Parts>()) return parts->Data()->sort_ + 5000;
    const ItemData& item = *find->Get<ItemData>();
    if (item.id_ == ItemData::ID_MONEY) return item.sort_;
    if (item.id_ == ItemData::ID_POINT) return item.sort_ + 1000;
    if (item.Check(ItemData::FLAG_SEED)) return item.sort_ + 3000;
    return item.sort_ + (item.id_ == ItemData::ID_AUB ? 4000 : 2000);
}

String NameAndCount(const DataPack& find) {
    if (Is(find, ItemData::ID_MONEY)) return u"<co=3c64c8>" + SubForm::YEN(find.Num()) + u"</co>";
    const auto item = find.Get<ItemData>();
    // A part or a single item is named without a number, and を is attached here; the form with a
    // count below leaves it out.
    if (!item || find.Num() < 2) return SubForm::LT(u"<co=3c64c8><0></co>を", find.Name());
    const String count = item->GetNumText(find.Num());
    const bool countLeads =
        item->id_ == ItemData::ID_POINT && Language::GetLanguage() == Language::Languages::German;
    return SubForm::LT(u"<co=3c64c8><0></co> <co=3c64c8><1></co>",
                       countLeads ? count + u"\t" + item->name_ : item->name_ + u"\t" + count);
}

// Remarks are appended in the order of the finds, so both lists share their indices. It must run
// once per opening, since BeginOpening is what clears the list.
void Describe(State& state) {
    for (const Ref<DataPack>& find : state.finds)
        state.remarks.push_back(
            SubForm::LT(IsRare(*find) ? String(u"素敵な<0>手に入れました!!") : String(u"<0>手に入れました!!"),
                        NameAndCount(*find)));
}

// Leaves state.item set, because TakeAll still reads it afterwards.
void ReturnToList(State& state) {
    state.scene = kList;
    state.canTake = false;
    state.rarest = nullptr;
    Recount(state);
}

void HandOverToBoost(SubForm& w, State& state) {
    const auto boost = New<SubForm>(SubForm::TYPE_USE_AUB);
    boost->item_ = state.item;
    w.Push(boost);
    state.item->SubStock(1);
    ReturnToList(state);
}

// The pack must hold either a part or an item, as the item is dereferenced without a check. An
// item without FLAG_INVENTORY gains stock but gets no row in the list.
void Take(State& state, const DataPack& find) {
    if (const auto parts = find.Get<Parts>()) {
        game::Store::GetInstance().Add(*parts);
        return List(state, *parts);
    }
    ItemData& item = *find.Get<ItemData>();
    item.AddStock(find.Num());
    if (item.Check(ItemData::FLAG_INVENTORY)) List(state, item);
}

void TakeAll(State& state) {
    // The exchange empties state.finds before anything is handed out, so a second call can't give
    // the same finds again. One box is used up per find, which matches BeginOpening making one
    // find per box.
    for (const Ref<DataPack>& find : std::exchange(state.finds, {})) {
        Take(state, *find);
        state.item->SubStock(1);
    }
    ReturnToList(state);
    if (state.item->id_ == ItemData::ID_GIFT_BOX) AppData::TryExecEvent(data::EventData::ID_FIRST_GIFT_OPEN);
}

// ---- Drawing

void DrawHalo(Graphics& g, int32_t x, int32_t y) {
    using velto::teskel::ui::Matrix;
    // The remainder runs from 0 to 119, so the angle goes from 0 to 357 degrees and the halo turns
    // once in 120 frames.
    const float degrees = velto::teskel::ui::IApplication::TotalFrames() % 120 * 3;
    const auto small = pushed::Scale(g, 0.3f);
    const auto turning = pushed::Transform(g, Matrix::Rotate(degrees, 0, 0));
    const auto glowing = pushed::RenderMode(g, Graphics::OP_ADD, 64, 255);
    R::Effect::EffectNew()->Draw(g, x, y, 0, -1);
}

void DrawFind(Graphics& g, const DataPack& find, int32_t x, int32_t y) {
    // The halo is drawn first so that it lies behind the find.
    if (IsRare(find)) DrawHalo(g, x - 1, y + 6);
    if (Is(find, ItemData::ID_POINT))
        return ui::GUtil::DrawNumPoint(g, find.Num(), x, y, kAround, true, 0.67f, 0.67f);
    if (Is(find, ItemData::ID_MONEY)) return ui::GUtil::DrawNumGold(g, find.Num(), x, y, kAround);
    ui::AppDraw::DrawIcon(g, x - 8, y, find);
}

void DrawBox(const State& state, Graphics& g, const DataPack& find, int32_t x, int32_t y) {
    R::Event::Box2()->DrawAnchor(g, x, y, 0, kCentred);
    R::Com::Icon()->DrawAnchor(g, x, y + 9, state.item->icon_, kCentred);
    // Integer division rounds towards zero, so frame 4 already gives picture 0, while frame 3
    // would give -1; hence the lower bound in the next line. From frame 7 on, each picture lasts
    // two frames.
    const int32_t puff = (state.frame - 5) / 2;
    if (state.frame >= 4 && puff < R::Effect::Repair()->Length())
        R::Effect::Repair()->Draw(g, x, y + 9, puff, -1);
    if (state.frame < kBurst) return;
    DrawFind(g, find, x, y - 10 - velto::teskel::graph::Graph::Easing(0, 10, 5, state.frame - kBurst, 80));
}

void DrawMessage(Graphics& g, const String& text, int32_t centre, int32_t top, bool asksForKey) {
    const Rect plate = R::Com::Getbar()->GetBRect(0);
    R::Com::Getbar()->DrawAnchor(g, centre, top, 0, kAround);
    const auto small = pushed::FontSize(g, kRowFont);
    DrawExplanation(g, text, centre - plate.Width / 2 + 14, top + 2, plate.Width - 28, plate.Height - 4);
    // The touch area is added only together with the key picture, so a message that can't be
    // confirmed yet doesn't react.
    if (!asksForKey) return;
    R::Com::Push()->Draw(g, centre + plate.Width / 2 - 10, top + plate.Height - 5);
    GameView::AddTouch(GameView::ID_DLGCMD);
}

}  // namespace

void BeginOpening(State& state, ItemData& item) {
    constexpr int32_t kAtOnce = 3;
    // Three gift boxes are opened together only if three are in stock: with 5, the first opening
    // takes three and the remaining 2 are opened one by one.
    const int32_t boxes = item.id_ == ItemData::ID_GIFT_BOX && item.GetStock() >= kAtOnce ? kAtOnce : 1;
    std::vector<Ref<DataPack>> finds;
    // The AUB stands for itself and yields no gift here; HandOverToBoost passes it to another
    // window.
    for (int32_t box = 0; box < boxes; box++)
        finds.push_back(item.id_ == ItemData::ID_AUB ? DataPack::Make(item) : AppData::MakeGiftItem(item));
    // The key is a bool, so this picks the first rare find, or the first find if none is rare.
    // There is at least one box, so the result can be dereferenced, and the copied Ref still
    // points to the same find after the sort.
    state.rarest = *std::ranges::max_element(finds, {}, [](const auto& find) { return IsRare(*find); });
    std::ranges::stable_sort(finds, {}, Order);
    state.finds = std::move(finds);
    state.remarks.clear();
    item.useNum_ += boxes;
    state.item = &item;
    Enter(state, kOpening);
}

void UpdateOpening(SubForm& w, State& state) {
    // Two counters are in play: state.frame is already one ahead of frame. The jingle therefore
    // starts in the update that brings state.frame to 15, the value at which DrawBox first shows
    // the find, and the text follows one update later.
    const int32_t frame = state.frame++;
    if (state.item->id_ == ItemData::ID_AUB) {
        if (state.frame == kBurst) AppData::PlaySe(R::Sound::COUNT);
        if (frame == kBurst) HandOverToBoost(w, state);
        return;
    }
    if (state.frame == kBurst)
        AppData::PlayJingle(IsRare(*state.rarest) ? R::Sound::SUCCESS : R::Sound::GIFT);
    if (frame == kBurst) Describe(state);
    state.canTake = frame >= kTakeFrom;
    if (state.canTake && Selects()) TakeAll(state);
}

// Ending the scene this way still hands over what was found, so a box opened early is neither lost
// nor left in stock.
void EndOpening(SubForm& w, State& state) {
    state.item->id_ == ItemData::ID_AUB ? HandOverToBoost(w, state) : TakeAll(state);
}

void DrawOpening(const State& state, Graphics& g, const WindowInfo& window) {
    constexpr int32_t kRaise = 26, kMessageStep = 31;
    const Rect box = R::Event::Box()->GetBRect(0);
    const auto count = static_cast<int32_t>(state.finds.size());
    // Each further box lifts the row by 26 pixels to make room for its message. Three boxes stand
    // 52 higher, one step left of the centre, on it and one step right.
    const int32_t y = window.Top + window.Height() / 2 - kRaise * (count - 1), step = box.Width + 1;
    for (int32_t i = 0; i < count; i++)
        DrawBox(state, g, *state.finds[i], window.Center() - step * (count - 1) / 2 + i * step, y);
    const int32_t top = y + box.Height / 2 + (count == 1 ? 20 : 10);
    // Loops over the remarks, not the finds, because there are none until Describe has run. The
    // key is asked for on the last message only.
    for (int32_t i = 0; i < std::ssize(state.remarks); i++)
        DrawMessage(g, state.remarks[i], window.Center(), top + i * kMessageStep,
                    state.canTake && i == count - 1);
}

}  // namespace tarnwick::form::inventory
