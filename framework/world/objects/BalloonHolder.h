// Whatever can show one speech balloon over itself: world objects and buildings. The balloon is an object of
// the same world. A new one replaces one of the same or a lower priority; texts and pictures have priority 0.
#pragma once

#include "base/Value.h"
#include "base/teskel/type/PointF.h"

namespace tarnwick::velto {

namespace teskel::ui {
class Seb;
}

namespace framework::component {
class WorldComponent;
}

namespace framework::world::objects {

class BalloonObject;

// How a balloon moves when it appears; known to all as BalloonObject::Styles.
enum class BalloonStyle : int32_t { Normal, Up, Down, Shake };

class BalloonHolder {
public:
    // Whether it is shown. `length` -1 shows it until it is replaced; `arg` goes to the catalogue's hook.
    bool SetFukidashi(const teskel::type::Point& offset, const String& text, int32_t length, int32_t delay,
                      int32_t color, BalloonStyle style, const Value& arg = nullptr);
    bool SetFukidashi(const teskel::type::Point& offset, const Ref<teskel::ui::Seb>& seb, int32_t frame,
                      int32_t length, int32_t delay, BalloonStyle style, const Value& arg = nullptr);
    // An entry of the catalogue; -1 takes the balloon away.
    bool SetFukidashi(const teskel::type::Point& offset, int32_t id, int32_t length, int32_t delay,
                      const Value& arg = nullptr);

    bool SetFukidashi(const String& text, int32_t length, int32_t delay, int32_t color, BalloonStyle style,
                      const Value& arg = nullptr) {
        return SetFukidashi(teskel::type::Point(), text, length, delay, color, style, arg);
    }
    bool SetFukidashi(const Ref<teskel::ui::Seb>& seb, int32_t frame, int32_t length, int32_t delay,
                      BalloonStyle style, const Value& arg = nullptr) {
        return SetFukidashi(teskel::type::Point(), seb, frame, length, delay, style, arg);
    }
    bool SetFukidashi(int32_t id, int32_t length, int32_t delay, const Value& arg = nullptr) {
        return SetFukidashi(teskel::type::Point(), id, length, delay, arg);
    }

    bool CheckFukidashiPriority(int32_t priority) const;
    void CheckFukidashiError() const;  // without a world
    int32_t GetFukidashiId() const;    // -1 without a balloon, -2 for one that isn't from the catalogue
    Ref<BalloonObject> FukidashiObject();
    void SetFukidashiObject(const Ref<BalloonObject>& balloon);  // null ends the one that is shown
    virtual teskel::type::PointF GetFukidashiPosition() const = 0;

protected:
    ~BalloonHolder() = default;

    // For a holder that moves.
    void CarryFukidashi() {
        if (fukidashi_) PlaceFukidashi();
    }

private:
    virtual component::WorldComponent* FukidashiWorld() const = 0;
    virtual bool IgnoresFukidashi() const { return false; }
    virtual bool HidesFukidashiErrors() const { return false; }  // the answer is then only false

    bool ShowsFukidashi() const;
    void PlaceFukidashi();
    template <class Add>
    bool ReplaceFukidashi(const teskel::type::Point& offset, int32_t id, const Add& add);

    Ref<BalloonObject> fukidashi_;
    teskel::type::Point fukidashiOffset_;
};

}  // namespace framework::world::objects
}  // namespace tarnwick::velto
