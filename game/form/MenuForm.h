// What to do with a saved game: a small menu beside its row of the SaveForm. It asks before anything is lost.
#pragma once

#include "base/teskel/type/PointF.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::component {
class MenuComponent;
}

namespace tarnwick::form {

class MenuForm : public MyFormBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id TYPE_SAVE_MENU{0, u"form.MenuForm", u"TYPE_SAVE_MENU"};
    static constexpr int32_t kContinue = 0, kStartOver = 1, kDelete = 2;  // its results

    explicit MenuForm(const Id& type) : MyFormBase(FormStyles::Popup) { type_ = type; }

    static Ref<component::MenuComponent> AddSaveMenu(MyFormBase& form);
    void SetMenuPosition(const velto::teskel::type::PointF& position);

    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

private:
    void Confirm(const String& warning, int32_t result);

    Ref<component::MenuComponent> menu_;
    velto::teskel::type::PointF menuPosition_ = velto::teskel::type::PointF::Null;
};

}  // namespace tarnwick::form
