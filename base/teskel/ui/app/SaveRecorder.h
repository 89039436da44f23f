// The plain recorder, for programs that keep a single record and write it themselves: it knows when to pack,
// and they tell what. Each derives a class of its own. The game has VfSaveManager instead.
#pragma once

#include <atomic>
#include <functional>
#include <optional>

#include "base/teskel/ui/app/SaveForms.h"
#include "base/teskel/ui/app/SaveLock.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "base/teskel/util/stream/Property.h"

namespace tarnwick::velto::teskel::ui {

class SaveRecorder : public SaveRecorderBase {
public:
    // What is saved. The callbacks come in this order, all but the last on the UI thread.
    struct Content {
        Ref<util::PropertyBase> Slots;
        std::function<void()> PreSave = [] {};
        std::function<void()> PrePack = [] {};
        std::function<Bytes(int32_t id)> Pack;  // makes each block of the slots anew; null leaves them
        std::function<void(const Array<Bytes>& blocks)> PostPack = [](const Array<Bytes>&) {};
        std::function<void(const Bytes& record)> PostSave = [](const Bytes&) {};
    };

    ~SaveRecorder() override { CancelAutoSave(); }

    // At once, or at the end of the form step.
    void SaveGame(const Content& content, bool waitForUpdated = false);
    // Packs at the end of a form step, once one of the forms that are open now is on top. A worker then makes
    // the record and hands it to PostSave.
    void AutoSave(const Content& content);
    void CancelAutoSave();
    bool IsAutoSaving() const { return autoSave_ && autoSaveForms_.IsOnTop(); }

    void Lock() override { lock_.lock(); }
    void Unlock(bool forced) override;
    void DropRequests() override { reserved_.reset(); }

protected:
    virtual void OnSaveGame(const Bytes& record) = 0;  // a save that somebody waits for

private:
    static Ref<util::Property> Pack(const Content& content);
    void PackAutoSave();

    SaveLock lock_;
    std::optional<Content> reserved_;  // for the end of the step
    std::optional<Content> autoSave_;
    SaveForms autoSaveForms_;
    std::atomic<bool> writing_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
