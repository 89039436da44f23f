#include "base/teskel/panel/FepPanel.h"

#include <algorithm>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::panel {

using common::cfg::Config;
using native::VeltoPlugin;

void FepPanel::Add(const Ref<Component>& component) {
    if (const Ref<Label> label = As<Label>(component)) label_ = label;
    if (const Ref<TextBox> text = As<TextBox>(component)) text_ = text;
    if (const Ref<Button> button = As<Button>(component)) (btn1_ ? btn2_ : btn1_) = button;
}

// It becomes the current entry only at the end. If opening it fails, the forms must not be blocked.
void FepPanel::Start() {
    VeltoPlugin::StartFepPanel(label_->GetText(), text_->GetText(), text_->mode_, btn1_->GetLabel(),
                               btn2_->GetLabel(), text_->maxLength_);
    Current = RefTo(this);
    delay_ = 2;
}

bool FepPanel::Update() {
    if (Config::TESKEL_EDITOR && delay_-- >= 2) return false;
    if (!VeltoPlugin::IsFepPanelFinish()) return false;
    const auto self = std::exchange(Current, nullptr);  // the action may start it again
    End(VeltoPlugin::GetFepPanelResult());
    return true;
}

void FepPanel::Show() {
    if (Config::PRINT) {
        util::Log::Info(
            u"入力パネルはiPhone対応に向けて処理をブロックさせず、vfw.paenl.MainPanel.Show() "
            u"の第二引数にイベントハンドラを指定する方式に書き換えてください。");
    }
    End(VeltoPlugin::ShowFepPanel(label_->GetText(), text_->GetText(), text_->mode_, btn1_->GetLabel(),
                                  btn2_->GetLabel(), text_->maxLength_));
}

void FepPanel::End(const Array<String>& result) {
    text_->text_ = result[1];
    const Ref<Component> button = result[0].IsNull() ? btn2_ : btn1_;
    ComponentAction(button, BUTTON_PRESSED, 0);
}

int32_t FepPanel::GetStringLength(const String& text) {
    return 2 * text.Length() - static_cast<int32_t>(std::ranges::count_if(text.View(), IsSimpleChara));
}

bool FepPanel::IsSimpleChara(char16_t chara) {
    constexpr char16_t kFirstNarrowKana = 0xFF61, kLastNarrowKana = 0xFF9F;
    return (chara >= u' ' && chara <= u'~') || (chara >= kFirstNarrowKana && chara <= kLastNarrowKana);
}

}  // namespace tarnwick::velto::teskel::panel
