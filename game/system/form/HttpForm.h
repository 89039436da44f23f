// The form that waits for the network. If something fails, it says so in one of the game's own windows.
#pragma once

#include "framework/system/form/HttpForm.h"

namespace tarnwick::system::form {

class HttpForm : public velto::framework::system::form::HttpForm {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    using velto::framework::system::form::HttpForm::HttpForm;

protected:
    void ShowError(const String& text) override;
};

}  // namespace tarnwick::system::form
