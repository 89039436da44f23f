// What the game's view and the pad have in common: each has its own touch kinds and touch values, shared with
// its subclasses, and both know how much of the lower edge the pad's soft keys leave free. UI thread only.
//
//     ID_TAB = GameView::CreateTouchComponent(0, 0, 0, 0, true, true, OnTouchTab);      at start-up
#pragma once

#include "framework/surface/TouchKinds.h"

namespace tarnwick::velto::framework::surface {

class PadRoom {
public:
    // In percent: over a narrow view the keys in its corners are smaller.
    static int32_t GetSideSoftScale();
    // The width of such a key, in units of the view; 0 if the pad is below the view.
    static int32_t GetSideSoftWidth();
    static int32_t GetSideSoftHeight();

    // The strip between them, and a span cut to it. A span outside of it gets a negative width.
    static void GetBottomSize(int32_t& x, int32_t& width);
    static void AdjustBottomSize(int32_t& x, int32_t& width);
    static void AdjustBottomSize(float& x, float& width);
};

template <class Surface>
class VfSurfaceBase : public teskel::surface::SurfaceBase, public PadRoom {
public:
    // Makes a kind of area under the lowest free id, and returns that. Ids decide which areas collide, so
    // kinds are created in a fixed order.
    static int32_t CreateTouchComponent(int32_t marginLeft, int32_t marginRight, int32_t marginTop,
                                        int32_t marginBottom, bool isCollision, bool isLimitedView,
                                        OnTouchEventDelegate method) {
        const int32_t id = Kinds().FreeId();
        RegistTouchComponent(id, marginLeft, marginRight, marginTop, marginBottom, isCollision, isLimitedView,
                             std::move(method));
        return id;
    }
    static void RegistTouchComponent(int32_t id, int32_t marginLeft, int32_t marginRight, int32_t marginTop,
                                     int32_t marginBottom, bool isCollision, bool isLimitedView,
                                     OnTouchEventDelegate method) {
        Kinds().Add({id,
                     {marginLeft, marginRight, marginTop, marginBottom},
                     isCollision,
                     isLimitedView,
                     std::move(method)});
    }
    static void RegistTouchMethod(int32_t id, OnTouchEventDelegate method) {
        if (TouchComponentData* kind = Kinds().Find(id)) kind->Method = std::move(method);
    }

    // The next multiple of 65536. Its name is for the log.
    static int32_t CreateTouchValue(const String& name = nullptr) { return Kinds().AddValue(name); }
    static String GetTouchValueName(int32_t type) { return Kinds().NameOfValue(type); }

    // Edges that touch count.
    static constexpr bool CheckHitRect(int32_t x1, int32_t y1, int32_t w1, int32_t h1, int32_t x2, int32_t y2,
                                       int32_t w2, int32_t h2) {
        return x1 + w1 >= x2 && x2 + w2 >= x1 && y2 + h2 >= y1 && y1 + h1 >= y2;
    }

    void BeginTouchRegist(teskel::ui::Graphics& g) override {
        separator_.Forget();
        SurfaceBase::BeginTouchRegist(g);
    }
    void DoBegin() override {
        separator_.Forget();
        SurfaceBase::DoBegin();
    }

protected:
    void Separate(teskel::surface::TouchComponent& area) { separator_.Separate(area, Components(), Kinds()); }

    static TouchKinds& Kinds() {
        static TouchKinds kinds = Surface::BuiltInKinds();
        return kinds;
    }
    static TouchKinds BuiltInKinds() { return {}; }  // a surface that has some hides this

private:
    AreaSeparator separator_;
};

}  // namespace tarnwick::velto::framework::surface
