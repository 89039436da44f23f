/*
 * Gets the list of adverts, draws some of them by weight and keeps their banners ready to show.
 * Start runs the whole path on a worker: it refreshes the cache from the service, parses the list,
 * weighs the entries, draws, and publishes the result. The list, the pick and the counts are
 * shared between threads under one lock, which is not held during downloads or parsing. Most steps
 * run inside Try, so a failed one is logged and the older data stays in use.
 */
#include "base/teskel/system/lineup/ui/LineupManager.h"

#include <numeric>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/JSystem.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/lineup/ui/DevelopmentCopy.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::system::lineup::ui {

using io::Storage;
using java::lang::JString;
using util::StreamUtil;

namespace {

constexpr char16_t kList[] = u"list.bin", kStamp[] = u"update.txt", kCache[] = u"lineup/";
// Added to the weight of an entry with a priority that was never picked. Beside others with 100 in
// total, such an entry loses only about one draw in 100,000.
constexpr int64_t kNeverSeenBonus = 10'000'000;

// Adverts are never worth an error: whatever step fails, the next does with what there is.
template <class Step>
void Try(Step step) {
    try {
        step();
    } catch (const std::exception& error) {
        util::Log::Info(u"the lineup", error);
    }
}

// The cache goes before the pack, because Refresh puts newer data there. Each source has its own
// Try, so an error in the cache still lets the pack answer.
Bytes Stored(const util::JarInflater& pack, const String& name) {
    Bytes data;
    Try([&] { data = LineupManager::GetPreferences(name); });
    if (data.IsNullOrEmpty()) Try([&] { data = pack.GetData(name); });
    return data;
}

// An address with "http://" at its start, or inside one with "https://", is opened as it is. Any other
// counts as the name of a package in the store.
String LinkTo(const String& url) {
    if (url.StartsWith(u"http://") || (url.StartsWith(u"https://") && url.Contains(u"http://"))) return url;
    const String package = teskel::ui::ApplicationDevice::GetPackageName();
    // The referrer is a single parameter, so the "=" and "&" inside it are written as %3D and %26.
    // For the package com.example.puzzle the content becomes "puzzle_title".
    return u"market://details?id=" + url + u"&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad" +
           u"%26utm_content%3D" + package.Substring(package.LastIndexOf(u'.') + 1) +
           u"_title%26utm_campaign%3Dbanner";
}

// In the player's language, or else in the nearest before it that has any.
LineupManager::Lineups Advertised(const std::vector<std::vector<Ref<LineupData>>>& table) {
    std::vector<Ref<LineupData>> entries;
    // Languages are never mixed: the first column with a usable entry ends the search. If the
    // player's language is 3 and columns 3 and 2 have none, all entries come from column 1. The
    // result is empty if column 0 has none either.
    for (int32_t language = util::Language::Get(); language >= 0 && entries.empty(); language--) {
        const auto column = static_cast<size_t>(language);
        for (const auto& line : table)
            if (column < line.size() && line[column] && line[column]->GetRatio() > 0)
                entries.push_back(line[column]);
    }
    return LineupManager::Lineups::Of(entries);
}

}  // namespace

// ---- The list

std::optional<LineupManager::Pack> LineupManager::OpenPack() {
    std::optional<Pack> pack;
    Try([&] {
        const Bytes data = Storage::Read(Storage::MEDIA_RESOURCE, u"lineup.dat");
        // If the constructor throws, the optional stays empty, so a broken pack counts as a
        // missing one.
        if (!data.IsNull()) pack.emplace(data);
    });
    return pack;
}

// Expands the list and splits it into a line for each game: the product number first, then one
// field for each language. A field that can't be read throws and so rejects the whole list, which
// Refresh uses as its test.
LineupManager::Table LineupManager::Parse(const Bytes& list) {
    Table table;
    for (const String& text : JString::New(util::Compressor::Expand(list)).Split(u'\n')) {
        const std::vector<String> fields = text.Split(u'\t');
        const int32_t product = java::lang::JInteger::ParseInt(fields.at(0).Trim());
        Entries& line = table.emplace_back();
        for (const String& field : std::span(fields).subspan(1)) {
            // The cell is added before the field is examined, so an empty or refused one leaves a
            // null and the later columns keep their language numbers.
            Ref<LineupData>& cell = line.emplace_back();
            if (field.Trim().IsNullOrEmpty()) continue;
            const auto entry = New<LineupData>();
            entry->Load(product, field);
            // An empty link must stay empty, because GetRatio takes it as a sign not to show the
            // entry. LinkTo would turn it into a store address.
            if (!entry->url_.IsNullOrEmpty()) entry->url_ = LinkTo(entry->url_);
            if (entry->IsHarmless()) cell = entry;
        }
    }
    return table;
}

// Sends the stamp of the list in use, and an empty answer leaves everything as it is. Errors go up
// to the Try in Start, which then continues with the stored list.
void LineupManager::Refresh(const Pack& pack) {
    const Bytes stamp = Stored(pack, kStamp);
    const VeltoBase::Parts answer =
        VeltoBase::GetInstance().ConnectLineupList(stamp.IsNull() ? String() : JString::New(stamp));
    if (answer.empty()) return;
    // The new stamp is only stored if the list can be read. Otherwise a list that can't be read would never
    // be replaced.
    const Bytes &list = answer.front(), &newStamp = answer.at(1);
    Parse(list);
    // The list goes before its stamp: if writing it throws, the old stamp stays and the next run
    // asks with that again.
    PutPreferences(kList, list);
    PutPreferences(kStamp, newStamp);
    development::CopyList(list, newStamp);
}

// False when there is none. One that can't be read leaves the old one.
bool LineupManager::LoadLineupList(const Pack& pack, bool online) {
    const Bytes data = Stored(pack, kList);
    if (data.IsNull()) return false;
    Try([&] {
        const Table table = Parse(data);
        // Covers all languages and games, not only the entries that can be advertised here.
        for (const Entries& line : table)
            for (const Ref<LineupData>& entry : line)
                if (online && entry) development::CopyBanner(entry->GetFileName());
        // Worked out before the lock is taken, since it asks the service about each entry.
        Lineups list = Advertised(table);
        const std::lock_guard lock(lock_);
        // The old list leaves through the local variable, which is destroyed after the lock is
        // released.
        std::swap(lineupList_, list);
    });
    return true;
}

LineupManager::Lineups LineupManager::Listed() const {
    const std::lock_guard lock(lock_);
    return lineupList_;
}

LineupManager::Lineups LineupManager::GetLineups() {
    // A list that was loaded once is used again; only an empty one leads to the pack and the
    // cache.
    if (Listed().Length() > 0) return Listed();
    const std::optional<Pack> pack = OpenPack();
    return !pack || LoadLineupList(*pack, false) ? Listed() : nullptr;
}

// ---- The pick

void LineupManager::Start(int32_t num) {
    const std::optional<Pack> pack = OpenPack();
    if (!pack) return;
    Try([&] { Refresh(*pack); });
    if (!LoadLineupList(*pack, true)) return;

    const Lineups list = Listed();
    const Entries picked = Pick(*pack, list, Weigh(list), num);
    // After a successful parse the list holds new entries, so this drops the banners just fetched
    // and not those of the last pick.
    if (std::ssize(picked) != num) return UnloadImage();

    Lineups shown = Lineups::Of(picked);
    const std::lock_guard lock(lock_);
    std::swap(showLineups_, shown);
    for (const Ref<LineupData>& entry : picked)
        showCount_.at(static_cast<size_t>(entry->GetGameId()))++;
}

// Each game of the list has a count afterwards.
std::vector<int64_t> LineupManager::Weigh(const Lineups& list) {
    std::vector<int64_t> weights;
    for (const Ref<LineupData>& entry : list) {
        // GetRatio returns a game's own weight as it is, even below zero, but the draw needs
        // weights from 0 up. It is called before the lock is taken because it asks the service.
        const int64_t ratio = std::max(entry->GetRatio(), 0);
        const auto product = static_cast<size_t>(entry->GetGameId());
        const std::lock_guard lock(lock_);
        // Only ever grows: product 12 makes 5 counts into 13, the new ones being zero. Start
        // relies on this when it raises a count by its product number.
        showCount_.resize(std::max(showCount_.size(), product + 1));
        weights.push_back(ratio +
                          (showCount_[product] == 0 && entry->GetPriority() > 0 ? kNeverSeenBonus : 0));
    }
    return weights;
}

// Draws without putting back, until there are enough banners or no weight is left. Each round sets
// a positive weight to zero, so the loop ends even if no banner can be had.
LineupManager::Entries LineupManager::Pick(const Pack& pack, const Lineups& list,
                                           std::vector<int64_t> weights, int32_t num) {
    java::util::JRandom random(java::lang::JSystem::CurrentTimeMillis());
    Entries picked;
    while (std::ssize(picked) < num) {
        const int64_t sum = std::reduce(weights.begin(), weights.end());
        if (sum < 1) break;
        // NextInt takes an int, so the sum is capped: 215 bonuses make 2,150,000,000, which is
        // above INT32_MAX. The check before this keeps the bound positive.
        int64_t lot = random.NextInt(static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX)));
        size_t drawn = 0;
        // With the weights 3, 0, 5 a lot of 4 passes the first, leaving 1, passes the zero and
        // stops at the third. An entry with weight 0 is never drawn, since the lot is never below
        // 0.
        for (; lot >= weights[drawn]; drawn++)
            lot -= weights[drawn];
        // Done before the fetch, so an entry whose banner fails isn't drawn again.
        weights[drawn] = 0;

        const Ref<LineupData> entry = list[static_cast<int32_t>(drawn)];
        Try([&] { FetchImage(pack, *entry); });
        if (entry->GetImage()) picked.push_back(entry);
    }
    return picked;
}

void LineupManager::FetchImage(const Pack& pack, LineupData& entry) {
    if (const Bytes stored = entry.FindImage(pack); !stored.IsNull()) return entry.SetImage(stored);
    const VeltoBase::Parts answer = VeltoBase::GetInstance().ConnectLineupImage(entry.GetFileName());
    if (answer.empty()) return;
    entry.SetImage(answer.front());  // first: what is no picture must not get into the cache
    // If this write fails, the banner is already set, and Pick still takes the entry.
    PutPreferences(entry.GetFileName(), answer.front());
}

LineupManager::Lineups LineupManager::GetShowableLineups() const {
    const std::lock_guard lock(lock_);
    return showLineups_;
}

void LineupManager::UnloadImage() {
    for (const Ref<LineupData>& entry : Listed())
        entry->UnloadImage();
}

// ---- What is stored

void LineupManager::Load(const Bytes& data) {
    // Reads a short with the number of counts, then one byte for each. They are collected outside
    // the member, so data that ends too early leaves the old counts in place.
    java::io::ByteArrayInputStream stream(data);
    std::vector<int32_t> counts;
    for (int32_t left = StreamUtil::ReadShort(stream); left > 0; left--)
        counts.push_back(StreamUtil::ReadByte(stream));
    const std::lock_guard lock(lock_);
    showCount_ = std::move(counts);
}

Bytes LineupManager::Write() const {
    const std::lock_guard lock(lock_);
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteShort(stream, static_cast<int16_t>(showCount_.size()));
    for (const int32_t count : showCount_)
        StreamUtil::WriteByte(stream, static_cast<int8_t>(count));
    return stream.ToByteArray();
}

// Keys are plain file names inside the cache's folder: the list, its stamp and the banners, such
// as gm12 followed by the name's end and ".png".
bool LineupManager::ExistPreferences(const String& key) {
    return Storage::Exists(Storage::MEDIA_DATAFOLDER, kCache + key);
}

Bytes LineupManager::GetPreferences(const String& key) {
    return Storage::Read(Storage::MEDIA_DATAFOLDER, kCache + key);
}

void LineupManager::PutPreferences(const String& key, const Bytes& data) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, kCache + key, data);
}

}  // namespace tarnwick::velto::teskel::system::lineup::ui
