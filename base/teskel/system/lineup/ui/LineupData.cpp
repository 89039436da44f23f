/*
 * Reads one advert from its text, weighs it for the running game and holds its banner. Load fills
 * in the words, the link and the weights; the banner comes later and can be dropped again. Each
 * access to the banner goes through the UI thread, so that a worker can call these methods too.
 * Only the pack and the cache are searched here, and the download is left to the manager.
 */
#include "base/teskel/system/lineup/ui/LineupData.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/lineup/ui/LineupManager.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::system::lineup::ui {

using common::cfg::Config;
using java::lang::JInteger;
using teskel::ui::UiThread;
using util::StringUtil;

LineupData::LineupData() = default;
LineupData::~LineupData() = default;

void LineupData::Load(int32_t gameId, const String& src) {
    const Array<String> parts = StringUtil::Split(src, u"@");
    gameId_ = gameId;
    explain_ = parts[0];
    url_ = parts[1];
    file_ = parts[2];
    priority_ = JInteger::ParseInt(parts[3]);
    // Without this, a second Load would add its weights behind the old ones.
    ratio_.clear();
    for (const String& pair : StringUtil::Split(parts[4], u"&")) {
        const Array<String> numbers = StringUtil::Split(pair, u",");
        ratio_.emplace_back(JInteger::ParseInt(numbers[0]), JInteger::ParseInt(numbers[1]));
    }
}

// The id becomes a place in the saved counts, and the name a file of the cache.
bool LineupData::IsHarmless() const {
    const auto plain = [](char16_t unit) {
        // The range is tested first because std::isalnum is undefined for values beyond an
        // unsigned char.
        return unit < 0x80 && (std::isalnum(unit) || unit == u'_' || unit == u'-');
    };
    // The largest id is 32766, which makes at most 32767 counts, and that still fits the short in
    // front of them.
    return gameId_ >= 0 && gameId_ < INT16_MAX && std::ranges::all_of(file_.View(), plain);
}

int32_t LineupData::GetRatio() const {
    constexpr int32_t kAsForAll = -1;
    if (explain_.IsNullOrEmpty() || url_.IsNullOrEmpty() || ratio_.empty() || gameId_ == Config::PID)
        return 0;
    const VeltoBase::AppList onSale = VeltoBase::GetInstance().GetAppList(true, true);
    if (std::ranges::count(onSale, gameId_, &appli::GameAppli::Pid) == 0) return 0;
    // With "0,5&12,0" game 12 gets 0 and the others get 5. With "12,-1" game 12 would get the 5
    // too. Skipping the first pair needs a list that isn't empty, as checked above.
    for (const auto& [game, weight] : std::span(ratio_).subspan(1))
        if (game == Config::PID && weight != kAsForAll) return weight;
    return std::max(ratio_.front().second, 0);
}

// ---- The banner

Ref<LineupData::Image> LineupData::GetImage() const {
    return UiThread::RunOnUiThread([this] { return image_; });
}

bool LineupData::LoadImage() {
    if (GetImage()) return true;
    try {
        const auto pack = LineupManager::OpenPack();
        const Bytes file = pack ? FindImage(*pack) : nullptr;
        if (!file.IsNull()) SetImage(file);
    } catch (const std::exception& error) {
        util::Log::Info(GetFileName(), error);
    }
    return static_cast<bool>(GetImage());
}

Bytes LineupData::FindImage(const util::JarInflater& pack) const {
    const String name = GetFileName();
    return pack.Exist(name) ? pack.GetData(name) : LineupManager::GetPreferences(name);
}

void LineupData::SetImage(const Bytes& file) {
    UiThread::RunOnUiThread([&] { image_ = Image::Load(file); });
}

void LineupData::UnloadImage() {
    UiThread::RunOnUiThread([this] {
        // The field is emptied before the image is disposed, so a second call finds null and does
        // nothing.
        if (const Ref<Image> image = std::exchange(image_, nullptr)) image->Dispose();
    });
}

}  // namespace tarnwick::velto::teskel::system::lineup::ui
