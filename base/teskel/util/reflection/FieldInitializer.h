// Remembers the plain fields of an object (numbers, texts and arrays of them) and puts back those that
// changed. UI thread only.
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
};

}  // namespace tarnwick::velto::teskel::util
