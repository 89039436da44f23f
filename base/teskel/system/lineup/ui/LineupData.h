// The advert for one of the maker's other games, in one language: its words, its link, its banner, and how
// often it wants to be seen.
#pragma once

#include <utility>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}
namespace tarnwick::velto::teskel::util {
class JarInflater;
}

namespace tarnwick::velto::teskel::system::lineup::ui {

class LineupData : public Object {
public:
    using Image = teskel::ui::Image;

    LineupData();
    ~LineupData() override;

    // "words@link@end of the banner's name@priority@0,5&12,0". Anything else is an error.
    void Load(int32_t gameId, const String& src);

    int32_t GetGameId() const { return gameId_; }
    const String& GetExplain() const { return explain_; }
    const String& GetURL() const { return url_; }
    int32_t GetPriority() const { return priority_; }  // from 1 on it comes first until it was seen once
    int32_t GetRatio() const;                          // its weight in this game; 0 for never
    String GetFileName() const { return u"gm" + String::Of(gameId_) + file_ + u".png"; }

    Ref<Image> GetImage() const;  // null until it is loaded
    bool LoadImage();             // without the network; whether it has one now
    void UnloadImage();

private:
    friend class LineupManager;

    bool IsHarmless() const;
    Bytes FindImage(const util::JarInflater& pack) const;  // null when it must be downloaded
    void SetImage(const Bytes& file);

    int32_t gameId_ = 0;
    String explain_, url_, file_;
    int32_t priority_ = 0;
    std::vector<std::pair<int32_t, int32_t>> ratio_;  // showing game and weight; the first is for all others
    Ref<Image> image_;                                // touched on the UI thread only
};

}  // namespace tarnwick::velto::teskel::system::lineup::ui
