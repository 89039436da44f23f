// Which cell of a map the world's cursor points at, and which object or building has the focus. Under a mouse
// the focus stays a while with what the mouse has just left, since small things that walk are hard to stay
// on. The screens derive their own and bracket each frame's picking with BeginMouse and EndMouse.
#pragma once

#include <variant>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::teskel::surface {
struct TouchEvent;
}
namespace tarnwick::velto::framework::world::objects {
class WorldObject;
}

namespace tarnwick::velto::framework::map {

class Cursor : public Object {
protected:
    using WorldObject = world::objects::WorldObject;

public:
    using Kept = std::variant<std::monostate, Ref<WorldObject>, Ref<VfBuilding>>;
    static constexpr int32_t KEEP_TIMES = 50;  // frames

    explicit Cursor(VfMap& map);

    VfMap& Map() const;
    map::Point Point() const;
    map::Location Location() const;
    bool IsValid() const;  // it is on the map

    virtual Ref<WorldObject> FocusObject() const { return focusObject_; }
    virtual void SetFocusObject(const Ref<WorldObject>& object) { focusObject_ = object; }
    virtual Ref<VfBuilding> FocusBuilding() const { return focusBuilding_; }
    virtual void SetFocusBuilding(const Ref<VfBuilding>& building) { focusBuilding_ = building; }
    virtual bool CheckFocusable(const Ref<WorldObject>& object) const;
    virtual bool CheckFocusable(const Ref<VfBuilding>& building) const;

    // ---- The mouse

    bool MouseEnable() const { return mouseEnable_; }
    void SetMouseEnable(bool enable) { mouseEnable_ = enable; }
    void BeginMouse();
    void EndMouse();
    void MouseDown(const teskel::surface::TouchEvent&) {}
    void MouseDrag();  // of the map: nothing has the focus any more

    bool isBeginMouse_ = false;
    bool changeMouse_ = false;  // it has moved since the frame before

    const Kept& KeepObject() const { return keepObject_; }
    void SetKeepObject(const Kept& object);
    void RestoreKeepObject();  // it has the focus again
    void ResetKeepObject();

private:
    friend class VfMap;  // which tells it when it goes

    bool CanFocusKept() const;

    VfMap* map_;
    bool mouseEnable_;
    int32_t lastUpdateFrame_ = 0;
    map::Point lastMousePoint_ = map::Point::Null;
    Kept keepObject_;
    int32_t keepWait_ = 0;
    Ref<WorldObject> focusObject_;
    Ref<VfBuilding> focusBuilding_;
};

}  // namespace tarnwick::velto::framework::map
