// A screen that records what is drawn on it, in Japanese until a test says otherwise.
#pragma once

#include <gmock/gmock.h>

#include <cmath>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/Material.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/Language.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {

// Each test gets a new object, but language, scale, caches and materials are static: the
// constructor sets what tests rely on and the destructor clears up. A test that changes other
// static state has to restore it itself.
class TextTest : public testing::Test {
protected:
    using Config = common::cfg::Config;
    using DrawCall = host::DrawCall;
    using Lines = std::vector<std::string>;

    TextTest() {
        IApplication::SetUiThread();
        host::Screen::SetSize(240, 240);
        Config::LANGUAGE = util::Language::JAPANESE;
        TextLayout::SetCacheSize(TextLayout::DEFAULT_CACHE_SIZE);
        g.ResetRender();
    }
    ~TextTest() override {
        Config::LANGUAGE = -1;
        Font::SetScale(100);
        Graphics::EndGUIGroup();
        TextLayout::ClearCache();
        TextLayout::ClearPictographs();
        TextLayout::ClearReplaceWords();
        TextLayout::ClearRuby();
        R::Library::Veltolib::resource = nullptr;
        graphics::MaterialManager::Clear();
    }

    static void English() { Config::LANGUAGE = util::Language::ENGLISH; }
    // Passing false for the preset keeps the size from being reduced in English, so 12 means 12 in
    // either language.
    static float WidthOf(const String& text, int32_t size = 12) {
        Font font;
        font.SetSize(size, false);
        return Font::Ruler(font).Width(text.View());
    }
    // "x,y text", rounded to quarters.
    static std::string At(float x, float y, const String& text) {
        // Adding 0.0f turns a negative zero into a plain one, which would otherwise print as "-0".
        char place[40];
        std::snprintf(place, sizeof place, "%g,%g ", std::round(x * 4) / 4 + 0.0f,
                      std::round(y * 4) / 4 + 0.0f);
        return place + text.ToUtf8();
    }

    // Those since the last call, with their places on the screen.
    std::vector<DrawCall> TakeLabels() {
        // Labels inside a group are placed relative to its corner, so the corner of the latest
        // group is added: a label at (0, 0) in a group at (10, 20) comes out at (10, 20). The
        // recording is emptied, while clip lasts into the next call.
        std::vector<DrawCall> labels;
        for (DrawCall& call : drawing.Take()) {
            if (call.kind == DrawCall::Kind::BeginGroup) clip = call.at;
            call.at.x += clip.x;
            call.at.y += clip.y;
            if (call.kind == DrawCall::Kind::Label) labels.push_back(call);
        }
        return labels;
    }
    // Empties the recording as well, so a second call sees only what was drawn in between.
    Lines Labels() {
        Lines labels;
        for (const DrawCall& call : TakeLabels())
            labels.push_back(At(call.at.x, call.at.y, String(call.text)));
        return labels;
    }

    host::RecordingDrawing drawing;
    Graphics g;
    host::Rect clip;  // of the last label
};

}  // namespace tarnwick::velto::teskel::ui
