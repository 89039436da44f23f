/*
 * Leads the application through start, frames and end, and decides what becomes of an error. A
 * failed start or a missing permission goes to Refuse, which only informs the player; other errors
 * from a form go to Report, which stores a report and offers to send it or writes it to a file.
 * Both finish in ShowLastDialog. OnUpdate_error holds the first reported error: it stops further
 * reports, prevents the save at the end and goes to the form that sends the report.
 */
#include "framework/main/VfMain.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/ApplicationManager.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/Component.h"
#include "framework/R/Framework/System.h"
#include "framework/analytics/AnalyticsTracker.h"
#include "framework/form/engine/VfSpFormEngine.h"
#include "framework/main/StartException.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/drawing/Screen.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::framework::main {

using common::cfg::Config;
using teskel::system::VeltoBase;
using teskel::ui::Dialog;
using teskel::util::Language;
using teskel::util::Log;

namespace {

constexpr int32_t kUnlimitedFps = 120;
constexpr char kReportFile[] = "error.txt";

template <class Table>
void LoadBuiltIn() {
    StartException::Reading(u"Library/" + String(Table::kLibrary) + u".resource." + String(Table::kPack), [] {
        // A table that is loaded already is kept, but still checked. Both calls are inside
        // Reading, so either failure names this pack.
        if (!Table::resource) Table::Load();
        StartException::DemandWhole(*Table::resource);
    });
}

// Offline nobody can be sent the report, so the player gets it to read. The text says what happened and where
// the rest is.
String HandOver(const std::string& report, const std::exception_ptr& error) {
    constexpr int32_t kMostShown = 300;
    const String what = DescribeError(error);
    const String told = Language::LT(u"エラーが発生しました。") + u"\n" +
                        what.Substring(0, std::min(what.Length(), kMostShown)).Replace(u"\t", u" ");
    const std::string path = host::Files::DataFolder() + "/" + kReportFile;
    try {
        host::Files::Write(path, {reinterpret_cast<const uint8_t*>(report.data()), report.size()});
    } catch (const std::exception& failure) {
        Log::Survived(u"the report", failure);
        // Without the file there is no path to point to, so the player gets just the short text.
        return told;
    }
    return told + u"\n\n" + Language::LT(u"詳しい報告は次のファイルにあります。") + u"\n" +
           String::FromUtf8(path);
}

}  // namespace

// Pictures must go while there still is a drawing device.
VfMain::~VfMain() {
    VeltoEngine::GetInstance().Dispose();
    teskel::graphics::Offscreen::DisposeAll();
    teskel::ui::ApplicationManager::ReleaseAllResource();
    teskel::ui::ImageAtlasManager::GetInstance().Dispose();
    // LoadBuiltIn loads only where the pointer is null, so a later start in the same process loads
    // these again.
    R::Framework::System::resource = R::Framework::Component::resource = nullptr;
    ErrorInfo::Take();
    // A last dialog that was never answered would have left this false.
    TerminateCheckEnable = true;
}

// ---- The start

void VfMain::OnAwake() {
    VeltoEngine::GetInstance().Awake(GetGameClasses());
}

void VfMain::OnConfigure() {
    engineSettings_.OnCreate();
    serviceSettings_.OnCreate();
    gameSettings_.OnCreate();
}

void VfMain::OnCreate() {
    VeltoEngine::GetInstance().Init();
}

void VfMain::OnLoadResources() {
    LoadBuiltIn<R::Framework::System>();
    LoadBuiltIn<R::Framework::Component>();
}

// The library goes on without its pictures and its letters, but then the game could not even ask a question.
void VfMain::OnStart() {
    LoadBuiltIn<R::Library::Veltolib>();
    StartException::Reading(u"Fonts", [] {
        if (!teskel::ui::Font::GetDefaultGUIFont()) throw IOException(u"there is no font");
    });
    engineSettings_.Start();
    serviceSettings_.Start();
    gameSettings_.Start();
    if (VeltoEngine::GetInstance().HasLoadError()) VeltoEngine::GetInstance().DoLoadError();
}

// ---- The frame

void VfMain::OnUpdate() {
    // Set anew in every frame, so a rate that a form chooses during Execute lasts for that frame
    // only. The unlimited setting then overrides it, and the host gets the result.
    forms_.SetTargetFps(forms_.FrameRate);
    try {
        forms_.Execute();
    } catch (const StartException& error) {
        // The first handler that fits is taken, so the two refusals must stand before the general
        // one.
        Refuse(error);
    } catch (const teskel::util::NotPermitException& error) {
        Refuse(error);
    } catch (const std::exception& error) {
        Log::Survived(u"a form", error);
        // Later errors are only logged; otherwise a form that fails in every frame would open a
        // new dialog each time.
        if (!OnUpdate_error) Report(std::current_exception());
    }
    if (Config::FPS_UNLIMITED) forms_.SetTargetFps(kUnlimitedFps);
    host::Screen::SetFrameRate(forms_.GetTargetFps());
}

void VfMain::OnEnding() {
    auto* saves = savedata::VfSaveManager::GetInstance();
    if (saves && !OnUpdate_error) saves->SaveAtEnd();  // after an error the last save stays
}

void VfMain::OnSuspend() {
    analytics::AnalyticsTracker::DispatchPageView();
}

void VfMain::OnDraw() {
    try {
        forms_.OnDraw();
        ClearErrorInfo();
    } catch (const std::exception& error) {
        // A failed drawing is only logged and doesn't set OnUpdate_error, so it brings no report
        // and doesn't prevent the save at the end.
        Log::Survived(u"the drawing", error);
    }
}

// ---- Errors

void VfMain::OnSupport() {
    if (!VeltoBase::OfflineMode()) return form::engine::VfSpFormEngine::Show();
    Dialog::Tell(u"ﾒｯｾｰｼﾞ", Language::LT(u"このゲームはオフラインのため、サポートへ送信できません。<br>"
                                         u"セーブデータは次のフォルダーにあります。") +
                                u"<br>" + GetDataPath());
}

// Nothing is wrong with the program, so there is nothing to report.
void VfMain::Refuse(const teskel::util::VeltoException& error) {
    Log::Survived(u"the start", error);
    forms_.RemoveAllForms();
    ShowLastDialog(Dialog::DIALOG_INFO, u"確認",
                   Language::LT(u"起動できません。") + u"<br>" + error.DisplayMessage());
}

void VfMain::Report(const std::exception_ptr& error) {
    // Comes first because MakeReport reads it, and because an error in the steps below must not
    // start a second report.
    OnUpdate_error = error;
    const std::string report = MakeReport().ToUtf8();
    host::Preferences::Main().SetText(VeltoEngine::PREF_ERROR, report);
    // Stored before the saves and forms are touched, so the report is kept even if one of those
    // steps fails.
    teskel::io::PlayerPrefs::Save();
    if (auto* saves = savedata::VfSaveManager::GetInstance()) saves->PutFaultAside();
    // Forms still in MODE_INIT are popped before the dialog opens, the others once it closes. The
    // report is made earlier, so its list still has them all.
    for (int32_t i = 0; i < forms_.GetFormsNum(); i++) {
        const Ref<teskel::form::FormBase> form = forms_.GetForm(i);
        if (form->GetProcessMode() == form::FormManager::MODE_INIT) form->Pop();
    }
    if (VeltoBase::OfflineMode())
        return ShowLastDialog(Dialog::DIALOG_ERROR, u"ｴﾗｰ", HandOver(report, error));
    ShowLastDialog(Dialog::DIALOG_YESNO, u"ｴﾗｰ",
                   u"エラーが発生しました。\n問題解決の為にエラー情報を送信して頂けませんか？\n（※個人情報は"
                   u"送信されません）");
}

String VfMain::MakeReport() const {
    // Take empties the gathered lines, so a second report for the same error would lack them.
    const String context = ErrorInfo::Take();
    String report = context.IsNull() ? context : context + u"\n";
    report = report + DescribeError(OnUpdate_error) + u"\nForm Stack Trace:\n";
    for (int32_t i = 0; i < forms_.GetFormsNum(); i++)
        report = report + forms_.GetForm(i)->ToString() + u"\n";
    return report;
}

// When it closes, no form is left but the one that sends the report, and that ends the application.
void VfMain::ShowLastDialog(int32_t type, const String& title, const String& text) {
    TerminateCheckEnable = false;
    const auto dialog = New<Dialog>(type, title);
    dialog->SetText(text);
    dialog->Show([this](int32_t answer) {
        TerminateCheckEnable = true;
        // Must come before Show, or the form that sends the report would be removed with the rest.
        // An answer other than BUTTON_YES ends the application.
        forms_.RemoveAllForms();
        if (answer == Dialog::BUTTON_YES) return form::engine::VfSpFormEngine::Show(OnUpdate_error);
        Terminate();  // at once, because windows that close may open others
    });
}

}  // namespace tarnwick::velto::framework::main
