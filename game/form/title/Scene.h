// The airport behind the title: cars on two roads, and aircraft that take turns on the one runway. It knows
// nothing of the game. Places are pixels of its picture, which is 480 wide and high.
#pragma once

#include <array>
#include <vector>

#include "base/teskel/type/PointF.h"
#include "base/teskel/type/Size.h"

namespace tarnwick::java::util {
class JRandom;
}
namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::form::title {

class Scene {
public:
    using Graphics = velto::teskel::ui::Graphics;
    using PointF = velto::teskel::type::PointF;

    static constexpr float LANDING_POINT = 352;  // where a landing aircraft leaves the runway

    struct PlaneObject {
        enum class Types : int32_t { Flight, Landing };

        Types type_;
        PointF pos_;
        float rapid_ = 0;   // pixels a step
        int32_t wait_ = 0;  // steps for which it still stands
        bool taxing_ = false;
        std::vector<PointF> taxingList_;  // the way that is left
        int32_t paintFrame_ = -1;         // while it taxies
        int32_t fade_ = -1;               // steps since it began to appear or to vanish
        bool gone_ = false;
    };

    explicit Scene(java::util::JRandom& random) : random_(random) {}

    void Begin();  // with traffic under way
    void UpdateObjects();
    // The picture stands on the view's lower edge, `altitude` further down.
    void Render(Graphics& g, const velto::teskel::type::Size& view, int32_t altitude, int32_t frame) const;

    const std::vector<PlaneObject>& Planes() const { return planeObejcts_; }

private:
    struct Car {
        int32_t id, x, y, step;
    };

    void UpdateCars();
    void UpdatePlanes();
    bool IsRunwayFree(PlaneObject::Types type) const;
    void AddCar(int32_t id);  // its frame, which tells the lane
    void AddPlane(PlaneObject::Types type);
    PlaneObject::Types ChooseType();

    java::util::JRandom& random_;
    std::vector<Car> carObejcts_;
    std::array<int32_t, 4> carAppearWait_{};  // by lane
    std::vector<PlaneObject> planeObejcts_;
    PlaneObject::Types nextlaneType_{};
};

}  // namespace tarnwick::form::title
