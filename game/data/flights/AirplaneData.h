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
    static const std::array<String, COLOR_END> COLORNAMES, COLORFILES;
    static constexpr std::array<int32_t, COLOR_END> COLORRGBS = [] {
        constexpr int32_t kRed = 0xFFFF0000, kBlue = 0xFF0000FF, kYellow = 0xFFFFFF00, kGreen = 0xFF00FF00;
        constexpr int32_t kWhite = 0xFFFFFFFF;
        return std::array{kRed, kBlue, kYellow, kGreen, kWhite, kWhite, kWhite, kWhite, kWhite, kWhite};
    }();
    // The colours that the player can choose.
    static constexpr std::array MAINCOLORS{COLOR_RED, COLOR_BLUE, COLOR_YELLOW, COLOR_GREEN};

    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }

    // ---- What it can do and what it costs

    // The capacity after that many improvements; with -1, after those that were made.
    int32_t GetCapacity(int32_t improveCount = -1) const;
    int32_t GetService(int32_t improveCount = -1) const;
    bool FliesVertically() const {
        return Check(FLAG_HELI | FLAG_BALLOON);
    }
    float GetBaseSpeed() const {
        return FliesVertically() ? 4.46f : 9.0f;
    }
    int32_t GetFuleCostRank() const;  // from 1 for the thirstiest to 4
    int32_t GetPrice() const;         // rises with each that the player owns
    int32_t GetColor() const;         // of the player's newest, or else of the player's airline

    String GetModelAndName() const {
        return model_ + u" " + name_;
    }
    String GetExplain() const;
    String GetCapacityText() const;
    String GetDistanceText() const {
        return DistanceText(distance_);
    }

    // ---- Improvements, which a laboratory makes one at a time

    int32_t GetImproveRatio() const;  // percent of all that are possible
    // The research points for the next improvement; 0 if there is none left.
    int32_t GetImproveCapacityCost() const;
    int32_t GetImproveQualityCost() const;
    // In steps.
    int32_t GetImproveTime() const {
        return 400;
    }
    bool IsImproving() const {
        return improveType_ != ImproveTypes::None;
    }
    void StartImprove(ImproveTypes type);
    static void UpdateImproves();  // one step, in which at most one is completed
    void CompleteImprove();
    void RewardPerfection() const;  // if that was the last improvement

    // ---- Pictures of its body, in AirplaneImages.cpp. Models of one sprite set share them.
    using Image = velto::teskel::ui::Image;
    static void LoadImages(const velto::teskel::util::JarInflater& folder);  // once tables and sets are there
    static Texts imgList_;                                                   // the files, by texture
    static Array<Array<Ref<Image>>> airplaneImage_, airplaneLampImage_;      // by image_ and colour

    velto::teskel::type::Location GetImageIndex(int32_t color) const;  // column and row
    // Null if the folder has none. The second shows the lit windows at night.
    const Ref<Image>& GetImage(int32_t color) const;
    const Ref<Image>& GetLampImage(int32_t color) const;
    String GetImageFile(int32_t color, bool lamp) const;

protected:
    void OnNewGame() override {
        number_ = 0;
        BeginState(*this, Check(FLAG_INIT_FIND));
    }
};

}  // namespace tarnwick::data
