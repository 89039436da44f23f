#include "game/system/VeltoService.h"

#include "framework/main/VfAppData.h"
#include "framework/savedata/VfSaveData.h"
#include "game/system/friends/FriendData.h"
#include "game/system/lineup/MyLineup.h"

namespace tarnwick::system {

using friends::MyFriend;
using lineup::MyLineup;
using velto::framework::main::VfAppData;
using velto::teskel::util::StreamUtil;

const TypeInfo& VeltoService::Type() {
    static const TypeInfo type =
        TypeInfo::Class<VeltoService>(u"system.VeltoService", &VfVeltoService::Type());
    return type;
}

VeltoService& VeltoService::GetInstance() {
    return *Cast<VeltoService>(RefTo(&VfVeltoService::GetInstance()));
}

VeltoService::~VeltoService() {
    MyFriend::Dispose();
    MyLineup::Dispose();
}

// Here, on the UI thread, before any worker can ask for them.
void VeltoService::OnInit() {
    VfVeltoService::OnInit();
    MyFriend::GetInstance();
    MyLineup::GetInstance();
}

// ---- The system record

void VeltoService::OnLoad(InputStream& stream) {
    VfVeltoService::OnLoad(stream);
    MyFriend::GetInstance().Load(StreamUtil::Read(stream, true));
    MyLineup::GetInstance().Load(StreamUtil::Read(stream, true));
}

void VeltoService::OnWrite(OutputStream& os) {
    VfVeltoService::OnWrite(os);
    StreamUtil::Write(os, MyFriend::GetInstance().Write(), true);
    StreamUtil::Write(os, MyLineup::GetInstance().Write(), true);
}

// ---- An airport

void VeltoService::OnNewGame(bool take) {
    VfVeltoService::OnNewGame(take);
    MyFriend::GetInstance().NewGame(take);
}

void VeltoService::OnLoadGame(InputStream& stream) {
    VfVeltoService::OnLoadGame(stream);
    MyFriend::GetInstance().LoadGame(StreamUtil::Read(stream, true));
}

void VeltoService::OnWriteGame(OutputStream& os) {
    VfVeltoService::OnWriteGame(os);
    StreamUtil::Write(os, MyFriend::GetInstance().WriteGame(), true);
}

void VeltoService::SaveAll() {
    VfVeltoService::SaveAll();
    if (velto::framework::savedata::VfSaveData::Current()) {
        VfAppData::SaveGame(true);
        VfAppData::SaveGame(false);
    }
    VfAppData::SaveSystem();
}

}  // namespace tarnwick::system
