/*
 * Carries all save records to the support and back as one block, and offers this in a small menu.
 * The Choose methods and EnterCode lead to ThreadStart, which runs Send or Receive as a job on its
 * own thread; work on the preferences and the storing of received records are passed back to the
 * UI thread. A text returned by the job is a failure the player is told of, while an exception
 * leads to the question whether to retry. An Error, set before the form is shown, narrows the menu
 * to reporting it.
 */
#include "framework/form/engine/VfSpFormEngine.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "base/vfw/panel/MainPanel.h"
#include "framework/R/Framework/Component.h"
#include "framework/VeltoEngine.h"
#include "framework/form/VfFormBase.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/Window.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::framework::form::engine {

using common::cfg::Config;
using common::cfg::Platforms;
using surface::VfGameView;
using teskel::io::RecordStore;
using teskel::io::Storage;
using teskel::system::VeltoBase;
using teskel::ui::Canvas;
using teskel::ui::Dialog;
using teskel::ui::IApplication;
using teskel::util::Language;
using teskel::util::Log;
using teskel::util::StreamUtil;
using ui::Window;

namespace {

constexpr int32_t kSaves = 0;  // the record store
constexpr std::array<uint8_t, 4> kTag = {'s', 'a', 'v', 'e'};
// The four letters of kTag and the three bytes that SendSave writes after them.
constexpr int32_t kHeadLength = 7;
constexpr char16_t kDevelopersCode[] = u"save";  // names a developer's file, which players can't fetch
constexpr int32_t kRowDistance = 29;

bool IsDebugging() {
    return Config::DEBUG && !Config::PTW;
}

// Where this is false, ChooseSend shows the error on the screen instead of sending it.
bool MayReportErrors() {
    return Config::Platform() != Platforms::NSwitch || Config::SPOUT_SWITCH;
}

// A player with damaged saves needs the support most. So a record that can't be read doesn't stop the others
// from being sent.
Bytes ReadToSend(const RecordStore& saves, int32_t record) {
    try {
        return RecordStore::IsDeleted(kSaves, record) ? Bytes(0) : saves.ReadRecord(record);
    } catch (const teskel::util::IllegalFileException&) {
        return Storage::Read(Storage::MEDIA_RECORDSTORE, RecordStore::GetFileName(kSaves, record));
    } catch (const std::exception& error) {
        Log::Info(u"a save for the support", error);
        return Bytes(0);
    }
}

// Why they could not be stored; empty when they are.
String StoreReceived(const Bytes& data) {
    // Exceptions end here as a text, so a failed write is told as the result of the job and
    // doesn't bring up the retry question of OnThreadFailure.
    try {
        return VfSpFormEngine::RecvData(data) ? String(u"") : u"データが壊れています。";
    } catch (const std::exception& error) {
        Log::Survived(u"the received saves", error);
        return Language::LT(u"セーブに失敗しました") + u"\n" + String::FromUtf8(error.what());
    }
}

String TypeNameOf(const std::exception_ptr& error) {
    const String text = DescribeError(error);
    // Without a colon or line break find_first_of gives npos, and the whole description is kept:
    // "A: b" gives "A", "A b" stays.
    return String(text.View().substr(0, text.View().find_first_of(u":\n")));
}

}  // namespace

const TypeInfo& VfSpFormEngine::Type() {
    static const TypeInfo type =
        TypeInfo::Class<VfSpFormEngine>(u"velto.framework.form.engine.VfSpFormEngine", &FormEngine::Type());
    return type;
}

void VfSpFormEngine::Show(const std::exception_ptr& error) {
    const Ref<VfSpFormEngine> engine = VeltoEngine::Types::FormEngine::Sp.Create();
    // Set before the form is shown, because the menu and the keys depend on it from the first
    // update.
    engine->Error = error;
    engine->ShowForm(FormStyles::Dialog);
}

// ---- The block

Bytes VfSpFormEngine::SendSave() {
    java::io::ByteArrayOutputStream block;
    StreamUtil::Write(block, Bytes::Of(kTag));
    StreamUtil::Write(block, Bytes::Of({'0', static_cast<uint8_t>(Config::APPLI_TYPE), 0xFF}));
    // A record is known only by its place in the block. Deleted and unreadable ones must therefore
    // still be written, or those behind them would come back under lower numbers.
    const RecordStore saves = RecordStore::OpenRecordStore(kSaves);
    // The block can't mark a record as deleted. A deleted record would be a save again at the other end, so
    // it is sent empty.
    for (int32_t record = 0, count = saves.GetNumRecords(); record < count; record++)
        StreamUtil::WriteBlock(block, ReadToSend(saves, record));
    return block.ToByteArray();
}

bool VfSpFormEngine::RecvData(const Bytes& data) {
    if (data.IsNull() || data.Length() < kHeadLength || !std::equal(kTag.begin(), kTag.end(), data.begin()))
        return false;
    // Everything is parsed before anything is stored, so a block that breaks off in the middle
    // leaves the saves as they are.
    std::vector<Bytes> records;
    try {
        java::io::ByteArrayInputStream block(data);
        block.Skip(kHeadLength);
        while (block.Available() > 0 && records.size() < RecordStore::kRecords)
            records.push_back(StreamUtil::Read(block, StreamUtil::ReadCount(block, 1)));
        if (block.Available() > 0) return false;
    } catch (const Exception& error) {
        Log::Info(error);
        return false;
    }
    // Outside the try, so that a failure to write reaches the caller as an exception and isn't
    // mistaken for a bad block.
    RecordStore::ReplaceSaves(records);
    return true;
}

// ---- The menu

void VfSpFormEngine::PostInit() {
    const RecordStore saves = RecordStore::OpenRecordStore(kSaves);
    for (int32_t record = 0, count = saves.GetNumRecords(); record < count; record++)
        dataSize_ += std::max(saves.GetRecordSize(record), 0);
    Thread = New<ThreadController>(*this);
}

bool VfSpFormEngine::PreUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    // With only two rows, both keys just swap them. With an Error there is one row, and select_
    // has to stay on kSend.
    if (!Error && (canvas.CheckKeyRepeat(Canvas::KEY_UP) || canvas.CheckKeyRepeat(Canvas::KEY_DOWN)))
        select_ = select_ == kSend ? kReceive : kSend;
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        select_ == kSend ? ChooseSend() : ChooseReceive();
    } else if (ui::VfSoftLabel::MODORU) {
        Form->Pop();
        if (Error) VfFormBase::app_().Terminate();
    }
    return true;
}

void VfSpFormEngine::ChooseSend() {
    if (Error && !MayReportErrors()) return Dialog::Tell(u"エラー情報", DescribeError(Error));
    // An error goes out without a question wherever it may be reported; only plain saves on
    // Android are asked about first.
    if (Error || Config::Platform() != Platforms::Android) return ThreadStart(THMODE_SEND());
    Dialog::Ask(u"確認", u"お問合せデータを送信します\n個人情報は送信されません",
                [self = RefTo(this)](bool yes) {
                    if (yes) self->ThreadStart(THMODE_SEND());
                });
}

void VfSpFormEngine::ChooseReceive() {
    if (!IsDebugging()) return EnterCode();
    if (Config::Platform() != Platforms::Android) {
        recvId_ = kDevelopersCode;
        return EnterCode();
    }
    Dialog::Ask(u"※デバッグ※", u"'save.bin'をダウンロードしますか？", [self = RefTo(this)](bool yes) {
        if (yes) return self->ThreadStart(THMODE_RECV(), {String(u"")});
        if (!Config::GUI_DIALOG) self->EnterCode();
    });
}

void VfSpFormEngine::EnterCode() {
    using vfw::panel::MainPanel;
    constexpr int32_t kLongestCode = 12;
    // Letters are needed to type kDevelopersCode; outside debugging and the editor the panel takes
    // numbers.
    const int32_t letters =
        IsDebugging() || Config::TESKEL_EDITOR ? MainPanel::TextBox::ALPHA : MainPanel::TextBox::NUMBER;
    const auto panel = New<MainPanel>(u"サポート専用\nお問合せｺｰﾄﾞを入力して下さい", recvId_, kLongestCode,
                                      letters, u"お問合せｺｰﾄﾞ");
    panel->SetEndMark(false);
    panel->Show(Canvas::GetInstance(), [self = RefTo(this)](const String& code) {
        if (code.IsNullOrEmpty()) return;
        self->recvId_ = code == kDevelopersCode && !Config::DEBUG ? u"sava" : code;
        self->ThreadStart(THMODE_RECV(), {self->recvId_});
    });
}

FormEngine::TouchValue VfSpFormEngine::GetTouchValue(int32_t type, int32_t) {
    return type == VfGameView::VALUE_SELECT ? select_ : 0;
}

bool VfSpFormEngine::SetTouchValue(int32_t type, int32_t value) {
    // DrawRow registers each row as VALUE_SELECT | row, so the value here is the row itself.
    if (type == VfGameView::VALUE_SELECT) select_ = value;
    return type == VfGameView::VALUE_SELECT;
}

void VfSpFormEngine::GetSoftLabels(std::optional<ui::SoftButton>& left,
                                   std::optional<ui::SoftButton>& right) {
    left = ui::VfSoftLabel::NONE;
    right = ui::VfSoftLabel::MODORU;
}

// ---- The two jobs

const ThreadInterface::Id& VfSpFormEngine::THMODE_SEND() {
    // Registered at the first call and kept, so that each later call returns the same Id and modes
    // can be compared.
    static const Id mode = ThreadController::Regist(Type(), false, false, false);
    return mode;
}

const ThreadInterface::Id& VfSpFormEngine::THMODE_RECV() {
    static const Id mode = ThreadController::Regist(Type(), false, false, false);
    return mode;
}

void VfSpFormEngine::ThreadStart(const Id& mode, const ThreadArgs& args) {
    // A retry comes through here as well and must not begin with the old percentage.
    progress_.Value = 0;
    Thread->Start(mode, args);
}

Value VfSpFormEngine::OnThreadExecute(const Id& mode, const ThreadArgs& args) {
    constexpr int32_t kMillisAtFull = 100;  // so that the player sees it arrive
    String failure;
    if (mode == THMODE_SEND()) {
        Send();
    } else {
        failure = Receive(args.front().As<String>());
    }
    java::lang::JThread::Sleep(kMillisAtFull);
    return failure;
}

void VfSpFormEngine::Send() {
    const Bytes block = SendSave();
    // Gathered in one visit to the UI thread: "a" from the game and a stored report "b" become "a"
    // and "error=b" on two lines; without a report the game's text goes out alone.
    const String information = IApplication::RunOnUiThread([this] {
        const String own = GetInfomation();
        const String report = String::FromUtf8(host::Preferences::Main().GetText(VeltoEngine::PREF_ERROR));
        if (report.IsNullOrEmpty()) return own;
        return (own.IsNullOrEmpty() ? own : own + u"\n") + u"error=" + report;
    });
    VeltoBase::SpOut(&progress_, block, GetName(), information, Error);
    // Not reached if SpOut throws, so a report that wasn't sent stays stored for the next try.
    IApplication::RunOnUiThread([this] {
        host::Preferences::Main().Delete(VeltoEngine::PREF_ERROR);
        host::Preferences::Main().Save();
        OnSent();
    });
}

// Returns what went wrong, as a text for the player; empty if the saves have arrived.
String VfSpFormEngine::Receive(const String& code) {
    const Bytes data = VeltoBase::SpIn(&progress_, code);
    if (data.IsNullOrEmpty()) return u"ファイルが見つかりません。";
    // The lambda refers to data on this stack; that works because RunOnUiThread hands back its
    // result, and so has run it before returning.
    const String failure = IApplication::RunOnUiThread([&] { return StoreReceived(data); });
    // SpDelete waits until the saves are stored, so after a failure the same code can be entered
    // again.
    if (failure.IsNullOrEmpty()) VeltoBase::SpDelete(code);
    return failure;
}

void VfSpFormEngine::OnThreadSuccess(const Id& mode, const ThreadArgs&, const Value& result) {
    if (mode == THMODE_RECV()) return TellReceipt(result.As<String>());
    Dialog::Tell(
        u"完了",
        u"送信を完了しました。\nご協力ありがとうございます。\nサポートへのご連絡も\nお願い致します。");
}

void VfSpFormEngine::TellReceipt(const String& failure) {
    if (!failure.IsNullOrEmpty()) return Dialog::Tell(u"失敗", failure);
    Dialog::Tell(u"完了", u"受信完了しました。", [self = RefTo(this)] {
        // The window goes first, and self keeps the engine alive for OnReceived after the Pop.
        self->Form->Pop();
        self->OnReceived();
    });
}

bool VfSpFormEngine::OnThreadFailure(const Id& mode, const ThreadArgs& args, const std::exception_ptr&) {
    Dialog::Ask(u"確認", u"エラーが発生しました\nリトライしますか？",
                [self = RefTo(this), mode, args](bool yes) {
                    // The same mode and arguments again, so a receipt needs no second typing of
                    // the code.
                    if (yes) self->ThreadStart(mode, args);
                });
    return true;
}

// ---- Drawing

void VfSpFormEngine::PostDraw(Graphics& g) {
    const ui::WindowInfo w = Window::Draw2(&g, u"セーブデータの送信", {.taller = -85, .header = -1});
    // The menu isn't drawn while a job runs, so its rows aren't registered for touch either.
    ThreadState() == ThreadController::States::None ? DrawMenu(g, w) : DrawProgress(g, w);
}

void VfSpFormEngine::DrawProgress(Graphics& g, const ui::WindowInfo& w) {
    constexpr int32_t kMiddle = 105, kFramesOfDot = 4, kFramesOfDots = 16;
    const String text =
        Thread->Mode == THMODE_SEND() ? Language::LT(u"データの送信中") : Language::LT(u"データの受信中");
    // Counts paints: of 16, 0 to 4 show no dot, as -1 / 4 is cut to 0, 5 to 8 one, 9 to 12 two and
    // 13 to 15 three.
    const int32_t dots = (connectFrame_++ % kFramesOfDots - 1) / kFramesOfDot;
    const int32_t half = g.StringWidth(text) / 2, y = w.Box.Top + (w.Box.Height() - 28) / 2 + 9;
    g.SetColor(30, 30, 30);
    g.DrawString(text + String(u"...").Substring(0, dots), kMiddle - half, y);
    g.DrawString(String::Of(progress_.Value.load()) + u"%", kMiddle + half + 19, y);
}

void VfSpFormEngine::DrawMenu(Graphics& g, const ui::WindowInfo& w) const {
    constexpr int32_t kKilobyte = 1024;
    const int32_t secondY = w.Area.Y + kRowDistance;
    if (Error) {
        DrawRow(g, w, kSend, MayReportErrors() ? u"エラー情報を送信" : u"エラー情報を表示");
        g.SetColor(Window::TextColor());
        g.DrawText(TypeNameOf(Error), w.Area.X, secondY, w.Area.Width, Graphics::ANCHOR_LEFT);
    } else {
        // Rounded up to kilobytes: 1 byte gives 1k, 1025 bytes give 2k.
        DrawRow(g, w, kSend, u"全てのデータを送信",
                String::Of((dataSize_ + kKilobyte - 1) / kKilobyte) + u"k");
        DrawRow(g, w, kReceive, u"お問合せコードを入力");
    }
    g.SetColor(206, 187, 153);
    g.FillRect(w.Box.Left + 1, secondY - 9, w.Box.Width() - 2, 1);
    g.SetColor(60, 100, 200);
    g.DrawString(u"送る内容を選んでください", w.Footer.X, w.Footer.Y, Graphics::ANCHOR_CENTER);
}

void VfSpFormEngine::DrawRow(Graphics& g, const ui::WindowInfo& w, Row row, const String& text,
                             const String& note) const {
    // The enumerators of Row double as positions, 0 and 29 pixels down, so their order is the
    // order on the screen.
    const int32_t x = w.Area.X, y = w.Area.Y + row * kRowDistance;
    const teskel::type::Rect band(x - 1, y - 2, w.Area.Width + 2, 16);
    if (row == select_) {
        g.SetColor(Window::SelectBackColor());
        g.FillRect(band.X, band.Y, band.Width, band.Height);
        R::Framework::Component::DrawFinger(g, x - 4, y + 6, teskel::type::Dir::RIGHT);
    }
    w.SetTextColor(row == select_);
    g.DrawString(text, x, y);
    if (!note.IsNull()) g.DrawString(note, w.Area.Right(), y, Graphics::ANCHOR_RIGHT);
    VfGameView::AddTouch(&g, VfGameView::ID_DLGSEL, band.X, band.Y, band.Width, band.Height,
                         VfGameView::VALUE_SELECT | row);
}

}  // namespace tarnwick::velto::framework::form::engine
