// Customers and staff: body, bag and marks.
#include "base/teskel/ui/app/IApplication.h"
#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/human/draw/Figure.h"
#include "game/map/GameMap.h"
#include "game/map/MapChip.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game {

using namespace draw;
using data::Character;
using data::ChipModel;
using R::Body;
using ui::AppDraw;
using ui::BodySet;
using velto::teskel::ui::IApplication;
using velto::teskel::ui::Seb;

namespace {

// On the head of a figure in this pose, whose feet are at (x, y).
void DrawSweat(Graphics& g, float x, float y, const Pose& pose, int32_t dir) {
    constexpr int32_t kUsualHead = -32;
    // The head is the first layer with texture 0 or 1. If its Y is -20, the sweat sinks by -20 +
    // 32 = 12; a pose without such a layer leaves it at the usual height.
    const auto layers = Body::seb()[pose.seb]->GetSprites(pose.frame);
    const auto head =
        std::ranges::find_if(layers, [](const auto& layer) { return layer.TexId == 0 || layer.TexId == 1; });
    const auto lower = static_cast<float>(head == layers.end() ? 0 : head->Y - kUsualHead);
    (FacesScreenRight(dir) ? Body::SweatR() : Body::SweatL())
        ->Draw(g, x, y + lower, IApplication::TotalFrames() / 5 % 2, -1);
}

// One drawing of one agent.
class Person {
public:
    // The bag starts at the figure itself. DrawParty moves it to the first member, which is why
    // the body has to be drawn before the bag.
    Person(Graphics& g, const Human& person, const Figure& figure)
        : g_(g), person_(person), figure_(figure), bagAt_(figure.at), bagDepth_(figure.depth) {}
    void Draw();

private:
    void DrawAsleep();
    void DrawAwake();
    void DrawAlone(const Pose& pose);
    void DrawParty(Pose pose);
    int32_t BackpackOf(size_t member) const;

    void DrawBag();
    void DrawMarks();

    Graphics& g_;
    const Human& person_;
    // Held by reference, so the Figure must outlive this object, as the local one in DrawPerson
    // does.
    const Figure& figure_;
    PointF bagAt_;  // of whoever holds the bag
    float bagDepth_;
};

void Person::Draw() {
    {
        // The nested blocks set how far each effect reaches: the fade ends after the body, the
        // light after the bag, and the marks are drawn outside both.
        const auto light = InItsLight(g_, person_);
        {
            const auto fade = Fading(g_, person_);
            g_.SetDepth(figure_.depth);
            figure_.isAsleep ? DrawAsleep() : DrawAwake();
        }
        if (ShowsBag(person_, figure_)) DrawBag();
    }
    DrawMarks();
}

// ---- The body

int32_t Person::BackpackOf(size_t member) const {
    constexpr size_t kChild = 2;
    // The child is told by its place as third member, not by its physique_. The others pass their
    // own gender_ on as the backpack, whatever value backpack_ has.
    return person_.backpack_ == -1 || member == kChild ? -1 : person_.groupChara_[member].chara_->gender_;
}

void Person::DrawAlone(const Pose& pose) {
    AppDraw::DrawChara(g_, figure_.at.X, figure_.Raised(figure_.at), pose.seb, pose.frame, person_);
}

void Person::DrawAsleep() {
    // Someone lying down is drawn even when the figure is hidden; in other sleeping poses a hidden
    // figure shows neither body nor Zzz.
    const bool isLying = figure_.pose.Is(Body::SLEEP_D);
    if (figure_.isHidden && !isLying) return;

    const float x = figure_.at.X, y = figure_.Raised(figure_.at);
    const auto huddle = [&](size_t member, float dx, float dy) {
        AppDraw::DrawChara(g_, x + dx, y + dy, figure_.pose.seb, figure_.pose.frame,
                           *person_.groupChara_[member].chara_, Human::Costumes::Plain, nullptr,
                           BackpackOf(member));
    };
    // A party that lies down is shown as one figure. Sitting asleep, its members lean together
    // with small shifts around the same spot.
    if (isLying || person_.groupChara_.size() < 2) {
        DrawAlone(figure_.pose);
    } else if (person_.groupChara_.size() == 2) {
        huddle(1, -2, -1);
        huddle(0, 3, 2);
    } else {
        huddle(1, -4, -2);
        huddle(2, 0, 0);
        huddle(0, 3, 2);
    }
    // Bobs by one pixel: 26 above the feet for frame_ 0 to 19, 27 for 20 to 39, then 26 again.
    R::Game::Zzz()->Draw(g_, x, y - static_cast<float>(26 + person_.frame_ / 20 % 2));
}

bool IsInRain(const Human& person) {
    const bool isPartyOnWall =
        person.groupChara_.size() > 1 && walkers::ModelUnder(person) == ChipModel::ID_WALL;
    // Whatever isn't Sunny counts as rain here.
    if (ui::AppData::GetWeather() == ui::AppData::Weathers::Sunny || isPartyOnWall) return false;
    // Between a door and the bus before it, the way is too short for an umbrella.
    constexpr std::array kStepsOnward{-8.f, 0.f, 1.f};
    return std::ranges::none_of(kStepsOnward, [&](float steps) {
        // Looks 8 steps back, at the spot itself and one step ahead. One indoor cell among them is
        // enough to keep the umbrella shut, while a cell without a model counts as outdoors.
        const auto cell = person.map_().GetCellLocation(person.Position + Step(person.dir_) * steps);
        const ChipModel* model = ChipModel::Find(person.map_().ModelAt(cell.Xi, cell.Yi));
        return model && model->Check(ChipModel::FLAG_INDOOR);
    });
}

void Person::DrawAwake() {
    if (figure_.isHidden) return;
    // A copy, since the umbrella replaces the set but keeps the direction and frame. Poses other
    // than walking and standing stay as they are, even in the rain.
    Pose pose = figure_.pose;
    const bool isWalking = pose.Is(Body::WALK_U);
    if ((isWalking || pose.Is(Body::STAND_U)) && IsInRain(person_))
        pose.seb = BodySet::GetSeb(isWalking ? Body::PARASOL_WALK_U : Body::PARASOL_STAND_U,
                                   BodySet::GetDir(pose.seb));
    person_.groupChara_.size() > 1 ? DrawParty(pose) : DrawAlone(pose);
}

void Person::DrawParty(Pose pose) {
    const ChipModel* model = GroundOf(person_);
    const bool isInLine = model && model->groupLine_;
    const std::vector<Place> places = PlacesOf(person_, figure_.at);
    for (size_t i = 0; i < places.size(); i++) {
        const Character& member = *person_.groupChara_[i].chara_;
        const PointF at = figure_.at + places[i].aside;
        // Depth comes from the ground point, pulled to the party's side of a wall, while the
        // drawing uses `at`. Taking the depth from the drawn spot could sort a member behind a
        // wall that the party stands in front of.
        const float depth = DepthAt(person_, OnThisSide(person_, places[i].ground)) + figure_.nearer;
        g_.SetDepth(depth);
        AppDraw::DrawChara(g_, at.X, figure_.Raised(at), pose.seb, pose.frame, member,
                           isInLine ? Human::Costumes::Plain : person_.costume_, &person_.gadget_,
                           BackpackOf(i));
        if (member.id_ == Character::ID_THIEF) {
            g_.SetDepth(depth + 1);
            DrawSweat(g_, at.X, figure_.Raised(at), pose, person_.dir_);
        }
        if (i > 0) continue;
        // The first member has the bag, and talks to the clerk for all of them.
        bagAt_ = at;
        bagDepth_ = depth;
        // Changed after the first member is drawn, so the reaching hand is that member's alone and
        // those after it stand still.
        if (pose.Is(Body::HAND_U)) pose = {BodySet::GetSeb(Body::STAND_U, person_.dir_), 0};
    }
}

// ---- The bag

void Person::DrawBag() {
    // Four walking frames share three offsets: frames 0 and 2 use the middle one, 1 and 3 the two
    // swings.
    constexpr std::array kPhaseOfStep{0, 1, 0, 2};
    const Pose pose{figure_.pose.seb, Seb::GetRemoveFlipFrame(figure_.pose.frame)};
    // Gets the frame with its flip still in it, unlike `pose`, whose flip is removed so that the
    // frame can be compared and used as an index.
    const int32_t posedDir = BodySet::GetDir(pose.seb, figure_.pose.frame);
    const int32_t dir = posedDir == -1 ? person_.dir_ : posedDir;
    const bool isWalking = pose.Is(Body::WALK_U), isStanding = pose.Is(Body::STAND_U);
    const bool isSuitCase = Human::IsSuitCase(person_.baggage_), isPutDown = person_.putTravelBag_;
    const float depth = bagDepth_ + 0.5f;
    Seb& bag = *Human::GetBaggageSeb(person_.baggage_);

    // In other poses, such as sitting, the bag is left out unless it has been put down.
    if (!isWalking && !isStanding && !isPutDown) return;
    const ChipModel* model = GroundOf(person_);
    if (isPutDown && model && model->type_ == ChipModel::TYPE_BENCH) {
        const PointF at = bagAt_ + Step(dir) * 2.f;
        // Beside the holder's depth this gives -0.5 when facing away and 1.5 otherwise, so the bag
        // on the bench goes behind or in front of the body.
        g_.SetDepth(depth + (FacesAway(dir) ? -1.f : 1.f));
        return bag.Draw(g_, at.X, at.Y, dir == Dir::UP || dir == Dir::DOWN ? 1 : 0, -1);
    }

    PointF offset =
        Human::BAGGAGE_OFFSET[isSuitCase][FacesAway(dir)][isWalking ? kPhaseOfStep[pose.frame & 3] : 0];
    if (isStanding && !isSuitCase && !isPutDown && pose.frame == 1) offset.Y++;  // it breathes out
    // The offsets are stored for one side and mirrored for the other. An X of 5 becomes -5, or -6
    // for a suitcase.
    if (FacesScreenRight(dir)) offset.X = -offset.X - (isSuitCase ? 1.f : 0.f);
    g_.SetDepth(depth + 1);
    bag.Draw(g_, bagAt_.X + offset.X, figure_.Raised(bagAt_) + offset.Y, FacesAway(dir) ? 1 : 0, -1);
}

// ---- Marks

void Person::DrawMarks() {
    constexpr int32_t kBadMood = 2, kGoodMood = 3;
    const PointF& feet = person_.Position;
    // While temperFrame_ still runs, a good temper shows the aura below instead of the icon; the
    // icon can follow once it has run out.
    const bool isGood = person_.temper_ == Human::Temper::Good,
               hasJustCheeredUp = isGood && person_.temperFrame_ > 0;
    // The icon gives way to a speech bubble and to the satisfaction display, which would share the
    // space over the head.
    if (person_.temper_ != Human::Temper::Normal && !hasJustCheeredUp && person_.GetFukidashiId() == -1 &&
        person_.addSatisfactionFrame_ <= 0 && Screens().IsPlayScreenActive()) {
        SetDepth(g_, person_, figure_.at, 1);
        map::DrawAt(g_, *R::Com::Temper(), person_.GetFukidashiPosition() + PointF(0, 0, 3),
                    isGood ? kGoodMood : kBadMood);
    }
    if (hasJustCheeredUp || person_.Check(Human::FLAG_FIRE)) {
        // Two back in depth, so that the aura glows behind the body.
        SetDepth(g_, person_, feet, -2);
        R::Com::Aura()->Draw(g_, feet.X, figure_.Raised(feet), IApplication::TotalFrames() / 2 % 2, -1);
    }
    if (person_.Check(Human::FLAG_BOARDING_ANNOUNCE)) {
        SetDepth(g_, person_, feet, 1);
        DrawSweat(g_, feet.X, figure_.Raised(feet), figure_.pose, person_.dir_);
    }
}

void DrawFace(Graphics& g, const Human& person, const Figure& figure) {
    if (figure.isHidden) return;
    SetDepth(g, person, person.Position);
    AppDraw::DrawResident(g, ToInt(person.Position.X),
                          ToInt(person.Position.Y - static_cast<float>(person.GetFloorHeight())),
                          figure.pose.seb, figure.pose.frame, person.Character());
}

}  // namespace

void draw::DrawPerson(Graphics& g, const Human& person) {
    const Figure figure(person);
    if (figure.isOnlyFace) return DrawFace(g, person, figure);
    Person(g, person, figure).Draw();
}

void Human::DrawChara(Graphics& g, int32_t x, int32_t y) const {
    const data::Character* chara = GetCharacter();
    if (!chara) return;
    // Takes the pose the person has now but draws it at the given point, without the bag, marks,
    // light or party places that DrawPerson adds.
    const Figure figure(*this);
    const Pose& pose = figure.pose;
    if (figure.isOnlyFace) return AppDraw::DrawResident(g, x, y, pose.seb, pose.frame, *chara);
    AppDraw::DrawChara(g, static_cast<float>(x), static_cast<float>(y), pose.seb, pose.frame, *this);
}

Ref<Seb> Human::GetBaggageSeb(Baggages baggage) {
    constexpr std::array kSets{R::Bag::HUKURO, R::Bag::SUITCASE, R::Bag::BAG, R::Bag::SUITCASE2};
    const auto kind = static_cast<size_t>(baggage);
    // kSets is indexed by the value of Baggages, so its order must match that enum. Values outside
    // it give null; a negative one turns into a huge size_t and is caught by the same test.
    return kind < kSets.size() ? R::Bag::seb()[kSets[kind]] : nullptr;
}

void Human::GetBaggageSeb(Ref<Seb>& seb, int32_t& frame) const {
    seb = GetBaggageSeb(baggage_);
    frame = 0;
}

}  // namespace tarnwick::game
