// The bar at the lower edge. While the game runs it tells of whom the camera follows; otherwise it says what
// the player is asked to do, and what that costs.
#include <optional>

#include "base/common/cfg/Config.h"
#include "game/component/PopupMessage.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/people/Character.h"
#include "game/form/play/hud/Hud.h"
#include "game/game/Human.h"
#include "game/ui/DataPack.h"

namespace tarnwick::form {
namespace {

using namespace hud;
using component::PopupMessage;

// What DrawPrompt puts on the bar. A null remark or a price of 0 is left out and takes no room
// from the text.
struct Prompt {
    String text;
    String remark = nullptr;  // at the right end, like the price
    int32_t price = 0;
};

String NameOf(const MapChip& chip) {
    // On a runway its own name wins over that of the chip's building or model.
    if (const Ref<map::RunWay> runway = RunwayOn(chip)) return runway->GetName();
    return chip.Building() ? chip.Building()->GetModelName() : chip.Model()->name_;
}

Prompt PromptToBuild(const GameForm& s, const Verdict& verdict) {
    const ChipModel& model = *s.GetBuildModel();
    const bool isInstant = model.buildTime_ < 1;
    // This is asked before the verdict, so the news of the work stays up even if the spot, now
    // taken, is refused.
    if (s.buildEffectWait_ >= 1)
        return {isInstant ? s.LT(u"<0>を作りました", model.name_) : s.LT(u"<0>を建築中です", model.name_)};
    if (!verdict.IsAllowed())
        return {model.name_, isInstant ? String(u"そこには作れません") : String(u"そこには建てられません")};
    // Both numbers go in as one string, parted by a tab: for (12,7) the 12 fills <0> and the 7
    // fills <1>.
    return {model.name_,
            s.LT(u"住所(<0>,<1>)", String::Of(verdict.at.Xi) + u"\t" + String::Of(verdict.at.Yi))};
}

Prompt PromptForRunway(const GameForm& s, const Verdict& verdict) {
    const data::ChipArea& area = *s.buildArea_;
    if (s.buildEffectWait_ >= 1) return {s.LT(u"<0>を建築中です", area.name_)};
    if (!verdict.IsAllowed()) return {area.name_, u"そこには作れません"};
    return {.text = area.name_, .price = verdict.price};
}

Prompt PromptForRange(const GameForm& s, const Verdict& verdict) {
    if (!s.buildRoadStart_) return {s.LT(u"どこから<0>を敷きますか？", s.buildModel_->name_)};
    return {.text = u"どこまで敷きますか？", .price = verdict.price};
}

Prompt PromptToMove(const GameForm& s, const Verdict& verdict) {
    const MapChip* chip = s.GetCursorChip();
    if (!s.buildModel_ && !s.replaceRunway_) {
        if (!chip || !verdict.IsAllowed()) return {u"どの施設を配置換えしますか？"};
        return {s.LT(u"『<0>』を配置替え", NameOf(*chip))};
    }
    // From here on something has been picked up. Away from its old place the player is asked where
    // to put it. On the old place, IsPutBack decides between asking for a destination and saying
    // that it will be turned on the spot.
    if (verdict.at != s.replaceFrom_) return {u"どこに配置しますか？"};
    return {build::IsPutBack(s) ? String(u"どこに移動しますか？") : String(u"その場で回転します")};
}

Prompt PromptToDemolish(const GameForm& s, const Verdict& verdict) {
    if (s.buildRoadStart_) return {u"どこまで撤去しますか？"};
    const MapChip* chip = s.GetCursorChip();
    // The text is empty, but it is still a prompt, so the bar is drawn and stays blank.
    if (!chip || !build::IsOwned(*chip) || !build::IsPermitted(verdict.refusal)) return {u""};
    Prompt prompt{.text = s.LT(u"『<0>』を撤去", NameOf(*chip)), .price = chip->Model()->RemovalCost()};
    if (velto::common::cfg::Config::PRINT)
        prompt.remark = u"(" + String::Of(chip->Xi()) + u"," + String::Of(chip->Yi()) + u")";
    return prompt;
}

std::optional<Prompt> PromptOf(const GameForm& s) {
    if (!s.IsBuildState()) return std::nullopt;
    // The draft is read without a test, so it must exist in each build state.
    const Verdict& verdict = s.draft_->verdict;
    if (s.state_ == s.STATE_REPLACE) return PromptToMove(s, verdict);
    if (s.state_ == s.STATE_DESTRUCT) return PromptToDemolish(s, verdict);
    // The area is asked before the model, since a runway is laid by area and needs no buildModel_
    // here.
    if (s.buildArea_) return PromptForRunway(s, verdict);
    if (!s.buildModel_) return std::nullopt;
    return s.state_ == s.STATE_BUILD ? PromptToBuild(s, verdict) : PromptForRange(s, verdict);
}

// The text gets the room that remains beside the right end.
void DrawPrompt(Graphics& g, const InfoBar& bar, const Prompt& prompt) {
    constexpr int32_t kMargin = 8, kRemarkRoom = 116, kPriceRoom = 64;
    R::Com::Btmbar()->DrawHorizontal(g, bar.Left(), bar.Top(), bar.Width(), 0);
    int32_t taken = 0;
    if (!prompt.remark.IsNull()) {
        bar.Text(prompt.remark, -kMargin - kRemarkRoom, kRemarkRoom, kFromRight);
        taken = ToInt(g.TextWidth(prompt.remark, kRemarkRoom)) + kMargin / 2;
    }
    if (prompt.price > 0) {
        bar.Sum(prompt.price);
        taken = std::max(taken, kPriceRoom);
    }
    // On a bar 240 wide with just a price, 240 - 16 - 64 leaves 160 for the text. A remark that
    // needs more than the 64 of the price decides instead.
    bar.Text(prompt.text, kMargin, bar.Width() - 2 * kMargin - taken);
}

void DrawAdvice(Graphics& g, const InfoBar& bar, float bottom, const String& text) {
    PopupMessage::Show(g, bar.Left(), bottom, bar.Width(), PopupMessage::PopupStyles::BottomUp, 0, text,
                       ui::DataPack::Make(data::Character::Get(data::Character::ID_TAVISA), 1));
}

// Returns the top of all that it has drawn, or would have drawn.
int32_t DrawBar(GameForm& s, Graphics& g) {
    constexpr int32_t kAdviceHeight = 21;
    const InfoBar bar(g, s.IsMainState() ? s.apdat_->GetTourViewHeight() : 0);
    // Watching goes before all prompts. If the camera follows something that is no Human, this
    // branch tells nothing.
    if (IsWatching(s) && s.IsActive()) {
        if (const auto agent = As<game::Human>(s.world_->Camera().FollowTarget()))
            TellOfFollowed(g, bar, *agent);
    } else if (s.state_ == s.STATE_GUIDE_SPOT && s.IsActive()) {
        DrawAdvice(g, bar, bar.Bottom(), s.LT(u"おすすめスポットを選んでください"));
    } else if (const std::optional<Prompt> prompt = PromptOf(s)) {
        DrawPrompt(g, bar, *prompt);
        // Only a model that is being built gives its hint. The advice stands on the bar, so the
        // top that is returned moves up by its height of 21.
        if (s.state_ != s.STATE_BUILD || s.GetBuildModel()->hint_.Length() == 0) return bar.Top();
        DrawAdvice(g, bar, bar.Top(), u"<co=60,100,200>" + s.GetBuildModel()->hint_ + u"</co>");
        return bar.Top() - kAdviceHeight;
    }
    return bar.Top();
}

}  // namespace

void GameForm::DrawBottomInfo(Graphics& g) {
    // The bar goes first, because the popularity is placed by its top and must move up when advice
    // is shown.
    const int32_t top = DrawBar(*this, g);
    int32_t left = 0, width = 0;
    GameView::GetBottomSize(left, width);
    DrawPopularity(*this, g, left + width, top);
}

}  // namespace tarnwick::form
