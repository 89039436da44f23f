/*
 * Stands in for the embedded view by running a separate program that shows the page. Load starts
 * it and asks for a call in each frame, in which Hear reads its output and Tell hands complete
 * reports to the view's callbacks. Stop undoes all that Load has set up.
 */
#include "base/teskel/ui/app/WebPreview.h"

#include <algorithm>
#include <system_error>

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/app/WebBox.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::ui {

void WebPreview::Load(const std::string& address) {
    Stop();
    auto slot = std::ranges::find(slots_, nullptr);
    if (slot == slots_.end()) slot = slots_.insert(slot, nullptr);
    // The last number tells previews that are open together apart: the first slot gives 253, the
    // third 251. Stop empties a slot without moving the others.
    const std::string color = "255,254," + std::to_string(253 - (slot - slots_.begin()));
    const type::Point middle = box_.DisplayRect.Center();
    try {
        program_.emplace(std::vector<std::string>{host::Device::Current().WebPreview(),
                                                  std::to_string(middle.X) + "," + std::to_string(middle.Y),
                                                  "web", box_.Fullscreen ? "1" : "0", color, address});
    } catch (const std::system_error& error) {
        return onError(error.what());
    }
    *slot = this;
    if (box_.Fullscreen) form::FormManagerBase::GetInstance()->SetPause(pauses_ = true);
    // The event doesn't keep the preview alive, but the lock does during Hear, even if a receiver
    // disposes the box.
    IApplication::GetCurrentApp()->AddUpdatedEvent(this, [preview = weak_from_this()] {
        if (const auto living = preview.lock()) living->Hear();
    });
}

void WebPreview::Stop() {
    if (!program_) return;
    program_.reset();
    heard_.clear();
    std::ranges::replace(slots_, static_cast<const WebPreview*>(this), nullptr);
    if (IApplication* application = IApplication::GetCurrentApp()) application->RemoveUpdatedEvent(this);
    form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    if (std::exchange(pauses_, false) && forms) forms->SetPause(false);
}

// Passes on one report in each frame, as the last thing, because the receiver may close the page.
void WebPreview::Hear() {
    constexpr size_t kLongestReport = 1 << 20;
    // Reports that arrived together go out in order, one a frame; more is read only when no
    // complete one is left.
    size_t end = heard_.find('\0');
    bool over = false;
    if (end == heard_.npos) {
        const std::optional<std::string> more = program_->Read();
        heard_ += more.value_or("");
        end = heard_.find('\0');
        over = !more || heard_.size() > kLongestReport;
    }
    if (end != heard_.npos) {
        const std::string report = heard_.substr(0, end);
        heard_.erase(0, end + 1);
        Tell(report);
    } else if (over && box_.Fullscreen) {
        box_.Dispose();
    } else if (over) {
        // Stopped before the error is told, because the receiver may load again at once.
        Stop();
        onError("the preview has ended");
    }
}

void WebPreview::Tell(const std::string& report) const {
    // The first character is the kind of report, the rest its text. An empty report has no kind
    // and is dropped.
    const std::string text = report.empty() ? report : report.substr(1);
    if (report.starts_with('0')) onError(text);
    if (report.starts_with('1')) onLoaded(text);
    if (report.starts_with('2')) onMessage(text);
}

}  // namespace tarnwick::velto::teskel::ui
