// The window that tells of a gift from outside. It knows money, and which scripts are rewards.
#pragma once

#include "framework/form/engine/VfNoticeFormEngine.h"

namespace tarnwick::form::engine {

class NoticeFormEngine : public velto::framework::form::engine::VfNoticeFormEngine {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    NoticeFormEngine() = default;
    explicit NoticeFormEngine(Modes mode) { Mode = mode; }

    static bool IsMoney(const String& item) { return item.StartsWith(u"gold"); }
    bool IsReward(const Array<int32_t>& script) const override;

protected:
    void DrawIcon(Graphics& g, int32_t x, int32_t y, const String& item) override;
    void PlaySe() override;
    String GetItemName(const String& item, int32_t num) override;
    void OnReceived(const String& item, int32_t num) override;
};

}  // namespace tarnwick::form::engine
