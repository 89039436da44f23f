/*
 * Ties the service's modules, the version check and the waiting gifts to the life of the base
 * service. Modules are called in the order of data_, and each one's bytes are stored under its
 * tag, so that loading goes by tag and not by position. The gifts follow the module blocks in the
 * airport's record. They stay in gifts_ while the window is opened, so showing them loses nothing.
 */
#include "framework/system/VfVeltoService.h"

#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfNoticeFormEngine.h"
#include "framework/savedata/VfSaveManager.h"
#include "framework/system/notification/VfNotify.h"

namespace tarnwick::velto::framework::system {

using form::FormManager;
using form::engine::VfNoticeFormEngine;
using teskel::ui::Dialog;
using teskel::ui::IApplication;
using teskel::util::StreamUtil;

namespace {

constexpr char16_t kVersionProcess[] = u"version";

String VersionText(int32_t version) {
    // The last two digits aren't padded: 205 gives "2.5" and 210 gives "2.10".
    return String::Of(version / 100) + u"." + String::Of(version % 100);
}

bool IsGiftWindowOpen() {
    const FormManager& forms = FormManager::GetInstance();
    for (int32_t i = 0; i < forms.GetFormsNum(); i++) {
        const auto window = As<form::VfFormBase>(forms.GetForm(i));
        // A window that is already closing doesn't count, or a gift that arrives at that moment
        // would get no window.
        if (!window || window->GetProcessMode() >= FormManager::MODE_FINISH) continue;
        const auto notice = As<VfNoticeFormEngine>(window->Engine);
        if (notice && notice->Mode == VfNoticeFormEngine::Modes::Gift) return true;
    }
    return false;
}

}  // namespace

const TypeInfo& VfVeltoService::Type() {
    static const TypeInfo type = TypeInfo::Class<VfVeltoService>(u"velto.framework.system.VfVeltoService");
    return type;
}

VfVeltoService& VfVeltoService::GetInstance() {
    // The base may hold a service of another class. The cast then gives null, and a new service
    // takes its place.
    auto* service = dynamic_cast<VfVeltoService*>(&VeltoBase::GetInstance());
    return service ? *service : CreateInstance();
}

VfVeltoService& VfVeltoService::CreateInstance() {
    const Ref<VfVeltoService> service = VeltoEngine::Types::VeltoService.Create();
    // The routine borrows the local variable, so it must have run before this function returns.
    // The modules are in place before SetInstance makes the service reachable.
    IApplication::RunOnUiThread([&] {
        service->notify_ = VeltoEngine::Types::Notify.Create();
        service->data_ = {service->notify_};
        SetInstance(service);
    });
    return *service;
}

// ---- Its life

void VfVeltoService::OnInit() {
    // OnStart gets this name back and runs the version check under it.
    AddStartProcess(kVersionProcess);
    for (const auto& module : data_)
        module->Init();
}

void VfVeltoService::OnStart(const String& processName) {
    if (processName == kVersionProcess && GetAppliVersion() < GetLatestVersion())
        IApplication::RunOnUiThread([this] { AskForUpdate(); });
}

// The server would refuse this version, so the game ends at the store's page.
void VfVeltoService::AskForUpdate() const {
    const String versions = VersionText(GetAppliVersion()) + u" => " + VersionText(GetLatestVersion());
    const auto openStore = [] {
        teskel::ui::Canvas::OpenBrowser(u"market://details?id=" + IApplication::GetPackageName());
        FormManager::GetInstance().RemoveAllForms();
    };
    Dialog::Tell(versions, u"ｱﾌﾟﾘのﾊﾞｰｼﾞｮﾝｱｯﾌﾟを行います", openStore, Dialog::DIALOG_WARNING);
}

void VfVeltoService::Finish() {
    VeltoBase::Finish();
    for (const auto& module : data_)
        module->Finish();
}

// ---- Saves

void VfVeltoService::Save() {
    savedata::VfSaveManager::GetInstance()->SaveSystem();
}

void VfVeltoService::SaveAll() {
    // Without a current airport there is no game to write, so the system record alone is saved.
    savedata::VfSaveData::Current() ? savedata::VfSaveManager::GetInstance()->SaveGame() : Save();
}

void VfVeltoService::WriteBlocks(OutputStream& os, BlockWriter write) {
    // LoadBlocks reads in this same order: version, count, then a tag and a block for each module.
    // A change here needs one there.
    StreamUtil::WriteVersion(os, 0);
    StreamUtil::WriteInt(os, static_cast<int32_t>(data_.size()));
    for (const auto& module : data_) {
        StreamUtil::WriteString(os, module->TAG());
        StreamUtil::WriteBlock(os, (*module.*write)());
    }
}

// The block of a module that is no more is dropped.
void VfVeltoService::LoadBlocks(InputStream& stream, BlockLoader load) {
    const auto version = StreamUtil::ReadVersion(stream);
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--) {
        const String tag = StreamUtil::ReadString(stream);
        // The block is read before the module is looked up, so an unknown tag still leaves the
        // stream at the next entry. A module whose tag isn't stored gets no load call.
        const Bytes block = StreamUtil::ReadBlock(stream);
        const auto module = std::ranges::find(data_, tag, &IVeltoServiceData::TAG);
        if (module != data_.end()) (**module.*load)(block);
    }
}

void VfVeltoService::OnLoad(InputStream& stream) {
    LoadBlocks(stream, &IVeltoServiceData::LoadSystem);
}

void VfVeltoService::OnWrite(OutputStream& os) {
    WriteBlocks(os, &IVeltoServiceData::WriteSystem);
}

void VfVeltoService::OnNewGame(bool take) {
    for (const auto& module : data_)
        module->NewGame(take);
}

void VfVeltoService::OnLoadGame(InputStream& stream) {
    LoadBlocks(stream, &IVeltoServiceData::LoadGame);
    // Gifts are gathered apart and moved in at the end: if a read throws, the old list is still
    // whole. An entry whose flag is false has no data behind it and is passed over.
    std::deque<Gift> stored;
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        if (StreamUtil::ReadBoolean(stream)) stored.emplace_back().Deserialize(stream);
    gifts_ = std::move(stored);
}

void VfVeltoService::OnWriteGame(OutputStream& os) {
    WriteBlocks(os, &IVeltoServiceData::WriteGame);
    StreamUtil::WriteInt(os, static_cast<int32_t>(gifts_.size()));
    for (const Gift& gift : gifts_) {
        // OnLoadGame expects this flag in front of each gift; without it the fields would be read
        // out of step.
        StreamUtil::WriteBoolean(os, true);
        gift.Serialize(os);
    }
}

// ---- Gifts

void VfVeltoService::AddGift(Gift::Creators creator, const std::vector<String>& dataList) {
    VfVeltoService& service = GetInstance();
    for (const String& data : dataList)
        service.gifts_.push_back({creator, data});
    // Called once after the whole list is in, so several gifts share one window. If that is open
    // already, they just join the queue.
    service.ShowGifts();
}

void VfVeltoService::ShowGifts() const {
    if (gifts_.empty() || IsGiftWindowOpen()) return;
    const Ref<VfNoticeFormEngine> notice = VeltoEngine::Types::FormEngine::Notice.Create();
    notice->Mode = VfNoticeFormEngine::Modes::Gift;
    notice->ShowForm(form::FormStyles::Dialog);
}

}  // namespace tarnwick::velto::framework::system
