/*
 * Ties the game's friends and lineup to the life and the saves of the framework's service. Each
 * override of a load, save or start calls its base first and then handles the game's own part.
 * Friends go into both the system record and the airport's save, the lineup only into the system
 * record. The blocks carry no name here, so reading must follow the order of writing.
 */
#include "game/system/VeltoService.h"

#include "game/system/friends/FriendData.h"
#include "game/system/lineup/MyLineup.h"
#include "game/system/notification/MyNotify.h"
#include "game/ui/AppData.h"

namespace tarnwick::system {

using friends::MyFriend;
using lineup::MyLineup;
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
    // The shared pointers are cleared before Dispose, so friend_ and lineup_ never point at a
    // disposed object.
    apdat_ = nullptr;
    friend_ = nullptr;
    lineup_ = nullptr;
    notify_ = nullptr;
    MyFriend::Dispose();
    MyLineup::Dispose();
}

// Made here, on the UI thread, before any worker can ask for them.
void VeltoService::OnInit() {
    VfVeltoService::OnInit();
    // Stays null if the app data isn't the game's own AppData.
    apdat_ = dynamic_cast<ui::AppData*>(velto::framework::main::VfAppData::GetInstance());
    friend_ = &MyFriend::GetInstance();
    lineup_ = &MyLineup::GetInstance();
    notify_ = notification::MyNotify::GetInstance();
}

// ---- The system record

void VeltoService::OnLoad(InputStream& stream) {
    VfVeltoService::OnLoad(stream);
    // Same order as in OnWrite. A swap here would hand the lineup's bytes to the friends.
    MyFriend::GetInstance().Load(StreamUtil::ReadBlock(stream));
    MyLineup::GetInstance().Load(StreamUtil::ReadBlock(stream));
}

void VeltoService::OnWrite(OutputStream& os) {
    VfVeltoService::OnWrite(os);
    StreamUtil::WriteBlock(os, MyFriend::GetInstance().Write());
    StreamUtil::WriteBlock(os, MyLineup::GetInstance().Write());
}

// ---- An airport

void VeltoService::OnNewGame(bool take) {
    VfVeltoService::OnNewGame(take);
    MyFriend::GetInstance().NewGame(take);
}

void VeltoService::OnLoadGame(InputStream& stream) {
    VfVeltoService::OnLoadGame(stream);
    MyFriend::GetInstance().LoadGame(StreamUtil::ReadBlock(stream));
}

void VeltoService::OnWriteGame(OutputStream& os) {
    VfVeltoService::OnWriteGame(os);
    StreamUtil::WriteBlock(os, MyFriend::GetInstance().WriteGame());
}

}  // namespace tarnwick::system
