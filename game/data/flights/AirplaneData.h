// A model of aircraft, which the player finds, buys, paints and improves.
#pragma once

#include <array>

#include "base/teskel/type/Location.h"
#include "game/data/Records.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}
namespace tarnwick::velto::teskel::util {
class JarInflater;
}

namespace tarnwick::data {

class AirplaneData : public BaseDataOf<AirplaneData> {
public:
#define FIELDS "game/data/flights/AirplaneData.def"
#include "game/data/Members.inc"

    // By colour.
    static inline const std::array<String, COLOR_END> COLORNAMES{
        u"レッド", u"ブルー", u"イエロー", u"グリーン", u"白",
        u"特殊A",  u"特殊B",  u"特殊C",    u"特殊D",    u"特殊E"};
    static inline const std::array<String, COLOR_END> COLORFILES{u"r",  u"b",  u"y",  u"g",  u"w",
                                                                 u"x1", u"x2", u"x3", u"x4", u"x5"};
    static constexpr std::array<int32_t, COLOR_END> COLORRGBS = [] {
        constexpr int32_t kRed = 0xFFFF0000, kBlue = 0xFF0000FF, kYellow = 0xFFFFFF00, kGreen = 0xFF00FF00;
        constexpr int32_t kWhite = 0xFFFFFFFF;
        return std::array{kRed, kBlue, kYellow, kGreen, kWhite, kWhite, kWhite, kWhite, kWhite, kWhite};
    }();
    // To choose from.
    static constexpr std::array MAINCOLORS{COLOR_RED, COLOR_BLUE, COLOR_YELLOW, COLOR_GREEN};

    // ---- Pictures of its body, in AirplaneImages.cpp. Models of one sprite set share them.
    using Image = velto::teskel::ui::Image;
    static void LoadImages(const velto::teskel::util::JarInflater& folder);  // once tables and sets are there
    static inline Texts imgList_;                                            // the files, by texture
    static inline Array<Array<Ref<Image>>> airplaneImage_, airplaneLampImage_;  // by image_ and colour

    velto::teskel::type::Location GetImageIndex(int32_t color) const;  // column and row
    // Null where the folder has none. The second shows its windows at night.
    const Ref<Image>& GetImage(int32_t color) const;
    const Ref<Image>& GetLampImage(int32_t color) const;
    String GetImageFile(int32_t color, bool lamp) const;

protected:
    void OnNewGame() override {
        number_ = 0;
        state_ = Check(FLAG_INIT_FIND) ? STATE_FINDED : STATE_UNFINDED;
        if (Check(FLAG_INIT_FIND)) new_ = false;
    }
};

}  // namespace tarnwick::data
