// The tutorial's finger. Rules add markers for what the player should touch next, and screens remove them
// once it is done. At most one is shown; a screen asks whether that is its own, and then draws the finger:
//
//     if (guide.IsShow(ID_SHOP, item.id_)) guide.DrawTouchGuide(g, x, y);
//
// The markers travel in the save. UI thread only.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/TypeInfo.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::framework::ui {

struct TouchGuideItem {
    int32_t id_ = -1;
    bool show_ = false;
    int32_t count_ = 0;    // larger is newer
    Array<int32_t> args_;  // what it points at
    bool prioritize_ = false;
};

class VfTouchGuide : public Object, public teskel::util::ISerializable {
public:
    using Ints = Array<int32_t>;

    // ---- Kinds of guides. What their flags mean is up to the game.
    struct Data {
        int32_t Id, Flag;
    };
    static int32_t Regist(int32_t id, int32_t flag);
    static const Data* GetData(int32_t id);  // null for an unknown one

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // ---- Markers. A number picks all that have it among their arguments, an array those with just these.
    void Add(int32_t id, const Ints& args = nullptr, bool prioritize = false);  // unless it is there
    void Remove(int32_t id);
    void Remove(int32_t id, int32_t arg);
    void Remove(int32_t id, const Ints& args);

    bool IsExist(int32_t id) const;
    bool IsExist(int32_t id, int32_t arg) const;
    bool IsExist(int32_t id, const Ints& args) const;
    bool IsExist(const Ints& ids) const;
    Ints GetArgs(int32_t id) const;  // of the first; null without one
    Ints GetList() const;            // the ids of all

    // ---- The shown one. It stays until it is removed, or a prioritized one comes while it is not.
    bool IsShow(int32_t id) const;
    bool IsShow(int32_t id, int32_t arg) const;
    bool IsShow(int32_t id, const Ints& args) const;
    bool IsShow(const Ints& ids) const;
    bool IsShowFlag(int32_t flag) const;  // its kind has one of these bits
    bool IsShowFlag(int32_t flag, int32_t arg) const { return IsShowFlag(flag) && IsShow(GetShowId(), arg); }
    bool IsShowFlag(int32_t flag, const Ints& args) const;
    int32_t GetShowId() const;  // -1 without one
    Ints GetShowArgs() const;
    void UpdateVisibility();

    virtual void DrawTouchGuide(teskel::ui::Graphics& g, int32_t x, int32_t y);

    void Serialize(java::io::OutputStream& stream) const override;
    // A damaged record leaves the markers as they are.
    void Deserialize(java::io::InputStream& stream) override;

protected:
    virtual bool IsAlive(int32_t /*id*/, const Ints& /*args*/) const { return true; }  // else it is dropped

private:
    template <class Matches>
    void RemoveIf(Matches matches);
    template <class Matches>
    bool Shows(Matches matches) const;
    const TouchGuideItem* Shown() const;

    static inline std::vector<Data> data_;

    int32_t makeCount_ = 0;
    int32_t showFrames_ = 0;  // kept for the save alone
    std::vector<TouchGuideItem> items_;
};

}  // namespace tarnwick::velto::framework::ui
