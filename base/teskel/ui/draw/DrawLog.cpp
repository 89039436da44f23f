/*
 * Turns the two recordings that Log keeps into text, each written as a single log entry. A
 * recording is fetched only while its flag is set, and fetching it also ends it.
 */
#include "base/teskel/ui/draw/DrawLog.h"

#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using util::Log;

namespace {

void WriteDrawCalls() {
    int32_t calls = 0;
    String lines = u"";
    for (const auto& [name, count] : Log::EndLogDrawCall()) {
        calls += count;
        const String number = String::Of(count);
        // Counts below ten get a leading space, so "[ 7]" lines up with "[12]".
        lines = lines + u"\n[" + (count < 10 ? u" " + number : number) + u"] " + name;
    }
    Log::Info(u"========== DrawCallLog ==========\ncalls [" + String::Of(calls) + u"]" + lines);
}

// What follows each other at one depth with one image shares a line.
void WriteMeshes() {
    std::vector<Log::MeshLog> entries = Log::EndLogMesh();
    // Larger depths come first. The sort must be stable: entries of one depth stay in recorded
    // order, and the loop below compares each entry only with the one before it.
    std::stable_sort(entries.begin(), entries.end(), [](const auto& a, const auto& b) { return a.Z > b.Z; });
    String text = u"========== Mesh ==========";
    const Log::MeshLog* last = nullptr;
    for (const Log::MeshLog& entry : entries) {
        if (!last || last->Z != entry.Z || last->Image != entry.Image)
            text = text + u"\n[" + String::Of(entry.Z) + u"] " + entry.Image + u" ";
        text = text + u"(" + String::Of(entry.X) + u"," + String::Of(entry.Y) + u")";
        last = &entry;
    }
    Log::Info(text);
}

}  // namespace

void WriteDrawLogs() {
    if (Log::IsLoggingDrawCall) WriteDrawCalls();
    if (Log::IsLoggingMesh) WriteMeshes();
}

}  // namespace tarnwick::velto::teskel::ui
