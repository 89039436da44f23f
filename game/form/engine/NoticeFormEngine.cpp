/*
 * Decides whether a script received from outside is a proper reward, and shows and pays out money,
 * which the base class doesn't know. IsReward looks up the script's first number in kRewards and
 * runs the test listed there for each argument that follows. The window's other methods treat an
 * item as money if IsMoney says so; for the rest the name comes from the base class, and neither
 * an icon is drawn nor anything credited here.
 */
#include "game/form/engine/NoticeFormEngine.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "game/R.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/form/MyFormBase.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/AppData.h"

namespace tarnwick::form::engine {

using namespace data;
using formula::CustomFormula;
using ui::AppData;

namespace {

using Test = bool (*)(int32_t argument);

// Whether a record of these classes has the number.
template <class... Classes>
bool Names(int32_t number) {
    // The quotient picks the class by its place in the list and the remainder is the id within it:
    // kIdsPerTable + 5 asks the second class for 5. The fold goes from left to right, so place
    // counts along, and a quotient past the last class gives false. The order of the template
    // arguments is therefore part of the number format.
    int32_t place = 0;
    return ((number / kIdsPerTable == place++ && Classes::Find(number % kIdsPerTable)) || ...);
}

bool IsAmount(int32_t amount) {
    return amount > 0;
}

// Accepts 1 to 999.
bool IsCount(int32_t count) {
    constexpr int32_t kMost = 999;
    return count > 0 && count <= kMost;
}

bool IsSwitch(int32_t on) {
    return on == 0 || on == 1;
}

// -1 passes without a lookup; any other id must belong to a character.
bool IsGiver(int32_t id) {
    return id == -1 || Character::Find(id);
}

struct Reward {
    int32_t property;
    // Places not listed in kRewards are null, and IsReward takes a null test as "no such
    // argument".
    std::array<Test, 3> arguments;  // all but the first may be left out
};

constexpr Reward kRewards[] = {
    {CustomFormula::MONEY, {IsAmount}},
    {CustomFormula::BUILD, {Names<ChipModel, ChipArea>, IsCount}},
    {CustomFormula::ITEM, {Names<ItemData, ChipModel>, IsCount, IsSwitch}},
    {CustomFormula::GIFT, {Names<ItemData, ChipModel, PartsData>, IsCount, IsGiver}},
    {CustomFormula::GOODS, {Names<GoodsData>}},
    {CustomFormula::PARTS, {Names<PartsData>}},
    {CustomFormula::AIRPLANE, {Names<AirplaneData>}},
};

}  // namespace

const TypeInfo& NoticeFormEngine::Type() {
    static const TypeInfo type =
        TypeInfo::Class<NoticeFormEngine>(u"form.engine.NoticeFormEngine", &VfNoticeFormEngine::Type());
    return type;
}

bool NoticeFormEngine::IsReward(const Array<int32_t>& script) const {
    // The property is read before any length check, so the script must hold at least one number.
    const Reward* reward = std::ranges::find(kRewards, script[0], &Reward::property);
    const auto arguments = script.Span().subspan(1);
    // The upper limit also protects std::equal, which gets no end for the list of tests and would
    // read past it.
    if (reward == std::end(kRewards) || arguments.empty() || arguments.size() > reward->arguments.size())
        return false;
    // Arguments at the end may be missing: BUILD with just a number passes, as its count is never
    // tested. GOODS with two arguments fails, because the second meets a null test.
    return std::equal(arguments.begin(), arguments.end(), reward->arguments.begin(),
                      [](int32_t argument, Test test) { return test && test(argument); });
}

void NoticeFormEngine::DrawIcon(Graphics& g, int32_t x, int32_t y, const String& item) {
    if (!IsMoney(item)) return;
    const auto scaled = velto::teskel::ui::pushed::Scale(g, 0.5f);
    R::Com::Money()->DrawAnchor(g, x, y, 0, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

void NoticeFormEngine::PlaySe() {
    AppData::PlaySe(R::Sound::COUNT);
}

String NoticeFormEngine::GetItemName(const String& item, int32_t num) {
    return IsMoney(item) ? MyFormBase::YEN(num) : VfNoticeFormEngine::GetItemName(item, num);
}

// A sum of zero or less is ignored, so a gift can't take money away.
void NoticeFormEngine::OnReceived(const String& item, int32_t num) {
    if (IsMoney(item) && IsAmount(num)) AppData::GetInstance().AddMoney(num, AppData::REPORT_ETC);
}

}  // namespace tarnwick::form::engine
