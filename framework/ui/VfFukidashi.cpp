/*
 * Keeps a list of balloon looks and turns a look, from the list or made up on the spot, into a
 * balloon that is drawn at once or put into a world as an object. The public overloads pack their
 * arguments into a FukidashiData or look one up; the private Show and Add do the work. Both get
 * their balloon from Make, which passes it to OnMakeBalloon of the one instance. List and instance
 * are static, so all callers share them until Reset, and an entry must be registered before its id
 * is used.
 */
#include "framework/ui/VfFukidashi.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/Balloon.h"
#include "base/teskel/ui/text/Font.h"
#include "framework/R/Framework/Component.h"
#include "framework/VeltoEngine.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/objects/BalloonObject.h"

namespace tarnwick::velto::framework::ui {

using teskel::ui::Seb;
using world::objects::BalloonObject;
using world::objects::BalloonStyle;

namespace {

// Id -1 marks a look that isn't in the list; Append replaces it. The text must not be null, since
// Make takes a null text for a picture.
VfFukidashi::FukidashiData Words(const String& text, int32_t color, BalloonStyle style,
                                 int32_t priority = 0) {
    return {.Id = -1, .Text = text, .Color = color, .Priority = priority, .Style = style};
}

// Text stays null, and that alone tells Make to build a picture.
VfFukidashi::FukidashiData Picture(const Ref<Seb>& seb, int32_t frame, BalloonStyle style,
                                   int32_t priority = 0) {
    return {.Id = -1, .Seb = seb, .Frame = frame, .Priority = priority, .Style = style};
}

}  // namespace

Ref<VfFukidashi> VfFukidashi::instance_;
std::vector<VfFukidashi::FukidashiData> VfFukidashi::fukidashiList_;

const TypeInfo& VfFukidashi::Type() {
    static const TypeInfo type = TypeInfo::Class<VfFukidashi>(u"velto.framework.ui.VfFukidashi");
    return type;
}

const Ref<VfFukidashi>& VfFukidashi::GetInstance() {
    // Made on first use, and again on the first use after Reset.
    if (!instance_) instance_ = VeltoEngine::Types::Fukidashi.Create();
    return instance_;
}

// Ids start at 0 again afterwards, so an id kept from before may name another entry or none.
void VfFukidashi::Reset() {
    instance_ = nullptr;
    fukidashiList_.clear();
}

// ---- The entries

int32_t VfFukidashi::Append(FukidashiData entry) {
    // The id is the index that the entry is about to get: the third entry gets 2. Get relies on
    // this, so entries must not be reordered or taken out singly.
    entry.Id = GetSize();
    fukidashiList_.push_back(std::move(entry));
    return fukidashiList_.back().Id;
}

int32_t VfFukidashi::Regist(const String& text, int32_t color, Styles style, int32_t priority) {
    return Append(Words(text, color, style, priority));
}

int32_t VfFukidashi::Regist(const Ref<Seb>& seb, int32_t frame, Styles style, int32_t priority) {
    return Append(Picture(seb, frame, style, priority));
}

// An entry with neither text nor sprite. Make passes the null Seb and frame 0 to PictureBalloon,
// and OnMakeBalloon can tell the entry by its id when it is added to a world.
int32_t VfFukidashi::Regist(Styles style, int32_t priority) {
    return Append(Picture(nullptr, 0, style, priority));
}

// The reference points into the vector, so it may be used only until the next Regist or Reset. The
// Show and Add that take an id come through here and fail on a bad one.
const VfFukidashi::FukidashiData& VfFukidashi::Get(int32_t id) {
    if (id < 0 || id >= GetSize()) ThrowIndexOutOfRange(id, GetSize());
    return fukidashiList_[static_cast<size_t>(id)];
}

// Unlike Get, accepts any id. A picture entry gives null as well.
String VfFukidashi::GetText(int32_t id) {
    return id >= 0 && id < GetSize() ? Get(id).Text : String();
}

// ---- Balloons

Ref<teskel::ui::Balloon> VfFukidashi::Make(const FukidashiData& look, const Value& arg) {
    const Ref<Balloon> balloon = look.Text.IsNull() ? BalloonObject::PictureBalloon(look.Seb, look.Frame)
                                                    : New<Balloon>(look.Text, look.Color);
    // Runs after the balloon is built and before it is drawn or added, so the hook can still
    // change it.
    GetInstance()->OnMakeBalloon(*balloon, look.Id, arg);
    return balloon;
}

Ref<teskel::ui::Balloon> VfFukidashi::Show(Graphics& g, const teskel::type::Point& at, FukidashiData look,
                                           int32_t time, const Value& arg) {
    // look is a copy, so the entry in the list keeps its id.
    look.Id = -1;
    const Ref<Balloon> balloon = Make(look, arg);
    BalloonObject::Show(g, at.X, at.Y, at.H, *balloon, look.Style, time);
    return balloon;
}

Ref<teskel::ui::Balloon> VfFukidashi::Show(Graphics& g, int32_t x, int32_t y, int32_t h, const String& text,
                                           int32_t color, Styles style, int32_t time, const Value& arg) {
    return Show(g, {x, y, h}, Words(text, color, style), time, arg);
}

Ref<teskel::ui::Balloon> VfFukidashi::Show(Graphics& g, int32_t x, int32_t y, int32_t h, const Ref<Seb>& seb,
                                           int32_t sebFrame, Styles style, int32_t time, const Value& arg) {
    return Show(g, {x, y, h}, Picture(seb, sebFrame, style), time, arg);
}

Ref<teskel::ui::Balloon> VfFukidashi::Show(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t id,
                                           int32_t time, const Value& arg) {
    return Show(g, {x, y, h}, Get(id), time, arg);
}

void VfFukidashi::ShowSideFukidashi(Graphics& g, int32_t x, int32_t y, int32_t width, const String& text) {
    // The strip starts 3 above y, and the text keeps 9 free on its left and 6 on its right: a
    // width of 100 leaves it 85. No Balloon is made, so the hook isn't called.
    constexpr int32_t kLineHeight = 12, kAbove = 3, kLeft = 9, kRight = 6;
    R::Framework::Component::SideFukidashi()->DrawHorizontalLayer(g, x, y - kAbove, width, 0, 0);
    // Centres the font in a line of 12: a font 10 high starts 1 below y, one 15 high starts 1.5
    // above it.
    const float top = y + (kLineHeight - g.GetFont().GetHeight()) * 0.5f;
    g.DrawText(text, x + kLeft, top, width - kLeft - kRight, Graphics::ANCHOR_LEFT);
}

void VfFukidashi::SetBorder(float left, float right, float top, float bottom) {
    Balloon::SetBorder(left, right, top, bottom);
}

Ref<BalloonObject> VfFukidashi::Add(WorldComponent& world, const FukidashiData& look, int32_t length,
                                    int32_t delay, const Value& arg) {
    // The look goes to Make with its id unchanged, unlike in Show. The style isn't part of the
    // balloon and is passed on separately.
    const auto balloon = New<BalloonObject>(*Make(look, arg), length, delay, look.Style);
    // Read once, at the moment of adding.
    balloon->playingOnly_ = world.IsPlaying();
    return world.Add(balloon);
}

Ref<BalloonObject> VfFukidashi::Add(WorldComponent& world, const String& text, int32_t length, int32_t delay,
                                    int32_t color, Styles style, const Value& arg) {
    return Add(world, Words(text, color, style), length, delay, arg);
}

Ref<BalloonObject> VfFukidashi::Add(WorldComponent& world, const Ref<Seb>& seb, int32_t sebFrame,
                                    int32_t length, int32_t delay, Styles style, const Value& arg) {
    return Add(world, Picture(seb, sebFrame, style), length, delay, arg);
}

Ref<BalloonObject> VfFukidashi::Add(WorldComponent& world, int32_t id, int32_t length, int32_t delay,
                                    const Value& arg) {
    return Add(world, Get(id), length, delay, arg);
}

}  // namespace tarnwick::velto::framework::ui
