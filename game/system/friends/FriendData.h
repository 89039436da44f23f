// The player's friends at the online service: his name among them, who they are, and the minutes that they
// have played, for which he gets a bonus. The game's service stores it in its block of the system record.
//
// Any thread may call it. What asks the service (FriendRequests.cpp) waits for the answer, so it is for
// workers.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::velto::teskel::ui {
class Graphics;
}
namespace tarnwick::velto::teskel::util {
class SecureProperty;
}

namespace tarnwick::system::friends {

struct Friend {
    static constexpr int32_t STATE_APPLY = 1, STATE_APPLY_WAIT = 2, STATE_FRIEND = 3;

    Friend() = default;
    Friend(const String& friendId, const String& name, int32_t state, int32_t minute, int32_t updated);
    static Friend Parse(const String& record);  // "id|name|state|minute|updated"; the end may be missing

    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);

    velto::teskel::secure::XString friendId_, name_ = u"";  // the name ends in the mark "never translate"
    velto::teskel::secure::XInt state_ = STATE_APPLY;
    velto::teskel::secure::XInt minute_ = 0;  // how long he has played
    velto::teskel::secure::XInt updated_ = 0;
};

// A friend as he was last seen.
struct FriendPlayTimeData {
    static constexpr int32_t kLeft = -1;

    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);

    velto::teskel::secure::XString friendId_;
    velto::teskel::secure::XInt minute_ = 0;
    velto::teskel::secure::XInt state_ = 0;  // a friend's, or kLeft
};

class FriendData : public Object {
public:
    using Friends = std::vector<Friend>;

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

    int32_t FRIEND_MAX = 0;
    int32_t PLAY_BONUS_INTERVAL_MINUTE = 0, PLAY_BONUS_MAX = 0;
    String INTRODUCTION_SUBJECT, INTRODUCTION_TEXT;  // of a mail that invites; "<0>" is for the friend id
    String INTRODUCTION_APPLY_SUBJECT, INTRODUCTION_APPLY_TEXT;

    // ---- The player

    String GetFriendName() const;
    void SetFriendName(const String& name);
    bool CheckRegistFriend() const { return !GetFriendName().IsNullOrEmpty(); }
    static String GetFriendID();
    static bool IsEffectiveRegistName(const String& name, int32_t max = -1);
    static void ActionSendMail(const String& subject, const String& text);

    // ---- Requests. Searching, applying and answering are errors until he has a name.

    // With -1, no minutes are sent; stores nothing.
    void CgiRegistFriend(const String& name, int32_t minute) const;
    virtual Friends CgiGetFriendList();  // a failure leaves both lists empty
    std::optional<Friend> CgiSearchFriend(const String& friendId) const;
    std::optional<Friend> CgiRandomFriend() const;
    void CgiApplyFriend(const String& friendId) const;
    void CgiApproveFriend(const String& friendId) const;
    void CgiRefuseFriend(const String& friendId) const;

    void RefreshFriendList();   // fetches the lists, counts what the friends have played since, and saves
    bool UpdateRandomFriend();  // returns whether there is one; false after an error

    // ---- What they have brought

    Friends GetFriendList() const { return Read(friendList_); }
    Friends GetApplyList() const { return Read(applyList_); }
    Friends GetNewFriendList() const { return Read(newFriendList_); }
    std::vector<FriendPlayTimeData> GetFriendHistory() const { return Read(friendHistory_); }
    std::optional<Friend> GetRandomFriend() const { return Read(randomFriend_); }
    bool ExistRandomFriend() const { return GetRandomFriend().has_value(); }
    // Whether the last refresh found somebody new.
    bool IsFriendDataUpdated() const { return friendDataUpdated_; }

    int32_t GetPlayBonus() const;
    virtual void PlayBonus(int32_t value) = 0;  // hands it out

    // The background of their list: stripes whose colour goes from one to the other. `sy` is how far it is
    // scrolled.
    static void DrawGradation(velto::teskel::ui::Graphics& g, int32_t dx, int32_t dy, int32_t sx, int32_t sy,
                              int32_t w, int32_t h, int32_t sr, int32_t sg, int32_t sb, int32_t dr,
                              int32_t dg, int32_t db);

    // ---- Saves

    void Load(const Bytes& data);  // an error changes nothing
    Bytes Write();

    // Called at a new game. Nothing of this is saved with an airport.
    void InitializeData() { alreadyCheckPlayTimeBonus_ = alreadyCheckNewFriendBonus_ = false; }
    void NewGame(bool /*take*/) { InitializeData(); }
    void LoadGame(const Bytes& /*data*/) { InitializeData(); }
    Bytes WriteGame() const { return Bytes(0); }

    bool alreadyCheckPlayTimeBonus_ = false, alreadyCheckNewFriendBonus_ = false;  // in this game

protected:
    FriendData();

    static inline Ref<FriendData> instance_;

private:
    template <class T>
    T Read(const T& member) const {
        const std::lock_guard lock(lock_);
        return member;
    }
    Bytes AskAbout(const String& script, const String& friendId, const String& more = u"") const;
    void UpdateHistory();
    int32_t Meet(const Friend& entry);

    std::atomic<bool> friendDataUpdated_ = false;

    mutable std::mutex lock_;  // for everything below, since a save may come during a refresh
    Ref<velto::teskel::util::SecureProperty> friSave_;
    Friends friendList_, applyList_;
    std::optional<Friend> randomFriend_;
    std::vector<FriendPlayTimeData> friendHistory_;
    Friends newFriendList_;  // of whom the player has not been told
};

class MyFriend : public FriendData {
public:
    static FriendData& GetInstance() {
        if (!instance_) instance_ = New<MyFriend>();
        return *instance_;
    }

    MyFriend();

    void PlayBonus(int32_t /*value*/) override {}  // this game has nothing to give for it
};

}  // namespace tarnwick::system::friends
