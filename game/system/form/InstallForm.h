// The way to a bonus for installing another game of the maker. It draws nothing; its types follow each other:
//
//     TYPE_INSTALL_BONUS   fetches a code for one visit, or sends a player without an account to the login
//     TYPE_WEB_VIEW        shows the list of games for that code, until the player leaves it
//     TYPE_BOOT_WAIT       then asks what the visit has earned
//
// TYPE_NO_INSTALL opens the page about the companion app instead.
#pragma once

#include "framework/form/ThreadController.h"
#include "game/form/MyFormBase.h"

namespace tarnwick::velto::teskel::ui {
class WebBox;
}

namespace tarnwick::system::form {

class InstallForm : public tarnwick::form::MyFormBase, public velto::framework::form::ThreadInterface {
public:
    using Id = MyFormBase::Id;

    static constexpr int32_t FORMID_INSTALL_BONUS = 905;
    static inline const Id TYPE_INSTALL_BONUS{0, u"system.form.InstallForm", u"TYPE_INSTALL_BONUS"};
    static inline const Id TYPE_NO_INSTALL{1, u"system.form.InstallForm", u"TYPE_NO_INSTALL"};
    static inline const Id TYPE_BOOT_WAIT{2, u"system.form.InstallForm", u"TYPE_BOOT_WAIT"};
    static inline const Id TYPE_WEB_VIEW{3, u"system.form.InstallForm", u"TYPE_WEB_VIEW"};
    static const Id& THMODE_INSTALL_BONUS();
    static const Id& THMODE_INSTALL_RECIEVE();

    static const TypeInfo& Type();
    static Ref<InstallForm> MakeInstallBootWait(const String& code);
    static Ref<InstallForm> CreateWeb(const String& url, const Bytes& postData = nullptr);

    explicit InstallForm(const Id& type = TYPE_INSTALL_BONUS);
    ~InstallForm() override;

    static inline bool close_ = false;  // ends a form of TYPE_BOOT_WAIT from outside

    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"InstallForm:" + type_.ToString(); }
    const Settings* GetSetting() const override;
    bool Init() override;
    bool Update() override;
    bool Finish() override;

    Value OnThreadExecute(const Id& mode, const ThreadArgs& args) override;
    void OnThreadSuccess(const Id& mode, const ThreadArgs& args, const Value& result) override;
    bool OnThreadFailure(const Id& mode, const ThreadArgs& args, const std::exception_ptr& error) override;

private:
    static constexpr int32_t WEB_VIEW_STEP_SAVE = 0, WEB_VIEW_STEP_SHOW = 1, WEB_VIEW_STEP_CLOSE = 2;

    void UpdateInstallBonus(int32_t step);
    void UpdateNoInstall(int32_t step);
    void UpdateBootWait(int32_t step);
    void UpdateWebView(int32_t step);
    void StartRequest(const Id& mode);
    void ShowList(const String& code);

    int32_t processStep_ = 0;
    String arg_;  // the code
    String url_;
    Bytes send_;  // the body of the job's request
    Ref<velto::teskel::ui::WebBox> web_;
};

}  // namespace tarnwick::system::form
