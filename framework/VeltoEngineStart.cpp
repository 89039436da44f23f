// From a new application to its first screen. Nothing here replaces a file of the player's without asking.
#include <optional>

#include "base/Finally.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/VeltoEngine.h"
#include "framework/data/DataManager.h"
#include "framework/form/FormManager.h"
#include "framework/main/StartException.h"
#include "framework/main/VfAppData.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/script/ScriptEngine.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/system/VfVeltoService.h"
#include "framework/ui/VfCommonControl.h"
#include "framework/ui/VfFukidashi.h"
#include "host/device/Http.h"
#include "host/files/Files.h"
#include "host/files/FolderLock.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::framework {

using common::cfg::Config;
using main::StartException;
using teskel::io::AssetReader;
using teskel::io::PlayerPrefs;
using teskel::io::RecordStore;
using teskel::io::Storage;
using teskel::ui::Canvas;
using teskel::ui::Dialog;
using teskel::ui::Graphics;
using teskel::ui::IApplication;
using teskel::util::Language;

namespace {

constexpr int32_t kSaveStore = 0, kSystemRecord = 0;

std::optional<host::FolderLock> dataLock;  // while there is an application

// If the last start never reached its end, the orientation that the player has chosen may be why. So it goes
// back to the default.
void GuardAgainstCrash() {
    if (PlayerPrefs::GetInt(VeltoEngine::PREF_STARTUP) == 1)
        PlayerPrefs::DeleteKey(surface::SurfaceManager::PREF_AUTO_ROTATION);
    PlayerPrefs::SetInt(VeltoEngine::PREF_STARTUP, 1);
    host::Preferences::Main().Save();  // which tells when the folder can't be written to
}

// A game may ship with saves. They take only places that are free.
void PlantSeedSaves() {
    for (int32_t record = 0;; record++) {
        const String name = RecordStore::GetFileName(kSaveStore, record), seed = u"save/" + name + u".dat";
        if (!AssetReader::Exist(seed)) return;
        if (!Storage::Exists(Storage::MEDIA_RECORDSTORE, name))
            Storage::Write(Storage::MEDIA_RECORDSTORE, name, AssetReader::GetData(seed));
    }
}

}  // namespace

VeltoEngine::VeltoEngine() = default;
VeltoEngine::~VeltoEngine() = default;

VeltoEngine& VeltoEngine::GetInstance() {
    static VeltoEngine instance;
    return instance;
}

void VeltoEngine::Awake(const std::vector<const TypeInfo*>& gameClasses) {
    StartException::Storing([] { dataLock.emplace(host::Files::DataFolder()); });
    if (!dataLock->IsHeld()) StartException::RefuseSecondGame();
    StartException::Storing(GuardAgainstCrash);
    Repoint(gameClasses);
}

void VeltoEngine::Init() {
    data::DataManager::Init();
    saveManager_ = Types::SaveManager.Create();
    IApplication::SetCommonControl(Types::CommonControl.Create());
    system::VfVeltoService::GetInstance();
    ui::VfFukidashi::GetInstance();
    Canvas::GetInstance().SetJoystickKeyCode(0, 0);
    teskel::ui::Joystick::AutoDisplayAssign = true;
    initialized_ = true;

    apdat_ = Types::AppData.Create();
    apdat_->Init();
    if (startReserved_) Start(bootForm_);
}

void VeltoEngine::Start(const Ref<form::VfFormBase>& bootForm) {
    constexpr int32_t kTouchEffectFps = 20;
    bootForm_ = bootForm;
    startReserved_ = !initialized_;
    if (startReserved_ || std::exchange(startingNow_, true)) return;
    const Finally end([this] { startingNow_ = false; });

    if (!std::exchange(startInitialized_, true)) StartInitialize();
    StartException::Storing(PlantSeedSaves);
    if (Config::BUILD_TYPE != Config::BUILDTYPE_ARCADE)
        StartException::Storing([this] { LoadSystemOrKeepError(); });
    Language::LoadTranslateTable();

    if (Config::TESKEL_EDITOR) Config::ADMOB_ENABLE = false;
    if (Config::TOUCH_EFFECT_FPS < 1) Config::TOUCH_EFFECT_FPS = kTouchEffectFps;
    Graphics::SetAutoTextLayout(true);
    if (!loadError_) Reboot();

    PlayerPrefs::DeleteKey(PREF_STARTUP);
    PlayerPrefs::Save();
}

void VeltoEngine::StartInitialize() {
    constexpr int32_t kRepeatFrames = 10, kDoublePressFrames = 4;
    Config::FRAMEWORK = Config::ASIA_FONT_SCALE = true;
    StartException::Storing(RecordStore::Setup);
    StartException::Reading(u"encrypt_key.inf", teskel::util::Encrypter::LoadKey);
    AssetReader::SetSecurity(nullptr, true);
    surface::SurfaceManager::Setup();

    Canvas& canvas = Canvas::GetInstance();
    canvas.SetBackground(Graphics::BLACK);
    canvas.SetKeyRepeatInterval(kRepeatFrames);
    canvas.SetKeyDoubleInterval(kDoublePressFrames);
}

// ---- The system record

void VeltoEngine::Load_system() {
    savedata::VfSaveManager::ExistsSystem() ? saveManager_->LoadSystem() : saveManager_->NewSystem();
}

void VeltoEngine::LoadSystemOrKeepError() {
    try {
        Load_system();
    } catch (const teskel::util::NotPermitException&) {
        throw;
    } catch (const std::exception& error) {
        // If the record was read and only its backup couldn't be written, the record is kept.
        if (savedata::VfSystemData::Current()) throw;
        teskel::util::Log::Survived(u"the system record", error);
        loadError_ = true;
    }
}

void VeltoEngine::DoLoadError() {
    loadError_ = false;
    IApplication::TerminateCheckEnable = false;
    form::FormManager::GetInstance().RemoveAllForms();
    const String question = Language::LT(u"破損したセーブデータを削除して<br>ゲームを開始しますか？") +
                            u"<br>" + Language::LT(u"（設定と記録のみ。空港は残ります）");
    Dialog::Ask(u"エラー", question, [this](bool yes) {
        IApplication::TerminateCheckEnable = true;
        if (!yes) return IApplication::GetCurrentApp()->Gameover();
        StartException::Storing([this] { StartAnew(); });
        Reboot();
    });
}

void VeltoEngine::StartAnew() {
    RecordStore::KeepAside(kSaveStore, kSystemRecord);
    // The backup is kept aside too, because the next start would write over it.
    if (RecordStore::Restore(kSaveStore, kSystemRecord)) RecordStore::KeepAside(kSaveStore, kSystemRecord);
    saveManager_->NewSystem();
    saveManager_->SaveSystem();
}

// ---- Later

void VeltoEngine::SetStartBootForm(const Ref<form::VfFormBase>& form) {
    bootForm_ = form;
}

void VeltoEngine::Reboot() {
    if (!bootForm_) return;
    bootForm_->IsBootForm = true;
    form::FormManager::GetInstance().ChangeCurrentForm(bootForm_);
}

void VeltoEngine::NewGame() {
    script::ScriptEngine::instance().NewGame();
}

void VeltoEngine::Dispose() {
    bootForm_ = nullptr;
    apdat_ = nullptr;
    saveManager_ = nullptr;
    system::VfVeltoService::SetInstance(nullptr);
    host::HttpRequest::SetOnline(false);
    surface::SurfaceManager::Dispose();
    IApplication::SetCommonControl(New<teskel::ui::CommonControl>());
    ResetRoles();
    dataLock.reset();
    initialized_ = startReserved_ = startInitialized_ = loadError_ = false;
}

}  // namespace tarnwick::velto::framework
