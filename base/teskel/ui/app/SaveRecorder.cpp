/*
 * Packs the game's content into records and saves them, at once or when the lock is given back.
 * SaveGame works under the lock or parks its content in reserved_; AutoSave parks its own together
 * with the open forms. A forced Unlock takes up both, and writing_ keeps the automatic save to one
 * worker at a time.
 */
#include "base/teskel/ui/app/SaveRecorder.h"

#include <mutex>
#include <utility>

#include "base/Finally.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JThread;
using system::VeltoBase;
using util::Property;

void SaveRecorder::SaveGame(const Content& content, bool waitForUpdated) {
    UiThread::RunOnUiThread([&] {
        if (waitForUpdated) {
            // A later request replaces one that still waits.
            reserved_ = content;
            return;
        }
        const std::lock_guard held(lock_);
        CancelAutoSave();
        VeltoBase::GetInstance().OnSaveGameBegin();
        const Bytes record = Pack(content)->ToByteArray();
        OnSaveGame(record);
        content.PostSave(record);
        VeltoBase::GetInstance().OnSaveGameEnd();
    });
}

void SaveRecorder::AutoSave(const Content& content) {
    UiThread::RunOnUiThread([&] {
        autoSaveForms_.Capture();
        autoSave_ = content;
    });
}

void SaveRecorder::CancelAutoSave() {
    autoSave_.reset();
    UiThread::Wait([this] { return !writing_; }, 1, 0);
}

void SaveRecorder::Unlock(bool forced) {
    if (!forced) return lock_.unlock();
    lock_.Free();
    try {
        // Emptied before the save, so a failing one isn't repeated at the next Unlock.
        if (const auto content = std::exchange(reserved_, std::nullopt)) SaveGame(*content);
        PackAutoSave();
    } catch (const std::exception& error) {
        util::Log::Survived(u"a save", error);
    }
}

void SaveRecorder::PackAutoSave() {
    if (autoSave_ && autoSaveForms_.HaveLeft()) autoSave_.reset();  // what was to be saved may be gone
    // While a worker writes, the request stays parked for a later call.
    if (!IsAutoSaving() || writing_) return;
    const Content content = *std::exchange(autoSave_, std::nullopt);
    // Pack runs here, before the thread starts; the worker only makes the bytes and calls
    // PostSave.
    JThread worker([this, record = Pack(content), postSave = content.PostSave] {
        const Finally done([this] { writing_ = false; });
        postSave(record->ToByteArray());
    });
    // Set before the start, or a quick worker could clear it first and leave it true for good.
    writing_ = true;
    try {
        worker.Start();
    } catch (const std::exception&) {
        writing_ = false;
        throw;
    }
}

Ref<Property> SaveRecorder::Pack(const Content& content) {
    content.PreSave();
    content.PrePack();
    Array<Bytes> blocks(content.Slots->bins.IsNull() ? 0 : content.Slots->bins.Length());
    for (int32_t id = 0; id < blocks.Length(); id++)
        blocks[id] = content.Pack ? content.Pack(id) : content.Slots->bins[id];
    content.PostPack(blocks);
    const Ref<Property> record = content.Slots->ToProperty();  // the callbacks may have changed its numbers
    // The record takes the fresh blocks, since the slots' own bins may differ when Pack is set.
    record->bins = blocks;
    return record;
}

}  // namespace tarnwick::velto::teskel::ui
