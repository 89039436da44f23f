// Makes a form the support's window. The player sends all his saves, or the report of an error, or types the
// code under which the support has left saves for him, which then take the place of his own. The game's
// subclass says who he is, and what follows a receipt.
#pragma once

#include "base/Array.h"
#include "base/teskel/util/pack/Progress.h"
#include "framework/form/engine/FormEngine.h"

namespace tarnwick::velto::framework::ui {
struct WindowInfo;
}

namespace tarnwick::velto::framework::form::engine {

class VfSpFormEngine : public FormEngine, public ThreadInterface {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static void Show(const std::exception_ptr& error = nullptr);

    // All saves in one block: "save", three bytes that nobody reads, and each record behind its length. A
    // damaged record is its file as it lies on the disk.
    static Bytes SendSave();
    static bool RecvData(const Bytes& data);  // false, and nothing has changed, when it is no such block

    // If there is an error, the window only offers to report it, and the game ends when the window is closed.
    std::exception_ptr Error;

    void PostInit() override;
    bool PreUpdate() override;
    void PostDraw(Graphics& g) override;
    TouchValue GetTouchValue(int32_t type, int32_t index) override;
    bool SetTouchValue(int32_t type, int32_t value) override;
    void GetSoftLabels(std::optional<ui::SoftButton>& left, std::optional<ui::SoftButton>& right) override;

    Value OnThreadExecute(const Id& mode, const ThreadArgs& args) override;
    void OnThreadSuccess(const Id& mode, const ThreadArgs& args, const Value& result) override;
    bool OnThreadFailure(const Id& mode, const ThreadArgs& args, const std::exception_ptr& error) override;

protected:
    virtual String GetName() { return u""; }  // on the job's thread
    virtual String GetInfomation() { return u""; }
    virtual void OnSent() {}      // the information has arrived
    virtual void OnReceived() {}  // the window has closed; what is in memory is older than the records now

private:
    enum Row : int32_t { kSend, kReceive };

    static const Id& THMODE_SEND();
    static const Id& THMODE_RECV();

    void ChooseSend();
    void ChooseReceive();
    void EnterCode();
    void ThreadStart(const Id& mode, const ThreadArgs& args = {});
    void Send();
    String Receive(const String& code);
    void TellReceipt(const String& failure);

    void DrawProgress(Graphics& g, const ui::WindowInfo& w);
    void DrawMenu(Graphics& g, const ui::WindowInfo& w) const;
    void DrawRow(Graphics& g, const ui::WindowInfo& w, Row row, const String& text,
                 const String& note = nullptr) const;

    int32_t select_ = kSend;
    int32_t dataSize_ = 0;  // of all saves on the disk
    String recvId_ = u"";   // the code that was typed last
    int32_t connectFrame_ = 0;
    teskel::util::Progress progress_;
};

}  // namespace tarnwick::velto::framework::form::engine
