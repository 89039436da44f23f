// The catalogue of what people and buildings say in balloons, and the one place where balloons are made: to
// be drawn once, or to stand in a world. The game's subclass fills the catalogue and decorates some entries.
#pragma once

#include <vector>

#include "framework/world/objects/BalloonHolder.h"

namespace tarnwick::velto::teskel::ui {
class Balloon;
class Graphics;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::framework::ui {

class VfFukidashi : public Object {
protected:
    using Balloon = teskel::ui::Balloon;
    using BalloonObject = world::objects::BalloonObject;
    using Graphics = teskel::ui::Graphics;
    using Styles = world::objects::BalloonStyle;
    using WorldComponent = component::WorldComponent;

public:
    struct FukidashiData {
        int32_t Id = 0;
        String Text;  // null for a picture
        int32_t Color = 0;
        Ref<teskel::ui::Seb> Seb;
        int32_t Frame = 0;
        int32_t Priority = 0;
        Styles Style = Styles::Normal;
    };

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    static const Ref<VfFukidashi>& GetInstance();
    static void Reset();  // no entries and no instance, as before start-up

    // ---- The entries. Their ids count up from 0.

    static int32_t Regist(const String& text, int32_t color, Styles style, int32_t priority);
    static int32_t Regist(const Ref<teskel::ui::Seb>& seb, int32_t frame, Styles style, int32_t priority);
    static int32_t Regist(Styles style, int32_t priority);
    static int32_t GetSize() { return static_cast<int32_t>(fukidashiList_.size()); }
    static const FukidashiData& Get(int32_t id);
    static String GetText(int32_t id);  // null for an id that doesn't exist

    // ---- Drawn now, h above (x, y), as it looks `time` frames after it appeared

    static Ref<Balloon> Show(Graphics& g, int32_t x, int32_t y, int32_t h, const String& text, int32_t color,
                             Styles style, int32_t time, const Value& arg = nullptr);
    static Ref<Balloon> Show(Graphics& g, int32_t x, int32_t y, int32_t h, const Ref<teskel::ui::Seb>& seb,
                             int32_t sebFrame, Styles style, int32_t time, const Value& arg = nullptr);
    // Shows the balloon without the decoration of its entry.
    static Ref<Balloon> Show(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t id, int32_t time,
                             const Value& arg = nullptr);
    // A strip whose tail points to the left.
    static void ShowSideFukidashi(Graphics& g, int32_t x, int32_t y, int32_t width, const String& text);
    static void SetBorder(float left, float right, float top, float bottom);  // for all balloons

    // ---- Added to a world: after `delay` frames, for `length` frames or with -1 until it is removed

    static Ref<BalloonObject> Add(WorldComponent& world, const String& text, int32_t length, int32_t delay,
                                  int32_t color, Styles style, const Value& arg = nullptr);
    static Ref<BalloonObject> Add(WorldComponent& world, const Ref<teskel::ui::Seb>& seb, int32_t sebFrame,
                                  int32_t length, int32_t delay, Styles style, const Value& arg = nullptr);
    static Ref<BalloonObject> Add(WorldComponent& world, int32_t id, int32_t length, int32_t delay,
                                  const Value& arg = nullptr);

protected:
    // For every new balloon. `id` is -1 unless it is an entry that is added to a world.
    virtual void OnMakeBalloon(Balloon&, int32_t /*id*/, const Value& /*arg*/) {}

private:
    static int32_t Append(FukidashiData entry);
    static Ref<Balloon> Make(const FukidashiData& look, const Value& arg);
    static Ref<Balloon> Show(Graphics& g, const teskel::type::Point& at, FukidashiData look, int32_t time,
                             const Value& arg);
    static Ref<BalloonObject> Add(WorldComponent& world, const FukidashiData& look, int32_t length,
                                  int32_t delay, const Value& arg);

    static Ref<VfFukidashi> instance_;
    static std::vector<FukidashiData> fukidashiList_;
};

}  // namespace tarnwick::velto::framework::ui
