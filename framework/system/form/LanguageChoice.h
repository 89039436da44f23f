// What the forms behind the title's language button have in common: the button itself, the packs that can be
// chosen, and what follows from the language panel's answer.
#pragma once

#include "base/teskel/util/text/Language.h"
#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::system::form {

class LanguageChoice {
public:
    using Graphics = teskel::ui::Graphics;

    // What the panel can answer beside the number of a language.
    static constexpr int32_t kDownload = -1, kUpload = -2, kGuide = -3;

    // After a failed download this is to open the form again, and to tell why.
    using OnFailure = std::function<void(const String& error)>;
    LanguageChoice(framework::form::VfFormBase& form, OnFailure onFailure)
        : form_(form), onFailure_(std::move(onFailure)) {}

    void Init();
    bool Update();  // once a step; true when the form is done
    void SetAfterFailure() { mode_ = kAfterFailure; }

    // Draws nothing where the language can't be changed. `callback` runs after each change.
    static void DrawButton(Graphics& g, int32_t x, int32_t y, std::function<void()> callback,
                           bool showsGlyph);
    // Near the edges of the game view that the anchor names.
    static teskel::type::Point ButtonPlace(int32_t anchor);
    static bool IsButton(const teskel::surface::TouchEvent& e);

private:
    enum Mode : int32_t { kNormal, kAfterFailure, kWithoutCreating };

    void OpenPanel();
    void Act(int32_t answer, const String& text);
    void Download();
    static void Switch(const String& file, const Bytes& data);

    static inline std::function<void()> callback_;
    static inline String langDownloadUrl_;
    static inline bool warningTextLayout_ = false;

    framework::form::VfFormBase& form_;
    const OnFailure onFailure_;
    std::vector<teskel::util::Language::PackFiles> languages_;
    bool start_ = false;  // the panel was opened
    Mode mode_ = kNormal;
};

}  // namespace tarnwick::velto::framework::system::form
