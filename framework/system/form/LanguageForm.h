// The title screen's button for the language, and what happens behind it: this form hands the packs that can
// be chosen to the language panel, waits, acts on the answer and leaves. It shows nothing of its own.
//
//     LanguageForm::DrawButton(g, [this] { Reload(); }, Graphics::ANCHOR_RIGHT);     when the title draws
//     if (!LanguageForm::OnTouchButton(e)) return false;                             when it is touched
#pragma once

#include "base/teskel/util/text/Language.h"
#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::system::form {

class LanguageForm : public framework::form::VfFormBase {
public:
    static constexpr int32_t FORMID_LANGUAGE = 908;
    // What the panel can answer beside the number of a language.
    static constexpr int32_t kDownload = -1, kUpload = -2, kGuide = -3;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"LanguageForm"; }

    // Nothing where the language can't be changed. `callback` runs each time that it was.
    static void DrawButton(Graphics& g, std::function<void()> callback, int32_t anchor,
                           const teskel::type::Point& offset = {});
    static void DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback);
    static bool OnTouchButton(const TouchEvent& e);  // false when the touch was for the button

    LanguageForm();

    bool Init() override;
    bool Update() override;

private:
    enum Mode : int32_t { kNormal, kAfterFailure, kWithoutCreating };

    void OpenPanel();
    void Act(int32_t answer, const String& text);
    void Download();
    static void Switch(const String& file, const Bytes& data);

    static inline std::function<void()> callback_;
    static inline String langDownloadUrl_;
    static inline bool warningTextLayout_ = false;

    std::vector<teskel::util::Language::PackFiles> languages_;
    bool start_ = false;  // the panel was opened
    Mode mode_ = kNormal;
};

}  // namespace tarnwick::velto::framework::system::form
