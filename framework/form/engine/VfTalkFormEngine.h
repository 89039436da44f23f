// Makes a form a talk window: a balloon whose pages are written as by a typewriter, and one or two speakers
// below it. A key or a touch completes a page and then turns it; after the last one the form closes. The
// game's subclass draws the speakers.
//
// A page may say who speaks on it. The main speaker, 1, stands at the right:
//
//     <chr2,7>       character 7 comes in at the left and speaks; he stays for the pages that follow
//     <chr2>         he speaks again
//     <chr1,31,3,4>  for this page character 31 stands at the right, drawn with the arguments 3 and 4
//
// The pack of such a speaker holds only his number. UI thread only.
#pragma once

#include <array>

#include "base/teskel/type/SizeF.h"
#include "framework/form/engine/FormEngine.h"
#include "framework/ui/WindowInfo.h"

namespace tarnwick::velto::teskel::ui {
class TextLayout;
}
namespace tarnwick::velto::framework::data {
class ITalkData;
}
namespace tarnwick::velto::framework::ui {
class VfDataPack;
}

namespace tarnwick::velto::framework::form::engine {

class VfTalkFormEngine : public FormEngine {
public:
    using Pack = Ref<ui::VfDataPack>;
    using Rect = teskel::type::Rect;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // ---- What is said: at least one page. `arguments` fill the placeholders of all pages, but not those of
    // the records that follow.
    void SetText(const data::ITalkData& talk, const String& arguments = nullptr);
    void SetText(const Pack& chara, const Array<String>& pages, const String& arguments = nullptr);
    void SetText(const Pack& chara, const String& text, const String& arguments = nullptr) {
        SetText(chara, Array<String>::Of({text}), arguments);
    }
    Pack Chara;  // the main speaker; may be null
    const data::ITalkData* TalkData = nullptr;
    bool processNext_ = false;  // the next update turns the page, written or not

    // What this argument is while a speaker goes on without a tag: the default, or with `keep` what it was
    // before.
    void SetArgumentSetting(int32_t index, int32_t defaultValue, bool keep);
    static int32_t ParseInt(const String& text, int32_t defaultValue);  // "31" or "0x1F"

    // ---- The window
    static inline teskel::type::SizeF DefaultWindowSize{204, 123};
    String Title = u"会話ウィンドウ";
    teskel::type::SizeF Size = DefaultWindowSize;
    int32_t HeaderSize = kHeader, FooterSize = kFooter;
    int32_t ForeColor = static_cast<int32_t>(0xFF252336);
    // For subclasses; the engine itself doesn't look at them.
    String Text = u"";
    bool ShowName = true, ShowChara = true;
    // Where the last paint has drawn them.
    ui::WindowInfo WindowInfo;
    Rect NameArea;
    teskel::type::Point CharaPosition;

    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;

protected:
    virtual void DrawName(Graphics& g, const Rect& area, const Pack& pack);
    virtual void DrawChara(Graphics&, int32_t /*x*/, int32_t /*y*/, const Pack&) {}  // standing on the point
    static void DrawName(Graphics& g, const Rect& area, const String& name);

    Ref<teskel::ui::TextLayout> textLay_;

private:
    static constexpr int32_t kHeader = 10, kFooter = 28;
    static constexpr int32_t kMain = 0, kSecond = 1, kNobody = -1;

    struct ArgumentSetting {
        int32_t defaultValue = 0;
        bool keep = false;
    };

    void ShowPage();
    String TakeTags(String text);
    void ApplyTag(const std::vector<String>& pieces);
    Array<int32_t> CarriedOver(const Array<int32_t>& before) const;
    Pack Speaker(int32_t slot) const;
    bool IsHeldBack() const;
    bool TurnPage();
    void DrawSpeaker(Graphics& g, int32_t slot);

    // Of the window that was updated last. The speaker is only compared.
    static inline const Object* lastTalkChara_ = nullptr;
    static inline int64_t lastTalkTime_ = 0;

    Array<String> textList_ = Array<String>(0);
    int32_t textIndex_ = 0;
    String arguments_;
    bool show_ = true;

    int32_t mainTalker_ = kNobody;       // as the page's tags have it
    std::array<Pack, 2> overrideChara_;  // null where no tag has named one
    std::array<Array<int32_t>, 2> overrideArgs_;
    std::vector<ArgumentSetting> argumentSettings_;
};

}  // namespace tarnwick::velto::framework::form::engine
