// Somebody has a request: list1_ holds the ids of all that are found with it, and the first is shown.
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/windows/notices/Notice.h"
#include "game/form/windows/shared/Lines.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::form::new_request {
namespace {

using namespace notice;
using data::Character;
using data::QuestData;

// Needs at least one id in list1_, as the first is read without a test.
const QuestData& Shown(const SubForm& w) {
    return QuestData::Get(w.list1_[0]);
}

// Null if the request has no client.
Character* ClientOf(const QuestData& request) {
    // The mayor of the city comes first, then the character of the airline named in the completion
    // script, then client_. A request with the mayor flag whose city isn't found falls through to
    // the other two.
    const auto* city =
        request.Check(QuestData::FLAG_MAYOR) ? data::CityData::Find(request.CityId()) : nullptr;
    if (city) return Character::Find(city->mayor_);
    const auto* airline =
        data::AirlineData::Find(data::ArgumentOf(request.completeScript_, formula::CustomFormula::AIRLINE));
    return Character::Find(airline ? airline->chara_ : request.client_);
}

void Prepare(SubForm& w) {
    // Kept for Draw, which leaves the client out if this is null.
    w.chara_ = ClientOf(Shown(w));
    Announce(w, u"新しい依頼", u"依頼書\n『<co=3c64c8><0></co>』を<br>発見しました!!", Shown(w).GetName(),
             SubForm::EVENT_QUEST);
}

void Find(SubForm& w) {
    // Goes through all ids, not just the one shown. The test of the state keeps a request that has
    // already moved on from being set back to found.
    for (const int32_t id : w.list1_) {
        QuestData& request = QuestData::Get(id);
        if (request.state_ == QuestData::STATE_UNFINDED) request.ChangeState(QuestData::STATE_FINDED);
    }
}

void DrawClient(const SubForm& w, Graphics& g, const Character& client) {
    const int32_t x = Stage(w).Center().X + 22, floor = Stage(w).Bottom() - 19;
    ui::AppDraw::DrawChara(g, x, floor, R::Body::STAND_D, 0, client);
    // This character stands there without a balloon.
    if (client.id_ == Character::ID_TAVISA) return;
    const String plea = Shown(w).Check(QuestData::FLAG_MAYOR) ? String(u"よろしく") : String(u"おねがい!!");
    Say(g, x, floor, 30, SubForm::LT(plea), kInk);
}

void Draw(const SubForm& w, Graphics& g) {
    {
        // The clip ends with this block, so the client drawn afterwards isn't cut off at the edge
        // of the box.
        const auto inside = ClipTo(g, DrawBox(w, g));
        R::Game::IconQuest()->DrawAnchor(g, Stage(w).Center().X - 19, Stage(w).Bottom() - 42, Shown(w).icon_,
                                         kCentred);
    }
    if (w.chara_) DrawClient(w, g, *w.chara_);
}

}  // namespace

extern constexpr WindowKind kWindow{
    .prepare = Prepare, .update = CloseOnceRead, .draw = Draw, .finish = Find};

}  // namespace tarnwick::form::new_request
