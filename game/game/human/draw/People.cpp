// The pictures of people and of their bags.
#include "game/R.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::game {

using ui::AppDraw;
using velto::teskel::ui::Seb;

void Human::DrawChara(Graphics& g, int32_t x, int32_t y) {
    const data::Character* chara = GetCharacter();
    if (!chara || lastRenderSeb_ == -1) return;
    if (chara->bodies_[0] == -1 && chara->talk_ != -1)
        return AppDraw::DrawResident(g, x, y, lastRenderSeb_, lastRenderFrame_, *chara);
    AppDraw::DrawChara(g, static_cast<float>(x), static_cast<float>(y), lastRenderSeb_, lastRenderFrame_,
                       *this);
}

Ref<Seb> Human::GetBaggageSeb(Baggages baggage) {
    constexpr std::array kSets{R::Bag::HUKURO, R::Bag::SUITCASE, R::Bag::BAG, R::Bag::SUITCASE2};
    const auto kind = static_cast<size_t>(baggage);
    return kind < kSets.size() ? R::Bag::seb()[kSets[kind]] : nullptr;
}

void Human::GetBaggageSeb(Ref<Seb>& seb, int32_t& frame) const {
    seb = GetBaggageSeb(baggage_);
    frame = 0;
}

}  // namespace tarnwick::game
