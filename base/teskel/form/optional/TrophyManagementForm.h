// A developer's list of the trophies, to unlock and reset them. It opens when one of the desktop buttons on
// the title is held.
#pragma once

#include <vector>

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class TrophyManagementForm : public OverlayForm {
public:
    static constexpr int32_t STEP = 11;  // from row to row

    static const TypeInfo& Type();

    TrophyManagementForm() : OverlayForm(FORMID_TROPHY_MANAGER) {}

    void Log(const String& text) { log_ = text, logTime_ = 0; }  // shows for a moment at the bottom
    const String& GetLog() const { return log_; }

    const TypeInfo* GetType() const override { return &Type(); }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

private:
    enum Command : int32_t { kUnlockAll, kResetAll, kResetThanks };  // the rows behind the trophies

    int32_t Count() const { return static_cast<int32_t>(trophyList_.size()); }
    void Flip(int32_t trophy);
    void Run(int32_t command);
    void DrawRow(Graphics& g, int32_t row, const String& text, type::PointF at) const;

    std::vector<int32_t> trophyList_;  // those that the platform has a name for
    String log_;
    int32_t logTime_ = 0;
};

}  // namespace tarnwick::velto::teskel::form
