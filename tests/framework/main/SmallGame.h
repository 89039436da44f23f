// The least that the framework can start: records without slots, and a boot screen that the test fills in.
#pragma once

#include "framework/form/engine/VfBootFormEngine.h"
#include "framework/main/VfAppData.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick::velto::framework::main {

// The hooks are static, so a test can set them before the form exists and they serve the form of
// every later start too. An empty hook is skipped. They stay set until SmallGameTest clears them.
struct SmallBoot : form::VfFormBase {
    static inline std::function<void(form::engine::VfBootFormEngine&)> onInit;
    static inline std::function<void()> onUpdate, onDraw;

    SmallBoot() : VfFormBase(form::FormStyles::Boot) {}
    bool Init() override {
        if (onInit) onInit(*GetEngine<form::engine::VfBootFormEngine>());
        return true;
    }
    bool Update() override {
        if (onUpdate) onUpdate();
        return true;
    }
    void Draw(Graphics&) override {
        if (onDraw) onDraw();
    }
};

class SmallGame : public VfMain {
    struct Data : VfAppData {
        void Init() override { VeltoEngine::GetInstance().Start(New<SmallBoot>()); }
    };
    struct Saves : savedata::VfSaveManager {
        Ref<savedata::VfSystemData> MakeSystem() const override {
            return New<savedata::VfSystemData>(savedata::SlotList());
        }
        Ref<savedata::VfSaveData> MakeSave() const override { return nullptr; }
        Bytes OnPack(int32_t) override { return Bytes(0); }
    };

    // The infos are static because the caller gets only their addresses, which must outlive this
    // call. Each names the framework class it derives from; Saves declares no Type of its own, so
    // Saves::Type() is the inherited one.
    std::vector<const TypeInfo*> GetGameClasses() const override {
        static const TypeInfo data = TypeInfo::Class<Data>(u"Data", &VfAppData::Type());
        static const TypeInfo saves = TypeInfo::Class<Saves>(u"Saves", &Saves::Type());
        return {&data, &saves};
    }
    // Static in both senses: it is called for the base constructor, before SmallGame itself is
    // built, and the address passed to VfMain must stay valid afterwards.
    static const GameValues& Settings() {
        static const GameValues values = {
            {u"DEBUG", false}, {u"TESKEL_EDITOR", false}, {u"APPLI_VERSION", 123}};
        return values;
    }

public:
    SmallGame() : VfMain(&Settings()) {}
};

class SmallGameTest : public ApplicationFixture<SmallGame> {
protected:
    using Engine = form::engine::VfBootFormEngine;

    // The game ends before its hooks go. They must be cleared, since they capture variables of the
    // finished test by reference and the next test would call them.
    ~SmallGameTest() override {
        End();
        SmallBoot::onInit = nullptr;
        SmallBoot::onUpdate = SmallBoot::onDraw = nullptr;
    }
    static Engine& engine() { return *forms().GetForm<SmallBoot>()->GetEngine<Engine>(); }
};

}  // namespace tarnwick::velto::framework::main
