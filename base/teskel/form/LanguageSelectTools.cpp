// What the list of languages does for developers: templates go out as files, translations come in from a
// sheet.
#include <filesystem>

#include "base/common/cfg/Config.h"
#include "base/java/net/URLEncoder.h"
#include "base/java/util/JCalendar.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/LanguageSelectForm.h"
#include "base/teskel/io/HttpObject.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/language/Assets.h"
#include "host/device/Device.h"
#include "host/device/Http.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using java::util::JCalendar;
using type::PointF;
using ui::Canvas;
using ui::Dialog;
using ui::Graphics;
using util::Language;

void LanguageSelectForm::UpdateTools() {
    if (!Config::DEBUG) return;
    if (IsPushSoftLabel(u"CSV出力", 0)) return CreateLangPack();
    if (!IsPushSoftLabel(u"CSV入力", 0)) return;
    if (CheckSpreadsheetSetting()) return ChangeState(STATE_SHEET_SELECT);
    ShowMessage(u"CSV ERROR",
                LT(u"下記の設定を見直してください。") + u"\nConfig.CSV_ID = \"" + Config::CSV_ID +
                    u"\"\nConfig.CSV_NAMES = \"" + Config::CSV_NAMES + u"\"",
                AfterMessage::Stay);
}

void LanguageSelectForm::ShowMessage(const String& title, const String& text, AfterMessage then) {
    const auto message = New<DialogForm>(Dialog::DIALOG_INFO, title, text, nullptr);
    message->SetDrawBG(false);
    Push(message);
    afterMessage_ = then;
}

// ---- Templates

void LanguageSelectForm::CreateLangPack() const {
    // Translators into these languages start from the Japanese texts.
    static const std::pair<String, String> kSuffixes[] = {
        {u"日本語", u"_ja"}, {u"中文(简体)", u"_SC"}, {u"中文(繁體)", u"_TC"}, {u"한국어", u"_ko"}};
    const auto suffix = std::ranges::find(kSuffixes, langs_.at(static_cast<size_t>(index_)),
                                          &std::pair<String, String>::first);
    const bool japanese = suffix != std::end(kSuffixes);
    const JCalendar today = JCalendar::GetInstance();
    const Language::PackTemplate made = Language::MakeLangPackTemplate(
        japanese, today.Get(JCalendar::YEAR) * 100 + today.Get(JCalendar::MONTH), true);

    const std::filesystem::path folder =
        (std::filesystem::current_path() / "../../Localize/").lexically_normal();
    util::Log::Info(u"outputCSV[" + String::FromUtf8(folder.string()) + u"]");
    const String name = japanese ? made.File.Replace(u"_ja", suffix->second) : made.File;
    const auto write = [&](const String& ending, const String& text) {
        host::Files::Write(folder / name.Replace(u".csv", ending).ToUtf8(),
                           util::language::EncodeUtf8(text.Replace(u"\n", u"\r\n")).Span());
    };
    write(made.CopyData.IsNull() ? String(u".csv") : String(u"(org).csv"), made.OrgData);
    if (!made.CopyData.IsNull()) write(u"(cpy).csv", made.CopyData);
    host::Device::Current().OpenFolder(folder);
}

// ---- Sheets

void LanguageSelectForm::UpdateSheetSelect() {
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(Canvas::KEY_UP)) sheetSelect_ += sheets_.Length() - 1;
    if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) sheetSelect_++;
    sheetSelect_ %= sheets_.Length();
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        ChangeState(STATE_LOADING);
        LoadLangPack();
    } else if (IsPushSoftLabel(kBack, Canvas::KEY_BACK)) {
        ChangeState(STATE_SELECT);
    }
}

String LanguageSelectForm::GetSpreadsheetURL(const String& deployId, const String& sheetName) {
    return Config::URL_SPREADSHEET + deployId + u"/exec?sheetName=" +
           java::net::URLEncoder::Encode(sheetName);
}

void LanguageSelectForm::LoadLangPack() {
    receiveBytes_ = nullptr;
    request_ = host::HttpRequest::Get(GetSpreadsheetURL(accessID_, sheets_[sheetSelect_]).ToUtf8());
}

void LanguageSelectForm::UpdateLoading() {
    if (request_ && request_->IsDone()) {
        TakeAnswer();
    } else if (request_) {
        if (IsPushSoftLabel(u"ｷｬﾝｾﾙ", Canvas::KEY_BACK)) Pop();
    } else if (receiveBytes_.IsNull()) {
        ShowMessage(u"CSV ERROR", u"CSV読込に失敗しました。", AfterMessage::Select);
    } else if (Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) {
        if (Language::SetLanguagePack(u"CustomCsv", receiveBytes_, true))
            ShowMessage(u"CSV OK", u"CSV読込が完了しました。", AfterMessage::EndGame);
    } else if (IsPushSoftLabel(kBack, Canvas::KEY_BACK)) {
        ChangeState(STATE_SELECT);
    }
}

// A sheet comes as one part, behind its length.
void LanguageSelectForm::TakeAnswer() {
    const auto request = std::move(request_);
    SetSoftLabel(u"", kBack);
    try {
        if (!request->Error().empty()) throw IOException(String::FromUtf8(request->Error()));
        const Bytes answer = Bytes::Of(request->Body());
        const io::HttpObject::Parts parts = io::HttpObject::PartsOf(answer, true);
        if (parts.size() != 1)
            throw IOException(u"受信データの数が違います( receiveBytes_.Length=" +
                              String::Of(static_cast<int64_t>(parts.size())) + u" )");
        receiveBytes_ = parts.front();
    } catch (const Exception& error) {
        util::Log::Info(error);
        Dialog::TellError(LT(u"エラーが発生しました。") + u"\n" + error.Message());
    }
}

void LanguageSelectForm::DrawSheets(Graphics& g) const {
    constexpr int32_t kWidth = 222;
    constexpr float kInset = 16, kRowWidth = 188, kTouchWidth = 220;
    const PointF corner = DrawWindow(g, accessID_, kWidth, kRowsTop + sheets_.Length() * kRowHeight, false);
    for (int32_t i = 0; i < sheets_.Length(); i++) {
        const float y = corner.Y + static_cast<float>(kRowsTop + i * kRowHeight);
        DrawRow(g, sheets_[i], {corner.X + kInset, y}, {kRowWidth, kRowHeight},
                i == sheetSelect_ ? kSelected : kPlain);
        AddTouch(ID_DLGCMD, corner.X, y, kTouchWidth, kRowHeight, Tv(VALUE_SELMENU, i), nullptr);
    }
}

void LanguageSelectForm::DrawLoading(Graphics& g) const {
    if (request_) {
        constexpr int32_t kWidth = 200, kHeight = 110, kFramesPerDot = 8;
        const PointF corner = DrawWindow(g, u"メッセージ", kWidth, kHeight, false);
        g.DrawString(LT(u"通信中") + String(u"...").Substring(0, frame_ / kFramesPerDot % 4),
                     corner.X + kWidth / 3, corner.Y + kHeight / 2, Graphics::ANCHOR_DEFAULT, kInk);
    }
    if (receiveBytes_.IsNull()) return;

    constexpr int32_t kWidth = 224, kHeight = 200, kLines = 12, kLineHeight = 12, kLongestLine = 36;
    const PointF corner = DrawWindow(g, u"メッセージ", kWidth, kHeight, false);
    constexpr int32_t kLookedAt = 4096;  // bytes, enough for lines of a usual length
    const Bytes start = Bytes::Of(receiveBytes_.Span(0, std::min(receiveBytes_.Length(), kLookedAt)));
    int32_t row = 0;
    for (const String& line : util::language::DecodeUtf8(start).Split(u'\n')) {
        g.DrawString(line.Substring(0, std::min(line.Length(), kLongestLine)), corner.X + 4,
                     corner.Y + static_cast<float>(kRowsTop + row * kLineHeight), Graphics::ANCHOR_DEFAULT,
                     kInk);
        if (++row == kLines) break;
    }
    const PointF button{corner.X + 52, corner.Y + 172};
    const type::SizeF size{120, kRowHeight};
    DrawRow(g, u"Load Start", button, size, kSelected);
    AddTouch(ID_DLGCMD, button.X, button.Y, size.Width, size.Height, 0, nullptr);
}

}  // namespace tarnwick::velto::teskel::form
