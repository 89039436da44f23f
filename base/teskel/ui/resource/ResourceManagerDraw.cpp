// The sprite sets of a folder, drawn by their numbers.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/resource/ResourceManager.h"

namespace tarnwick::velto::teskel::ui {

using type::PointF;
using type::Rect;

namespace {

// Each part of the frame under its own depth, which is added to the given one.
template <class Action>
void ForParts(Graphics& g, Seb& seb, float depth, int32_t frame, Action draw) {
    // The frame's layers come grouped into parts, and each part is drawn in the order of this
    // list. A frame without a list draws nothing, not even the plain frame.
    const Array<Ref<DepthInfo>> parts = seb.GetDepthInfo(frame, 1, 0);
    if (parts.IsNull()) return;
    for (const Ref<DepthInfo>& part : parts) {
        // Set before the layers of each part, because they are drawn with whatever depth the
        // graphics hold. A given depth of 10 and a part depth of 2 make 12. The last part's depth
        // stays set afterwards.
        g.SetDepth(depth + static_cast<float>(part->depth));
        // The last layer belongs to the part, so one that starts at 3 and ends at 5 draws 3, 4 and
        // 5.
        for (int32_t layer = part->start; layer <= part->GetLast(); layer++)
            draw(layer);
    }
}

}  // namespace

PointF ResourceManager::GetSebAnchorPosition(float x, float y, int32_t id, int32_t frame,
                                             int32_t anchor) const {
    // The frame's rectangle need not start at the set's origin, so its X and Y are taken off
    // first: for a rectangle at -8, -16, the point 0, 0 is handed on as 8, 16.
    const Rect rect = seb[id]->GetBRect(frame);
    return Graphics::GetAnchorPositionF(x - static_cast<float>(rect.X), y - static_cast<float>(rect.Y),
                                        static_cast<float>(rect.Width), static_cast<float>(rect.Height),
                                        anchor);
}

void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int32_t id, int32_t anchor) const {
    seb[id]->PushThisFrameRender();
    DrawSebAnchor(g, x, y, id, seb[id]->GetCurFrame(), -1, anchor);
}

void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int32_t id, int32_t frame, int32_t layer,
                                    int32_t anchor) const {
    // Wrapped once, so that the anchor is worked out for the same frame that is drawn. The anchor
    // is asked for at 0, 0 and passed on as an offset apart from x and y.
    const int32_t drawn = seb[id]->WrapFrame(frame);
    seb[id]->DrawOffset(g, x, y, GetSebAnchorPosition(0, 0, id, drawn, anchor), drawn, layer);
}

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int32_t id) const {
    RenderSeb(g, x, y, depth, id, seb[id]->GetCurFrame());
}

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame) const {
    ForParts(g, *seb[id], depth, frame, [&](int32_t layer) { DrawSeb(g, x, y, id, frame, layer); });
}

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame,
                                int32_t layer) const {
    // Here the depth holds as given: the depth of the part that the layer belongs to is not added.
    g.SetDepth(depth);
    DrawSeb(g, x, y, id, frame, layer);
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id,
                                      int32_t anchor) const {
    RenderSebAnchor(g, x, y, depth, id, seb[id]->GetCurFrame(), anchor);
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame,
                                      int32_t anchor) const {
    // The anchor comes from the rectangle of the whole frame, not of the single layer, so all the
    // layers shift by the same amount and stay together.
    ForParts(g, *seb[id], depth, frame,
             [&](int32_t layer) { DrawSebAnchor(g, x, y, id, frame, layer, anchor); });
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame,
                                      int32_t layer, int32_t anchor) const {
    g.SetDepth(depth);
    DrawSebAnchor(g, x, y, id, frame, layer, anchor);
}

}  // namespace tarnwick::velto::teskel::ui
