/*
 * Keeps a table of records indexed by sprite set and answers from it which set shows a pose in
 * another direction and which frame is due after a number of steps. The constructor of the derived
 * class fills it, and Add stamps each record with the group that is open at that moment. Sets
 * without a record fall back to a default one, so most questions about them still get an answer.
 */
#include "framework/ui/SebSet.h"

#include <algorithm>

#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::framework::ui {

using teskel::type::Dir;

void SebSetBase::Add(int32_t seb, int32_t speed, int32_t dir, const Array<int32_t>& option) {
    // Sets may be added in any order. Adding set 5 to an empty table makes six slots, and the five
    // before it stay empty, which Has reports as missing.
    if (seb >= std::ssize(records_)) records_.resize(seb + 1);
    records_.at(seb) = Record{seb, speed, dir, group_, option};
}

bool SebSetBase::Has(int32_t seb) const {
    return seb >= 0 && seb < std::ssize(records_) && records_[seb];
}

const SebSetBase::Record& SebSetBase::RecordOf(int32_t seb) const {
    static const Record none;
    return Has(seb) ? *records_[seb] : none;
}

bool SebSetBase::AreOnePose(int32_t seb1, int32_t seb2) const {
    // Group -1 means no group, so two sets outside any group are not one pose merely because both
    // hold -1.
    return seb1 == seb2 || (Has(seb1) && Has(seb2) && records_[seb1]->group_ != -1 &&
                            records_[seb1]->group_ == records_[seb2]->group_);
}

// Searches the table from set 0 upwards, so the lowest set wins if a group has two with the same
// direction.
int32_t SebSetBase::Turned(int32_t seb, int32_t dir) const {
    const Record& given = RecordOf(seb);
    if (given.group_ == -1 || given.dir_ == dir) return seb;
    for (const std::optional<Record>& other : records_)
        if (other && other->group_ == given.group_ && other->dir_ == dir) return other->seb_;
    return seb;
}

int32_t SebSetBase::FramesOf(int32_t seb) const {
    return GetResource()->seb[seb]->Length();
}

int32_t SebSetBase::FrameAt(int32_t seb, int32_t steps, bool loop) const {
    if (!Has(seb)) return steps;
    // With speed 4, 13 steps give frame 3. In a set of 3 frames that becomes 0 when looping and 2,
    // the last one, when not. Speed 0 stands still on frame 0.
    const int32_t speed = records_[seb]->speed_, frame = speed == 0 ? 0 : steps / speed;
    const Ref<teskel::ui::ResourceManager> resource = GetResource();
    if (!resource) return frame;
    const int32_t frames = resource->seb[seb]->Length();
    if (!loop) return std::min(frame, frames - 1);
    return frames == 0 ? frame : frame % frames;
}

// On the isometric screen a mirror swaps up with left, and right with down.
int32_t SebSetBase::DirAt(int32_t seb, int32_t frame) const {
    const int32_t dir = RecordOf(seb).dir_;
    // The test for -1 comes first, or a set without a direction would be given one by the
    // subtraction.
    return dir != -1 && teskel::ui::Seb::IsFlipFrame(frame) ? Dir::LEFT - dir : dir;
}

}  // namespace tarnwick::velto::framework::ui
