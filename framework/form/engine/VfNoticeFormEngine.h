// Makes a form the small window that tells of a gift: somebody hops for joy, the gift's name slides in, a
// text is uncovered. A key or a touch skips to the end, the next one takes the gift. The game's subclass
// knows what the gifts are. UI thread only.
#pragma once

#include "base/Array.h"
#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::form::engine {

class VfNoticeFormEngine : public FormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // The first two show what SetItem names. Gift shows all that wait at the online service, and then saves.
    enum class Modes : int32_t { Push = 1, Compensation, Gift };
    Modes Mode = Modes::Compensation;

    void SetItem(const String& item, int32_t num);

    void PostInit() override;
    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;

protected:
    static constexpr int32_t MAKET_ITEM_GET_END_FRAME = 25;   // the text begins to show
    static constexpr int32_t MAKET_ITEM_GET_END_FRAME2 = 50;  // all is there

    virtual void DrawChara(Graphics& g, int32_t x, int32_t y, int32_t frame);
    virtual void DrawIcon(Graphics&, int32_t /*x*/, int32_t /*y*/, const String& /*item*/) {}
    virtual void PlaySe() {}
    virtual String GetItemName(const String& item, int32_t num);
    virtual String GetText(const String& item, int32_t num);
    virtual void OnReceived(const String& /*item*/, int32_t /*num*/) {}  // once for each gift
    // A gift may be a script, a property with its arguments. It comes from outside, and runs only when the
    // game vouches here that it does nothing but give.
    virtual bool IsReward(const Array<int32_t>& /*script*/) const { return false; }

private:
    bool Next();
    void Receive();
    void RunScript(const String& text);
    void DrawGift(Graphics& g, int32_t left, int32_t top);
    void DrawTexts(Graphics& g, int32_t x, int32_t top, int32_t width);

    Modes noticeMode_ = Modes::Compensation;  // of the gift on the screen
    String item_;                             // null while there is none
    int32_t num_ = 0;
    bool next_ = false;        // the next update goes on to the next gift
    bool continuous_ = false;  // it follows another one
};

}  // namespace tarnwick::velto::framework::form::engine
