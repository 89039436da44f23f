// The player's name among his friends at the online service, and what is remembered of those friends. The
// game's service stores it in its block of the system record.
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::velto::teskel::util {
class SecureProperty;
}

namespace tarnwick::system::friends {

struct Friend {
    static constexpr int32_t STATE_APPLY = 1, STATE_APPLY_WAIT = 2, STATE_FRIEND = 3;

    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);

    velto::teskel::secure::XString friendId_, name_ = u"";
    velto::teskel::secure::XInt state_ = STATE_APPLY;
    velto::teskel::secure::XInt minute_ = 0;  // how long he has played
    velto::teskel::secure::XInt updated_ = 0;
};

// A friend as he was last seen.
struct FriendPlayTimeData {
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);

    velto::teskel::secure::XString friendId_;
    velto::teskel::secure::XInt minute_ = 0;
    velto::teskel::secure::XInt state_ = 0;  // -1 once he has left
};

class FriendData : public Object {
public:
    // The slots of the block.
    enum : int32_t {
        FRISAVEI_FLAG,
        FRISAVEI_MINUTE_MY,
        FRISAVEI_MINUTE_PREVIOUS,
        FRISAVEI_MINUTE_DIFF,
        FRISAVEI_MINUTE_TOTAL,
        FRISAVEI_SAVE_VERSION,
        kInts
    };
    enum : int32_t { FRISAVES_FRIEND_NAME };
    enum : int32_t { FRISAVEB_FRIEND_HISTORY, FRISAVEB_NEW_FRIEND };

    static FriendData* GetInstance() { return instance_.Get(); }  // null until the game has made it
    static void Dispose() { instance_ = nullptr; }

    String GetFriendName() const;
    void SetFriendName(const String& name);
    bool CheckRegistFriend() const { return !GetFriendName().IsNullOrEmpty(); }
    static String GetFriendID();

    void Load(const Bytes& data);  // an error changes nothing
    Bytes Write();

    // Nothing of it is saved with an airport.
    void InitializeData() { alreadyCheckPlayTimeBonus_ = alreadyCheckNewFriendBonus_ = false; }
    void NewGame(bool /*take*/) { InitializeData(); }
    void LoadGame(const Bytes& /*data*/) { InitializeData(); }
    Bytes WriteGame() const { return Bytes(0); }

    bool alreadyCheckPlayTimeBonus_ = false, alreadyCheckNewFriendBonus_ = false;  // in this game

protected:
    FriendData();

    static inline Ref<FriendData> instance_;

private:
    Ref<velto::teskel::util::SecureProperty> friSave_;
    std::vector<FriendPlayTimeData> friendHistory_;
    std::vector<Friend> newFriendList_;  // of whom the player has not been told
};

class MyFriend : public FriendData {
public:
    static FriendData& GetInstance() {
        if (!instance_) instance_ = New<MyFriend>();
        return *instance_;
    }
};

}  // namespace tarnwick::system::friends
