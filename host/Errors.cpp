/*
 * Keeps one count for the whole process, atomic so that threads can note errors at once without a
 * lock.
 */
#include "host/Errors.h"

#include <atomic>
#include <string>

#include "host/Log.h"

namespace tarnwick::host {
namespace {

std::atomic<int64_t> count = 0;

}  // namespace

void Errors::Note(std::string_view context, std::string_view what) {
    ++count;
    LogLine("Error in " + std::string(context) + ": " + std::string(what));
}

int64_t Errors::Count() {
    return count;
}

}  // namespace tarnwick::host
