// The list from which the player chooses a language, where the device has none of its own. It changes nothing
// itself: whoever opened it reads the result once it has closed. Developers can also write the templates for
// translators from here, and try a pack that lies in a shared spreadsheet.
#pragma once

#include <memory>

#include "base/teskel/form/LibraryFormBase.h"

namespace tarnwick::host {
class HttpRequest;
}

namespace tarnwick::velto::teskel::form {

class LanguageSelectForm : public LibraryFormBase {
public:
    static const TypeInfo& Type();

    // `index` is that of the language in use.
    LanguageSelectForm(std::vector<String> languages, int32_t index);
    ~LanguageSelectForm() override;

    // The chosen index as a text, null when the player went back; and a second text, which this form leaves
    // null.
    const Array<String>& GetResults() const { return results_; }

    const TypeInfo* GetType() const override { return &Type(); }
    bool Init() override;
    bool Update() override;
    void Draw(ui::Graphics& g) override;
    bool Finish() override;
    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;

private:
    enum State { STATE_SELECT, STATE_SHEET_SELECT, STATE_LOADING };
    enum class AfterMessage { Stay, Select, EndGame };
    static constexpr int32_t FRAME_MAX = 128;
    static constexpr char16_t kBack[] = u"戻る";

    bool OnTouchEvent(const TouchEvent& e) override;
    void ChangeState(State state);
    void UpdateSelect();
    void MoveSelection();
    int32_t LanguageCount() const { return static_cast<int32_t>(langs_.size()); }

    void DrawLanguages(ui::Graphics& g) const;
    static void DrawRow(ui::Graphics& g, const String& title, type::PointF at, type::SizeF size,
                        int32_t look);
    static void DrawLanguageTitle(ui::Graphics& g, const String& title, type::PointF at, type::SizeF size,
                                  int32_t color);
    static constexpr int32_t kPlain = 1, kSelected = 2, kInUse = 3;  // frames of the window's sprite set
    static constexpr int32_t kRowHeight = 28, kRowsTop = 24;

    // ---- For developers, in LanguageSelectTools.cpp
    void UpdateTools();
    void UpdateSheetSelect();
    void UpdateLoading();
    void DrawSheets(ui::Graphics& g) const;
    void DrawLoading(ui::Graphics& g) const;
    void CreateLangPack() const;
    void LoadLangPack();
    void TakeAnswer();
    bool CheckSpreadsheetSetting() const { return !accessID_.IsNullOrEmpty() && !sheets_.IsNullOrEmpty(); }
    static String GetSpreadsheetURL(const String& deployId, const String& sheetName);
    void ShowMessage(const String& title, const String& text, AfterMessage then);

    std::vector<String> langs_;
    const int32_t index_;
    const bool draw2rows_;  // two columns
    Array<String> results_{2};
    State state_ = STATE_SELECT;
    int32_t frame_ = 0;

    String accessID_;
    Array<String> sheets_;
    int32_t sheetSelect_ = 0;
    std::unique_ptr<host::HttpRequest> request_;  // while a sheet is on its way
    Bytes receiveBytes_;                          // null unless it has arrived
    AfterMessage afterMessage_ = AfterMessage::Stay;
};

}  // namespace tarnwick::velto::teskel::form
