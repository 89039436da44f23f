// The strip that an edition with advertisements keeps for them. It shows the maker's own banners from
// "banner.dat", another one every 20 seconds, until the advertisers have one. Elsewhere it lies below the
// screen and does nothing.
#pragma once

#include "base/TypeInfo.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/surface/SurfaceBase.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::framework::surface {

class VfGameBanner : public teskel::surface::SurfaceBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static VfGameBanner* GetInstance() { return instance_; }  // null before the surfaces are set up

    VfGameBanner();
    ~VfGameBanner() override;

    bool Visible() const;
    void Load();  // the next banner; none when the pack is missing or damaged
    void Unload();

    void Draw(teskel::ui::Graphics& g) override;
    void OnTouchEvent(const teskel::surface::TouchEvent& e) override;
    bool IsGameSurface() const override { return false; }
    void RotateClear() override {}

private:
    bool MayFollow(int32_t index) const;

    static inline VfGameBanner* instance_ = nullptr;

    int32_t current_ = -1;
    Ref<teskel::ui::Image> image_;
    int64_t currentBeginTime_ = 0;
    const int64_t showBeginTime_;
    String friendBanner_;  // the text that comes with the friend's banner
    java::util::JRandom random_;
};

}  // namespace tarnwick::velto::framework::surface
