// Makes the three surfaces, the game's view, the pad and the banner, and lays them out anew before each
// paint: so a turned or resized screen, or a pad that was pulled out, shows in the next frame. An upright
// screen has the pad below the view, a wide one has its keys over the view's corners. UI thread only.
#pragma once

#include <memory>

#include "base/teskel/surface/SurfaceManagerBase.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::surface {

class VfGameBanner;
class VfGameView;

class SurfaceManager : public teskel::surface::SurfaceManagerBase {
public:
    static void Setup();    // at start-up, when the roles are given; a second call does nothing
    static void Dispose();  // at the end
    static SurfaceManager* GetInstance() { return instance_.get(); }  // null before Setup and after Dispose

    SurfaceManager();  // for Setup

    static inline bool StatusBar = true;  // the system's is wanted

    // ---- The player's choice, where the game lets him turn the screen
    static constexpr char16_t PREF_AUTO_ROTATION[] = u"@PREF_AUTO_ROTATION";
    static constexpr char16_t PREF_SCREEN_ORIENTATION[] = u"@PREF_SCREEN_ORIENTATION";
    static bool IsAutoRotation();
    static void SetAutoRotation(bool enable);  // off: it stays as it is now

    // For developers: the view is only as high as the game needs it.
    void SetLayoutMode(bool enable) { layoutMode_ = enable; }
    bool IsLayoutMode() const { return layoutMode_; }

    static int32_t GetSafeAreaBottom();  // pixels below the pad that the system keeps for itself
    static void UpdateAdMobView();

    void Draw(teskel::ui::Graphics& g) override;
    void DrawComponents(teskel::ui::Graphics& g) override;

protected:
    void AdjustSurfaceLayout() override;

private:
    struct Room;

    static void LoadOrientation();
    static int32_t UprightOrientation();
    static void AdjustOrientation();
    bool AdjustFullscreen() const;
    Room MeasureRoom();
    void AdjustPadStyle();
    int32_t AdjustPadHeight(const Room& room);
    void PlaceSurfaces(const Room& room, int32_t padHeight);

    static std::unique_ptr<SurfaceManager> instance_;
    static inline bool autoRotation_ = false;
    static inline int32_t screenOrientation_ = -1;  // while it doesn't turn

    Ref<VfGameView> view_;
    Ref<VfGamePad> gpad_;
    Ref<VfGameBanner> gban_;
    bool wide_ = false;  // the device calls its wide side upright
    bool layoutMode_ = false;
    bool showSafeArea_ = false;
    bool adjusted_ = false;  // at least once
};

}  // namespace tarnwick::velto::framework::surface
