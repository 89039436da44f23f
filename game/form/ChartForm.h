// The route chart, the game's second screen: cities, our routes, and every aircraft that is under way. The
// airport lives on behind it. An aircraft here is one of three records, an Airplane of ours, the TimeTable of
// an arrival or a MapPlane; where it is follows from the clock. The code lies in chart/, in the file that
// each heading names.
#pragma once

#include "game/form/GameFormBase.h"

#include "game/chart/ChartCursor.h"

namespace tarnwick {

namespace velto::framework::component {
class WorldComponent;
}
namespace chart {
class ChartMap;
class MapChip;
}  // namespace chart

namespace form {

class ChartForm : public GameFormBase, public chart::ChartFocus {
    using Point = velto::teskel::type::Point;
    using PointF = velto::teskel::type::PointF;

public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static inline const Id STATE_MAIN{0, u"form.ChartForm", u"STATE_MAIN"};
    static constexpr int32_t CURSOR_HIDE_WAIT = 40;

    // ---- Life cycle (Screen.cpp)

    ChartForm();
    ~ChartForm() override;

    const Settings* GetSetting() const override;
    bool Init() override;  // each time the chart is opened
    void InitializeComponent();
    bool Update() override;
    bool _update(int32_t frameCount);  // once a frame, and at double speed a second time with 1
    bool Finish() override;

    // ---- Where things are (Places.cpp)

    // False for whatever isn't on the chart now. The angle is in degrees: 0 is north and 90 east.
    bool GetPlanePosition(const Ref<Object>& plane, PointF& position, float& angle) const;
    // Where an aircraft is after `time` of a flight that lasts `length`. Ours fly in a wider arc than others.
    static PointF GetPlanePosition(const PointF& from, const PointF& to, float length, float time, bool own);
    bool CheckPlane(const Ref<Object>& plane) const override;
    Ref<chart::Building> GetCityBuilding(int32_t cityId) const;  // null if it has none; 0 is the airport
    Point GetCityPosition(int32_t cityId) const;                 // empty without a building

    // Null when there is none in reach. The radius grows with the zoom, the padding shrinks with it.
    Ref<Object> GetSelectPlane(int32_t x, int32_t y, float radius, float padding) const;
    Ref<chart::Building> GetSelectChip(float x, float y) const;

    int32_t GetGameWidth() const;  // of the view, in the chart's units
    int32_t GetGameHeight() const;
    // These go by the airport's cursor, which rests while the chart is open.
    Point GetCursorPoint() const;
    velto::teskel::type::Location GetCursorLocation() const;
    chart::MapChip* GetCursorChip() const;  // null outside the chart

    // ---- Keys and fingers (Choosing.cpp)

    void OnTouchCamera(int32_t type, int32_t value, const TouchEvent& e);  // in the chart's units
    int32_t CheckTouchScreenEnd() const;  // the edges at which a finger scrolls, as bits of MoveCursorResult

    // ---- Drawing (Drawing.cpp; Information.cpp)

    void Draw(Graphics& g) override;
    void _draw(Graphics& g);
    bool OnStaticRender(Graphics&) { return true; }
    bool OnDynamicRender(Graphics& g);
    void DrawPlane(Graphics& g);
    void DrawCityInfo(Graphics& g);
    void DrawPlane2(Graphics& g);  // the number of the flight that is followed
    void DrawMapInfoBar(Graphics& g);

    // These two exist from Init to Finish.
    Ref<velto::framework::component::WorldComponent> world_;
    Ref<chart::ChartMap> map_;

    int32_t frame_ = 0;
    int32_t cursorHideWait_ = 0;  // for so many frames more the cursor is seen

    Ref<chart::ChartObject> onTouchPlane_;  // under the finger, until that lifts
    Ref<chart::ChartObject> followTarget_;
    int32_t focusFrame_ = -1;  // of the camera's glide to it; -1 when that is over
    PointF focusBegin_;
    Point onTouchPos_;
    bool isDecide_ = false;  // the finger came down on what had the focus already

private:
    void TakeMap();
    void PlaceWorld();
    void CenterOnAirport();
    void UpdateFollow();
    void UpdateCursor();
    void UpdateCommands();
    void OpenFocused();
    bool HasFocus(const Ref<Object>& plane) const;
    Ref<Object> PickPlane(const Point& at, const Ref<chart::Building>& city);
    void OnTouchDown(const Point& at);
    void OnTouchUp(const Point& at);
    void ReleaseFocus();

    velto::teskel::type::Size screenSize_;
    // The view comes back with the next visit, unless the chart has grown since.
    int32_t lastZoom_ = 0;
    PointF lastCenter_;
    bool lastInternational_ = false;
};

}  // namespace form
}  // namespace tarnwick
