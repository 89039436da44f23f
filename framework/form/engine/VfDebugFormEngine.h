// Makes a form a developer's page: a list of buttons, choices and numbers for keys and touches. The form
// keeps no list: each time that it draws, it says anew what its rows are.
//
//     void Draw(Graphics&) override {
//         engine.AddLabel({u"Money"});
//         engine.AddButton(u"Double it", [] { … });
//     }
//
// Other rows make another page, and each page remembers where it stood. UI thread only.
#pragma once

#include <functional>
#include <map>

#include "base/teskel/type/Rect.h"
#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::component {
class ScrollComponent;
}

namespace tarnwick::velto::framework::form::engine {

class VfDebugFormEngine : public FormEngine {
public:
    using GetValueDelegate = std::function<int64_t()>;
    using SetValueDelegate = std::function<void(int64_t)>;
    using OnClickDelegate = std::function<void()>;
    using OnClickIndexDelegate = std::function<void(int32_t index)>;
    using OnIndexChangedDelegate = std::function<void(int32_t index)>;

    static constexpr int32_t STEP = 16, TOP = 10, FONT_HEIGHT = 9;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    int32_t BackColor = static_cast<int32_t>(0xFF000000), FontColor = static_cast<int32_t>(0xFFFFFFFF);

    // ---- Rows. `indexName` and `valueName` are what the row shows of its present value.

    void AddLabel(std::vector<String> labels);  // one for each column
    void AddButton(const String& name, OnClickDelegate onClick);
    // One of `maximum` choices. Without a getter the engine keeps it, by the row's name.
    void AddIndex(const String& name, const String& indexName, int32_t maximum,
                  OnIndexChangedDelegate onIndexChanged);
    void AddIndex(const String& name, const String& indexName, int32_t maximum, GetValueDelegate getter,
                  SetValueDelegate setter);
    void AddIndexButton(const String& name, const String& indexName, int32_t maximum, GetValueDelegate getter,
                        SetValueDelegate setter, OnClickIndexDelegate onClickIndex);
    void AddValue(const String& name, const String& valueName, int64_t minimum, int64_t maximum,
                  int64_t increment, GetValueDelegate getter, SetValueDelegate setter);
    void AddValueButton(const String& name, const String& valueName, int64_t minimum, int64_t maximum,
                        int64_t increment, GetValueDelegate getter, SetValueDelegate setter,
                        OnClickDelegate onClick);

    // Columns stay. Those with a width of -1 share what the others leave.
    void AddColumn(const String& label, int32_t width) { columns_.push_back({width, label}); }
    void ClearColumns() { columns_.clear(); }

    int32_t GetIndex(const String& name) const;
    void SetIndex(const String& name, int32_t index) { indexTable_[name] = index; }
    String Current() const;  // the name of the selected row; null without one
    int32_t CurrentIndex() const { return select_; }
    void SetNotice(const String& text);  // at the bottom, for a moment

    int32_t ShowNum() const;              // rows that fit
    teskel::type::Rect SafeArea() const;  // what the rows leave for the form's own drawing
    int32_t GetColumnHeight() const;

    void PostInit() override;
    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;
    void PostDraw(Graphics& g) override;
    void PreFinish() override;
    TouchValue GetTouchValue(int32_t type, int32_t index) override;
    bool SetTouchValue(int32_t type, int32_t value) override;

private:
    struct Record {
        enum class Styles : int32_t { Plain, Index, Value, Label };

        String Name;
        Styles Style = Styles::Plain;
        std::vector<String> Labels;
        String Value;
        int64_t Minimum = 0, Maximum = 0, Increment = 0;
        bool Clickable = false;
        GetValueDelegate GetValue;
        SetValueDelegate SetValue;
        OnClickDelegate OnClick;
        OnClickIndexDelegate OnClickIndex;
        OnIndexChangedDelegate OnIndexChanged;
    };
    struct Page {
        int32_t select_, scroll_;
    };
    struct Column {
        int32_t width_;
        String label_;
    };

    int32_t Rows() const { return static_cast<int32_t>(records_.size()); }
    const Record* Selected() const;
    int32_t IndexOf(const Record& row) const;
    void MoveSelection(int32_t step);
    void Change(const Record& row, int32_t step);
    void Click(const Record& row);

    void TurnToPage();
    void Draw(Graphics& g);
    void PlaceScrollBar();
    void DrawColumns(Graphics& g, const std::vector<String>& texts, float y) const;
    void DrawRow(Graphics& g, int32_t number, int32_t y) const;
    void AddTouches(Graphics& g, int32_t number, int32_t y, int32_t nameWidth) const;
    void DrawNotice(Graphics& g);

    std::vector<Record> records_;  // as the form last drew them
    std::vector<Column> columns_;
    std::map<String, Page> pageTable_;  // by the names of their rows
    std::map<String, int32_t> indexTable_;
    String pageKey_ = u"";
    int32_t select_ = 0;
    String noticeText_;
    int32_t noticeWait_ = 0;
    Ref<component::ScrollComponent> scroll_;
};

}  // namespace tarnwick::velto::framework::form::engine
