/*
 * Keeps caption pictures in a map with one entry for each file name, loaded on first use from the
 * folder of the current language. Drawing goes through Search, which replaces an entry of another
 * language, so a change of language needs no call here. In the editor, Create compares the hash of
 * the wanted look with the stored one and, when they differ, puts the look into the map and the
 * task list and brings up the form for it.
 */
#include "base/teskel/util/text/GraphicsFont.h"

#include <map>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/optional/GraphicsFontForm.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/type/Color.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

using io::Storage;
using ui::Graphics;
using Data = GraphicsFont::Data;

// Pictures have two pixels for each unit drawn. Create derives its required screen ratio from this
// too: 100 / 0.5 = 200.
constexpr float kDrawnSize = 0.5f;

std::map<String, Ref<Data>>& RenderData() {
    static std::map<String, Ref<Data>> data;
    return data;
}

String LanguageCode() {
    return Language::GetLanguageCode().ToLower();
}

// The entry leaves the map before its image is disposed, so later searches can't find it. Whoever
// still holds the Data sees a null image_.
void Drop(const String& file) {
    if (const auto dropped = RenderData().extract(file)) dropped.mapped()->Dispose();
}

Data::Colors ColorsOf(const String& list) {
    Data::Colors colors;
    for (const String& color : StringUtil::Split(list, u"|", true))
        colors.push_back(GraphicsFont::GetColor(color));
    return colors;
}

Data::Colors ColorsOf(const Array<int32_t>& list) {
    Data::Colors colors;
    if (list.IsNull()) return colors;
    for (const int32_t color : list)
        colors.push_back(Graphics::ArgbToColor(color));
    return colors;
}

Bytes ReadAsset(const String& name) {
    return Storage::Read(Storage::MEDIA_RESOURCE, GraphicsFont::GetFolder() + u"/" + name);
}

}  // namespace

// ---- How one looks

Data::Data() : langCode_(LanguageCode()) {}

Data::Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize,
           const String& fontColors, const String& fontColorEasing, const String& shadowColor,
           const String& outlineColors)
    : Data(file, text, fontSize, wideSize, ColorsOf(fontColors), GetInts(fontColorEasing),
           GetColor(shadowColor), ColorsOf(outlineColors)) {}

Data::Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize,
           const Array<int32_t>& fontColors, const Array<int32_t>& fontColorEasing, int32_t shadowColor,
           const Array<int32_t>& outlineColors)
    : Data(file, text, fontSize, wideSize, ColorsOf(fontColors), fontColorEasing,
           Graphics::ArgbToColor(shadowColor), ColorsOf(outlineColors)) {}

// The name is cut at its first dot, so "gameclear.png" becomes "gameclear", the key that Search
// uses. The text is translated before it is hashed, so a changed translation also changes the
// hash.
Data::Data(const String& file, const String& text, int32_t fontSize, int32_t wideSize, Colors fontColors,
           const Array<int32_t>& fontColorEasing, const host::Color& shadowColor, Colors outlineColors)
    : File(file.Split(u'.')[0]),
      Text(Language::TranslateText(text, true)),
      FontSize(fontSize),
      WideSize(wideSize),
      FontColors(std::move(fontColors)),
      FontColorEasing(fontColorEasing),
      OutlineColors(std::move(outlineColors)),
      ShadowColor(shadowColor),
      langCode_(LanguageCode()) {}

void Data::Dispose() {
    if (image_) image_->Dispose();
    image_ = nullptr;
}

// A stored hash wins; otherwise it is computed anew on each call, as the fields are public and may
// change. The order and form of the parts must stay, or the hashes stored beside the pictures no
// longer match.
int32_t Data::GetHashCode() const {
    if (hashCode_ != 0) return hashCode_;
    String all = StringUtil::Join(u",", File, Text, FontSize, WideSize, type::Color(ShadowColor).ToString());
    for (const host::Color& color : FontColors)
        all = all + u"," + type::Color(color).ToString();
    if (!FontColorEasing.IsNull()) all = StringUtil::Join(u",", all, FontColorEasing);
    for (const host::Color& color : OutlineColors)
        all = all + u"," + type::Color(color).ToString();
    return java::lang::StringEx::HashCode(all);
}

// Text that isn't empty needs at least three numbers. "41,255,122" is opaque, as alpha becomes
// 255.
host::Color GraphicsFont::GetColor(const String& text) {
    if (text.IsNullOrEmpty()) return {0, 0, 0, 0};
    const Array<int32_t> parts = GetInts(text);
    return type::Color(parts[0], parts[1], parts[2], parts.Length() > 3 ? parts[3] : 255);
}

Array<int32_t> GraphicsFont::GetInts(const String& text) {
    return text.IsNull() ? Array<int32_t>() : StringUtil::SplitIntegers(text, u",");
}

// ---- The pictures

String GraphicsFont::GetFolder() {
    return u"graphics_font/" + LanguageCode();
}

Ref<Data> GraphicsFont::Search(const String& file, int32_t hashCode) {
    if (const auto found = RenderData().find(file); found != RenderData().end()) {
        const Data& kept = *found->second;
        if (kept.langCode_ == LanguageCode() && (hashCode == 0 || kept.GetHashCode() == hashCode))
            return found->second;
        // This also happens to an entry that was loaded with hash 0: it knows only its file name,
        // so its computed hash doesn't fit and the stored one is read below.
        Drop(file);
    }
    const Bytes picture = ReadAsset(file + u".png");
    if (picture.IsNull()) return nullptr;

    const auto data = New<Data>();
    data->File = file;
    if (const Bytes hash = hashCode != 0 ? ReadAsset(file + u"_hash.txt") : Bytes(); !hash.IsNull()) {
        data->hashCode_ = java::lang::JInteger::ParseInt(StringUtil::GetString(hash));
        if (data->hashCode_ != hashCode) return nullptr;
    }
    data->image_ = ui::Image::Load(picture);
    return RenderData()[file] = data;
}

void GraphicsFont::Clear() {
    // The name is copied because the key belongs to the entry that Drop removes.
    while (!RenderData().empty())
        Drop(String(RenderData().begin()->first));
    taskList_.clear();
}

bool GraphicsFont::Draw(Graphics& g, const String& file, float x, float y, int32_t widthMax, int32_t anchor) {
    const Ref<Data> data = Search(file);
    if (!data || !data->image_) return false;
    const int32_t width = data->image_->GetWidth(), height = data->image_->GetHeight();
    float scale = kDrawnSize;
    // With a picture 400 wide and 80 high and a widthMax of 100, the scale falls from 0.5 to 0.25.
    // Without a vertical anchor y then moves down by 0.25 * 80 / 2 = 10, which centres the caption
    // in its usual height of 40.
    if (widthMax != -1) scale = std::min(scale, static_cast<float>(widthMax) / static_cast<float>(width));
    if (!(anchor & (Graphics::ANCHOR_TOP | Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)))
        y += (kDrawnSize - scale) * static_cast<float>(height) / 2;

    const auto scaled = ui::pushed::Scale(g, scale);
    const auto local = ui::pushed::LocalCoordinates(g, x, y);
    // The corner comes from the full picture size, since the scale is already in force when the
    // image is drawn.
    const type::Point corner = Graphics::GetAnchorPosition(0, 0, width, height, anchor);
    g.DrawImage(data->image_, static_cast<float>(corner.X), static_cast<float>(corner.Y));
    return true;
}

void GraphicsFont::Create(const Ref<Data>& data, bool enforce) {
    if (!common::cfg::Config::TESKEL_EDITOR) return;
    if (Search(data->File, data->GetHashCode())) {
        if (!enforce) return;
        Drop(data->File);
    }
    // The picture is taken from the screen.
    const ui::IApplication* application = ui::IApplication::GetCurrentApp();
    if (!application || application->GetScaleRatio() != 100 / kDrawnSize) {
        Log::Info(u"[GraphicsFont.Create] 画面の横幅を 480 にしてください。");
        return;
    }
    // Until the entry has an image, Draw answers false for it. Asking again for the same look
    // finds it here, so it isn't queued twice unless enforced.
    RenderData()[data->File] = data;
    taskList_.push_back(data);
    form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    if (forms && !As<form::GraphicsFontForm>(forms->GetTopForm())) forms->Push(New<form::GraphicsFontForm>());
}

}  // namespace tarnwick::velto::teskel::util
