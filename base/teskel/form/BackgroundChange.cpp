/*
 * Runs the turns in order on one thread; turns_ and error_ have no lock, so they may be read only
 * after IsEnded.
 */
#include "base/teskel/form/BackgroundChange.h"

#include "base/Finally.h"
#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::form {

FormManagerBase::BackgroundChange::BackgroundChange(FormManagerBase& manager, std::vector<Turn> turns)
    : manager_(manager), turns_(std::move(turns)), thread_([this] { Run(); }) {
    thread_.Start();
}

FormManagerBase::BackgroundChange::~BackgroundChange() {
    // Set before the interrupt, so that no further turn begins.
    stopped_ = true;
    thread_.Interrupt();
    ui::IApplication::Wait([this] { return ended_.load(); }, 1, 0);
    thread_.Join();
}

void FormManagerBase::BackgroundChange::Run() {
    // Runs after the catch block, so error_ is in place once ended_ is true.
    const Finally end([this] { ended_ = true; });
    try {
        for (Turn& turn : turns_) {
            if (stopped_) return;
            turn.accepted = manager_.DoMethod(*turn.form, turn.kind);
            turn.called = true;
        }
    } catch (const std::exception&) {
        error_ = std::current_exception();
    }
}

}  // namespace tarnwick::velto::teskel::form
