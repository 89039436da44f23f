/*
 * Keeps the markers of the tutorial in the order they were added and decides which one is shown.
 * Add and the Remove overloads change the list and then call UpdateVisibility, which drops dead
 * markers and settles the show_ flags; the IsShow family only reads the result. Finding, removing
 * and asking for the shown marker share the Marker predicates and so the same matching rules. The
 * kinds with their flags are in a static table common to all guides, while the markers belong to
 * one guide and are saved with it.
 */
#include "framework/ui/VfTouchGuide.h"

#include <algorithm>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/R/Framework/Component.h"

namespace tarnwick::velto::framework::ui {

using teskel::util::StreamUtil;
using Ints = VfTouchGuide::Ints;

namespace {

// A null array contains nothing.
bool Contains(const Ints& numbers, int32_t number) {
    return !numbers.IsNull() && std::ranges::count(numbers, number) > 0;
}

auto Marker(int32_t id) {
    // -1 matches nothing, not even a marker with that id, because GetShowId returns -1 when none
    // is shown.
    return [id](const TouchGuideItem& item) { return id != -1 && item.id_ == id; };
}

auto Marker(int32_t id, int32_t arg) {
    return [id, arg](const TouchGuideItem& item) { return Marker(id)(item) && Contains(item.args_, arg); };
}

auto Marker(int32_t id, const Ints& args) {
    return [id, args](const TouchGuideItem& item) {
        if (!Marker(id)(item)) return false;
        // Elements are compared in order, so {1, 2} doesn't match {2, 1}. If either array is null,
        // only two nulls match, and the element comparison is never reached.
        return args.IsNull() || item.args_.IsNull() ? args == item.args_
                                                    : std::ranges::equal(args, item.args_);
    };
}

auto Marker(const Ints& ids) {
    return [ids](const TouchGuideItem& item) { return Contains(ids, item.id_); };
}

// Add stores an empty array in place of null. Add and IsShowFlag bring their argument into the
// same form before comparing, or a null would not match the stored array.
Ints OrEmpty(const Ints& args) {
    return args.IsNull() ? Ints(0) : args;
}

}  // namespace

int32_t VfTouchGuide::Regist(int32_t id, int32_t flag) {
    // The first registration wins: a second one with the same id leaves the flag as it was.
    if (!GetData(id)) data_.push_back({id, flag});
    return id;
}

// The pointer goes into the vector, so it may be used only until the next Regist.
const VfTouchGuide::Data* VfTouchGuide::GetData(int32_t id) {
    const auto found = std::ranges::find(data_, id, &Data::Id);
    return found == data_.end() ? nullptr : &*found;
}

const TypeInfo& VfTouchGuide::Type() {
    static const TypeInfo type = TypeInfo::Class<VfTouchGuide>(u"velto.framework.ui.VfTouchGuide");
    return type;
}

// ---- Markers

void VfTouchGuide::Add(int32_t id, const Ints& args, bool prioritize) {
    // A second Add with the same id and arguments changes neither the count nor the priority of
    // the marker. The same id with other arguments is a marker of its own.
    if (IsExist(id, OrEmpty(args))) return;
    items_.push_back({.id_ = id, .count_ = makeCount_++, .args_ = OrEmpty(args), .prioritize_ = prioritize});
    UpdateVisibility();
}

template <class Matches>
void VfTouchGuide::RemoveIf(Matches matches) {
    // If this takes the shown marker away, no show_ is set any more, and UpdateVisibility picks a
    // successor.
    std::erase_if(items_, matches);
    UpdateVisibility();
}

void VfTouchGuide::Remove(int32_t id) {
    RemoveIf(Marker(id));
}

void VfTouchGuide::Remove(int32_t id, int32_t arg) {
    RemoveIf(Marker(id, arg));
}

void VfTouchGuide::Remove(int32_t id, const Ints& args) {
    RemoveIf(Marker(id, args));
}

bool VfTouchGuide::IsExist(int32_t id) const {
    return std::ranges::any_of(items_, Marker(id));
}

bool VfTouchGuide::IsExist(int32_t id, int32_t arg) const {
    return std::ranges::any_of(items_, Marker(id, arg));
}

bool VfTouchGuide::IsExist(int32_t id, const Ints& args) const {
    return std::ranges::any_of(items_, Marker(id, args));
}

bool VfTouchGuide::IsExist(const Ints& ids) const {
    return std::ranges::any_of(items_, Marker(ids));
}

Ints VfTouchGuide::GetArgs(int32_t id) const {
    // The first is the oldest, since new markers go to the end and removal keeps the order.
    const auto found = std::ranges::find_if(items_, Marker(id));
    return found == items_.end() ? nullptr : found->args_;
}

Ints VfTouchGuide::GetList() const {
    // An id is repeated for each marker that has it.
    const Ints ids(static_cast<int32_t>(items_.size()));
    std::ranges::transform(items_, ids.begin(), &TouchGuideItem::id_);
    return ids;
}

// ---- The shown one

const TouchGuideItem* VfTouchGuide::Shown() const {
    const auto found = std::ranges::find_if(items_, &TouchGuideItem::show_);
    return found == items_.end() ? nullptr : &*found;
}

template <class Matches>
bool VfTouchGuide::Shows(Matches matches) const {
    // With nothing shown the predicate isn't called and the answer is false.
    return Shown() && matches(*Shown());
}

bool VfTouchGuide::IsShow(int32_t id) const {
    return Shows(Marker(id));
}

bool VfTouchGuide::IsShow(int32_t id, int32_t arg) const {
    return Shows(Marker(id, arg));
}

bool VfTouchGuide::IsShow(int32_t id, const Ints& args) const {
    return Shows(Marker(id, args));
}

bool VfTouchGuide::IsShow(const Ints& ids) const {
    return Shows(Marker(ids));
}

bool VfTouchGuide::IsShowFlag(int32_t flag) const {
    // A kind that was never registered gives false. One common bit is enough: a kind with flag 6
    // answers to 4.
    const Data* kind = Shown() ? GetData(Shown()->id_) : nullptr;
    return kind && (kind->Flag & flag) != 0;
}

bool VfTouchGuide::IsShowFlag(int32_t flag, const Ints& args) const {
    return IsShowFlag(flag) && IsShow(GetShowId(), OrEmpty(args));
}

int32_t VfTouchGuide::GetShowId() const {
    return Shown() ? Shown()->id_ : -1;
}

Ints VfTouchGuide::GetShowArgs() const {
    return Shown() ? Shown()->args_ : nullptr;
}

void VfTouchGuide::UpdateVisibility() {
    // Has to come first: erasing moves the elements, so pointers taken before it would no longer
    // fit.
    std::erase_if(items_, [this](const TouchGuideItem& item) { return !IsAlive(item.id_, item.args_); });
    if (items_.empty()) return;
    // Pairs compare the priority first and the count second. Of the normal markers 3 and 5 and a
    // prioritized 4, the 4 is chosen; without it, the 5.
    const TouchGuideItem* next = &*std::ranges::max_element(
        items_, {}, [](const TouchGuideItem& item) { return std::pair(item.prioritize_, item.count_); });
    // The shown marker gives way only if it is normal and the candidate is prioritized. While 3 is
    // shown, a newer normal 5 has to wait, but the prioritized 4 takes over at once.
    if (const TouchGuideItem* shown = Shown(); shown && (shown->prioritize_ || !next->prioritize_))
        next = shown;
    for (TouchGuideItem& item : items_)
        item.show_ = &item == next;
}

void VfTouchGuide::DrawTouchGuide(teskel::ui::Graphics& g, int32_t x, int32_t y) {
    constexpr float kScale = 0.67f;
    teskel::ui::Seb& finger = *R::Framework::Component::TouchGuide();
    // The scale is tied to this object, which has to stay in scope until the finger is drawn.
    const auto scaled = teskel::ui::pushed::Scale(g, kScale);
    // Wraps the running frame count into the animation: with a length of 30, a count of 65 draws
    // frame 5.
    finger.Draw(g, x, y, Mod(teskel::ui::IApplication::TotalFrames(), finger.Length()), -1);
}

// ---- The save

void VfTouchGuide::Serialize(java::io::OutputStream& stream) const {
    // Deserialize reads the same fields in the same order, so a change here has to be made there
    // too.
    StreamUtil::WriteInt(stream, makeCount_);
    StreamUtil::WriteInt(stream, showFrames_);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(items_.size()));
    for (const TouchGuideItem& item : items_) {
        StreamUtil::WriteInt(stream, item.id_);
        StreamUtil::WriteBoolean(stream, item.show_);
        StreamUtil::WriteInt(stream, item.count_);
        StreamUtil::WriteArray(stream, item.args_);
        StreamUtil::WriteBoolean(stream, item.prioritize_);
    }
}

void VfTouchGuide::Deserialize(java::io::InputStream& stream) {
    // The least a marker takes: two ints, two booleans and the length of an empty array, 4 + 4 + 1
    // + 1 + 4.
    constexpr int32_t kLeastBytes = 14;
    // Everything is read into locals, and the members are replaced only after the last read, so an
    // exception halfway changes nothing.
    const int32_t makeCount = StreamUtil::ReadInt(stream);
    const int32_t showFrames = StreamUtil::ReadInt(stream);
    std::vector<TouchGuideItem> items(StreamUtil::ReadCount(stream, kLeastBytes));
    for (TouchGuideItem& item : items) {
        item.id_ = StreamUtil::ReadInt(stream);
        item.show_ = StreamUtil::ReadBoolean(stream);
        item.count_ = StreamUtil::ReadInt(stream);
        item.args_ = StreamUtil::ReadArray<Ints>(stream);
        item.prioritize_ = StreamUtil::ReadBoolean(stream);
    }
    // Counting goes on from the saved value, so new markers are newer than the loaded ones. The
    // show_ flags are those of the record; UpdateVisibility doesn't run here.
    makeCount_ = makeCount;
    showFrames_ = showFrames;
    items_ = std::move(items);
}

}  // namespace tarnwick::velto::framework::ui
