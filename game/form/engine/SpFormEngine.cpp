/*
 * Supplies the support window with the player's name and the last error text, and ends the game
 * once something was received. GetName prefers the friend service's name and falls back on the
 * names in the two save records. GetInfomation and OnSent share the error string in S::System: the
 * one reads it, the other empties it.
 */
#include "game/form/engine/SpFormEngine.h"

#include "base/teskel/io/RecordStore.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "game/S.h"
#include "game/system/friends/FriendData.h"
#include "game/ui/AppData.h"

namespace tarnwick::form::engine {

using ui::AppData;
using velto::teskel::ui::IApplication;

namespace {

// Null if there is no friend data or the base system isn't initialised; GetName treats that like
// an empty name.
String FriendName() {
    const auto* friends = system::friends::FriendData::GetInstance();
    return friends && velto::teskel::system::VeltoBase::GetInstance().IsInit() ? friends->GetFriendName()
                                                                               : nullptr;
}

// Null where there is no game, or none that can be read.
String NameIn(int32_t record) {
    // The record is loaded into a SaveData of its own, made just for reading the name. A standard
    // exception on the way means no name, so one bad record doesn't keep GetName from using the
    // other.
    try {
        const auto game = New<savedata::SaveData>();
        game->Load(velto::teskel::io::RecordStore::ReadRecord(AppData::RS_SYSTEM, record));
        return game->strs()[savedata::SaveData::SAVES_NAME];
    } catch (const std::exception&) {
        return nullptr;
    }
}

}  // namespace

const TypeInfo& SpFormEngine::Type() {
    static const TypeInfo type =
        TypeInfo::Class<SpFormEngine>(u"form.engine.SpFormEngine", &VfSpFormEngine::Type());
    return type;
}

// Runs on the UI thread, because records may only be loaded there.
String SpFormEngine::GetName() {
    return IApplication::RunOnUiThread([] {
        if (const String name = FriendName(); !name.IsNullOrEmpty()) return name;
        const String first = NameIn(AppData::RSSYS_SAVE1), second = NameIn(AppData::RSSYS_SAVE2);
        // At most one of the two has content here, so the sum is simply that name, or blank if
        // neither has any.
        if (first.IsNullOrEmpty() || second.IsNullOrEmpty()) return first + second;
        // Equal names are given once: "A" and "A" become "A", while "A" and "B" become "A,B".
        return first == second ? first : first + u"," + second;
    });
}

String SpFormEngine::GetInfomation() {
    return S::System::strError();
}

void SpFormEngine::OnSent() {
    S::System::SetStrError(u"");
}

void SpFormEngine::OnReceived() {
    IApplication::GetCurrentApp()->Gameover();
}

}  // namespace tarnwick::form::engine
