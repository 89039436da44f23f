// The framework's application: it has VeltoEngine start the game, lets the forms take one step a frame, and
// turns an error that leaves a step into a stored report and a question to the player. A game derives from it
// to name its own classes. UI thread only.
#pragma once

#include "base/teskel/ui/app/IApplication.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/main/ErrorInfo.h"
#include "framework/mono/VeltoEngineInterface.h"
#include "framework/mono/VeltoGameInterface.h"
#include "framework/mono/VeltoServiceInterface.h"

namespace tarnwick::velto::teskel::util {
class VeltoException;
}

namespace tarnwick::velto::framework::main {

class VfMain : public teskel::ui::IApplication {
public:
    static VfMain* GetInstance() { return dynamic_cast<VfMain*>(GetCurrentApp()); }

    explicit VfMain(const GameValues* settings = nullptr) : IApplication(settings) {}
    ~VfMain() override;

    // Lines for the report, should this frame fail: what was being updated, and what it was about to do.
    static void AddErrorInfo(const String& text) { ErrorInfo::Add(text); }
    static void ClearErrorInfo() { ErrorInfo::Clear(); }

    std::exception_ptr OnUpdate_error;  // that was reported; only the first of a run is

protected:
    // The classes that take roles, see VeltoEngine::Repoint.
    virtual std::vector<const TypeInfo*> GetGameClasses() const { return {}; }

    void OnAwake() override;
    void OnConfigure() override;
    void OnCreate() override;
    void OnLoadResources() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDraw() override;
    void OnSupport() override;
    void OnEnding() override;
    void OnSuspend() override;

private:
    void Refuse(const teskel::util::VeltoException& error);
    void Report(const std::exception_ptr& error);
    String MakeReport() const;
    void ShowLastDialog(int32_t type, const String& title, const String& text);

    form::FormManager forms_;
    mono::VeltoEngineInterface engineSettings_;
    mono::VeltoServiceInterface serviceSettings_;
    mono::VeltoGameInterface gameSettings_;
};

}  // namespace tarnwick::velto::framework::main
