// The first screen: an aircraft flies through the clouds under a bar while the content is loaded, then its
// passenger jumps and the title takes over. What is loaded, and in which order, stands in boot/Stages.cpp.
#pragma once

#include "base/teskel/type/PointF.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::form {

class BootForm : public MyFormBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id STATE_LOAD{0, u"form.BootForm", u"STATE_LOAD"};

    BootForm() : MyFormBase(FormStyles::Boot) {}

    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

private:
    void OnUpdateSoftLabel(int32_t& left, int32_t& right) override;

    static void LoadOwnPictures();
    void AddStages();
    void OnLoadComplete();

    void FlyOff();
    void DrawSky(Graphics& g) const;
    void DrawProgress(Graphics& g) const;

    int32_t scroll_ = 0;  // of the sky
    bool flyingOff_ = false;
    velto::teskel::type::PointF airplanePos_, veltoPos_;  // measured from where the aircraft begins
    int32_t airplaneFrame_ = 0;
    int32_t veltoFrame_ = 0;  // since the jump
};

}  // namespace tarnwick::form
