// What the list of friends asks of the service, and how it takes the answers into its history.
#include <algorithm>

#include "base/java/lang/JString.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/masked/SecureProperty.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/system/friends/FriendData.h"

namespace tarnwick::system::friends {

using java::lang::JString;
using velto::teskel::system::VeltoBase;
using velto::teskel::util::Log;

namespace {

// An empty answer means that nobody was found, and is not an error.
std::optional<Friend> OneOrNone(const Bytes& answer) {
    if (answer.IsNullOrEmpty()) return std::nullopt;
    return Friend::Parse(JString::New(answer));
}

}  // namespace

// ---- Single requests

void FriendData::CgiRegistFriend(const String& name, int32_t minute) const {
    VeltoBase::Connect(u"friend/regist_friend.php" + VeltoBase::MakeQuery(u"name", name) +
                       (minute == -1 ? String() : VeltoBase::MakeQuery(u"m", minute)));
}

// Shared by searching, applying and answering: it throws before anything is sent if the player has
// no name yet.
Bytes FriendData::AskAbout(const String& script, const String& friendId, const String& more) const {
    if (!CheckRegistFriend()) throw Exception();
    return VeltoBase::Connect(script + VeltoBase::MakeQuery(u"friendid", friendId) + more);
}

std::optional<Friend> FriendData::CgiSearchFriend(const String& friendId) const {
    return OneOrNone(AskAbout(u"friend/friend_search.php", friendId.Trim()));
}

void FriendData::CgiApplyFriend(const String& friendId) const {
    AskAbout(u"friend/friend_apply.php", friendId, VeltoBase::MakeQuery(u"max", FRIEND_MAX));
}

void FriendData::CgiApproveFriend(const String& friendId) const {
    AskAbout(u"friend/friend_approve.php", friendId, VeltoBase::MakeQuery(u"max", FRIEND_MAX));
}

void FriendData::CgiRefuseFriend(const String& friendId) const {
    AskAbout(u"friend/friend_refuse.php", friendId);
}

std::optional<Friend> FriendData::CgiRandomFriend() const {
    // Unlike AskAbout, a missing name is no error here; there is just nobody to show.
    if (!CheckRegistFriend()) return std::nullopt;
    return OneOrNone(VeltoBase::Connect(u"friend/friend_random.php"));
}

// The request runs without the lock, which is taken only to store the result. After an error the
// friend found earlier is dropped too.
bool FriendData::UpdateRandomFriend() {
    std::optional<Friend> found;
    try {
        found = CgiRandomFriend();
    } catch (const Exception& error) {
        Log::Info(error);
    }
    const std::lock_guard lock(lock_);
    randomFriend_ = found;
    return found.has_value();
}

// ---- The lists

FriendData::Friends FriendData::CgiGetFriendList() {
    // Locks only while storing, so readers of the lists do not wait for the network.
    const auto keep = [this](const Friends& friends, const Friends& applicants) {
        const std::lock_guard lock(lock_);
        friendList_ = friends;
        applyList_ = applicants;
    };
    // Emptied before the request, so that an exception or an empty answer leaves no old entries
    // behind.
    keep({}, {});
    const Bytes answer = VeltoBase::Connect(u"friend/friend_get.php");
    if (answer.IsNullOrEmpty()) return {};

    Friends friends, applicants;
    // Commas part the records, "|" their fields. From "a|x|3|50,b|y|1|0,c|z|2|0", a becomes a
    // friend and b an applicant, while c, in STATE_APPLY_WAIT, goes into neither list.
    for (const String& record : velto::teskel::util::StringUtil::Split(JString::New(answer), u",")) {
        const Friend entry = Friend::Parse(record);
        if (entry.state_ == Friend::STATE_FRIEND) friends.push_back(entry);
        if (entry.state_ == Friend::STATE_APPLY) applicants.push_back(entry);
    }
    keep(friends, applicants);
    return friends;
}

void FriendData::RefreshFriendList() {
    if (!CheckRegistFriend()) return;
    // Meet only ever sets the flag, so it has to be cleared before each refresh.
    friendDataUpdated_ = false;
    try {
        CgiGetFriendList();
        UpdateHistory();
        // Comes after UpdateHistory has released lock_, which Write takes itself.
        velto::teskel::ui::UiThread::RunOnUiThread([] { VeltoBase::GetInstance().Save(); });
    } catch (const std::exception& error) {
        Log::Info(error);
        // Meet may have set the flag before the failure. The error still goes on to the caller.
        friendDataUpdated_ = false;
        throw;
    }
}

void FriendData::UpdateHistory() {
    // Held for the whole update; Meet relies on it and must not lock again, as std::mutex is not
    // recursive.
    const std::lock_guard lock(lock_);
    int32_t minutes = 0;
    for (const Friends* list : {&friendList_, &applyList_})
        for (const Friend& entry : *list)
            minutes += Meet(entry);
    // Both counters grow by the same sum; GetPlayBonus works from MINUTE_DIFF.
    for (const int32_t account : {FRISAVEI_MINUTE_DIFF, FRISAVEI_MINUTE_TOTAL})
        friSave_->ints[account]->Set(friSave_->ints[account]->Get() + minutes);

    // Whoever is gone from the list is marked, not erased. His minutes stay known, so if he
    // returns, only those beyond them count.
    for (FriendPlayTimeData& record : friendHistory_) {
        const auto isSameFriend = [&](const Friend& entry) { return entry.friendId_ == record.friendId_; };
        if (record.state_ == Friend::STATE_FRIEND && std::ranges::none_of(friendList_, isSameFriend))
            record.state_ = FriendPlayTimeData::kLeft;
    }
}

// The minutes that somebody has played since the last refresh. Only friends are remembered, and only their
// minutes count.
int32_t FriendData::Meet(const Friend& entry) {
    const bool isFriend = entry.state_ == Friend::STATE_FRIEND;
    const auto record = std::ranges::find_if(
        friendHistory_, [&](const FriendPlayTimeData& known) { return known.friendId_ == entry.friendId_; });
    // An applicant is not stored, so he counts as new at each refresh until he is a friend. A new
    // friend brings all his minutes at once: with 120 played, 120 are added.
    if (record == friendHistory_.end()) {
        friendDataUpdated_ = true;
        if (!isFriend) return 0;
        friendHistory_.push_back({entry.friendId_, entry.minute_, entry.state_});
        newFriendList_.push_back(entry);
        return entry.minute_;
    }
    record->state_ = entry.state_;
    // The stored minutes stay untouched here, so what he plays meanwhile counts once he is a
    // friend again.
    if (!isFriend) return 0;
    // From 100 to 130 gives 30. A fall from 100 to 90 gives 0, but 90 is stored and the next count
    // starts there.
    const int32_t before = std::exchange(record->minute_, entry.minute_), now = entry.minute_;
    return std::max(now - before, 0);
}

}  // namespace tarnwick::system::friends
