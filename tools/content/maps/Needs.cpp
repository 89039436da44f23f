/*
 * Compares the models of a folder with what the game asks of its facilities and returns the gaps
 * as sentences. CheckFacilities takes for each model its demands from NeedsOf and the first frame
 * set of its plan, if there is one, and an Inspection adds what is lacking to a common list.
 * Nothing stops at the first gap, so a single run reports them together. The ids are looked up
 * among the ChipModel records, so the models must come from that table.
 */
#include "tools/content/maps/Needs.h"

#include <algorithm>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/data/ChipObject.h"
#include "game/data/facilities/ChipModel.h"

namespace tarnwick::content {
namespace {

using chips::Dir;
using chips::data::FrameSet;
using M = data::ChipModel;

constexpr int32_t kSome = 0;                  // places of a group: one or more
constexpr int32_t kAnyWay = -1, kFixed = -2;  // instead of a direction

// The defaults ask for nothing: no places, no objects, frame 0, no size and any direction. A row
// in ListNeeds can therefore leave out its last fields.
struct Needs {
    int32_t model = -1;
    std::vector<int32_t> places;  // of each group
    // For each the last frame that it is given; 0 when it is only shown or moved.
    std::vector<int32_t> objects;
    int32_t lastFrame = 0;     // that the game draws of the model's own set
    chips::Size size{0, 0};    // where the game's measures fit no other
    int32_t facing = kAnyWay;  // of frame 0; the other direction is its mirror
};

// A row follows the order of the fields. The security check, for example, wants exactly 1 place in
// group 0 and kSome in group 1, six objects of which the last three have frames up to 10, 13 and
// 16, frame 5 in its own set, 3 x 1 cells, and a frame 0 that faces down.
std::vector<Needs> ListNeeds() {
    return {
        {M::ID_ENTRANCE, {kSome, kSome}, {0, 0}, 0, {2, 1}, Dir::UP},
        {M::ID_BOARDING_GATE, {kSome}, {0, 0, 4, 27}, 0, {1, 2}, Dir::UP},
        {M::ID_BOARDING_EXIT, {}, {2}, 0, {1, 1}, Dir::UP},
        {M::ID_CHECKIN_COUNTER, {kSome}, {4}, 0, {}, Dir::UP},
        {M::ID_ARRIVAL_COUNTER, {kSome}, {3}, 0, {}, Dir::DOWN},
        {M::ID_SECURITY_CHECK, {1, kSome}, {0, 0, 0, 10, 13, 16}, 5, {3, 1}, Dir::DOWN},
        {M::ID_IMMIGRATION, {kSome}, {7}, 0, {}, Dir::RIGHT},
        {M::ID_BELT_CONVEYOR, {kSome}, {0}, 0, {2, 2}, Dir::RIGHT},
        {M::ID_POLICE, {}, {0}, 0, {1, 1}, Dir::DOWN},
        {M::ID_SPOT, {}, {}, 2, {2, 2}},
        {M::ID_HANGAR, {}, {}, 0, {2, 2}},
        {M::ID_LABO, {}, {}, 1},
        {M::ID_PARKING, {kSome, kSome, kSome, kSome}, {5, 10}, 0, {3, 3}, kFixed},

        {M::ID_CAFE, {kSome, 2}, {0, 0, 6}},
        {M::ID_RESTAURANT, {2, 2}, {}, 4, {}, kFixed},
        {M::ID_BAR, {2}, {4}, 0, {}, kFixed},
        {M::ID_SUSHI, {2}, {0, 0, 8}},
        {M::ID_DINING, {kSome, kSome, 2, 2}, {}, 0, {}, kFixed},
        {M::ID_BENTO, {kSome}, {4, 6}},
        {M::ID_SWEETS, {kSome}, {5}},

        {M::ID_GIFT_SHOP, {kSome, 1}, {6}},
        {M::ID_BOOK_STORE, {kSome, 1}, {0, 5}},
        {M::ID_GODDS_STORE, {kSome, 1}, {5}},
        {M::ID_BOUTIQUE, {kSome, 1}, {5}},
        {M::ID_ELECTRO_SHOP, {kSome, 1}, {5}},
        {M::ID_DRUG_STORE, {kSome}, {6}},

        {M::ID_O2CAPSULE, {kSome}, {0, 4, 0}},
        {M::ID_GOLF_SIM, {kSome}, {13, 22, 29}},
        {M::ID_FLIGHT_SIM, {2}, {8, 3, 6}},
        {M::ID_THEATER_ROOM, {kSome}, {0, 3, 5}},  // two scenes at least: the film never repeats the last one
        {M::ID_BATH, {kSome}, {}, 0, {}, Dir::DOWN},
        {M::ID_FOOT_BATH, {kSome}, {}, 0, {}, Dir::LEFT},
        {M::ID_DECK, {kSome}, {}, 0, {1, 1}, Dir::UP},

        {M::ID_TOILET, {kSome, kSome}, {}},
        {M::ID_INFOMATION, {kSome}, {5}, 7},
        {M::ID_COINLOCKER, {kSome, kSome}, {}},
        {M::ID_RENTAL, {kSome}, {5}},
        {M::ID_POST, {2}, {6}},
        {M::ID_SHOESHINE, {kSome, kSome}, {0, 11}},
        {M::ID_BEAUTY_SALON, {kSome}, {6, 0}},
        {M::ID_SALON, {kSome}, {10, 3, 0}},
    };
}

Needs NeedsOf(const M& record, const std::vector<Needs>& list) {
    // Guest rooms are told by their type and come before the search, so a row for one of them in
    // the list would have no effect.
    if (record.type_ == M::TYPE_GUEST_ROOM) return {record.id_, {kSome}, {0, 0, 0, 0}, 0, {}, Dir::RIGHT};
    const auto found = std::ranges::find(list, record.id_, &Needs::model);
    if (found != list.end()) return *found;
    Needs plain;
    // A model without a row needs one group of places if it has the visit flag or is a bench.
    // Otherwise nothing is asked of it, and it can do without a plan.
    if (record.Check(M::FLAG_VISIT) || record.type_ == M::TYPE_BENCH) plain.places = {kSome};
    return plain;
}

class Inspection {
public:
    // Keeps references only, so it must not outlive its arguments. CheckFacilities makes one for
    // each model and drops it in the same statement.
    Inspection(const Models& models, const Model& model, std::vector<std::string>& complaints)
        : models_(models), model_(model), complaints_(complaints) {}

    void Run(const Needs& needs, const FrameSet* plan) {
        // `plan` is null for a model without one. Each group and object asked for is then
        // reported, while frames, direction and size are checked as usual.
        CheckPlaces(needs.places, plan);
        CheckObjects(needs.objects, plan);
        CheckFrame(model_.set, needs.lastFrame);
        CheckFacing(needs.facing);
        if (needs.size.Width > 0 && needs.size != model_.size)
            Lacks("a size of " + Text(needs.size.Width) + " x " + Text(needs.size.Height));
    }

private:
    static std::string Text(int64_t number) { return std::to_string(number); }
    void Lacks(const std::string& what) { complaints_.push_back(model_.name + " needs " + what); }

    void CheckPlaces(const std::vector<int32_t>& places, const FrameSet* plan) {
        for (int32_t group = 0; group < std::ssize(places); group++) {
            // For kSome it is enough that the plan has the group. With {kSome, 2} and groups of 3
            // and 1 places, only group 1 is reported, as needing exactly 2.
            if (!plan || group >= std::ssize(plan->UsageNodes())) {
                Lacks("a place to stay in group " + Text(group));
            } else if (places[group] != kSome && places[group] != std::ssize(plan->UsageNodes()[group])) {
                Lacks("exactly " + Text(places[group]) + " to stay in group " + Text(group));
            }
        }
    }

    void CheckObjects(const std::vector<int32_t>& lastFrames, const FrameSet* plan) {
        for (int32_t number = 0; number < std::ssize(lastFrames); number++) {
            if (!plan || number >= std::ssize(plan->Objects)) {
                Lacks("object " + Text(number));
                continue;
            }
            const int32_t set = plan->Objects[number]->Seb;
            // An object whose set is -1 takes its frames from the model's own set.
            CheckFrame(set == -1 ? model_.set : set, lastFrames[number]);
        }
    }

    void CheckFrame(int32_t set, int32_t frame) {
        // Frame 0 makes no demand and passes even without a sprite set. Frames count from 0, so a
        // last frame of 4 takes a set of at least 5. The test for -1 has to come first, as
        // frameCount isn't meant to be asked about it.
        if (frame > 0 && (set == -1 || frame >= models_.frameCount(set))) Lacks("frame " + Text(frame));
    }

    void CheckFacing(int32_t facing) {
        static constexpr const char* kWords[] = {"up", "right", "down", "left"};
        if (facing == kAnyWay) return;
        if (facing == kFixed) {
            // Frames holds -1 for a direction that the model can't face. At least three of the
            // four must be -1, which leaves one direction at most. A model without a rotation
            // passes too.
            if (model_.rotation && std::ranges::count(model_.rotation->Frames, -1) < Dir::END - 1)
                Lacks("to stay as it is: what the game draws on it isn't turned");
            return;
        }
        // Mirroring swaps up with left and right with down, and the numbers of each pair add up to
        // LEFT: 3 - 0 = 3 and 3 - 1 = 2.
        const int32_t mirror = Dir::LEFT - facing;
        // The wanted direction must show frame 0 itself. Its mirror may be absent or show frame 0
        // flipped, and the other two directions aren't looked at. A model without a rotation is
        // reported before Frames is read.
        if (!model_.rotation || model_.rotation->Frames[facing] != 0 ||
            (model_.rotation->Frames[mirror] != -1 &&
             model_.rotation->Frames[mirror] != velto::teskel::ui::Seb::FLIP_FRAME)) {
            Lacks(std::string("rotation ") + kWords[facing] + " 0, and at most " + kWords[mirror] + " 10000");
        }
    }

    const Models& models_;
    const Model& model_;
    std::vector<std::string>& complaints_;
};

}  // namespace

std::vector<std::string> CheckFacilities(const Models& models, const Plans& plans) {
    const std::vector<Needs> list = ListNeeds();
    std::vector<std::string> complaints;
    // byName is sorted, so the complaints come in the order of the models' names.
    for (const auto& [name, model] : models.byName) {
        const auto plan = plans.find(model.id);
        Inspection(models, model, complaints)
            .Run(NeedsOf(M::Get(model.id), list),
                 plan == plans.end() ? nullptr : &plan->second->Frames.front());
    }
    return complaints;
}

}  // namespace tarnwick::content
