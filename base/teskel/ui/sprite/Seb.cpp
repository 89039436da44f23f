// What a sprite set is: its sprites, where they lie, their depths, its animation.
#include "base/teskel/ui/sprite/Seb.h"

#include <algorithm>

#include "base/Number.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/diagnostics/Blemishes.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using type::Rect;

std::function<float(float x, float y)> Seb::DepthMethod;
// The sets entered by PushThisFrameRender in this paint, each once. The references keep them alive
// until ResetThisFrameRender empties the list.
std::vector<Ref<Seb>> Seb::thisFrameRenderSebs_;

Seb::Seb(const Bytes& data) : frames_(std::make_shared<SebFrames>(data)) {}

Seb::Seb(java::io::InputStream& stream) : Seb(util::StreamUtil::Read(stream)) {}

// The frames are shared, not copied. Mirroring, offset, cache, depth parts and current frame start
// at their defaults, so changing them here leaves the other set alone.
Seb::Seb(const Seb& seb) : Object(seb), frames_(seb.frames_), name_(seb.name_), resource_(seb.resource_) {}

// Swaps in empty frames instead of changing the shared ones, so copies of this set keep theirs.
// The cache and depth parts go too, as they were worked out from the old frames.
void Seb::Dispose() {
    frames_ = std::make_shared<SebFrames>();
    depthInfoList_.clear();
    cache_.clear();
    currentFrame_ = 0;
}

// The link is weak: a set doesn't keep its folder alive, and once that is gone this gives null, as
// do img() and GetImage().
Ref<ResourceManager> Seb::Resource() const {
    return Ref<ResourceManager>(resource_.lock());
}

void Seb::SetResource(const Ref<ResourceManager>& resource) {
    resource_ = resource.Shared();
}

Seb::Images Seb::img() const {
    const Ref<ResourceManager> resource = Resource();
    return resource ? resource->img : nullptr;
}

Ref<Image> Seb::GetImage(int32_t texId) const {
    const Ref<ResourceManager> resource = Resource();
    return resource ? resource->GetImage(texId) : nullptr;
}

// Cached sprites and depth parts have the old mirroring worked in, so both are dropped. The cache
// keeps its size, but its slots go back to frame -1, which no lookup matches.
void Seb::Reverse(bool u, bool v) {
    flipU_ = u;
    flipV_ = v;
    depthInfoList_.clear();
    for (std::vector<Cached>& layer : cache_)
        layer.assign(layer.size(), {});
}

// ---- Animation

void Seb::Frame() {
    if (autoAnimation_) return;
    currentFrame_++;
    if (Length() > 0) currentFrame_ %= Length();
}

// Enters the set once a paint, so ThisFrameRenderAnimation moves it by one frame however often it
// is drawn. Last entered in frame 7, it goes on in 8, but begins again at 0 in 9.
bool Seb::PushThisFrameRender() {
    if (!autoAnimation_ || isThisFrameRender_) return false;
    const int32_t frame = IApplication::TotalFrames();
    if (frame - lastRenderFrame_ >= 2) currentFrame_ = 0;  // it was not seen in the last one
    thisFrameRenderSebs_.push_back(RefTo(this));
    isThisFrameRender_ = true;
    lastRenderFrame_ = frame;
    return true;
}

// Has to run before ResetThisFrameRender, which empties the list that this walks through.
void Seb::ThisFrameRenderAnimation() {
    if (!autoAnimation_) return;
    for (const Ref<Seb>& seb : thisFrameRenderSebs_) {
        if (seb->Length() > 0) seb->currentFrame_ = (seb->currentFrame_ + 1) % seb->Length();
    }
}

void Seb::ResetThisFrameRender() {
    if (!autoAnimation_) return;
    for (const Ref<Seb>& seb : thisFrameRenderSebs_)
        seb->isThisFrameRender_ = false;
    thisFrameRenderSebs_.clear();
}

// ---- Sprites

Sprite Seb::GetSprite(int32_t frame, int32_t layer) const {
    // A frame past the end is only reported here; the lookup still goes on with it.
    if (auto* watcher = util::Blemishes::Watcher(); watcher && GetRemoveFlipFrame(frame) >= Length())
        watcher->MissFrame(name_, frame);
    Sprite sprite = cache_.empty() ? Decode(frame, layer) : FindCached(frame, layer);
    // Applied after the cache, so SetFlip needn't clear it. The sprite's position stays as it is.
    if (flip_) sprite.ReverseU = !sprite.ReverseU;
    return sprite;
}

// Two mirrorings from left to right cancel out: frame 10003 of a set with flipU_ is decoded as
// frame 3, unmirrored in that direction.
Sprite Seb::Decode(int32_t frame, int32_t layer) const {
    return frames_->GetSprite(GetRemoveFlipFrame(frame), layer, IsFlipFrame(frame) != flipU_, flipV_);
}

void Seb::SetCacheSize(int32_t size) {
    // With 4 frames a size of 20 becomes 8, since 3 and 10003 are cached apart.
    size = std::min(size, 2 * Length());  // a frame can be mirrored
    cache_.clear();
    if (size <= 0) return;
    cache_.resize(static_cast<size_t>(GetLayersNum()), std::vector<Cached>(static_cast<size_t>(size)));
}

Sprite Seb::FindCached(int32_t frame, int32_t layer) const {
    // A negative frame could match an unused slot, whose frame is -1, and a layer out of range has
    // no list, so both go straight to Decode.
    if (frame < 0 || layer < 0 || layer >= GetLayersNum()) return Decode(frame, layer);
    std::vector<Cached>& last = cache_[static_cast<size_t>(layer)];
    auto found =
        std::find_if(last.begin(), last.end(), [frame](const Cached& each) { return each.frame == frame; });
    // On a miss the last slot, the one used longest ago, is overwritten. SetCacheSize makes no
    // lists of size 0, so there is one.
    if (found == last.end()) *--found = {frame, Decode(frame, layer)};
    // Brings the slot to the front and moves those before it back by one: asking for 5 in 7, 2, 5,
    // 9 leaves 5, 7, 2, 9.
    std::rotate(last.begin(), found, found + 1);
    return last.front().sprite;
}

std::vector<Sprite> Seb::GetSprites(int32_t frame) const {
    std::vector<Sprite> sprites;
    sprites.reserve(static_cast<size_t>(GetLayersNum()));
    for (int32_t layer = 0; layer < GetLayersNum(); layer++)
        sprites.push_back(GetSprite(frame, layer));
    return sprites;
}

bool Seb::CheckEmpty(int32_t frame) const {
    for (int32_t layer = 0; layer < GetLayersNum(); layer++) {
        const Sprite sprite = GetSprite(frame, layer);
        // A visible sprite with just one side of 0 still counts as something to see.
        if (sprite.IsVisible() && (sprite.W != 0 || sprite.H != 0)) return false;
    }
    return true;
}

bool Seb::HasPixel(int32_t frame, const type::Point& at) const {
    return std::ranges::any_of(GetSprites(frame), [&](const Sprite& sprite) {
        const int32_t x = at.X - sprite.X, y = at.Y - sprite.Y;
        if (sprite.TexId < 0 || !Rect(0, 0, sprite.W, sprite.H).Contains(x, y)) return false;
        // In a mirrored sprite 16 wide, x 3 shows column 12 of its image part.
        const int32_t column = sprite.ReverseU ? sprite.W - 1 - x : x;
        return GetImage(sprite.TexId)->GetPixel(sprite.U + column, sprite.V + y).a > 0.5f;
    });
}

int32_t Seb::GetPixel(int32_t frame, int32_t layer, int32_t x, int32_t y) const {
    const Sprite sprite = GetSprite(frame, layer);
    if (sprite.TexId < 0) return Graphics::BLACK;
    return GetImage(sprite.TexId)->GetARGBPixel(sprite.U + x, sprite.V + y);
}

// ---- Where it lies

// As the set and the frame number say, which may both mirror it.
Rect Seb::Mirrored(Rect rect, int32_t frame) const {
    const auto shorten = [](int32_t value) { return int32_t{static_cast<int16_t>(value)}; };
    if (IsFlipFrame(frame) != flipU_) rect.X = shorten(SebFrames::Mirror(rect.X, rect.Width));
    if (flipV_) rect.Y = shorten(SebFrames::Mirror(rect.Y, rect.Height));
    return rect;
}

Rect Seb::GetBRect(int32_t frame) const {
    return Mirrored(frames_->GetRect(GetRemoveFlipFrame(frame)), frame);
}

Rect Seb::GetBRect() const {
    // 0 is not a mirrored frame number, so only the set's own mirroring counts.
    return Mirrored(frames_->GetRect(), 0);
}

Rect Seb::GetBRect(int32_t frame, int32_t layer) const {
    const Sprite sprite = GetSprite(frame, layer);
    return {sprite.X, sprite.Y, sprite.W, sprite.H};
}

Rect Seb::GetPixelRect(int32_t frame) const {
    return Mirrored(frames_->GetPixelRect(GetRemoveFlipFrame(frame)), frame);
}

Rect Seb::GetPixelRect() const {
    return Mirrored(frames_->GetPixelRect(), 0);
}

// ---- Depths

Array<Ref<DepthInfo>> Seb::GetDepthInfo(int32_t frame, int32_t scale, int32_t defaultDepth,
                                        int32_t ignoreDepth) {
    // Frames 3 and 10003 share one entry, so the parts note the mirroring of the set but not that
    // of the frame number.
    const int32_t number = GetRemoveFlipFrame(frame);
    if (number < 0 || number >= Length()) return nullptr;
    const int32_t depth = (defaultDepth == DEPTH_NONE ? defaultDepth_ : defaultDepth) * scale;

    depthInfoList_.resize(static_cast<size_t>(Length()));
    Array<Ref<DepthInfo>>& parts = depthInfoList_[static_cast<size_t>(number)];
    // `ignoreDepth` has an effect only in this first search; later calls keep the choice made
    // here.
    if (parts.IsNull()) return parts = FindDepthInfo(number, scale, depth, ignoreDepth);
    // Kept parts are changed in place. An own depth of 12 found at scale 2 is stored as 24, and a
    // call with scale 3 makes it 24 / 2 * 3 = 36.
    for (const Ref<DepthInfo>& part : parts) {
        if (part->isDefaultDepth)
            part->depth = depth;
        else if (part->scale != scale)
            part->depth = Div(part->depth, part->scale) * scale;
        part->scale = scale;
    }
    return parts;
}

// Walks through the layers once and cuts them at the markers, which belong to no part themselves.
// Layers before the first marker form a part with the default depth.
Array<Ref<DepthInfo>> Seb::FindDepthInfo(int32_t frame, int32_t scale, int32_t depth,
                                         int32_t ignoreDepth) const {
    std::vector<Ref<DepthInfo>> parts;
    DepthInfo part;
    // Replaces the whole part, so whatever a marker sets has to come after this call.
    const auto begin = [&](int32_t layer) {
        part = {.start = layer, .depth = depth, .scale = scale, .flipU = flipU_, .flipV = flipV_};
        part.bound = Rect::Null;
    };
    const auto end = [&](int32_t layer) {
        part.length = layer - part.start;
        // Nothing visible between two markers, or after the last one, makes no part.
        if (part.length <= 0) return;
        // The last row and column are counted twice. All code that uses this value expects that.
        if (part.bound)
            part.bound = {part.bound.X, part.bound.Y, part.bound.Width + 1, part.bound.Height + 1};
        parts.push_back(New<DepthInfo>(part));
    };

    begin(0);
    for (int32_t layer = 0; layer < GetLayersNum(); layer++) {
        const Sprite sprite = GetSprite(frame, layer);
        if (sprite.TexId == Sprite::TEXID_HIDELINE) {
            end(layer);
            begin(layer + 1);
            part.CreateDepthLines(sprite, scale);
        } else if (sprite.TexId == Sprite::TEXID_HIDERECT) {
            end(layer);
            begin(layer + 1);
            // A marker one pixel high gives its depth by its position, a taller one by its height:
            // Y 40 with H 1 means 40, H 25 means 25.
            const int32_t own = sprite.H == 1 ? sprite.Y : sprite.H;
            part.isDefaultDepth = own == ignoreDepth;
            if (!part.isDefaultDepth) part.depth = own * scale;
            part.x = sprite.X + sprite.W / 2;
            part.y = sprite.Y + sprite.H - 1;
        } else if (sprite.IsVisible()) {
            // Read without mirroring, unlike `sprite`, because DepthInfo::GetBoundingRect mirrors
            // the bounds itself; mirrored ones would be turned back.
            const Sprite plain = frames_->GetSprite(frame, layer, false, false);
            const Rect own{plain.X, plain.Y, plain.W, plain.H};
            part.bound = part.bound ? SebFrames::Around(part.bound, own) : own;
        } else if (layer == part.start) {
            // Only hidden layers at the beginning are skipped. One behind a visible layer no
            // longer equals `start` and stays within the length.
            part.start++;  // it begins with what can be seen
        }
    }
    // No marker follows the last part, so it is closed here.
    end(GetLayersNum());
    return Array<Ref<DepthInfo>>::Of(std::span<const Ref<DepthInfo>>(parts));
}

}  // namespace tarnwick::velto::teskel::ui
