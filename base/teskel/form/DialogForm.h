// The form behind a dialog that the game shows itself. It is the one kind of form that stays when all others
// are removed, so that the last message can be read. The application draws it over everything else.
#pragma once

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::form {

class DialogForm : public FormBase {
public:
    static const TypeInfo& Type();

    // The types, buttons and results of ui::Dialog. `cmds` are captions separated by commas, or null.
    static void Start(int32_t type, const String& title, const String& message, const String& cmds);
    static int32_t GetResult() { return dialogResult_; }  // of the last one; -99 while it is open

    DialogForm(int32_t type, String title, String message, String cmds);

    const TypeInfo* GetType() const override { return &Type(); }
    bool IsFilledScreen() const override { return false; }
    bool IsShowLowerForm() const override { return true; }
    bool Init() override;
    bool Update() override;
    bool Finish() override;

private:
    static constexpr int32_t kOpen = -99;
    static inline int32_t dialogResult_ = kOpen;

    int32_t type_;
    String title_, message_, cmds_;
};

}  // namespace tarnwick::velto::teskel::form
