// The applications that one program contains, for a program that is more than a single game. "game" is the
// root application; the others take its place for a while, and each has its files in a folder of its own.
//
//     ApplicationManager::Regist({u"game", MakeGame});
//     ApplicationManager::Regist({u"museum", MakeMuseum});
//     ApplicationManager::Boot(u"museum", BootFlags::Default);      begins with the next frame
//     ApplicationManager::Boot(u"", BootFlags::Default);            back to the game, which starts anew
//
// Any thread may boot, ask for play data and transfer records. The rest belongs to the UI thread.
#pragma once

#include "base/TypeInfo.h"
#include "base/teskel/plugin/IContainerPlugin.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::teskel::ui {

enum class BootFlags : int32_t { Default = 1, AdMob = 4, BackToRoot = 32 };

constexpr BootFlags operator|(BootFlags a, BootFlags b) {
    return static_cast<BootFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool HasFlag(BootFlags source, BootFlags flag) {
    return (source | flag) == source;
}

class ApplicationManager {
public:
    using IContainerPlugin = plugin::IContainerPlugin;

    static constexpr char16_t kRoot[] = u"game";

    struct Module {
        String Name;
        host::FrameLoop::Make Main;
        Ref<IContainerPlugin> Plugin;        // null when it offers nothing
        std::vector<const TypeInfo*> Types;  // those whose static fields are its state
    };
    static void Regist(Module module);

    // ---- The one that runs

    static bool IsRootApplication() { return running_ == kRoot; }
    static String currentAssemblyName() { return running_; }
    static int32_t BootArg() { return bootArg_; }
    static BootFlags BootFlag() { return bootFlag_; }
    static void ResetBootFlag() { bootFlag_ = BootFlags::Default; }
    static void Boot(const String& name, BootFlags flags) { Boot(name, 0, flags); }
    static void Boot(const String& name, int32_t argument, BootFlags flags);

    // All sounds, folders and pictures that an application has loaded, at its end.
    static void ReleaseAllResource();

    // ---- The static fields of an application as they were at first, for one that starts again

    static bool CheckBackupedStaticFields(const String& name = kRoot);
    static void BackupStaticFields(const String& name = kRoot);
    static void RestoreStaticFields(const String& name = kRoot);
    // Arrays are copied with all arrays in them; the objects that they hold are shared.
    static void CopyValue(const TypeInfo& type, const void* from, void* to);

    // ---- What the other applications offer. One without a plugin offers nothing, and the log says so.

    static Ref<IContainerPlugin> GetContainerPlugin(const String& name);
    static Bytes ReadSystemRecord(const String& name);  // all its saves in one block
    static void WriteSystemRecord(const String& name, const Bytes& data);

    // While a plugin works, its folder and its key are in force for all threads: none may be saving.
    static std::map<String, Value> GetGamePlayData(const String& name, const std::vector<String>& arguments);
    static Ref<IContainerPlugin> BeginContainerPlugin(const String& name);  // null: there is nothing to end
    static void EndAssemblyCall();

    // The keys that encipher the applications' records. A name keeps the first key that it was given.
    static void RegisterEncryptionKey(const String& name);  // the plugin's
    static void RegisterEncryptionKey(const String& name, const Ref<util::SecureByteArray>& key);
    static Ref<util::SecureByteArray> GetEncryptionKey(const String& name);
    static String SearchKeyAssembly(const Bytes& key);  // whose it is; null when unknown

private:
    static inline String running_ = kRoot;
    static inline int32_t bootArg_ = 0;
    static inline BootFlags bootFlag_ = BootFlags::Default;
};

}  // namespace tarnwick::velto::teskel::ui
