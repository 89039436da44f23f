// The best of all games, on two pages: the points at the ending, and the most money before it. Somebody from
// an earlier airport cheers.
#pragma once

#include "game/form/MyFormBase.h"

namespace tarnwick::form {

class RankForm : public MyFormBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id STATE_TOP{0, u"form.RankForm", u"STATE_TOP"};

    RankForm() : MyFormBase(FormStyles::Dialog) {}

    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    int32_t GetTouchValue(int32_t, int32_t) override { return 0; }
    void SetTouchValue(int32_t, int32_t) override {}

private:
    void DrawPicture(Graphics& g, int32_t middle, int32_t top, bool cheering) const;

    int32_t page_ = 0;
    int32_t frame_ = 0;
    int32_t chara_ = -1;
};

}  // namespace tarnwick::form
