// While this lives, another context can be painted in the middle of a paint. That begins with fresh state,
// also where all contexts share it; afterwards the open paint goes on as it was.
#pragma once

#include <utility>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::ui {

class Graphics::Aside {
public:
    Aside() = default;
    ~Aside() {
        Graphics::current_ = current_;
        Graphics::imageExpand_ = imageExpand_;
        Graphics::autoTextLayoutStack_ = std::move(autoTextLayoutStack_);
        Font::ExchangeLocalizeSettings(std::move(localizeSettings_));
        TextLayout::SetPictographVisible(pictographVisible_);
    }
    Aside(const Aside&) = delete;
    Aside& operator=(const Aside&) = delete;

private:
    Graphics* const current_ = Graphics::current_;
    const float imageExpand_ = Graphics::imageExpand_;
    std::vector<bool> autoTextLayoutStack_ = std::exchange(Graphics::autoTextLayoutStack_, {});
    Font::LocalizeSettings localizeSettings_ = Font::ExchangeLocalizeSettings({});
    const bool pictographVisible_ = TextLayout::IsPictographVisible();
};

}  // namespace tarnwick::velto::teskel::ui
