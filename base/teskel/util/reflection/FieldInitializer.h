// Remembers plain fields (numbers, texts and arrays of them), of an object or the static ones of a class, and
// puts back those that changed: an application that is started again finds its classes as they were at first.
// UI thread only.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto::teskel::util {

class FieldInitializer {
public:
    static void BackupFields(const Ref<Object>& obj);  // in place of what was remembered before
    static void RestoreFields(const Ref<Object>& obj);
    static bool IsBackupFields(const Ref<Object>& obj);
    // Restores when there is something to restore, else remembers.
    static void Execute(const Ref<Object>& obj);

    static void BackupFields(const TypeInfo& type);
    static void RestoreFields(const TypeInfo& type);
    static bool IsBackupFields(const TypeInfo& type);
    static void Execute(const TypeInfo& type);

    // Every registered class.
    static void BackupAllFields();
    static void RestoreAllFields();
    static bool IsBackupAllFields();
    static void ExecuteAll();
};

}  // namespace tarnwick::velto::teskel::util
