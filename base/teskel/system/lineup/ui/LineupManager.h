// The lineup of the maker's other games: which of them this one may advertise, and whose banners are due. The
// list comes from the online service, else from the cache, else from the pack "lineup.dat"; a game without
// that pack shows none. How often each was picked is stored in the service's block.
//
// Any thread may ask it. Start talks to the network: it is for a worker, and for one at a time.
#pragma once

#include <mutex>
#include <optional>
#include <vector>

#include "base/teskel/system/lineup/ui/LineupData.h"

namespace tarnwick::velto::teskel::system::lineup::ui {

class LineupManager : public Object {
public:
    using Lineups = Array<Ref<LineupData>>;

    static LineupManager* GetInstance() { return instance_.Get(); }  // null until the game has made it
    static void Dispose() { instance_ = nullptr; }

    // Refreshes the list and picks so many banners. With too few of them, the last pick stays.
    void Start(int32_t num);
    Lineups GetShowableLineups() const;
    bool CheckShowableLineup() const { return GetShowableLineups().Length() > 0; }

    Lineups GetLineups();  // all of them, without the network; null when there is a pack but no list
    void UnloadImage();

    void Load(const Bytes& data);  // an error changes nothing
    Bytes Write() const;

    // ---- The cache
    static bool ExistPreferences(const String& key);
    static Bytes GetPreferences(const String& key);  // null when missing
    static void PutPreferences(const String& key, const Bytes& data);

protected:
    static inline Ref<LineupManager> instance_;

private:
    friend class LineupData;
    using Pack = util::JarInflater;
    using Entries = std::vector<Ref<LineupData>>;
    using Table = std::vector<Entries>;  // a line for each game, a column for each language

    static std::optional<Pack> OpenPack();
    static Table Parse(const Bytes& list);
    static void Refresh(const Pack& pack);
    bool LoadLineupList(const Pack& pack, bool online);
    Lineups Listed() const;

    std::vector<int64_t> Weigh(const Lineups& list);
    static Entries Pick(const Pack& pack, const Lineups& list, std::vector<int64_t> weights, int32_t num);
    static void FetchImage(const Pack& pack, LineupData& entry);

    mutable std::mutex lock_;  // of all that follows. The arrays are only ever replaced as a whole.
    Lineups lineupList_ = Lineups(0), showLineups_ = Lineups(0);
    std::vector<int32_t> showCount_;  // by product; only the lowest byte of each is stored
};

}  // namespace tarnwick::velto::teskel::system::lineup::ui
