// Where the framework and the game meet. What a game may specialise is a role, listed in Roles.def: the
// framework never makes such an object by its class but asks the role, which start-up has pointed to the
// game's subclass. The start itself, from a new application to its first screen, is in VeltoEngineStart.cpp.
//
//     VeltoEngine::Repoint({&GameView::Type(), &GamePad::Type(), …});       the game's classes, once
//     const Ref<VfGameView> view = VeltoEngine::Types::GameView.Create();   a GameView
#pragma once

#include <typeindex>

#include "base/TypeInfo.h"

namespace tarnwick::velto::framework {

namespace form {
class VfFormBase;
enum class FormStyles : int32_t;
}  // namespace form

#define ROLE(Name, space, Class) \
    namespace space {            \
    class Class;                 \
    }
#define ENGINE_ROLE(Name, Class) ROLE(Name, form::engine, Class)
#include "framework/Roles.def"

class VeltoEngine {
public:
    // The class that plays one role.
    class TypeWrapper {
    public:
        constexpr explicit TypeWrapper(const TypeInfo& (*framework)()) : framework_(framework) {}

        const TypeInfo& Type() const { return game_ ? *game_ : framework_(); }
        operator const TypeInfo&() const { return Type(); }
        String ToString() const { return Type().FullName; }

    private:
        friend class VeltoEngine;

        const TypeInfo& (*const framework_)();
        const TypeInfo* game_ = nullptr;
    };

    template <class Base>
    class Role : public TypeWrapper {
    public:
        using TypeWrapper::TypeWrapper;

        template <class... Args>
        Ref<Base> Create(Args... args) const {
            return Cast<Base>(Types::Create(Type(), std::move(args)...));
        }
    };

    class Types {
    public:
#define ROLE(Name, space, Class) static Role<space::Class> Name;
#include "framework/Roles.def"

        struct FormEngine {
#define ENGINE_ROLE(Name, Class) static Role<form::engine::Class> Name;
#include "framework/Roles.def"
        };

        // A class without such a constructor is an error. One that takes arguments must have been named to
        // AddConstructor, with exactly their types.
        static Ref<Object> Create(const TypeInfo& type);
        template <class... Args>
        static Ref<Object> Create(const TypeInfo& type, Args... args) {
            using Make = Ref<Object> (*)(Args...);
            return reinterpret_cast<Make>(FindConstructor(type, typeid(Make)))(std::move(args)...);
        }
        template <class Class, class... Args>
        static void AddConstructor() {
            Ref<Object> (*make)(Args...) = [](Args... args) {
                return Ref<Object>(New<Class>(std::move(args)...));
            };
            KeepConstructor(Class::Type(), typeid(make), reinterpret_cast<AnyFunction>(make));
        }

    private:
        using AnyFunction = void (*)();
        static void KeepConstructor(const TypeInfo& type, std::type_index signature, AnyFunction make);
        static AnyFunction FindConstructor(const TypeInfo& type, std::type_index signature);
    };

    // Gives each role to the most derived of these classes that can play it; of two unrelated ones, to the
    // first.
    static void Repoint(const std::vector<const TypeInfo*>& gameClasses);
    static void ResetRoles();  // all are the framework's again
    // The game's class of forms in this style; if there are several, the last one, and null if there is none.
    // It is found by making a form of each class.
    static const TypeInfo* GetFormType(form::FormStyles style);

    // A class of any floor by its full name; null when there is none.
    static const TypeInfo* GetType(const String& name) {
        return tarnwick::Types::Find(name);
    }

    // ---- The start, in the order of its steps. VfMain takes them, on the UI thread.
    static constexpr char16_t PREF_STARTUP[] = u"@VFW_STARTUP";   // 1 while a start is under way
    static constexpr std::string_view PREF_ERROR = "@VFW_ERROR";  // the report of the last error
    static constexpr int32_t VERSION = 0;

    static VeltoEngine& GetInstance();

    void Awake(const std::vector<const TypeInfo*>& gameClasses);
    void Init();  // makes the framework's objects and the game's data, which calls Start
    void Start(const Ref<form::VfFormBase>& bootForm);
    // The system record could not be loaded, and no form is current until the player has said what to do.
    bool HasLoadError() const {
        return loadError_;
    }
    void DoLoadError();

    void Load_system();  // the system record, or a new one
    void SetStartBootForm(const Ref<form::VfFormBase>& form);
    void Reboot();  // the boot screen again
    static void NewGame();
    void Dispose();  // makes everything as it was before the first step

private:
    VeltoEngine();
    ~VeltoEngine();

    static void StartInitialize();
    void LoadSystemOrKeepError();
    void StartAnew();

    Ref<main::VfAppData> apdat_;
    Ref<savedata::VfSaveManager> saveManager_;
    Ref<form::VfFormBase> bootForm_;
    bool initialized_ = false;
    bool startReserved_ = false;  // a start was asked for before Init
    bool startingNow_ = false;
    bool startInitialized_ = false;
    bool loadError_ = false;
};

}  // namespace tarnwick::velto::framework
