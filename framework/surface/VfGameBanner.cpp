/*
 * Picks a banner at random from the pack, shows it in the middle of a black strip and replaces it
 * after a time. Draw drives everything: it starts the advertisement, loads the next banner when
 * one is due and registers the touch area. Once the advertisement is loaded or the strip lies
 * below the screen, Draw gives the picture up. An index into FILENAMES links the choice, the
 * picture and the click.
 */
#include "framework/surface/VfGameBanner.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/form/FormManager.h"
#include "host/Seed.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::VfFormBase;
using java::lang::JSystem;
using teskel::ad::AdMobView;
using teskel::io::Storage;
using teskel::ui::Graphics;

namespace {

constexpr std::u16string_view FILENAMES[] = {
    u"friend_banner_00.png", u"ad_off_banner_00.png", u"house_banner_00.png", u"house_banner_01.png",
    u"house_banner_02.png",  u"house_banner_03.png",  u"house_banner_04.png"};
// These are positions in FILENAMES, so the order of the names must stay in step with them.
constexpr int32_t kFriend = 0, kAdsOff = 1, kFirstOfHouse = 2;
constexpr int64_t kShownMillis = 20'000;
constexpr int64_t kOwnMillis = 10'000;  // before the advertisers are asked
constexpr int32_t kArea = 0;

String ReadText(const Bytes& file) {
    // Null is tested before the bytes are read. A byte order mark at the start is cut off, so it
    // doesn't become part of the text.
    if (file.IsNull()) ThrowNullReference();
    const String text = String::FromUtf8(std::string(file.begin(), file.end()));
    return text.StartsWith(u"\uFEFF") ? text.Substring(1) : text;
}

}  // namespace

const TypeInfo& VfGameBanner::Type() {
    static const TypeInfo type = TypeInfo::Class<VfGameBanner>(u"velto.framework.surface.VfGameBanner");
    return type;
}

VfGameBanner::VfGameBanner()
    : showBeginTime_(JSystem::CurrentTimeMillis()), random_(host::Seed::NextForShow()) {
    // The newest banner becomes the instance. The destructor clears the pointer only if it still
    // means this object, so an older one that goes later doesn't erase its successor.
    instance_ = this;
}

VfGameBanner::~VfGameBanner() {
    if (instance_ == this) instance_ = nullptr;
}

bool VfGameBanner::Visible() const {
    const AdMobView* advert = AdMobView::GetAdMobView();
    return y_ < teskel::ui::IApplication::GetHeight() && !(advert && advert->IsLoad());
}

// The friend's banner comes first. The offer to switch off advertisements is only shown when the player has
// begun a game.
bool VfGameBanner::MayFollow(int32_t index) const {
    // Without a picture only the friend's banner qualifies. While one is shown, any other may
    // follow it, the friend's included.
    if (index == current_ || (index != kFriend && !image_)) return false;
    const auto beforeGame = [](const VfFormBase& form) { return form.FormStyle < form::FormStyles::Game; };
    return index != kAdsOff || !form::FormManager::GetInstance().FindFromTop<VfFormBase>(beforeGame);
}

void VfGameBanner::Load() {
    try {
        const teskel::util::JarInflater pack(Storage::Read(Storage::MEDIA_RESOURCE, u"banner.dat"));
        friendBanner_ = ReadText(pack.GetData(u"friend_banner.txt"));
        std::vector<int32_t> candidates;
        for (int32_t index = 0; index < std::ssize(FILENAMES); index++)
            if (MayFollow(index) && pack.Exist(String(FILENAMES[index]))) candidates.push_back(index);
        // The candidates are gathered before this, because MayFollow reads the current index and
        // picture that Unload resets.
        Unload();
        if (candidates.empty()) return;
        // The remainder can be negative, hence the absolute value: with five candidates -7 gives
        // -2 and so index 2.
        current_ = candidates[std::abs(random_.NextInt() % std::ssize(candidates))];
        image_ = teskel::ui::Image::Load(pack.GetData(String(FILENAMES[current_])));
        currentBeginTime_ = JSystem::CurrentTimeMillis();
    } catch (const std::exception&) {
        Unload();
    }
}

void VfGameBanner::Unload() {
    if (image_) image_->Dispose();
    image_ = nullptr;
    // With -1 no index counts as the current one, so the friend's banner may come again.
    current_ = -1;
}

void VfGameBanner::Draw(Graphics& g) {
    if (!Visible() || Config::TESKEL_EDITOR) return Unload();
    const int64_t now = JSystem::CurrentTimeMillis();
    const AdMobView* advert = AdMobView::GetAdMobView();
    // The ten seconds count from the creation of the banner, not from its first paint.
    if (advert && !advert->IsStart() && now - showBeginTime_ >= kOwnMillis) advert->Start();
    // Once the advertisement is started, no further banner is loaded and the present one stays
    // until the strip is given over.
    if (!(advert && advert->IsStart()) && (!image_ || now - currentBeginTime_ > kShownMillis)) Load();
    g.FillRect(x_, y_, width_, height_, Graphics::BLACK);
    if (!image_) return;

    // The picture fills the strip's height and keeps its proportions: 320 by 50 in a strip 100
    // high becomes 640 wide, and in a width of 1080 it starts at 220.
    const float width = static_cast<float>(height_) / image_->GetHeight() * image_->GetWidth();
    const float left = (width_ - width) / 2;
    if (!CheckFirstTouch(kArea))
        g.SetRenderMode(Graphics::OP_ADD, 240, 15);  // a little darker until it is pressed
    // Restores the render mode on leaving, also when the drawing throws, so that later painting
    // isn't darkened.
    const Finally reset([&] { g.SetRenderMode(); });
    g.DrawScaledImage(image_, x_ + left, y_, width, height_, 0, 0, image_->GetWidth(), image_->GetHeight());
    // The area is relative to the surface, so x_ and y_ are left out here. The index goes along as
    // the value that OnTouchEvent checks.
    AddTouchComponent(kArea, ToInt(left), 0, ToInt(width), height_, current_, nullptr);
}

void VfGameBanner::OnTouchEvent(const teskel::surface::TouchEvent& e) {
    // Only a click on one of the house banners, index 2 and up, opens the site.
    if (e.type == teskel::surface::TouchEvent::TYPE_CLICK && e.component->value >= kFirstOfHouse)
        teskel::ui::Canvas::OpenBrowser(Config::URL_SITE);
}

}  // namespace tarnwick::velto::framework::surface
