// The player rings up a mayor from the inventory, who then tells his request.
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/items/Inventory.h"
#include "game/ui/AppDraw.h"
#include "game/ui/TouchGuide.h"
#include "game/ui/Util.h"

namespace tarnwick::form::inventory {
namespace {

using data::Character;
using data::CityData;
using data::EventData;

// UpdateCall compares these with the frame before its increment: the ringing stops at 40 and the
// window closes from 50 on, so the answered state lasts about ten frames.
constexpr int32_t kPickedUp = 40, kTalking = 50;  // frames

// One of the nearest cities that the player doesn't know yet. Foreign cities come only when none is left in
// the country. Null if there is none at all.
CityData* CityToCall() {
    auto cities = CityData::data().Where([](const CityData& city) {
        return city.state_ == CityData::STATE_UNFINDED && city.mayorQuest_ &&
               city.mayorQuest_->state_ == data::QuestData::STATE_UNFINDED;
    });
    if (cities.empty()) return nullptr;
    // The pair sorts false before true, so a national city 900 away still beats a foreign one 100
    // away; distance decides only within the same group.
    const auto remoteness = [](const CityData* city) {
        return std::pair(!city->Check(CityData::FLAG_NATIONAL), city->distance_);
    };
    const auto least = remoteness(std::ranges::min(cities, {}, remoteness));
    std::erase_if(cities, [&](const CityData* city) { return remoteness(city) != least; });
    // The index is drawn from two cities at most: of three tied for nearest, only the first two in
    // data order can be rung.
    return cities[ui::Util::Random(cities.size() > 1 ? 2 : 1)];
}

void DrawStatus(const State& state, Graphics& g, int32_t x, int32_t y) {
    const auto small = pushed::FontSize(g, 9);
    g.SetColor(Graphics::BLACK);
    if (state.frame >= kPickedUp)
        return g.DrawString(SubForm::Jp() ? String(u"通話中") : String(u"!!"), x, y, kAround);
    // Below frame 40 the division gives 0 to 3, which never exceeds the three dots; frame 25 shows
    // two. The start is set by the word's width alone, so it stays still as the dots grow.
    const String ringing = SubForm::Jp() ? String(u"呼出中") : String(u"");
    g.DrawString(ringing + String(u"...").Substring(0, state.frame / 10), x - g.StringWidth(ringing) / 2, y);
}

}  // namespace

void BeginCall(SubForm& w, State& state, data::ItemData& phone) {
    EventData::Get(EventData::ID_PHONE_GET).Kill();
    w.apdat_->touchGuide_()->Remove(ui::TouchGuide::ID_PHONE);
    state.city = CityToCall();
    // Without a city no phone is used up and the scene stays as it was, but the event and the
    // touch guide are already gone.
    if (!state.city) return;
    phone.SubStock(1);
    Enter(state, kCalling);
}

void UpdateCall(SubForm& w, State& state) {
    const int32_t frame = state.frame++;
    if (frame == 0) AppData::PlayJingle(R::Sound::PHONE);
    if (frame == kPickedUp) {
        AppData::PlayJingle(-1);
        AppData::PlaySe(R::Sound::PING);
    }
    if (frame >= kTalking) w.Close(1);
}

// Needs the city chosen by BeginCall; the filter in CityToCall has ensured that its mayorQuest_ is
// not null.
void EndCall(const State& state) {
    const Character& mayor = Character::Get(state.city->mayor_);
    AppData::ExecEvent(mayor, EventData::ID_CALL_MAYOR, mayor.name_,
                       Array<int32_t>::Of({state.city->mayorQuest_->id_}));
}

void DrawCall(const State& state, Graphics& g, const WindowInfo& window) {
    const int32_t x = window.Center(), y = window.Top + window.Height() / 2;
    R::Event::Box2()->DrawAnchor(g, x, y, 0, kCentred);
    DrawStatus(state, g, x, y + 12);
    const auto silhouette = pushed::RenderMode(g, Graphics::OP_REPL, 0, 0, state.frame < kPickedUp);
    ui::AppDraw::DrawChara(g, x, y + 10, R::Body::STAND_D, 0, Character::Get(state.city->mayor_));
}

}  // namespace tarnwick::form::inventory
