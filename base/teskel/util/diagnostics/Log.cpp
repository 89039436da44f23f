/*
 * Sends log lines to the host's log, errors also to a listener, and keeps a persistent text log
 * and two drawing tallies. Info and Error funnel into Print, which is silent unless Config::PRINT
 * is set, whereas the listener hears of errors either way. Write, Read and Delete work on one
 * preference entry and do so on the UI thread. Each tally is cleared by its Start method, filled
 * by the Add methods and handed out by its End method.
 */
#include "base/teskel/util/diagnostics/Log.h"

#include <atomic>

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/Errors.h"
#include "host/Log.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using ui::IApplication;

namespace {

std::atomic<LogListener*> listener_ = nullptr;

String FullText(const std::exception& error) {
    const auto* own = dynamic_cast<const Exception*>(&error);
    return own ? own->ToString() : String::FromUtf8(error.what());
}

void Report(const String& text) {
    // Reads the atomic once, so that a SetListener(nullptr) between test and call can't turn the
    // call into one through null.
    if (LogListener* listener = listener_) listener->OnRecvLog(text);
}

String NameOrUnknown(const String& name) {
    return name.IsNullOrEmpty() ? String(u"unknown") : name;
}

std::map<String, int32_t>& DrawCalls() {
    static std::map<String, int32_t> drawCallLog;
    return drawCallLog;
}

std::vector<Log::MeshLog>& Meshes() {
    static std::vector<Log::MeshLog> meshLog;
    return meshLog;
}

}  // namespace

String Log::Info(const String& text) {
    Print(text);
    return text.IsNull() ? String(u"") : text;
}

String Log::Info(const String& text, const std::exception& error) {
    const String line = GetThrowableLog(text, error);
    Print(line);
    DebugLog(error);
    return line;
}

String Log::Info(const std::exception& error) {
    DebugLog(error);
    return u"";
}

String Log::Error(const String& text) {
    const String line = Info(text);
    // Passes the text on as it came, so the listener may get null where the caller gets an empty
    // string.
    Report(text);
    return line;
}

String Log::Error(const String& text, const std::exception& error) {
    const String line = Info(text, error);
    Report(line);
    return line;
}

String Log::Error(const std::exception& error) {
    DebugLog(error);
    Report(FullText(error));
    return u"";
}

void Log::Survived(const String& context, const std::exception& error) {
    host::Errors::Note(context.ToUtf8(), FullText(error).ToUtf8());
}

void Log::Print(const String& text) {
    if (Config::PRINT) DebugLog(text);
}

void Log::DebugLog(const String& text) {
    if (!text.IsNull()) host::LogLine(text.ToUtf8());
}

void Log::DebugLog(const std::exception& error) {
    // Goes through Print, so unlike the overload for text this one obeys Config::PRINT.
    Print(FullText(error));
}

void Log::SetListener(LogListener* listener) {
    listener_ = listener;
}

String Log::GetThrowableName(const std::exception& error) {
    const auto* own = dynamic_cast<const Exception*>(&error);
    if (!own) return u"System";  // the host's errors and those of the C++ library
    std::string_view name = own->TypeName();
    // Both endings are tried, in this order: "IOException" becomes "IO" and "IOErrorException"
    // too, but "IOExceptionError" keeps its "IOException".
    for (const std::string_view ending : {"Exception", "Error"}) {
        if (name.ends_with(ending)) name.remove_suffix(ending.size());
    }
    return String::FromUtf8(name);
}

String Log::GetThrowableLog(const String& text, const std::exception& error) {
    const String name = GetThrowableName(error);
    return text.IsNull() ? name : name + u":" + text;
}

void Log::Write(const String& text) {
    // Captures the text by reference, so the lambda has to finish before Write returns.
    IApplication::RunOnUiThread([&] {
        std::string entry = text.ToUtf8();
        if (!entry.ends_with('\n')) entry += '\n';
        host::Preferences& preferences = host::Preferences::Main();
        // Appends to all that is stored already; the entry grows until Delete().
        preferences.SetText(PREF_LOG, preferences.GetText(PREF_LOG) + entry);
        preferences.Save();
    });
    Info(text);
}

String Log::Read() {
    return IApplication::RunOnUiThread(
        [] { return String::FromUtf8(host::Preferences::Main().GetText(PREF_LOG)); });
}

void Log::Delete() {
    IApplication::RunOnUiThread([] {
        host::Preferences::Main().Delete(PREF_LOG);
        host::Preferences::Main().Save();
    });
}

void Log::StartLogDrawCall() {
    DrawCalls().clear();
    IsLoggingDrawCall = true;
}

void Log::AddLogDrawCall(const String& name, int32_t count) {
    // A new name starts at 0, so counts of 3 and 2 under one name add up to 5.
    if (!name.IsNull()) DrawCalls()[name] += count;
}

void Log::AddLogDrawCallOfImage(const String& image, int32_t count) {
    AddLogDrawCall(NameOrUnknown(image), count);
}

void Log::AddLogDrawCall(const Material* material, int32_t count) {
    if (!material) return AddLogDrawCall(String(u"null"), count);
    // Queue 3000, shader "Sprite" and image "hero" give the key "3000 Sprite : hero".
    String name = String::Of(material->RenderQueue) + u" " + material->Shader;
    if (material->HasImage) name = name + u" : " + NameOrUnknown(material->Image);
    AddLogDrawCall(name, count);
}

// Returns the live map, not a copy: the next StartLogDrawCall() empties it, and AddLogDrawCall()
// still adds to it, as it doesn't test the flag.
const std::map<String, int32_t>& Log::EndLogDrawCall() {
    IsLoggingDrawCall = false;
    return DrawCalls();
}

void Log::StartLogMesh() {
    Meshes().clear();
    IsLoggingMesh = true;
}

void Log::AddLogMesh(const String& image, float x, float y, float z) {
    Meshes().push_back({NameOrUnknown(image), x, y, z});
}

// The same holds for this list, where a later AddLogMesh() may also move the elements.
const std::vector<Log::MeshLog>& Log::EndLogMesh() {
    IsLoggingMesh = false;
    return Meshes();
}

}  // namespace tarnwick::velto::teskel::util
